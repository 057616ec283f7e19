/*
 * Holds the assistant's tool table against what surrounds it: the schemas sent to the provider,
 * the window's own fields and models, and the check that arguments pass before use. The first
 * tests compare whole tables, so a tool, field or model added on one side only makes them fail.
 * The last two feed `checkedArguments` with malformed input and separate what it refuses from what
 * it quietly converts.
 */
import { expect, test } from 'vitest'
import { MODELS } from '../app/array/model/loudspeakers/loudspeaker-catalogue'
import { checkedArguments } from '../app/assistant/tools/checked-arguments'
import { PROJECT_FIELDS } from '../app/project/project-file'
import { MODEL_KEYS } from '../contract/assistant/array-tools'
import { FORM_FIELDS } from '../contract/assistant/form-tools'
import { AI_TOOLS, isNonMutatingAiTool, type ToolName } from '../contract/assistant/tools'
import { PROVIDER_TOOLS } from '../server/assistant/tool-schemas'

/**
 * The part of a JSON schema that the first test walks through. It nests through `properties` and
 * `items`.
 */
interface Offered {
  type?: string
  anyOf?: unknown[]
  description?: string
  properties?: Record<string, Offered>
  items?: Offered
}

test('the model is told the kind and the meaning of every argument, at any depth', () => {
  // Returns the paths of arguments that lack a description or a kind, going down only into those
  // that have both. List items add nothing to the path, so `driver` inside the list `groups` would
  // appear as `set_driver_groups.groups.driver`.
  const vague = ({ properties = {}, items }: Offered, path: string): string[] => [
    ...(items ? vague(items, path) : []),
    ...Object.entries(properties).flatMap(([name, member]) =>
      member.description && (member.type || member.anyOf)
        ? vague(member, `${path}.${name}`)
        : `${path}.${name}`,
    ),
  ]
  // Compared with an empty list rather than counted, so that a failure prints the paths at fault.
  expect(PROVIDER_TOOLS.flatMap(tool => vague(tool.function.parameters ?? {}, tool.function.name))).toEqual(
    [],
  )
  expect(
    PROVIDER_TOOLS.find(tool => tool.function.name === 'set_box_shape')?.function.parameters,
  ).toMatchObject({
    required: ['shape'],
    properties: { shape: { type: 'string', enum: ['rectangular', 'trapezoid', 'tapered', 'pentagon'] } },
  })
})

test("the table names the window's own fields and models", () => {
  // `basketIn` is the one form field that `PROJECT_FIELDS` doesn't have.
  expect(Object.keys(FORM_FIELDS).sort()).toEqual([...PROJECT_FIELDS, 'basketIn'].sort())
  // One value may hold several model keys parted by spaces, hence the joining and splitting. A key
  // listed twice would fail too, since duplicates survive the sorting.
  expect(Object.values(MODEL_KEYS).join(' ').split(' ').sort()).toEqual([...MODELS.keys()].sort())
})

test('thirteen tools run without a snapshot and without permission', () => {
  // Every plain object inherits `constructor`, so a bare lookup by name would find something for
  // it. It must not pass as a tool.
  expect([...Object.keys(AI_TOOLS), 'constructor'].filter(isNonMutatingAiTool).sort().join(' ')).toBe(
    'calculate_max_spl calculate_room_spl export_design_report get_array3d_state get_design_state ' +
      'get_designer_layout get_simulation_curve get_sub_composer_candidates get_sub_designer_state ' +
      'list_driver_presets simulate_whatif sweep_cardioid_delay undo_last_change',
  )
})

// The third entry is a part of the expected message, with the path to the bad value and list
// positions counted from 0. `1e999` goes through `JSON.parse` because it becomes Infinity there,
// which `JSON.stringify` couldn't have written.
test.each<[ToolName, unknown, string]>([
  ['add_designer_element', { elementType: 'port', nx: 'left' }, '"nx" harus berupa angka, bukan "left"'],
  ['update_designer_element', { id: 1, dryRun: 'true' }, '"dryRun"'],
  ['set_driver_groups', { groups: [{ driver: { Fs: 'low' } }] }, '"groups.0.driver.Fs"'],
  ['set_driver_groups', { groups: [{ internal: { segments: [7] } }] }, '"groups.0.internal.segments.0"'],
  [
    'set_driver_groups',
    { groups: [{ boxType: 'vented' }] },
    '"groups.0.boxType" harus berupa salah satu dari sealed',
  ],
  ['simulate_whatif', { groups: [3] }, 'groups berisi entri yang bukan object'],
  ['simulate_whatif', { boxOverrides: [] }, '"boxOverrides"'],
  ['set_array_speaker', { splaysDeg: [1, {}] }, '"splaysDeg.1"'],
  ['set_box', JSON.parse('{"volume": 1e999}'), '"volume"'],
])('%s refuses %j', (tool, sent, named) => {
  expect(() => checkedArguments(tool, sent)).toThrow(named)
})

// Input that is converted instead of refused: a list in place of the arguments counts as none,
// text such as '12.5' becomes a number, and the unknown segment type 'horn' becomes 'chamber'.
test.each<[ToolName, unknown, object]>([
  ['set_box', [80], {}],
  ['simulate_whatif', { groups: 'none' }, {}],
  ['set_driver_groups', { groups: 'all' }, { groups: [] }],
  ['apply_chamber_geometry_volume', { volumeL: '12.5' }, { groupLabel: '', volumeL: 12.5 }],
  [
    'set_network_segments',
    { segments: [{ type: 'horn', volume: 'big' }] },
    { segments: [{ type: 'chamber', volume: 0 }] },
  ],
  [
    'set_driver_groups',
    { groups: [{ volume: '40', gainDb: '3' }] },
    { groups: [{ volume: 40, driver: null }] },
  ],
])('%s reads %j in its own way', (tool, sent, read) => {
  // `toEqual` takes an undefined property as absent, so `gainDb` may be either in the result.
  expect(checkedArguments(tool, sent)).toEqual(read)
})

/*
 * Checks the shared speaker processing store against a `Map` that takes the place of
 * `localStorage`. Before each test the map is emptied and a new store is made on it, so revisions
 * count from 0. A further `createSystemSync()` on the same map plays a reload or a second window,
 * as it starts from whatever was saved there. Most tests import `design` first, because an update
 * needs an output that an import has made.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { EqFilter } from '../../core/signal/filter-response'
import { createSystemSync, type SystemSync } from './system-sync'

/**
 * Must equal the key that the store itself uses. With another key the tests of unusable states
 * would pass without testing anything, since an absent state gives revision 0 too.
 */
const KEY = 'quorsel_system_sync_v1'
const filter: EqFilter = { type: 'peaking', freq: 100, gainDb: -3, q: 1.4, bypass: false }
/**
 * Speaker 7 lacks a name, and its grid of 2 × 4 disagrees with its three positions; speaker 8
 * lacks model and count. This brings the fallbacks of the import into play.
 */
const design = {
  projectId: 'hall',
  spk: [
    { id: 1, name: 'Main', model: 'la10', n: 12 },
    { id: 7, model: 'sub18', subgrid: { rows: 2, perRow: 4, spacingX: 1, spacingZ: 1 }, elementX: [0, 1, 2] },
    { id: 8, name: 'Fill' },
  ],
}

let stored: Map<string, string>
let sync: SystemSync
beforeEach(() => {
  stored = new Map()
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => stored.set(key, text),
  })
  // Comes after the stub, because the saved state is read on creation.
  sync = createSystemSync()
})
const profileOf = (speakerId: number | string) => sync.getOutputForSpeaker(speakerId)?.processing

test('nothing is stored before the first change; a reload brings everything back', () => {
  expect(sync.getState()).toEqual({
    schemaVersion: 1,
    revision: 0,
    design: null,
    outputs: [],
    processingByOutput: {},
  })
  expect(stored.size).toBe(0)
  sync.importArrayDesign(design)
  sync.updateOutput('array3d:hall:1', { delayMs: 5 })
  expect(createSystemSync().getState()).toEqual(sync.getState())
  // One import and one update, each adding 1.
  expect(sync.getState().revision).toBe(2)
})

// Each text fails at another check: the parsing, the schema version, the type of `outputs`.
test.each([
  '{',
  '{"schemaVersion":2,"outputs":[],"processingByOutput":{}}',
  '{"schemaVersion":1,"outputs":{},"processingByOutput":{}}',
])('an unusable stored state counts as none: %s', text => {
  stored.set(KEY, text)
  expect(createSystemSync().getState().revision).toBe(0)
})

// The cabinets of a sub group are counted by `elementX`, so speaker 7 has 3 and not 2 × 4 = 8.
// Without `n` a speaker counts as 1.
test('an import gives every speaker its output', () => {
  const { outputs } = sync.importArrayDesign(design)
  expect(
    outputs.map(({ outputId, label, model, kind, cabinetCount }) => [
      outputId,
      label,
      model,
      kind,
      cabinetCount,
    ]),
  ).toEqual([
    ['array3d:hall:1', 'Main', 'la10', 'speaker', 12],
    ['array3d:hall:7', 'Grup 7', 'sub18', 'subgrid', 3],
    ['array3d:hall:8', 'Fill', '—', 'speaker', 1],
  ])
  expect(sync.importArrayDesign({})).toMatchObject({ revision: 2, outputs: [], design: { speakerIds: [] } })
})

test('a profile stays with its speaker in the same project and goes with the speaker', () => {
  sync.importArrayDesign(design)
  sync.updateOutput('array3d:hall:1', { gainDb: -6 })
  sync.importArrayDesign({ ...design, spk: [...design.spk, { id: 9 }] })
  // Ids are compared as text, so 9 is found as '9' too.
  expect([profileOf(1)?.gainDb, profileOf('9')?.gainDb]).toEqual([-6, 0])
  // An import keeps profiles of its own speakers only. Speaker 1 is missing here, so its -6 dB is
  // gone when it returns in the next import.
  sync.importArrayDesign({ ...design, spk: design.spk.slice(1) })
  sync.importArrayDesign(design)
  expect(profileOf(1)?.gainDb).toBe(0)
  sync.updateOutput('array3d:hall:1', { gainDb: -6 })
  // The project id is part of the output id, so the same speaker in another project starts from
  // the defaults.
  sync.importArrayDesign({ ...design, projectId: 'other' })
  expect(profileOf(1)?.gainDb).toBe(0)
})

// Nine odd entries precede 70 good ones, and the cut leaves 9 + 55. Of the nine, two survive: the
// first, whose text '100' becomes a number, and the one with gain null, which `Number` turns into
// 0. Checking before cutting would give 2 + 62 filters instead.
test('profiles from a file are cut to 64 filters, then checked', () => {
  const eq = [
    { ...filter, freq: '100', bypass: 1, extra: true },
    { ...filter, freq: 0 },
    { ...filter, freq: 24_000.1 },
    { ...filter, freq: 'low' },
    { ...filter, q: 0 },
    { ...filter, type: 'notch' },
    { ...filter, gainDb: undefined },
    { ...filter, gainDb: null },
    null,
    ...Array(70).fill(filter),
  ]
  sync.importArrayDesign(design, {
    1: { eq, delayMs: 'soon', gainDb: '-3', mute: 1, other: 5 },
    7: 'nonsense',
  })
  expect(profileOf(1)).toEqual({
    delayMs: 0,
    gainDb: -3,
    polarityInverted: false,
    mute: true,
    eq: [{ ...filter, bypass: true }, { ...filter, gainDb: 0 }, ...Array(64 - 9).fill(filter)],
  })
  expect(profileOf(7)).toEqual({ delayMs: 0, gainDb: 0, polarityInverted: false, mute: false, eq: [] })
})

test('every record handed out or taken in is a copy', () => {
  sync.importArrayDesign(design)
  const eq = [{ ...filter }]
  const results = [sync.setOutputEq('array3d:hall:1', eq), sync.getOutput('array3d:hall:1')?.processing]
  const state = sync.getState()
  eq[0].freq = 1
  // Changes the argument, both results and the state after the fact; the stored filter must show
  // none of it.
  for (const result of results) result?.eq?.push(filter)
  state.outputs.length = 0
  expect(profileOf(1)?.eq).toEqual([filter])
  // A null `eq` leaves the filters as they are, while an empty list removes them.
  expect(sync.updateOutput('array3d:hall:1', { eq: null as never }).eq).toEqual([filter])
  expect(sync.setOutputEq('array3d:hall:1', []).eq).toEqual([])
})

// The last two names exist on every plain object by inheritance, so a lookup without an
// own-property check would find something under them.
test.each(['array3d:hall:99', 'constructor', '__proto__'])('an unknown output is refused: %s', id => {
  const heard = vi.fn()
  sync.subscribe(heard)
  expect(() => sync.updateOutput(id, { mute: true })).toThrow('Output virtual tidak ditemukan.')
  expect([sync.getOutput(id), sync.getState().revision, heard.mock.calls.length]).toEqual([null, 0, 0])
})

test('a listener that throws stops neither the change nor the others', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const failure = new Error('no')
  const heard = vi.fn()
  sync.subscribe(() => {
    throw failure
  })
  const unsubscribe = sync.subscribe(heard)
  // Listeners are held in a set: the second subscription adds nothing, the function is called
  // once, and only the first unsubscribing returns true.
  sync.subscribe(heard)
  sync.importArrayDesign(design)
  expect(heard).toHaveBeenCalledExactlyOnceWith(sync.getState())
  expect(log).toHaveBeenCalledWith('SystemSync listener:', failure)
  expect(stored.has(KEY)).toBe(true)
  expect([unsubscribe(), unsubscribe()]).toEqual([true, false])
  log.mockRestore()
})

test('a window takes over what another one stores, and an undo brings back what was there', () => {
  let hear = (_event: object) => {}
  vi.stubGlobal('addEventListener', (_: string, listener: typeof hear) => {
    hear = listener
  })
  const here = createSystemSync()
  here.importArrayDesign(design)
  // Keeps the second store from replacing `hear`, which must stay the listener of `here`.
  vi.stubGlobal('addEventListener', undefined)
  createSystemSync().updateOutput('array3d:hall:8', { delayMs: 5 })
  const heard = vi.fn()
  here.subscribe(heard)
  hear({ key: KEY })
  const before = here.getState()
  expect(before.processingByOutput['array3d:hall:8'].delayMs).toBe(5)
  expect(heard).toHaveBeenCalledExactlyOnceWith(before)

  here.importArrayDesign({ projectId: 'other', spk: [] })
  here.putBack(before)
  // Undo restores the content but not the counter: the import of the other project adds 1 and
  // `putBack` another 1.
  expect(here.getState()).toEqual({ ...before, revision: before.revision + 2 })
  expect(createSystemSync().getState()).toEqual(here.getState())
})

test('full storage loses nothing of the running session, and is told once', () => {
  const alert = vi.fn()
  vi.stubGlobal('alert', alert)
  vi.stubGlobal('localStorage', {
    setItem() {
      throw new Error('full')
    },
  })
  sync.importArrayDesign(design)
  // The second change fails to save as well, yet it takes effect in memory and raises no further
  // alert.
  expect(sync.updateOutput('array3d:hall:8', { mute: true }).mute).toBe(true)
  expect(alert).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('Tidak tersimpan'))
})

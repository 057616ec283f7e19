/*
 * Connects the assistant's tools for the 3-D array and the sub designer to the operations of
 * `page.Array3D`. Tools that pass on their whole argument object find their operation in a table;
 * the sub tools unpack theirs into the parameters each operation expects. Every answer is turned
 * into JSON and goes through the same caveat about outdated results.
 */
import type { ARRAY_TOOLS } from '../../../contract/assistant/array-tools'
import type { SUB_TOOLS } from '../../../contract/assistant/sub-tools'
import { given } from '../../../core/given'
import { page, publish } from '../../shell/page'
import { staleInVenue, withCaveat } from '../state/caveats'
import type { Handlers } from './handler'

/** The tools that hand all their arguments to one operation of `Array3D`. */
const ARRAY3D_WRITE_TOOLS = {
  set_array_speaker: 'setSpeaker',
  set_array_element: 'setElement',
  add_array_speaker: 'addSpeaker',
  delete_array_speaker: 'deleteSpeaker',
  set_array_room: 'setRoom',
  set_array_audience: 'setAudience',
  set_array_mic: 'setMic',
  add_array_mic: 'addMic',
  delete_array_mic: 'deleteMic',
  set_array_coverage: 'setCoverage',
  import_array_polar: 'importPolar',
} as const
type WriteTool = keyof typeof ARRAY3D_WRITE_TOOLS

/** Absent on a machine without 3-D. */
function venue() {
  // Looked up anew at each call, because the page may gain its venue after this module has loaded.
  // The error text reaches the assistant in place of an answer.
  if (!page.Array3D) throw new Error('Array 3D belum siap (buka tab Array dulu)')
  return page.Array3D
}

/**
 * The operation is taken off the object and then called without it, so the operations in the table
 * must not rely on `this`. The type parameter ties the arguments to the one tool named.
 */
const writer = <Tool extends WriteTool>(tool: Tool) => venue()[ARRAY3D_WRITE_TOOLS[tool]]
/**
 * The staleness is read after the operation has run, as `answer` is already worked out by then;
 * the caveat thus describes the venue as the edit left it.
 */
const json = (answer: unknown) => withCaveat(JSON.stringify(answer), staleInVenue())

export const arrayHandlers: Handlers<keyof typeof ARRAY_TOOLS | keyof typeof SUB_TOOLS> = {
  get_array3d_state: () => json(venue().getState()),
  set_array_speaker: args => json(writer('set_array_speaker')(given(args))),
  set_array_element: args => json(writer('set_array_element')(given(args))),
  add_array_speaker: args => json(writer('add_array_speaker')(given(args))),
  delete_array_speaker: args => json(writer('delete_array_speaker')(given(args))),
  set_array_room: args => json(writer('set_array_room')(given(args))),
  set_array_audience: args => json(writer('set_array_audience')(given(args))),
  set_array_mic: args => json(writer('set_array_mic')(given(args))),
  add_array_mic: args => json(writer('add_array_mic')(given(args))),
  delete_array_mic: args => json(writer('delete_array_mic')(given(args))),
  set_array_coverage: args => json(writer('set_array_coverage')(given(args))),
  import_array_polar: args => json(writer('import_array_polar')(given(args))),

  get_sub_designer_state: () => json(venue().getSubDesignerState()),
  // Without a count one group is added. The result is wrapped in a record so that the answer names
  // what it holds.
  add_sub_group: ({ count }) => json({ created: venue().addSubGroup(count ?? 1) }),
  add_sub_cardioid_row: ({ groupName, spacingZ }) => json(venue().addSubCardioidRow(groupName, spacingZ)),
  duplicate_sub_group: ({ groupName, spacingZ, flipPolarity }) =>
    json(venue().duplicateSubGroup(groupName, spacingZ, flipPolarity)),
  set_subgrid_spacing: ({ groupName, spacingX, spacingZ }) =>
    json(venue().setSubgridSpacing(groupName, { spacingX, spacingZ })),
  run_group_auto_delay: ({ groupName, goal, anchor, tuneHz }) =>
    json(venue().runGroupAutoDelay(groupName, goal, anchor, tuneHz)),
  run_sub_composer_auto: ({ goal, anchor, tuneHz }) =>
    json(venue().subComposerAuto({ goal, anchor, tuneHz })),
  get_sub_composer_candidates: ({ anchor, tuneHz }) =>
    json(venue().subComposerCandidates({ anchor, tuneHz })),
  apply_sub_composer_spacing: ({ spacingM, axis }) =>
    json(venue().subComposerApplySpacing({ spacingM, axis })),
}

/**
 * The declaration below derives the page's type from this value, so a member added here is typed
 * there without further work.
 */
const published = publish({ ARRAY3D_WRITE_TOOLS })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

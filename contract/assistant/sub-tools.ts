/*
 * Describes to the assistant how it can read, build, space and time the venue's subwoofers. Each
 * entry joins a description to a record of arguments, and its wrapper settles whether a call
 * counts as a change: the two `nonMutating` ones run also while editing is forbidden. Arguments
 * that several tools take are declared once above the list, so their wording and limits stay
 * alike.
 */
import { choice, figure, figureUpTo, flag, needed, text } from './argument-kinds'
import { changingArray } from './array-tools'
import { nonMutating } from './tool'

const groupName = needed(text("The sub group's exact name from get_sub_designer_state."), '')

/**
 * Shares the unit and the limit of 100; what an omitted distance means differs from tool to tool,
 * so each description has to say it.
 */
const spacing = (description: string) => figureUpTo(100, 'meter', description)

/**
 * Kept apart from `pattern` because the ranking tries every goal itself and so takes none.
 */
const reference = {
  anchor: choice(['firstSub', 'top'], 'What the delays are aligned to: the first subwoofer, or the tops.'),
  tuneHz: figure('Hz at which a cardioid cancels deepest; left out, the whole band counts.'),
}

const pattern = {
  goal: choice(
    ['maxout', 'cardioid', 'cardioidArc', 'arcdelay', 'endfire'],
    'maxout (the default): most level in front. cardioid: quiet behind, needs two rows. arcdelay: wider and more even. cardioidArc: both. endfire: a narrow beam from cabinets in line.',
  ),
  ...reference,
}

/**
 * The keys are the tool names that `isToolName` accepts. `AI_TOOLS` spreads this list after the
 * others, so a key used there too would replace that tool.
 */
export const SUB_TOOLS = {
  get_sub_designer_state: nonMutating(
    "The venue's subwoofer groups and single subwoofers (m, ms), and how many are recommended.",
    {},
  ),
  add_sub_group: changingArray('Adds a group of subwoofers in one row under the tops, and tells its name.', {
    count: figure('Number of cabinets; 1 when left out.'),
  }),
  add_sub_cardioid_row: changingArray('Adds a row behind a sub group. Run run_group_auto_delay afterwards.', {
    groupName,
    spacingZ: spacing('m between all its rows; left out, it stays.'),
  }),
  duplicate_sub_group: changingArray('Puts an independent copy of a sub group behind it.', {
    groupName,
    spacingZ: spacing("m behind the group; left out, the group's row spacing."),
    flipPolarity: flag('The copy is inverted unless this is false.'),
  }),
  set_subgrid_spacing: changingArray("Sets the distances between a sub group's cabinets.", {
    groupName,
    spacingX: spacing('m side by side, above 0.'),
    spacingZ: spacing('m from row to row, above 0.'),
  }),
  run_group_auto_delay: changingArray('Computes and applies the delays and polarities of one sub group.', {
    groupName,
    ...pattern,
  }),
  run_sub_composer_auto: changingArray(
    'Computes and applies the delays and polarities of all subwoofers.',
    pattern,
  ),
  get_sub_composer_candidates: nonMutating(
    'Tries every delay pattern that the subwoofers can form and ranks them, best first. None is kept.',
    reference,
  ),
  apply_sub_composer_spacing: changingArray('Lines up the subwoofers that belong to no group.', {
    spacingM: needed(spacing('m between them, above 0.'), 0),
    axis: choice(['x', 'z'], 'x (the default) side by side, z one behind the other.'),
  }),
}

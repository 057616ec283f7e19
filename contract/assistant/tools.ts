import type * as v from 'valibot'
import { ARRAY_TOOLS } from './array-tools'
import { ELEMENT_TOOLS } from './element-tools'
import { FORM_TOOLS } from './form-tools'
import { GROUP_TOOLS } from './group-tools'
import { READING_TOOLS } from './reading-tools'
import { SUB_TOOLS } from './sub-tools'
import { nonMutating } from './tool'

/**
 * Everything the assistant can do. The server describes these to the provider, the window checks arguments against
 * them and must have a handler for each. The model knows nothing of a tool but what stands here.
 */
export const AI_TOOLS = {
  ...READING_TOOLS,
  ...FORM_TOOLS,
  ...ELEMENT_TOOLS,
  ...GROUP_TOOLS,
  ...ARRAY_TOOLS,
  ...SUB_TOOLS,
  undo_last_change: nonMutating(
    'Puts the cabinet project back to where it was before the newest changing tool call, one call per undo, 20 at most. Hand edits made since are lost with it. It does not reach the Array workspace: a call of an Array or sub tool uses up an undo step and stays in effect, and only the user can take it back there.',
    {},
  ),
}

export type ToolName = keyof typeof AI_TOOLS

/** A tool's arguments once they are checked. */
export type ArgumentsOf<Name extends ToolName> = v.InferOutput<(typeof AI_TOOLS)[Name]['parameters']>

export const isToolName = (name: string): name is ToolName => Object.hasOwn(AI_TOOLS, name)

/** Of these changes an undo of the cabinet project knows nothing. */
export const changesVenue = (name: string): boolean => isToolName(name) && AI_TOOLS[name].changes === 'venue'

/** A name that no tool answers to counts as changing. */
export const isNonMutatingAiTool = (name: string): boolean => isToolName(name) && !AI_TOOLS[name].changes

/** What it answers holds until the design changes. That an undo was done stays true. */
export const isReadingTool = (name: string): boolean =>
  isNonMutatingAiTool(name) && name !== 'undo_last_change'

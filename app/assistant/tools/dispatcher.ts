import { type ArgumentsOf, changesVenue, isToolName, type ToolName } from '../../../contract/assistant/tools'
import { page, publish } from '../../shell/page'
import { beginOwnChange } from '../state/read-groups'
import { restoreAiUndoSnapshot } from '../undo'
import { arrayHandlers } from './array-handlers'
import { checkedArguments } from './checked-arguments'
import { elementHandlers } from './element-handlers'
import { formHandlers } from './form-handlers'
import { groupHandlers } from './group-handlers'
import type { Handlers } from './handler'
import { readingHandlers } from './reading-handlers'

const HANDLERS: Handlers<ToolName> = {
  ...readingHandlers,
  ...formHandlers,
  ...elementHandlers,
  ...groupHandlers,
  ...arrayHandlers,
  async undo_last_change() {
    const endOwnChange = beginOwnChange()
    const text = await restoreAiUndoSnapshot()
    endOwnChange()
    return text
  },
}

const run = <Name extends ToolName>(name: Name, args: ArgumentsOf<Name>) => HANDLERS[name](args)

/**
 * Runs one tool on the live design. Only those that ask the server answer later. The undo snapshot and the user's
 * permission are the caller's matter.
 */
export function applyAiToolCall(name: string, args?: unknown): string | Promise<string> {
  if (!isToolName(name)) throw new Error(`tool tidak dikenal: ${name}`)
  const checked = checkedArguments(name, args)
  if (changesVenue(name)) page.Array3D?.beginEdit()
  const endOwnChange = beginOwnChange()
  const result = run(name, checked)
  // Before its simulation is through: what is edited meanwhile is the user's.
  endOwnChange()
  return result
}

const published = publish({ applyAiToolCall })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

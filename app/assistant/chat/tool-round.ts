import type { ChatMessage, ToolCall } from '../../../contract/assistant/chat'
import { changesVenue, isNonMutatingAiTool, isReadingTool } from '../../../contract/assistant/tools'
import { isMultiWayActive, isTicked } from '../../design/form-values'
import { schedDesignerRedraw, schedSim } from '../../design/simulation'
import { simulateChanges } from '../../multiway/simulation'
import type { ProjectFile } from '../../project/project-file'
import { messageOf } from '../../shell/message-of'
import { page } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { applyAiToolCall } from '../tools/dispatcher'
import { endAiUndoStep, isCabinetAsIn, pushAiUndoSnapshot } from '../undo'
import { chatHistory } from './history'
import { appendResults } from './pane'
import { asReading } from './sent-messages'

const SKIPPED = 'Skipped — user disabled AI design editing in Settings.'

/** Runs the calls of one reply in order, and answers each in the conversation. */
export async function runToolRound(calls: ToolCall[], ended: AbortSignal): Promise<void> {
  const mayEdit = !document.getElementById('settingsAiCanEdit') || isTicked('settingsAiCanEdit')
  const summary: string[] = []
  for (const call of calls) {
    const { name } = call.function
    const isNonMutating = isNonMutatingAiTool(name)
    // The venue answers with levels of the cabinet that hangs in it.
    if (isNonMutating || changesVenue(name)) await simulateChanges()
    if (ended.aborted) break
    const snapshot = !isNonMutating && mayEdit ? pushAiUndoSnapshot() : undefined
    const [sign, result] = isNonMutating || mayEdit ? await outcomeOf(call, snapshot) : ['⚠', SKIPPED]
    if (snapshot) endAiUndoStep(snapshot, name)
    if (ended.aborted) break
    if (name !== 'get_design_state') summary.push(`${sign} ${result}`)
    const answer: ChatMessage = { role: 'tool', tool_call_id: call.id, content: result }
    chatHistory.push(isReadingTool(name) ? asReading(answer) : answer)
  }
  if (summary.length && !ended.aborted) appendResults(summary)
  // Also when the turn was ended: what it has changed so far stays.
  if (!mayEdit) return
  if (!isMultiWayActive()) schedSim()
  schedDesignerRedraw()
}

/** `before` is the cabinet before a tool that may change it. */
async function outcomeOf(call: ToolCall, before?: ProjectFile): Promise<[sign: string, result: string]> {
  const args = argumentsOf(call)
  const venue = venueAsText()
  try {
    const result = await applyAiToolCall(call.function.name, args)
    if (TELLS_OF_FAILURE.test(result)) return ['⚠', result]
    const isIdle = before && !args.dryRun && isCabinetAsIn(before) && venue === venueAsText()
    return isIdle ? ['⚠', `${result}\n(Tidak ada yang berubah.)`] : ['✓', result]
  } catch (error) {
    return ['✗', `Error: ${messageOf(error)}`]
  }
}

/** Some tools answer with their failure instead of throwing it. */
const TELLS_OF_FAILURE = /^[^:(]* gagal\b|^Belum ada hasil/i

const venueAsText = () => JSON.stringify([page.Array3D?.getRawProject(), g('a3d-band'), g('a3d-mode')])

function argumentsOf(call: ToolCall): Record<string, unknown> {
  try {
    return JSON.parse(call.function.arguments ?? '') ?? {}
  } catch {
    return {}
  }
}

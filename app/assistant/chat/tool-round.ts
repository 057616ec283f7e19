import type { ToolCall } from '../../../contract/assistant/chat'
import { changesVenue, isNonMutatingAiTool } from '../../../contract/assistant/tools'
import { isTicked } from '../../design/form-values'
import { schedDesignerRedraw, schedSim } from '../../design/simulation'
import { isMultiWayActive } from '../../multiway/mode'
import { simulateChanges } from '../../multiway/simulation'
import { messageOf } from '../../shell/message-of'
import { page } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { applyAiToolCall } from '../tools/dispatcher'
import { projectSnapshot, pushAiUndoSnapshot } from '../undo'
import { chatHistory } from './history'
import { appendResults } from './pane'

const SKIPPED = 'Skipped — user disabled AI design editing in Settings.'

/** Runs the calls of one reply in order, and answers each in the conversation. */
export async function runToolRound(calls: ToolCall[], ended: AbortSignal): Promise<void> {
  const mayEdit = !document.getElementById('settingsAiCanEdit') || isTicked('settingsAiCanEdit')
  const summary: string[] = []
  for (const call of calls) {
    const { name } = call.function
    const isReading = isNonMutatingAiTool(name)
    // The venue answers with levels of the cabinet that hangs in it.
    if (isReading || changesVenue(name)) await simulateChanges()
    if (ended.aborted) break
    if (!isReading && mayEdit) pushAiUndoSnapshot(name)
    const [sign, result] = isReading || mayEdit ? await outcomeOf(call) : ['⚠', SKIPPED]
    if (ended.aborted) break
    if (name !== 'get_design_state') summary.push(`${sign} ${result}`)
    chatHistory.push({ role: 'tool', tool_call_id: call.id, content: result })
  }
  if (summary.length && !ended.aborted) appendResults(summary)
  // Also when the turn was ended: what it has changed so far stays.
  if (!mayEdit) return
  if (!isMultiWayActive()) schedSim()
  schedDesignerRedraw()
}

async function outcomeOf(call: ToolCall): Promise<[sign: string, result: string]> {
  const { name } = call.function
  const args = argumentsOf(call)
  const isToChange = !isNonMutatingAiTool(name) && !args.dryRun
  const before = isToChange ? designAsText() : undefined
  try {
    const result = await applyAiToolCall(name, args)
    if (TELLS_OF_FAILURE.test(result)) return ['⚠', result]
    const isIdle = before !== undefined && before === designAsText()
    return isIdle ? ['⚠', `${result}\n(Tidak ada yang berubah.)`] : ['✓', result]
  } catch (error) {
    return ['✗', `Error: ${messageOf(error)}`]
  }
}

/** Some tools answer with their failure instead of throwing it. */
const TELLS_OF_FAILURE = /^[^:(]* gagal\b|^Belum ada hasil/i

/** Cabinet and venue, for telling whether a tool has changed either; undefined if they can't be read. */
function designAsText(): string | undefined {
  try {
    const { meta, chatHistory, ...cabinet } = projectSnapshot()
    return JSON.stringify([cabinet, page.Array3D?.getRawProject(), g('a3d-band'), g('a3d-mode')])
  } catch {
    return undefined
  }
}

function argumentsOf(call: ToolCall): Record<string, unknown> {
  try {
    return JSON.parse(call.function.arguments ?? '') ?? {}
  } catch {
    return {}
  }
}

import type { ToolCall } from '../../../contract/assistant/chat'
import { isNonMutatingAiTool } from '../../../contract/assistant/tools'
import { refreshChamberVolumeState } from '../../chambers/chamber-state'
import { isTicked } from '../../design/form-values'
import { isSimulated, runSimulation, schedDesignerRedraw, schedSim } from '../../design/simulation'
import { isMultiWayActive } from '../../multiway/mode'
import { messageOf } from '../../shell/message-of'
import { applyAiToolCall } from '../tools/dispatcher'
import { pushAiUndoSnapshot } from '../undo'
import { chatHistory } from './history'
import { appendResults } from './pane'

const SKIPPED = 'Skipped — user disabled AI design editing in Settings.'

/** Lets the single driver's result catch up with the design, or the model would get the new volume with the old F3. */
export async function simulateChanges(): Promise<void> {
  if (isMultiWayActive()) return
  refreshChamberVolumeState()
  if (!isSimulated()) await runSimulation()
}

/** Runs the calls of one reply in order, and answers each in the conversation. */
export async function runToolRound(calls: ToolCall[], ended: AbortSignal): Promise<void> {
  const mayEdit = !document.getElementById('settingsAiCanEdit') || isTicked('settingsAiCanEdit')
  const summary: string[] = []
  for (const call of calls) {
    const { name } = call.function
    const isReading = isNonMutatingAiTool(name)
    if (isReading) await simulateChanges()
    if (ended.aborted) break
    if (!isReading && mayEdit) pushAiUndoSnapshot()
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
  try {
    return ['✓', await applyAiToolCall(call.function.name, argumentsOf(call))]
  } catch (error) {
    return ['✗', `Error: ${messageOf(error)}`]
  }
}

function argumentsOf(call: ToolCall): unknown {
  try {
    return JSON.parse(call.function.arguments ?? '')
  } catch {
    return {}
  }
}

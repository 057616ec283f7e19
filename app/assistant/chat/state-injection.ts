/*
 * Builds the system message that carries the present design into a turn, as two reading tools
 * report it. The turn pushes it right before the user's question, where `sentMessages` expects it
 * when it drops the snapshots of earlier questions.
 */
import type { ChatMessage } from '../../../contract/assistant/chat'
import { publish } from '../../shell/page'
import { applyAiToolCall } from '../tools/dispatcher'

const INSTRUCTION =
  'AUTO-INJECTED LIVE STATE SNAPSHOT (generated automatically, right now, by the app itself — not written or chosen by you). ' +
  'This is the ONLY authoritative source for current numbers in this turn. Every number you state about the current design (F3/F10/SPL/impedance/volume/warnings/chamber data/anything else) MUST come from the JSON below, not from your own memory of an earlier turn in this conversation, not computed/estimated, not a field name that does not literally appear below. If something the user is asking about is not present in this JSON, say so explicitly instead of filling it in. This snapshot is already fresher than anything you could get by calling get_design_state/get_designer_layout yourself right now — do not bother re-calling either of those two specific tools this turn just to "double check"; use this. (Other tools — simulate_whatif, calculate_max_spl, etc. — still need their own real call when relevant, this snapshot does not cover them.)'

/** The design as it is now, for the start of a turn. Where it can't be read the turn goes on without. */
export function buildFreshStateInjection(): ChatMessage | undefined {
  try {
    // The results go into the text without an await, so both tools have to answer synchronously: a
    // promise would read "[object Promise]".
    const results = ['get_design_state', 'get_designer_layout'].map(
      tool => `${tool}:\n${applyAiToolCall(tool, {})}`,
    )
    return { role: 'system', content: [INSTRUCTION, ...results].join('\n\n') }
  } catch {
    // One tool that throws costs the whole snapshot, even if the other has answered.
    return undefined
  }
}

const published = publish({ buildFreshStateInjection })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

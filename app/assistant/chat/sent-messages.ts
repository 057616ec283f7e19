import type { ChatMessage } from '../../../contract/assistant/chat'

/** Stands in the user's place, and belongs to the question before it. */
export const CONTINUE =
  '[SYSTEM: your previous reply was cut off by a length limit before you finished. Continue exactly from where you left off — do not repeat or re-plan steps you already completed or already called tools for.]'

const OUT_OF_DATE = 'out of date, call again'

/** What reading tools have answered. Their calls can't tell: an undo takes them away, and ids come more than once. */
const readings = new WeakSet<ChatMessage>()

export function asReading(message: ChatMessage): ChatMessage {
  readings.add(message)
  return message
}

/**
 * The conversation as the provider gets it. Each question brings a snapshot of the whole design, and a provider refuses
 * for good what has grown past its limit. So what was read for earlier questions stays behind; every call keeps an
 * answer, and what a tool has changed stays told.
 */
export function sentMessages(history: readonly ChatMessage[]): ChatMessage[] {
  const question = history.findLastIndex(({ role, content }) => role === 'user' && content !== CONTINUE)
  return history.flatMap((message, i) => {
    // A question's own snapshot stands right before it.
    if (message.role === 'system' && i < question - 1) return []
    return i < question && readings.has(message) ? { ...message, content: OUT_OF_DATE } : message
  })
}

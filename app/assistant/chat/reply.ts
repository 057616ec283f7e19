import {
  type ChatMessage,
  EVENT_PREFIX,
  type ReplyEvent,
  type ToolCall,
} from '../../../contract/assistant/chat'
import { messageOf } from '../../shell/message-of'
import { posting, reach, reasonIn } from '../../shell/server/design-server'
import { linesOf } from './lines-of'

/** What has arrived of a reply. It stays when the reply fails. */
export interface Reply {
  text: string
  calls?: ToolCall[]
  finishReason?: string
  failure?: string
}

/** Posts the conversation and reads the reply to its end. `onText` hears the whole text so far. */
export async function fetchReply(
  messages: ChatMessage[],
  onText: (text: string) => void,
  signal?: AbortSignal,
): Promise<Reply> {
  const reply: Reply = { text: '' }
  try {
    const response = await reach('/ai/chat', posting({ messages }, signal))
    if (!response.ok) throw new Error((await reasonIn(response)) || `HTTP ${response.status}`)
    for await (const line of linesOf(response.body)) {
      const event = eventIn(line)
      if (event?.error) throw new Error(event.error)
      if (event?.finish_reason) reply.finishReason = event.finish_reason
      const piece = event?.choices?.[0]?.delta?.content
      if (Array.isArray(event?.tool_calls)) reply.calls = event.tool_calls
      else if (piece) {
        reply.text += piece
        onText(reply.text)
      }
    }
  } catch (error) {
    reply.failure = messageOf(error)
  }
  return reply
}

function eventIn(line: string): ReplyEvent | undefined {
  try {
    return line.startsWith(EVENT_PREFIX) ? JSON.parse(line.slice(EVENT_PREFIX.length)) : undefined
  } catch {
    // "[DONE]" ends up here too.
    return undefined
  }
}

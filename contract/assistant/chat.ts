import * as v from 'valibot'
import { text } from '../plain-values'

/** Whatever else a provider has put on a call goes back to it unchanged. */
const ToolCall = v.looseObject(
  {
    id: text,
    /** `arguments` is JSON text. */
    function: v.looseObject({ name: text, arguments: v.optional(text) }, 'should be a record with a name'),
  },
  'should be a record of a tool call',
)

/** One entry of the conversation. A system message is a snapshot of the design, a tool message answers one call. */
const ChatMessage = v.object(
  {
    role: v.picklist(['system', 'user', 'assistant', 'tool'], 'should be system, user, assistant or tool'),
    content: v.nullable(v.string('should be a text or null')),
    tool_calls: v.optional(v.array(ToolCall, 'should be a list of tool calls')),
    tool_call_id: v.optional(text),
  },
  'should be a record of a message',
)

export const ChatRequest = v.object(
  {
    messages: v.pipe(
      v.array(ChatMessage, 'should be a list of messages'),
      v.minLength(1, 'should hold a message'),
    ),
  },
  'The request should be a record with messages.',
)

export type ToolCall = v.InferOutput<typeof ToolCall>
export type ChatMessage = v.InferOutput<typeof ChatMessage>

/** One line of the streamed reply, as JSON after `EVENT_PREFIX`. */
export interface ReplyEvent {
  /** The next piece of the text. */
  choices?: { delta?: { content?: string } }[]
  /** All calls of the reply at once. */
  tool_calls?: ToolCall[]
  /** "length" when the provider's limit cut the reply. */
  finish_reason?: string
  /** Why the reply broke off, as a text for the user. */
  error?: string
}

export const EVENT_PREFIX = 'data: '

export const textEvent = (content: string): ReplyEvent => ({ choices: [{ delta: { content } }] })

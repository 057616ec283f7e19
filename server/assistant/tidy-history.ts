import type { ChatMessage } from '../../contract/assistant/chat'

const UNANSWERED = 'Error: no result of this call was recorded. Read the state before you rely on it.'

/** Without it the model would see only the request that was undone, and carry it out again. */
const noteOf = ({ content }: ChatMessage): ChatMessage => ({
  role: 'user',
  content: `[SYSTEM: an undo has rewound this conversation together with the design, and the tool call with the following result is no longer shown. The requests above are dealt with: nothing is to be redone. Tell the user how things stand. The result: ${content ?? ''}]`,
})

/**
 * The conversation as providers accept it: no assistant message without content, and every call answered once,
 * directly behind the message that made it. The window's own is ragged after a failure or an undo.
 */
export function tidyHistory(messages: readonly ChatMessage[]): ChatMessage[] {
  return exchanges(messages).flatMap(({ opening, results }) => {
    const calls = (opening?.role === 'assistant' && opening.tool_calls) || []
    const answers = calls.map(({ id }): ChatMessage => {
      const at = results.findIndex(result => result.tool_call_id === id)
      const content = at < 0 ? UNANSWERED : (results.splice(at, 1)[0].content ?? '')
      return { role: 'tool', tool_call_id: id, content }
    })
    const said = opening && calls.length ? [opening] : textOf(opening)
    return [...said, ...answers, ...results.map(noteOf)]
  })
}

const textOf = (message?: ChatMessage): ChatMessage[] =>
  message?.content?.trim() ? [{ role: message.role, content: message.content }] : []

/** Each message with the tool messages that follow it. */
function exchanges(messages: readonly ChatMessage[]) {
  const all: { opening?: ChatMessage; results: ChatMessage[] }[] = [{ results: [] }]
  for (const message of messages) {
    if (message.role === 'tool') all[all.length - 1].results.push(message)
    else all.push({ opening: message, results: [] })
  }
  return all
}

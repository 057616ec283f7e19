import { tr } from '../shell/i18n/tr'
import { page } from '../shell/page'
import { type PlainTurn, plainTurns } from './plain-turns'

/** Turns of an opened project that the assistant hasn't taken over: its simulations still run, or there is none. */
let awaited: PlainTurn[] | undefined

/** The conversation that belongs to the open design. */
export const openConversation = (): PlainTurn[] => awaited ?? plainTurns(page.chatHistory ?? [])

/** Until `showConversation` the pane keeps the former project's chat, but a save already writes this one. */
export function awaitConversation(history: readonly unknown[]): void {
  awaited = plainTurns(history)
}

export function dropAwaitedConversation(): void {
  awaited = undefined
}

/** Puts the awaited turns into the assistant's history, whose list others hold, and into its pane. */
export function showConversation(): void {
  const { chatHistory, appendMsg } = page
  if (!chatHistory || !awaited) return
  const turns = awaited
  awaited = undefined
  chatHistory.splice(0, chatHistory.length, ...turns)
  document.getElementById('chatMsgs')?.replaceChildren()
  for (const { role, content } of turns) appendMsg?.(content, role === 'user' ? 'user' : 'ai')
  const note = turns.length
    ? tr('load_chat_history_restored').replace('{n}', String(turns.length))
    : tr('load_no_chat_history')
  appendMsg?.(note, 'ai')
}

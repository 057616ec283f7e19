import { simulateChanges } from '../../multiway/simulation'
import { dropAwaitedConversation } from '../../project/conversation'
import { getAiMaxRounds } from '../../shell/dialogs/ai-step-limit'
import { isEnglish } from '../../shell/i18n/tr'
import { publish } from '../../shell/page'
import { noteNextReply } from '../state/read-groups'
import { chatHistory } from './history'
import { onEnter, takeInput } from './input'
import { appendMsg, appendWaiting, replyRow } from './pane'
import { fetchReply, type Reply } from './reply'
import { CONTINUE, sentMessages } from './sent-messages'
import { buildFreshStateInjection } from './state-injection'
import { runToolRound } from './tool-round'

const stoppedAfterTools = (limit: number) =>
  `(Berhenti setelah ${limit} langkah otomatis — minta lanjutan kalau masih ada yang perlu diubah, atau naikkan batasnya di ⚙ Settings.)`
const stoppedAfterCut = (limit: number) =>
  isEnglish()
    ? `(Cut off by the limit of a reply's length, after ${limit} automatic steps — type "continue" or raise the limit in ⚙ Settings.)`
    : `(Terpotong oleh batas panjang respons, dan sudah mencapai ${limit} langkah otomatis — ketik "lanjut" atau naikkan batasnya di ⚙ Settings.)`

/** Aborts when the conversation is cleared or replaced by another project's. */
let conversation = new AbortController()
/** The newest turn, as long as it runs or waits. */
let lastTurn: Promise<void> | undefined

/** Sends the input as one turn. During another turn it waits: nothing may come between a call and its result. */
async function sendChat(): Promise<void> {
  const text = takeInput()
  if (!text) return
  const { signal } = conversation
  const turn = lastTurn ? runTurnAfter(lastTurn, text, signal) : runTurn(text, signal)
  lastTurn = turn
  try {
    await turn
  } finally {
    if (lastTurn === turn) lastTurn = undefined
  }
}

async function runTurnAfter(former: Promise<void>, text: string, ended: AbortSignal): Promise<void> {
  const waiting = appendWaiting(text)
  await Promise.allSettled([former])
  if (!ended.aborted) await simulateChanges()
  waiting.remove()
  if (!ended.aborted) await runTurn(text, ended)
}

async function runTurn(text: string, ended: AbortSignal): Promise<void> {
  const snapshot = buildFreshStateInjection()
  if (snapshot) chatHistory.push(snapshot)
  chatHistory.push({ role: 'user', content: text })
  appendMsg(text, 'user')
  await streamAI(0, ended)
}

/** Runs round `depth` of a turn and those that follow from it. Round 0 doesn't count against the limit. */
async function streamAI(depth = 0, ended = conversation.signal): Promise<void> {
  const { text, calls, finishReason } = await shownReply(ended)
  if (ended.aborted) return
  if (calls?.length) {
    chatHistory.push({ role: 'assistant', content: text || null, tool_calls: calls })
    await runToolRound(calls, ended)
    if (ended.aborted) return
  } else {
    chatHistory.push({ role: 'assistant', content: text })
    if (finishReason !== 'length') return
    chatHistory.push({ role: 'user', content: CONTINUE })
  }
  const limit = getAiMaxRounds()
  if (depth < limit) return streamAI(depth + 1, ended)
  appendMsg(calls?.length ? stoppedAfterTools(limit) : stoppedAfterCut(limit), 'ai')
}

async function shownReply(ended: AbortSignal): Promise<Reply> {
  const row = replyRow(ended)
  noteNextReply()
  const reply = await fetchReply(sentMessages(chatHistory), row.grow, ended)
  if (reply.failure !== undefined) row.finish(`⚠️ Connection error: ${reply.failure}`)
  else row.finish(reply.text || reply.calls ? reply.text : undefined)
  return reply
}

/** Ends the running turn and those that wait: the request is aborted, no further tool runs, nothing more is appended. */
export function endAiTurns(): void {
  conversation.abort()
  conversation = new AbortController()
  lastTurn = undefined
  document.getElementById('chatWaiting')?.replaceChildren()
  // An undo that still waits for its simulation would bring the conversation back.
  dropAwaitedConversation()
}

onEnter(sendChat)

const published = publish({ sendChat, streamAI, endAiTurns })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

import { EventSourceParserStream } from 'eventsource-parser/stream'
import { type ChatMessage, type ReplyEvent, textEvent } from '../../contract/assistant/chat'
import { Refusal } from '../refusal'
import type { AiProvider } from '../settings'
import { type CallPiece, hasWholeArguments, joinedCalls } from './call-pieces'
import { answeredFailure, FAILURES, failure } from './provider-failure'
import { SYSTEM_PROMPT } from './system-prompt'
import { tidyHistory } from './tidy-history'
import { PROVIDER_TOOLS } from './tool-schemas'

/** The provider's reply to a conversation. Whatever goes wrong is thrown as a `Refusal`. */
export async function* providerReply(
  provider: AiProvider,
  key: string,
  messages: ChatMessage[],
  windowLeft: AbortSignal,
): AsyncGenerator<ReplyEvent> {
  const silence = new AbortController()
  const watch = setTimeout(() => silence.abort(), provider.silenceMs)
  try {
    const { body } = await ask(provider, key, messages, AbortSignal.any([windowLeft, silence.signal]))
    const pieces: CallPiece[] = []
    for await (const chunk of chunksIn(body)) {
      watch.refresh()
      const { delta, finish_reason } = chunk.choices?.[0] ?? {}
      if (delta?.content) yield textEvent(delta.content)
      pieces.push(...(delta?.tool_calls ?? []))
      if (!finish_reason) continue
      yield lastEvent(finish_reason, pieces)
      return
    }
    throw failure(FAILURES.broken)
  } catch (error) {
    if (silence.signal.aborted) throw failure(FAILURES.silent)
    // Any other error must go no further, not even to the log: it may quote the key.
    throw error instanceof Refusal ? error : failure(FAILURES.broken)
  } finally {
    clearTimeout(watch)
  }
}

async function ask(
  { url, model, reasons }: AiProvider,
  key: string,
  messages: ChatMessage[],
  signal: AbortSignal,
): Promise<Response> {
  // No header can carry it, and Node's complaint would quote it.
  if (/[^!-~]/.test(key)) throw failure(FAILURES.wrongKey)
  const request = {
    model,
    stream: true,
    messages: [{ role: 'system', content: SYSTEM_PROMPT }, ...tidyHistory(messages)],
    tools: PROVIDER_TOOLS,
    // No part of the protocol: other providers refuse it.
    ...(reasons && { thinking: { type: 'disabled' } }),
  }
  const response = await fetch(`${url.replace(/\/$/, '')}/chat/completions`, {
    method: 'POST',
    headers: { authorization: `Bearer ${key}`, 'content-type': 'application/json' },
    body: JSON.stringify(request),
    signal,
  }).catch(() => {
    throw failure(FAILURES.noConnection)
  })
  if (!response.ok) throw await answeredFailure(response, key)
  return response
}

/** One event of the provider's stream. */
interface Chunk {
  choices?: { delta?: { content?: string | null; tool_calls?: CallPiece[] }; finish_reason?: string | null }[]
}

async function* chunksIn(body: Response['body']): AsyncGenerator<Chunk> {
  const events = body!.pipeThrough(new TextDecoderStream()).pipeThrough(new EventSourceParserStream())
  for await (const { data } of events) {
    if (data === '[DONE]') return
    yield JSON.parse(data)
  }
}

/** A call whose arguments were cut would run with its defaults. */
function lastEvent(reason: string, pieces: CallPiece[]): ReplyEvent {
  if (!['stop', 'tool_calls', 'length'].includes(reason)) throw failure(FAILURES.broken)
  const calls = joinedCalls(pieces).filter(call => reason !== 'length' || hasWholeArguments(call))
  return { finish_reason: reason, ...(calls.length > 0 && { tool_calls: calls }) }
}

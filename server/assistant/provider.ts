import OpenAI from 'openai'
import type {
  ChatCompletionChunk,
  ChatCompletionCreateParamsStreaming,
} from 'openai/resources/chat/completions'
import { type ChatMessage, type ReplyEvent, textEvent } from '../../contract/assistant/chat'
import { linesOf } from '../../core/lines-of'
import type { AiProvider } from '../settings'
import { type CallPiece, hasWholeArguments, joinedCalls } from './call-pieces'
import { FAILURES, failure, providerFailure } from './provider-failure'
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
    throw silence.signal.aborted ? failure(FAILURES.silent) : providerFailure(error, key)
  } finally {
    clearTimeout(watch)
  }
}

function ask({ url, model, reasons }: AiProvider, key: string, messages: ChatMessage[], signal: AbortSignal) {
  // No header can carry it, and Node's complaint would quote it.
  if (/[^!-~]/.test(key)) throw failure(FAILURES.wrongKey)
  // In place of the client's own, to which it adds what it finds in the environment for another provider.
  const headers = { authorization: `Bearer ${key}`, 'content-type': 'application/json' }
  const client = new OpenAI({
    baseURL: url,
    apiKey: key,
    fetch: (address, init) => fetch(address, { ...init, headers }),
    maxRetries: 0,
    logLevel: 'off',
  })
  const request = {
    model,
    stream: true,
    messages: [{ role: 'system', content: SYSTEM_PROMPT }, ...tidyHistory(messages)],
    tools: PROVIDER_TOOLS,
    // No part of the protocol: other providers refuse it.
    ...(reasons && { thinking: { type: 'disabled' } }),
  }
  return client.chat.completions
    .create(request as ChatCompletionCreateParamsStreaming, { signal })
    .asResponse()
}

/** The client would write an event that it can't read to the log, and with it a key that the provider quotes. */
async function* chunksIn(body: Response['body']): AsyncGenerator<ChatCompletionChunk> {
  for await (const line of linesOf(body)) {
    const [, data] = /^data:(.*)/.exec(line) ?? []
    if (data?.trim() === '[DONE]') return
    if (data) yield JSON.parse(data)
  }
}

/** A call whose arguments were cut would run with its defaults. */
function lastEvent(reason: string, pieces: CallPiece[]): ReplyEvent {
  if (!['stop', 'tool_calls', 'length'].includes(reason)) throw failure(FAILURES.broken)
  const calls = joinedCalls(pieces).filter(call => reason !== 'length' || hasWholeArguments(call))
  return { finish_reason: reason, ...(calls.length > 0 && { tool_calls: calls }) }
}

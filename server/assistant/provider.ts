import OpenAI from 'openai'
import type { ChatCompletionCreateParamsStreaming } from 'openai/resources/chat/completions'
import { type ChatMessage, type ReplyEvent, textEvent } from '../../contract/assistant/chat'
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
    const chunks = await ask(provider, key, messages, AbortSignal.any([windowLeft, silence.signal]))
    const pieces: CallPiece[] = []
    for await (const chunk of chunks) {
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

function ask({ url, model }: AiProvider, key: string, messages: ChatMessage[], signal: AbortSignal) {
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
    // Otherwise the provider demands its reasoning back with every tool call.
    thinking: { type: 'disabled' },
  }
  return client.chat.completions.create(request as ChatCompletionCreateParamsStreaming, { signal })
}

/** A call whose arguments were cut would run with its defaults. */
function lastEvent(reason: string, pieces: CallPiece[]): ReplyEvent {
  if (!['stop', 'tool_calls', 'length'].includes(reason)) throw failure(FAILURES.broken)
  const calls = joinedCalls(pieces).filter(call => reason !== 'length' || hasWholeArguments(call))
  return { finish_reason: reason, ...(calls.length > 0 && { tool_calls: calls }) }
}

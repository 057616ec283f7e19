/*
 * Streams the answer to a posted chat as server-sent events. One of two generators, picked by
 * whether a key could be read, yields the events; from there on both are handled alike. The
 * handler pulls the first event itself, and `lines` turns it and the rest into text.
 */
import { Readable } from 'node:stream'
import type { FastifyInstance } from 'fastify'
import { ChatRequest, EVENT_PREFIX, type ReplyEvent } from '../../contract/assistant/chat'
import type { AiKey } from '../ai-key'
import { checked } from '../refusal'
import type { AiProvider } from '../settings'
import { offlineReply } from './offline/offline-reply'
import { providerReply } from './provider'

/** Relays the chat to the provider. Without a key the local knowledge base answers. */
export function assistantRoutes(
  app: FastifyInstance,
  aiKey: Pick<AiKey, 'read'>,
  provider: AiProvider,
): void {
  app.post('/api/ai/chat', async (request, reply) => {
    const { messages } = checked(ChatRequest, request.body)
    const windowLeft = new AbortController()
    // Ends the provider's request when the window goes away in the middle of a reply.
    reply.raw.once('close', () => windowLeft.abort())
    const key = await aiKey.read()
    const events = key ? providerReply(provider, key, messages, windowLeft.signal) : offlineReply(messages)
    // Up to the first event a failure can still have a status.
    const first = await events.next()
    reply.type('text/event-stream; charset=utf-8').header('cache-control', 'no-store')
    return reply.send(Readable.from(lines(first.value, events)))
  })
}

const line = (event: ReplyEvent) => `${EVENT_PREFIX}${JSON.stringify(event)}\n\n`

async function* lines(first: ReplyEvent, rest: AsyncIterable<ReplyEvent>): AsyncGenerator<string> {
  yield line(first)
  try {
    for await (const event of rest) yield line(event)
  } catch (refusal) {
    // The headers are out by now, so a failure after the first event can only travel as an event
    // of its own; `[DONE]` still follows it.
    yield line({ error: (refusal as Error).message })
  }
  yield `${EVENT_PREFIX}[DONE]\n\n`
}

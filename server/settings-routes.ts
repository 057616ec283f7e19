/*
 * Answers the window's questions about version and settings, and passes a new or withdrawn key to
 * the same `AiKey` that the assistant's routes are given.
 */
import type { FastifyInstance } from 'fastify'
import * as v from 'valibot'
import { text } from '../contract/plain-values'
import { version } from '../package.json'
import type { AiKey } from './ai-key'
import { checked } from './refusal'
import type { Settings } from './settings'

/**
 * Trimming comes before the length check, so "  abc123  " counts as 6 characters and is refused.
 * The trimmed key is what gets stored.
 */
const ApiKeyRequest = v.object(
  { apiKey: v.pipe(text, v.trim(), v.minLength(8, 'API key terlalu pendek')) },
  'The request should be a record with apiKey.',
)

/** Version, settings and the AI provider's key. The key goes in and never comes out. */
export function settingsRoutes(
  app: FastifyInstance,
  aiKey: AiKey,
  { releaseService, aiKeyConsole }: Pick<Settings, 'releaseService' | 'aiKeyConsole'>,
): void {
  app.get('/api/app-version', async (_request, reply) => {
    reply.header('cache-control', 'no-store')
    return { version }
  })
  app.get('/api/settings', async () => ({
    deepseekConfigured: (await aiKey.read()) !== undefined,
    releaseService,
    aiKeyConsole,
  }))
  app.post('/api/settings/api-key', async request => {
    // A bad body throws before `store` is called, so the key kept so far stays.
    await aiKey.store(checked(ApiKeyRequest, request.body).apiKey)
    return { success: true }
  })
  app.delete('/api/settings/api-key', async () => {
    await aiKey.forget()
    return { success: true }
  })
}

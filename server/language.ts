import { AsyncLocalStorage } from 'node:async_hooks'
import type { FastifyInstance } from 'fastify'

/** The language of the window whose request is being answered. */
const asked = new AsyncLocalStorage<'id' | 'en'>()

export function answerInLanguage(app: FastifyInstance): void {
  app.addHook('preHandler', ({ headers }, _reply, done) => {
    asked.run(headers['accept-language']?.startsWith('id') ? 'id' : 'en', done)
  })
}

export interface Wording {
  id: string
  en: string
}

/** A text for the user, in the language of the window that asks; English outside of a request. */
export const inLanguage = (text: Wording): string => text[asked.getStore() ?? 'en']

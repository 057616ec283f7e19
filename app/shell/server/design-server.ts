import { isEnglish } from '../i18n/tr'
import { publish } from '../page'
import { noteServerAway, retryAfterOutage } from './outage'

/** Base path of every request to the design server. */
const API = '/api'

/** A reply that says whether it succeeded; `error` is a text for the user. */
export interface Reply {
  success: boolean
  error?: string
}

/**
 * Every request goes through here: it names the language for the reply's sentences, and tells whether the server is
 * there. Rejects without an answer.
 */
export async function reach(path: string, request?: RequestInit): Promise<Response> {
  const headers = new Headers(request?.headers)
  headers.set('accept-language', isEnglish() ? 'en' : 'id')
  try {
    const response = await fetch(API + path, { ...request, headers })
    noteServerAway(false)
    return response
  } catch (error) {
    if (!request?.signal?.aborted) noteServerAway(true)
    throw error
  }
}

/** Finds out whether the server is there, with its smallest request. */
export async function checkServer(): Promise<void> {
  await ask('/app-version', { cache: 'no-store' }).catch(() => {})
}

/** For code that was fetched on demand and didn't come. The browser doesn't say whether the server was the reason. */
export async function noteFailedLoad(retry?: () => unknown): Promise<void> {
  await checkServer()
  if (retry) retryAfterOutage(retry)
}

/** Asks the design server and reads the reply's record, whatever its status. Rejects without an answer or a record. */
export async function ask<T>(path: string, request?: RequestInit): Promise<T> {
  return (await reach(path, request)).json()
}

/** The request that posts a record. */
export const posting = (record: unknown, signal?: AbortSignal): RequestInit => ({
  method: 'POST',
  headers: { 'content-type': 'application/json' },
  body: JSON.stringify(record),
  signal,
})

/** Posts a record and reads the reply's record, as `ask` does. */
export function post<T>(path: string, record: unknown, signal?: AbortSignal): Promise<T> {
  return ask(path, posting(record, signal))
}

/** The reason that a refused request was given, if its reply holds one. */
export async function reasonIn(response: Response): Promise<string | undefined> {
  return (await response.json().catch(() => undefined))?.error
}

const published = publish({ API })
declare module '../page' {
  interface Page extends MembersOf<typeof published> {}
}

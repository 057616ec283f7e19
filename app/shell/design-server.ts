import { publish } from './page'

/** Base path of every request to the design server. */
export const API = '/api'

/** A reply that says whether it succeeded; `error` is a text for the user. */
export interface Reply {
  success: boolean
  error?: string
}

/** Asks the design server and reads the reply's record, whatever its status. Rejects without an answer or a record. */
export async function ask<T>(path: string, request?: RequestInit): Promise<T> {
  return (await fetch(API + path, request)).json()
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
export async function refusalOf(response: Response): Promise<string | undefined> {
  return (await response.json().catch(() => undefined))?.error
}

const published = publish({ API })
type Published = typeof published
declare module './page' {
  interface Page extends Published {}
}

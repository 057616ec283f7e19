import { isRecord } from '../../../core/is-record'

/** A stored text, or null when there is none or storage can't be read. */
export function readStored(key: string): string | null {
  try {
    return localStorage.getItem(key)
  } catch {
    return null
  }
}

/** A stored JSON object. Whatever else is stored there counts as an empty one. */
export function readStoredRecord(key: string): Record<string, unknown> {
  try {
    const stored: unknown = JSON.parse(readStored(key) ?? '{}')
    return isRecord(stored) ? stored : {}
  } catch {
    return {}
  }
}

/** Stores a text, and tells whether it will be there at the next load: storage may be full or forbidden. */
export function store(key: string, text: string): boolean {
  try {
    localStorage.setItem(key, text)
    return true
  } catch {
    return false
  }
}

/**
 * Calls `take` with what another window of the same browser has just stored under a key. Whoever reads a key once and
 * stores it whole needs this: the next write would bring back what was there before.
 */
export function onStoredElsewhere(key: string, take: (text: string | null) => void): void {
  globalThis.addEventListener?.('storage', event => {
    if (event.key === key) take(readStored(key))
  })
}

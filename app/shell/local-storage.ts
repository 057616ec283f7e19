import { isRecord } from '../../core/is-record'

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

/** Stores a text. Storage that is full or forbidden forgets it at the next load, nothing worse. */
export function store(key: string, text: string): void {
  try {
    localStorage.setItem(key, text)
  } catch {
    // The choice still holds for this page.
  }
}

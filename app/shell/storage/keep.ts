import { tr } from '../i18n/tr'
import { store } from './local-storage'

/** Keys whose latest text isn't stored, and whose user knows it. */
const told = new Set<string>()

/** Stores what a person made, and tells when that fails: it will be gone at the next load. */
export function keep(key: string, text: string): void {
  if (store(key, text)) told.delete(key)
  else if (!told.has(key)) {
    told.add(key)
    globalThis.alert?.(tr('storage_full'))
  }
}

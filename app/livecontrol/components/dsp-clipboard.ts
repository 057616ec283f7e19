import { type Listener, Listeners } from '../listeners'

interface DspClipboardEntry {
  /** The family of the settings, such as "eq": an editor takes only its own. */
  kind: string
  settings: unknown
  source: string
  /** ms since 1970 */
  copiedAt: number
}

/** Held as JSON, so that every reader gets a copy of its own. */
let slot = 'null'
const listeners = new Listeners<DspClipboardEntry>()

export function writeDspClipboard(kind: string, settings: unknown, source: string): DspClipboardEntry {
  slot = JSON.stringify({ kind, settings, source, copiedAt: Date.now() })
  for (const listener of listeners) listener(JSON.parse(slot))
  return JSON.parse(slot)
}

/** Without a kind, whatever the clipboard holds. */
export function readDspClipboard(kind?: string): DspClipboardEntry | null {
  const entry: DspClipboardEntry | null = JSON.parse(slot)
  return !kind || entry?.kind === kind ? entry : null
}

export const subscribeDspClipboard = (listener: Listener<DspClipboardEntry>) => listeners.subscribe(listener)

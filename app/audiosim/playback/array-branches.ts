import { clamp } from '../../../core/numbers'
import { magnitudeOfDb } from '../../../core/signal/decibels'

/** What one of the Array's cabinets is at the listener's place. */
interface HeardSource {
  speaker: string
  dB: number
  delayMs?: number
  polarityInverted?: boolean
}

export const LONGEST_DELAY_S = 1

/** One delay and one gain per source; the loudest plays at unity. */
export function arrayBranches(sources: readonly HeardSource[]) {
  const loudest = Math.max(...sources.map(({ dB }) => dB))
  return sources.map(({ dB, delayMs = 0, polarityInverted }) => ({
    delayTime: clamp(delayMs / 1000, 0, LONGEST_DELAY_S),
    gain: (polarityInverted ? -1 : 1) * magnitudeOfDb(dB - loudest),
  }))
}

export function arrayNotice(sources: readonly HeardSource[]): string {
  const latest = Math.max(...sources.map(({ delayMs }) => delayMs ?? 0))
  const speakers = new Set(sources.map(({ speaker }) => speaker)).size
  return `▶ Array 3D: ${sources.length} elemen digabung (delay ${latest.toFixed(1)}ms, ${speakers} speaker)`
}

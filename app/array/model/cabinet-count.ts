import type { ArraySpeaker } from './array-project'

/** A joint that nothing else suggests an angle for, degrees. */
const FIRST_SPLAY = 2

/** Gives a flown array so many cabinets, at least one. New joints open like the last one before them. */
export function setCabinetCount(speaker: ArraySpeaker, count: number): void {
  const n = Math.max(1, Math.round(count) || 1)
  const splays = speaker.splays ?? []
  const next = splays.at(-1) || FIRST_SPLAY
  speaker.splays = Array.from({ length: n - 1 }, (_, i) => (i < splays.length ? splays[i] : next))
  speaker.n = n
}

import { rounded } from '../../../core/numbers'
import { type ArraySpeaker, isSubGroup } from './array-project'
import { groupDelayOffset, groupDelayShift, setGroupDelayOffset } from './subwoofers/sub-group-delay'

// A sub group sounds by its cabinets' delays, not by its own.

/** The delay of a whole speaker, ms. */
export const delayOf = (speaker: ArraySpeaker): number =>
  isSubGroup(speaker) ? groupDelayOffset(speaker) : speaker.delay || 0

/** Gives a whole speaker this delay in place of the present one. */
export function setDelay(speaker: ArraySpeaker, ms: number): void {
  if (isSubGroup(speaker)) setGroupDelayOffset(speaker, ms)
  else speaker.delay = ms
}

/** Delays a whole speaker by `ms` more. */
export function delayBy(speaker: ArraySpeaker, ms: number): void {
  if (isSubGroup(speaker)) groupDelayShift(speaker, ms)
  else speaker.delay = rounded(delayOf(speaker) + ms, 2)
}

/**
 * Delays speakers by one common amount, so that their differences stay. It ends where the first of them reaches 0 ms;
 * returns what it came to, ms.
 */
export function delayTogether(speakers: readonly ArraySpeaker[], ms: number): number {
  const earliest = Math.min(...speakers.map(delayOf))
  const shift = Math.max(ms, Math.min(0, -earliest))
  for (const speaker of speakers) delayBy(speaker, shift)
  return shift
}

import { rounded } from '../../../core/numbers'
import { type ArraySpeaker, isSubGroup } from './array-project'
import { groupDelayOffset, groupDelayShift } from './subwoofers/sub-group-delay'

/** A sub group sounds by its cabinets' delays, not by its own. */
const earliestOf = (speaker: ArraySpeaker) =>
  isSubGroup(speaker) ? groupDelayOffset(speaker) : speaker.delay

/**
 * Delays speakers by one common amount, so that their differences stay. It ends where the first of them reaches 0 ms;
 * returns what it came to, ms.
 */
export function delayTogether(speakers: readonly ArraySpeaker[], ms: number): number {
  const earliest = Math.min(...speakers.map(earliestOf))
  const shift = Math.max(ms, Math.min(0, -earliest))
  for (const speaker of speakers) {
    if (isSubGroup(speaker)) groupDelayShift(speaker, shift)
    else speaker.delay = rounded(speaker.delay + shift, 2)
  }
  return shift
}

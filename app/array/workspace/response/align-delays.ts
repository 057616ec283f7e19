import { rounded } from '../../../../core/numbers'
import { type ArraySpeaker, isSubGroup } from '../../model/array-project'
import type { AcousticScene } from '../../model/prediction/acoustic-scene'
import { earliestArrivalAt, elementsOf } from '../../model/prediction/elements'
import { delayBy, delayOf } from '../../model/speaker-delay'
import type { Vector } from '../../model/vectors'

/**
 * Delays the speakers so that they all reach a point together; the one that comes last on its own gets no delay. Each
 * remembers its share, so another alignment replaces it and leaves the delays that were set by hand. Returns false
 * when no speaker sounds.
 */
export function alignDelays(speakers: readonly ArraySpeaker[], scene: AcousticScene, point: Vector): boolean {
  const arrivals = speakers.flatMap(speaker => {
    const first = earliestArrivalAt(elementsOf(speaker, scene), point)
    if (!first) return []
    const share = presentShare(speaker)
    return [{ speaker, share, naturalMs: first.arrivalMs - share }]
  })
  const latest = Math.max(...arrivals.map(({ naturalMs }) => naturalMs))
  for (const { speaker, share, naturalMs } of arrivals) {
    const newShare = rounded(latest - naturalMs, 2)
    delayBy(speaker, newShare - share)
    markersOf(speaker)._micAlignMs = newShare
  }
  return arrivals.length > 0
}

const markersOf = (speaker: ArraySpeaker) => (isSubGroup(speaker) ? speaker.subgrid : speaker)

/** A delay that was shortened since the last alignment holds no more of it than is left. */
const presentShare = (speaker: ArraySpeaker) =>
  Math.max(0, Math.min(markersOf(speaker)._micAlignMs ?? 0, delayOf(speaker)))

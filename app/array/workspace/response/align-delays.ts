import { D2R } from '../../../../core/geometry/angles'
import { rounded } from '../../../../core/numbers'
import type { ArraySpeaker } from '../../model/array-project'
import type { AcousticScene } from '../../model/prediction/acoustic-scene'
import { earliestArrivalAt, elementsOf } from '../../model/prediction/elements'
import { delayOf, delayTogether } from '../../model/speaker-delay'
import {
  alignedMs,
  arrivalOfPattern,
  delayPattern,
  listenerOf,
  noteAlignment,
  patternsOf,
} from '../../model/subwoofers/sub-alignment'
import { eachCabinet } from '../../model/subwoofers/sub-speakers'
import { strongestNear } from '../../model/subwoofers/top-alignment'
import type { Vector } from '../../model/vectors'

/** What is delayed as one. */
interface Source {
  /** A single one, or the subwoofers of a pattern, muted ones too. */
  speakers: ArraySpeaker[]
  isPattern: boolean
  /** When it arrives without what alignments have given it, ms. */
  naturalMs: number
  /** What they have given it, ms. */
  shareMs: number
}

/**
 * Delays the speakers so that they all reach a point together; the one that comes last on its own gets no delay. Each
 * remembers its share, so another alignment replaces it and leaves the delays that were set by hand. Those that stand
 * beyond the point and play away from it stay in time with the TOP speakers before them. Returns false when no speaker
 * sounds.
 */
export function alignDelays(speakers: readonly ArraySpeaker[], scene: AcousticScene, point: Vector): boolean {
  const sources = sourcesOf(speakers, scene, point)
  const reaching = sources.filter(source => !playsAway(source, scene, point))
  const aligned = reaching.length ? reaching : sources
  const latest = Math.max(...aligned.map(({ naturalMs }) => naturalMs))
  const wanted = new Map(aligned.map(source => [source, rounded(latest - source.naturalMs, 2)]))

  const tops = aligned.filter(({ isPattern }) => !isPattern)
  for (const source of sources.filter(source => !wanted.has(source))) {
    const lead = strongestNear(
      source.speakers,
      tops.map(({ speakers: [top] }) => top),
      scene,
    )
    const followed = tops.find(({ speakers: [top] }) => top === lead)
    if (followed) delayAlong(source, wanted.get(followed)! - followed.shareMs)
  }
  for (const [{ speakers, isPattern, shareMs }, ms] of wanted) {
    if (isPattern) delayPattern(speakers, ms)
    else {
      const [speaker] = speakers
      speaker.delay = rounded(speaker.delay - shareMs + ms, 2)
      noteAlignment(speaker, ms)
    }
  }
  return sources.length > 0
}

function sourcesOf(speakers: readonly ArraySpeaker[], scene: AcousticScene, point: Vector): Source[] {
  const patterns = patternsOf(scene).filter(pattern => pattern.some(speaker => speakers.includes(speaker)))
  const inPattern = new Set(patterns.flat())
  const singles = speakers.filter(speaker => !inPattern.has(speaker))
  return [
    ...singles.flatMap(speaker => {
      const first = earliestArrivalAt(elementsOf(speaker, scene), point)
      if (!first) return []
      // A delay that was shortened since the last alignment holds no more of it than is left.
      const shareMs = Math.max(0, Math.min(alignedMs(speaker) ?? 0, delayOf(speaker)))
      return [{ speakers: [speaker], isPattern: false, naturalMs: first.arrivalMs - shareMs, shareMs }]
    }),
    ...patterns.flatMap(pattern => {
      const first = arrivalOfPattern(pattern, scene, point)
      return first ? [{ speakers: pattern, isPattern: true, naturalMs: first.arrivalMs, shareMs: 0 }] : []
    }),
  ]
}

/** Stands beyond the point, seen from the stage, and has it behind itself. Subwoofers face the seats that they play to. */
function playsAway({ speakers, isPattern }: Source, scene: AcousticScene, [px, , pz]: Vector): boolean {
  const [{ x, z, az }] = speakers
  const [lx, , lz] = listenerOf(eachCabinet(speakers, scene.models), scene)
  const [faceX, faceZ] = isPattern ? [lx - x, lz - z] : [Math.sin(az * D2R), Math.cos(az * D2R)]
  return z > pz && (px - x) * faceX + (pz - z) * faceZ < 0
}

/** As much more or less for all of them, as far as none goes below 0 ms. Subwoofers that nobody aligned don't count as aligned. */
function delayAlong({ speakers, isPattern }: Source, ms: number): void {
  const shift = delayTogether(speakers, ms)
  for (const speaker of speakers) {
    const before = alignedMs(speaker) ?? (isPattern ? undefined : 0)
    if (before !== undefined) noteAlignment(speaker, before + shift)
  }
}

import { D2R } from '../../../core/geometry/angles'
import { clamp, rounded } from '../../../core/numbers'
import { type ArraySpeaker, earAt } from './array-project'
import type { AcousticScene } from './prediction/acoustic-scene'
import { earliestArrivalAt, elementsOf } from './prediction/elements'
import { bandFreqs, predict } from './prediction/prediction'
import { delayOf, delayTogether } from './speaker-delay'
import {
  alignedMs,
  arrivalOf,
  arrivalOfPattern,
  delayPattern,
  listenerOf,
  noteAlignment,
  patternsOf,
} from './subwoofers/sub-alignment'
import { eachCabinet } from './subwoofers/sub-speakers'
import { AIMED_WITHIN, type Aim, offAxis, strongestNear } from './subwoofers/top-alignment'
import type { Vector } from './vectors'

/** What is heard before or after the mains by more needs another delay, ms. */
const IN_TIME = 15
/** The mains stand farther than this before what waits for them, m. */
const WELL_BEFORE = 5
/** Of the mains, one that is quieter than the loudest by more sets no time at those seats, dB. */
const HEARD_WITHIN = 6

/** What is delayed as one. */
interface Source {
  /** A single one, or the subwoofers of a pattern, muted ones too. */
  speakers: ArraySpeaker[]
  isPattern: boolean
  /** When it arrives without what alignments have given it, ms. */
  naturalMs: number
}

/**
 * Delays the speakers so that they all reach a point together; the one that comes last on its own gets no delay. Each
 * remembers its share, so another alignment replaces it and leaves the delays that were set by hand. Those that stand
 * beyond the point and play away from it stay in time with the TOP speakers before them. One that never was, and one
 * beside the point, arrives with them at its own seats. Returns false when no speaker sounds.
 */
export function alignDelays(speakers: readonly ArraySpeaker[], scene: AcousticScene, point: Vector): boolean {
  const sources = sourcesOf(speakers, scene, point)
  const reaching = sources.filter(source => !playsAway(source, scene, point))
  const aligned = reaching.length ? reaching : sources
  const latest = Math.max(...aligned.map(({ naturalMs }) => naturalMs))
  const formerDelays = new Map(speakers.map(speaker => [speaker, delayOf(speaker)]))

  for (const source of aligned) {
    const ms = rounded(latest - source.naturalMs, 2)
    if (source.isPattern) delayPattern(source.speakers, ms)
    else delayAlong(source, ms - shareOf(source.speakers[0]))
  }

  const tops = singlesOf(aligned)
  for (const source of reaching) {
    if (offAxis(aimOf(source, scene), point) > AIMED_WITHIN)
      waitFor(mainsFor(source, tops, scene), source, scene)
  }
  const all = singlesOf(sources)
  const beyond = sources.filter(source => !aligned.includes(source))
  for (const source of beyond.sort((a, b) => a.speakers[0].z - b.speakers[0].z)) {
    const lead = strongestNear(source.speakers, tops, scene)
    if (!lead) continue
    delayAlong(source, delayOf(lead) - formerDelays.get(lead)!)
    const mains = mainsFor(source, tops, scene)
    // The hang of its side may stand beyond the point itself.
    waitFor(mains.length ? mains : mainsFor(source, all, scene), source, scene)
  }
  return sources.length > 0
}

/** What alignments have given a speaker, ms. A delay that was shortened since holds no more of it than is left. */
const shareOf = (speaker: ArraySpeaker) => Math.max(0, Math.min(alignedMs(speaker) ?? 0, delayOf(speaker)))

function sourcesOf(speakers: readonly ArraySpeaker[], scene: AcousticScene, point: Vector): Source[] {
  const patterns = patternsOf(scene).filter(pattern => pattern.some(speaker => speakers.includes(speaker)))
  const inPattern = new Set(patterns.flat())
  const singles = speakers.filter(speaker => !inPattern.has(speaker))
  return [
    ...singles.flatMap(speaker => {
      const first = earliestArrivalAt(elementsOf(speaker, scene), point)
      if (!first) return []
      return [{ speakers: [speaker], isPattern: false, naturalMs: first.arrivalMs - shareOf(speaker) }]
    }),
    ...patterns.flatMap(pattern => {
      const first = arrivalOfPattern(pattern, scene, point)
      return first ? [{ speakers: pattern, isPattern: true, naturalMs: first.arrivalMs }] : []
    }),
  ]
}

const singlesOf = (sources: readonly Source[]) =>
  sources.flatMap(({ speakers, isPattern }) => (isPattern ? [] : speakers))

/** Stands beyond the point, seen from the stage, and has it behind itself. */
const playsAway = (source: Source, scene: AcousticScene, point: Vector) =>
  source.speakers[0].z > point[2] && offAxis(aimOf(source, scene), point) > 90

/** Where a source stands and faces, and the middle of the seats there. Subwoofers face those that they play to. */
function aimOf({ speakers, isPattern }: Source, { project, models }: AcousticScene): Aim & { seat: Vector } {
  const { aud } = project
  const [{ x, z, az }] = speakers
  if (isPattern) {
    const seat = listenerOf(eachCabinet(speakers, models), { project, models })
    return { x, z, az: Math.atan2(seat[0] - x, seat[2] - z) / D2R, seat }
  }
  const reach = (aud.z1 - z) / 2
  const depth = z + reach * Math.cos(az * D2R)
  const across = clamp(x + reach * Math.sin(az * D2R), -aud.w / 2, aud.w / 2)
  return { x, z, az, seat: [across, earAt(aud, depth), depth] }
}

/** Plays toward the front rows. */
const facesFront = ({ az }: Aim) => offAxis({ x: 0, z: 0, az }, [0, 0, -1]) <= AIMED_WITHIN

/**
 * Which TOP speakers before a source set the time at its seats. Over the middle of an arena none does: another hang plays
 * to the seats before it, and what stands at the stage is a fill. From a stage amid the audience, mains that play toward
 * the front rows hang beyond their delay towers. Before those rows stand monitors, which have none.
 */
function mainsFor(source: Source, tops: readonly ArraySpeaker[], scene: AcousticScene): ArraySpeaker[] {
  const { aud } = scene.project
  const aim = aimOf(source, scene)
  const { x, z, seat } = aim
  const levelsAt = (place: Vector, speakers: ArraySpeaker[]) =>
    speakers.map(speaker => predict(place, bandFreqs('250'), false, elementsOf(speaker, scene)))
  const isAmid = z > aud.z0 + WELL_BEFORE
  const isBefore = (top: ArraySpeaker) =>
    facesFront(aim) && facesFront(top) ? isAmid && top.z > z + WELL_BEFORE : top.z < z - WELL_BEFORE
  const before = tops.filter(top => isBefore(top) && offAxis(top, seat) <= AIMED_WITHIN)

  const depth = (Math.max(aud.z0, ...before.map(top => top.z)) + z) / 2
  const nearer: Vector = [x, earAt(aud, depth), depth]
  const turned = tops.filter(top => offAxis(top, nearer) <= AIMED_WITHIN && offAxis(top, seat) > 90)
  if (Math.max(...levelsAt(nearer, turned)) > Math.max(...levelsAt(nearer, before))) return []

  const levels = levelsAt(seat, before)
  return before.filter((_, i) => levels[i] > Math.max(...levels) - HEARD_WITHIN)
}

/**
 * What its own seats hear long before the mains, as a new delay tower, is delayed until it arrives there with them,
 * whatever was typed. What would be late without that too, as a tower that was moved, gets less; what was typed stays.
 */
function waitFor(mains: readonly ArraySpeaker[], source: Source, scene: AcousticScene): void {
  const { seat } = aimOf(source, scene)
  const ofMains = arrivalOf(mains, scene, seat)
  const own = arrivalOf(source.speakers, scene, seat)
  if (ofMains === null || own === null) return
  const shareMs = Math.min(...source.speakers.map(shareOf))
  const typedMs = Math.min(...source.speakers.map(delayOf)) - shareMs
  const earlyMs = ofMains - own
  if (earlyMs > IN_TIME || earlyMs + typedMs < -IN_TIME) {
    delayAlong(source, rounded(Math.max(earlyMs, -shareMs), 2))
  }
}

/** As much more or less for all of them, as far as none goes below 0 ms. */
function delayAlong({ speakers }: Source, ms: number): void {
  const shares = speakers.map(shareOf)
  const shift = delayTogether(speakers, ms)
  for (const [i, speaker] of speakers.entries()) noteAlignment(speaker, rounded(shares[i] + shift, 2))
}

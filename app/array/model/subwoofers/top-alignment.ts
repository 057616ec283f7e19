import { D2R } from '../../../../core/geometry/angles'
import { mean } from '../../../../core/numbers'
import { tr } from '../../../shell/i18n/tr'
import type { ArraySpeaker, SubGroup } from '../array-project'
import type { AcousticScene } from '../prediction/acoustic-scene'
import { type AcousticElement, earliestArrivalAt, elementsOf, isHeard } from '../prediction/elements'
import { bandFreqs, pressureOf } from '../prediction/prediction'
import { delayOf } from '../speaker-delay'
import { sub3, type Vector } from '../vectors'
import { alignedMs, arrivalOfPattern, delayPattern, listenerOf, ownDelays, patternOf } from './sub-alignment'
import { eachCabinet, identifyTopSpeakers, type Sub } from './sub-speakers'

interface Alignment {
  /** The TOP speaker that the subwoofers have to join. */
  top: string
  /** The common delay that lets them arrive with it, ms. Negative when they are later by themselves. */
  wantedMs: number
  /** The middle of their audience. */
  listener: Vector
  /** From the TOP speaker to it, m. */
  distTop: number
}

/** A TOP speaker that stands farther beyond the first row and the subwoofers is a delay tower's, m. */
const TOWER_BEYOND = 8
/** TOP speakers that differ by less count as equally strong, dB. */
const EQUALLY_LOUD = 0.5
/** Off its axis by more, the listener isn't whom a TOP speaker is meant for, °. */
export const AIMED_WITHIN = 60
/** A TOP speaker that is ahead by less arrives with the subwoofers, ms. */
const LEAST_LEAD = 0.05
/** Aligned subwoofers that differ by less from a TOP speaker still arrive with it, ms. */
const STILL_WITH_TOP = 1
const AT_1_M = [{ r: 1, angH: 0, angV: 0, blockedDb: 0 }]

/**
 * How subwoofers that are delayed together arrive with the TOP speaker that they have to join, whatever common delay
 * they have now. It is the strongest one where both play; a front fill would be nearer. A delay tower may be louder, but
 * plays to the seats beyond it. A monitor on the stage may be as loud, but turns away from the audience. Null without any.
 */
function alignmentOf(speakers: readonly ArraySpeaker[], scene: AcousticScene): Alignment | null {
  const tops = identifyTopSpeakers(scene.project, scene.models)
  const subs = eachCabinet(speakers, scene.models)
  const listener = listenerOf(subs, scene)
  const isWithin = (degrees: number) => (top: ArraySpeaker) => offAxis(top, listener) <= degrees
  const heard = preferred(tops, top => isHeard(top, scene))
  const front = Math.max(scene.project.aud.z0, ...subs.map(({ z }) => z))
  const atFront = preferred(preferred(heard, isWithin(90)), ({ z }) => z - front <= TOWER_BEYOND)
  const strongest = strongestOf(atFront, scene)
  const top = nearestTo(subs, preferred(strongest, isWithin(AIMED_WITHIN)))
  if (!top) return null
  const ofTop = earliestArrivalAt(elementsOf(top, scene), listener)
  const ofSubs = arrivalOfPattern(speakers, scene, listener)
  if (!ofTop || !ofSubs) return null
  return {
    top: top.name,
    wantedMs: ofTop.arrivalMs - ofSubs.arrivalMs,
    listener,
    distTop: ofTop.distanceM,
  }
}

/** A TOP speaker that is ahead of subwoofers without any delay. */
export interface EarlyTop {
  name: string
  byMs: number
}

/** Delays the subwoofers together until they arrive with that TOP speaker. */
export function joinTop(speakers: readonly ArraySpeaker[], scene: AcousticScene): void {
  const alignment = alignmentOf(speakers, scene)
  if (alignment) delayPattern(speakers, alignment.wantedMs)
}

/**
 * Whether some of the subwoofers have been moved since they were aligned: another one still arrives with its TOP speaker.
 * After an alignment at a microphone aside, one does so by chance.
 */
export function wereMovedApart(patterns: readonly ArraySpeaker[][], scene: AcousticScene): boolean {
  const speakers = patterns.flat()
  const arrivesWithTop = (speaker: ArraySpeaker) => isStillWithTop(speaker, scene)
  return speakers.length > 1 && speakers.some(arrivesWithTop) && !areAlignedAtMicrophone(patterns, scene)
}

/** An inverted row of a cardioid is later on purpose. */
function isStillWithTop(speaker: ArraySpeaker, scene: AcousticScene): boolean {
  const isInverted = eachCabinet([speaker], scene.models).every(({ pol }) => pol)
  if (isInverted || alignedMs(speaker) === undefined) return false
  const wanted = alignmentOf([speaker], scene)?.wantedMs ?? Number.NaN
  return Math.abs(delayOf(speaker) - wanted) < STILL_WITH_TOP
}

/**
 * Whether there is a microphone that they all still reach together with the aligned TOP speakers before it. Where several
 * reach the middle of their audience together, as they are designed on the left and on the right, one of them is enough.
 */
function areAlignedAtMicrophone(patterns: readonly ArraySpeaker[][], scene: AcousticScene): boolean {
  const { project, models } = scene
  const tops = preferred(
    identifyTopSpeakers(project, models).filter(top => alignedMs(top) !== undefined),
    top => isHeard(top, scene),
  )
  const areTogether = (sources: readonly ArraySpeaker[][], point: Vector) => {
    const arrivals = sources.flatMap(source => {
      const elements = source.flatMap(speaker => elementsOf(speaker, scene))
      return earliestArrivalAt(elements, point)?.arrivalMs ?? []
    })
    return Math.max(...arrivals) - Math.min(...arrivals) < STILL_WITH_TOP
  }
  const areInStep = areTogether(patterns, listenerOf(eachCabinet(patterns.flat(), models), scene))
  return project.mic.some(({ x, y, z }) => {
    const before = tops.filter(top => top.z < z).map(top => [top])
    const reachesIt = (pattern: ArraySpeaker[]) => areTogether([...before, pattern], [x, y, z])
    return before.length > 0 && (areInStep ? patterns.some(reachesIt) : patterns.every(reachesIt))
  })
}

/** That TOP speaker, when it is the one that would need a delay. */
export function earlyTopOf(speakers: readonly ArraySpeaker[], scene: AcousticScene): EarlyTop | null {
  const alignment = alignmentOf(speakers, scene)
  if (!alignment || alignment.wantedMs >= -LEAST_LEAD) return null
  return { name: alignment.top, byMs: -alignment.wantedMs }
}

interface GroupAlignment extends Pick<Alignment, 'top' | 'distTop'> {
  /** From the group to the middle of its audience, m. */
  distSub: number
  /** The common delay of the group that lets its pattern arrive with the TOP speaker, ms. */
  appliedMs: number
  /** The same, as if there were delays below 0 ms. */
  rawMs: number
  /** The TOP speaker would need the delay. */
  clamped: boolean
  /** The groups and boxes that make a pattern with this one. They are delayed along. */
  others: ArraySpeaker[]
}

/** What `joinTop` does to a group. It replaces the common delay, so it is the same whatever that is now. */
export function autoAlignGroupToTop(group: SubGroup, scene: AcousticScene): GroupAlignment {
  const pattern = patternOf(group, scene)
  const alignment = alignmentOf(pattern, scene)
  if (!alignment) throw new Error(tr('subcomp_no_top_for_align'))
  const { top, distTop, wantedMs, listener } = alignment
  const own = ownDelays(pattern)[pattern.indexOf(group)]
  return {
    top,
    distTop,
    distSub: arrivalOfPattern([group], scene, listener)!.distanceM,
    appliedMs: own + Math.max(0, wantedMs),
    rawMs: own + wantedMs,
    clamped: wantedMs < 0,
    others: pattern.filter(speaker => speaker !== group),
  }
}

/** Those that fit, or all when none does. */
function preferred(tops: ArraySpeaker[], fits: (top: ArraySpeaker) => boolean): ArraySpeaker[] {
  const fitting = tops.filter(fits)
  return fitting.length ? fitting : tops
}

export type Aim = Pick<ArraySpeaker, 'x' | 'z' | 'az'>

/** The angle between a speaker's axis and a point, seen from above, °. */
export function offAxis({ x, z, az }: Aim, [px, , pz]: Vector): number {
  const [right, ahead] = [Math.sin(az * D2R), Math.cos(az * D2R)]
  const [dx, dz] = [px - x, pz - z]
  return Math.abs(Math.atan2(dx * ahead - dz * right, dx * right + dz * ahead)) / D2R
}

type Place = Pick<Sub, 'x' | 'y' | 'z'>

/** Of the strongest TOP speakers the one nearest to these places. */
export const strongestNear = (
  places: readonly Place[],
  tops: readonly ArraySpeaker[],
  scene: AcousticScene,
): ArraySpeaker | undefined => nearestTo(places, strongestOf(tops, scene))

function strongestOf(tops: readonly ArraySpeaker[], scene: AcousticScene): ArraySpeaker[] {
  const levels = tops.map(top => levelAt100Hz(elementsOf(top, scene)))
  const loudest = Math.max(...levels)
  return tops.filter((_, i) => levels[i] >= loudest - EQUALLY_LOUD)
}

function nearestTo(places: readonly Place[], tops: readonly ArraySpeaker[]): ArraySpeaker | undefined {
  const middle: Vector = [
    mean(places.map(({ x }) => x)),
    mean(places.map(({ y }) => y)),
    mean(places.map(({ z }) => z)),
  ]
  const distance = ({ x, y, z }: ArraySpeaker) => Math.hypot(...sub3([x, y, z], middle))
  return tops.toSorted((a, b) => distance(a) - distance(b)).at(0)
}

/** The level of a whole speaker around 100 Hz as if all its cabinets stood in one place, 1 m away. */
function levelAt100Hz(elements: readonly AcousticElement[]): number {
  const powers = bandFreqs('100').map(f => {
    const pressures = elements.map(element => pressureOf(element, AT_1_M, f))
    return (
      pressures.reduce((sum, { re }) => sum + re, 0) ** 2 +
      pressures.reduce((sum, { im }) => sum + im, 0) ** 2
    )
  })
  return 10 * Math.log10(mean(powers))
}

import { mean } from '../../../../core/numbers'
import type { ArraySpeaker } from '../array-project'
import type { AcousticScene } from '../prediction/acoustic-scene'
import { type AcousticElement, earliestArrivalAt, elementsOf, isHeard } from '../prediction/elements'
import { bandFreqs, pressureOf } from '../prediction/prediction'
import { sub3, type Vector } from '../vectors'
import { listeningPoints } from './sub-listening'
import { elementsOfSubs, identifyTopSpeakers, type Sub } from './sub-speakers'

interface Arrivals {
  /** The TOP speaker that the subwoofers are compared with. */
  top: string
  /** So much later its sound reaches the middle of the audience than the first of theirs, ms. */
  laterMs: number
  /** m */
  distSub: number
  distTop: number
}

/** TOP speakers that differ by less count as equally strong, dB. */
const EQUALLY_LOUD = 0.5
/** A TOP speaker that is ahead by less arrives with the subwoofers, ms. */
const LEAST_LEAD = 0.05
const AT_1_M = [{ r: 1, angH: 0, angV: 0, blockedDb: 0 }]

/**
 * Compares when the subwoofers and the TOP speaker that they have to join are heard, with every delay that is set. It
 * is the strongest one where both play; a front fill would be nearer, and a delay tower farther. Null without any.
 */
export function arrivalsWithTop(subs: readonly Sub[], scene: AcousticScene): Arrivals | null {
  const tops = identifyTopSpeakers(scene.project, scene.models)
  const heard = tops.filter(top => isHeard(top, scene))
  const top = strongestNear(subs, heard.length ? heard : tops, scene)
  if (!top) return null
  const [listener] = listeningPoints(subs, scene.project).seats
  const ofTop = earliestArrivalAt(elementsOf(top, scene), listener)
  const ofSubs = earliestArrivalAt(elementsOfSubs(subs, scene).flat(), listener)
  if (!ofTop || !ofSubs) return null
  return {
    top: top.name,
    laterMs: ofTop.arrivalMs - ofSubs.arrivalMs,
    distSub: ofSubs.distanceM,
    distTop: ofTop.distanceM,
  }
}

/**
 * Delays the subwoofers together until they arrive with that TOP speaker. Returns it when it is the one that would need
 * a delay.
 */
export function joinTop(subs: readonly Sub[], scene: AcousticScene): { name: string; byMs: number } | null {
  const arrivals = arrivalsWithTop(subs, scene)
  if (!arrivals) return null
  const common = Math.min(...subs.map(({ delay }) => delay))
  const wanted = arrivals.laterMs + common
  for (const sub of subs) sub.delay += Math.max(0, wanted) - common
  return wanted < -LEAST_LEAD ? { name: arrivals.top, byMs: -wanted } : null
}

function strongestNear(subs: readonly Sub[], tops: readonly ArraySpeaker[], scene: AcousticScene) {
  const middle: Vector = [
    mean(subs.map(({ x }) => x)),
    mean(subs.map(({ y }) => y)),
    mean(subs.map(({ z }) => z)),
  ]
  const rated = tops
    .map(top => ({
      top,
      level: levelAt100Hz(elementsOf(top, scene)),
      distance: Math.hypot(...sub3([top.x, top.y, top.z], middle)),
    }))
    .sort((a, b) => a.distance - b.distance)
  const loudest = Math.max(...rated.map(({ level }) => level))
  return rated.find(({ level }) => level >= loudest - EQUALLY_LOUD)?.top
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

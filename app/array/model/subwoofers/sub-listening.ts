import { mean } from '../../../../core/numbers'
import { earAt } from '../array-project'
import type { Catalogue } from '../loudspeakers/loudspeaker-catalogue'
import { stageAreaDescriptor } from '../maps/coverage-planes'
import type { AcousticScene } from '../prediction/acoustic-scene'
import { listenerOf, patternsOf, speakerOf } from './sub-alignment'
import { subModelOf } from './sub-model'
import type { SubPoints } from './sub-sound'
import type { Sub } from './sub-speakers'

/** Places across the audience as shares of its width. The middle comes first, then the two outermost. */
const ACROSS = [0, -0.4, 0.4, -0.2, 0.2]

/** Nearer to the cabinets than this, a seat tells little of what the audience hears, m. */
const AMID_THEM = 3

/** Seats across the middle of their audience, as many the same distance behind the subwoofers, and nine on the stage. */
export function listeningPoints(
  subs: readonly Sub[],
  venue: Pick<AcousticScene, 'project' | 'models'>,
  isCardioid = false,
): SubPoints {
  const { aud, room } = venue.project
  const listener = listenerOf(subs, venue)
  const speakers = new Set(subs.map(speakerOf))
  const patterns = patternsOf(venue).filter(pattern => pattern.some(speaker => speakers.has(speaker)))
  const [ownX, z] = [mean(subs.map(sub => sub.x)), mean(subs.map(sub => sub.z))]
  // A single pattern has an axis of its own, but from a side wall it plays across the audience. A cardioid keeps its axis.
  const isAcross = !isCardioid && Math.abs(listener[0] - ownX) > Math.abs(listener[2] - z)
  const x = patterns.length > 1 || isAcross ? listener[0] : ownX
  const foremost = Math.max(...subs.map(sub => sub.z))
  const isAmid = subs.some(sub => Math.hypot(sub.x - x, sub.z - listener[2]) < AMID_THEM)
  const front = isAmid && foremost < aud.z1 ? (foremost + aud.z1) / 2 : listener[2]
  const across = (depth: number) => ACROSS.map(side => [x + side * aud.w, earAt(aud, depth), depth] as const)
  const stage = stageAreaDescriptor(room)
  const onStage = [0.15, 0.5, 0.85].flatMap(depth =>
    [-0.32, 0, 0.32].map(
      side => [side * stage.w, stage.ear, stage.z0 + depth * (stage.z1 - stage.z0)] as const,
    ),
  )
  return { seats: across(front), behind: across(2 * z - front), stage: onStage }
}

// A model may lack its band edges.

/** The highest frequency that any of the subwoofers plays, Hz. */
export const highestEdge = (subs: readonly Sub[], models: Catalogue) =>
  Math.max(...subs.map(sub => subModelOf(sub, models)?.high || 120))

/** The band that all the subwoofers play, Hz. */
export function sharedBand(subs: readonly Sub[], models: Catalogue): [low: number, high: number] {
  const low = Math.max(25, ...subs.map(sub => subModelOf(sub, models)?.low || 31.5))
  const high = Math.min(150, ...subs.map(sub => subModelOf(sub, models)?.high || 120))
  return high > low ? [low, high] : [31.5, 100]
}

/** Frequencies over which a cardioid is judged: thirteen across the band, or close about one. */
export const cardioidFreqs = ([low, high]: [number, number], tuneHz: number | null): number[] =>
  tuneHz
    ? [0.99, 1, 1.01].map(factor => factor * tuneHz)
    : Array.from({ length: 13 }, (_, i) => low * (high / low) ** (i / 12))

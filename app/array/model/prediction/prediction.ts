import { D2R } from '../../../../core/geometry/angles'
import { cascadeResponseAt } from '../../../../core/signal/filter-response'
import { frequencyWeightingDb, type Weighting } from '../../../../core/signal/frequency-weighting'
import type { ArrayWall } from '../array-project'
import { dirDb, rollDb } from '../loudspeakers/directivity'
import type { Vector } from '../vectors'
import { type AcousticElement, sourceOf } from './elements'
import { airDb, C, WALL_BLOCK_DB } from './propagation'
import { floorImage, type SoundPath, soundPath } from './sound-path'
import { segmentBlockedByWalls } from './wall-occlusion'

/** The rate at which the EQ of virtual processing is evaluated, Hz. */
export const EQ_SAMPLE_RATE = 48000

/** Whether something else than a wall blocks the straight path from an element (by its index) to a point. */
export type OcclusionCheck = (source: Vector, point: Vector, elementIndex: number) => boolean

/** What stands between the speakers and the listener. */
export interface Obstacles {
  walls?: readonly ArrayWall[]
  /** Only the heatmap on the venue's mesh has one: no other prediction hears the mesh. */
  meshOcclusionCheck?: OcclusionCheck | null
}

type Path = SoundPath & { blockedDb: number }

/**
 * The level in dB SPL at `pt`, the energy average over `freqs`; −Infinity when nothing sounds. Coherent: cabinets
 * interfere. Otherwise their powers add, while each cabinet still interferes with its own floor image.
 *
 * This is the formula in plain sight, for one point now and then. For many points, frequencies or trials there is
 * `PreparedPrediction`, which gives the same levels.
 */
export function predict(
  pt: Vector,
  freqs: readonly number[],
  coherent: boolean,
  els: readonly AcousticElement[],
  obstacles: Obstacles = {},
  weighting: Weighting = 'Z',
): number {
  const paths = els.map((element, i) => pathsTo(pt, element, i, obstacles))
  let energy = 0
  for (const f of freqs) {
    let [re, im, power] = [0, 0, 0]
    for (const [i, element] of els.entries()) {
      const pressure = pressureOf(element, paths[i], f)
      re += pressure.re
      im += pressure.im
      power += pressure.re ** 2 + pressure.im ** 2
    }
    energy += (coherent ? re ** 2 + im ** 2 : power) * 10 ** (frequencyWeightingDb(weighting, f) / 10)
  }
  return 10 * Math.log10(energy / freqs.length)
}

/** The direct path and, over a reflecting floor (y = 0), the one from the mirror image. Nothing blocks the image. */
export function pathsTo(pt: Vector, element: AcousticElement, index: number, obstacles: Obstacles): Path[] {
  const source = sourceOf(element)
  const blocked =
    segmentBlockedByWalls(source, pt, obstacles.walls ?? []) ||
    obstacles.meshOcclusionCheck?.(source, pt, index)
  const direct = { ...soundPath(source, element.b, ...pt), blockedDb: blocked ? WALL_BLOCK_DB : 0 }
  if (!element.groundReflection) return [direct]
  return [direct, { ...soundPath(floorImage(source), element.b, ...pt), blockedDb: 0 }]
}

/** Complex pressure of one cabinet. */
export function pressureOf(
  element: AcousticElement,
  paths: readonly Path[],
  f: number,
): { re: number; im: number } {
  const { m, lvl, eq, delay, pol } = element
  const equaliser = cascadeResponseAt(eq, f, EQ_SAMPLE_RATE)
  const onAxis = lvl + equaliser.db + rollDb(m, f)
  const ahead = equaliser.deg * D2R + (pol ? Math.PI : 0)
  let [re, im] = [0, 0]
  for (const { r, angH, angV, blockedDb } of paths) {
    const beam = dirDb(m, 'H', angH, m.bwH, m.fcH, f) + dirDb(m, 'V', angV, m.bwV, m.fcV, f)
    const level = onAxis + beam - 20 * Math.log10(r) - airDb(f) * r - blockedDb
    const phase = ahead - 2 * Math.PI * f * (r / C + delay)
    re += 10 ** (level / 20) * Math.cos(phase)
    im += 10 ** (level / 20) * Math.sin(phase)
  }
  return { re, im }
}

/**
 * The frequencies that a map band averages: 31 from 30 Hz to 16 kHz for "bb", 17 from 20 to 120 Hz for "subbb",
 * else `sub` of them around the centre frequency `b`.
 */
export function bandFreqs(b: string | number, sub = 5): number[] {
  if (b === 'bb') return Array.from({ length: 31 }, (_, i) => 30 * (16000 / 30) ** (i / 30))
  if (b === 'subbb') return Array.from({ length: 17 }, (_, i) => 20 * 6 ** (i / 16))
  const count = sub || 5
  return Array.from({ length: count }, (_, i) => Number(b) * 2 ** ((i - (count - 1) / 2) / (1.5 * count)))
}

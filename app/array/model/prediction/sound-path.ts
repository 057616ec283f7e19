import { D2R } from '../../../../core/geometry/angles'
import { type AimFrame, dot, type Vector } from '../vectors'
import { NEAREST_M } from './propagation'

/** The straight way from a cabinet to a listener. */
export interface SoundPath {
  /** Length in m, never under `NEAREST_M`. */
  r: number
  /** Degrees off axis without a sign: left and right, up and down count alike. */
  angH: number
  angV: number
}

/** The path from `source` to (x, y, z): 0 to 180° off axis across, 0 to 90° up or down. */
export function soundPath(source: Vector, { f, r, u }: AimFrame, x: number, y: number, z: number): SoundPath {
  const way: Vector = [x - source[0], y - source[1], z - source[2]]
  const [ahead, across, up] = [dot(way, f), dot(way, r), dot(way, u)]
  return {
    r: Math.max(NEAREST_M, Math.sqrt(dot(way, way))),
    angH: Math.abs(Math.atan2(across, ahead)) / D2R,
    angV: Math.abs(Math.atan2(up, Math.sqrt(ahead * ahead + across * across))) / D2R,
  }
}

/** Where the cabinet's mirror image under the floor (y = 0) sounds from. */
export const floorImage = ([x, y, z]: Vector): Vector => [x, -y, z]

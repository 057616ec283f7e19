import { D2R } from '../../../../core/geometry/angles'
import type { ArrayWall } from '../array-project'
import type { Vector } from '../vectors'

/** Whether the straight segment crosses a wall. One that starts or ends inside a wall counts as blocked. */
export const segmentBlockedByWalls = (p0: Vector, p1: Vector, walls: readonly ArrayWall[]) =>
  wallBoxes(walls).some(box => blocks(box, p0, p1[0], p1[1], p1[2]))

/** A wall in its own frame, where it is the box |x| ≤ w/2, |y| ≤ h/2, |z| ≤ d/2. */
export interface WallBox extends ArrayWall {
  sin: number
  cos: number
}

/** For many segments against the same walls. */
export const wallBoxes = (walls: readonly ArrayWall[]): WallBox[] =>
  walls.map(wall => ({ ...wall, sin: Math.sin(wall.ry * D2R), cos: Math.cos(wall.ry * D2R) }))

/** Whether the segment from `from` to (x, y, z) touches the box. */
export function blocks(wall: WallBox, from: Vector, x: number, y: number, z: number): boolean {
  const { sin, cos } = wall
  const [fromX, fromZ] = [from[0] - wall.x, from[2] - wall.z]
  const [toX, toZ] = [x - wall.x, z - wall.z]
  const startX = fromX * cos - fromZ * sin
  const startY = from[1] - wall.y
  const startZ = fromX * sin + fromZ * cos
  const extentX = toX * cos - toZ * sin - startX
  const extentY = y - from[1]
  const extentZ = toX * sin + toZ * cos - startZ
  const [halfW, halfH, halfD] = [wall.w / 2, wall.h / 2, wall.d / 2]
  const enter = Math.max(
    0,
    entry(startX, extentX, halfW),
    entry(startY, extentY, halfH),
    entry(startZ, extentZ, halfD),
  )
  const leave = Math.min(
    1,
    exit(startX, extentX, halfW),
    exit(startY, extentY, halfH),
    exit(startZ, extentZ, halfD),
  )
  return enter <= leave
}

/** An extent under this runs along the slab, m. */
const PARALLEL = 1e-9

/** The share of a segment's extent after which it enters the slab |s| ≤ `half`; Infinity when it runs beside it. */
function entry(start: number, extent: number, half: number): number {
  if (Math.abs(extent) < PARALLEL) return Math.abs(start) > half ? Infinity : -Infinity
  return ((extent > 0 ? -half : half) - start) / extent
}

function exit(start: number, extent: number, half: number): number {
  if (Math.abs(extent) < PARALLEL) return Infinity
  return ((extent > 0 ? half : -half) - start) / extent
}

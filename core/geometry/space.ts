import type { Edge, Point } from './outline'

/** A place or a direction in space. */
export interface Vector {
  x: number
  y: number
  z: number
}

export const dot = (a: Vector, b: Vector) => a.x * b.x + a.y * b.y + a.z * b.z

/** Square to both. */
export const cross = (a: Vector, b: Vector): Vector => ({
  x: a.y * b.z - a.z * b.y,
  y: a.z * b.x - a.x * b.z,
  z: a.x * b.y - a.y * b.x,
})

/** `from` + `times` · `step` */
export const moved = (from: Vector, step: Vector, times: number): Vector => ({
  x: from.x + times * step.x,
  y: from.y + times * step.y,
  z: from.z + times * step.z,
})

/** All that lies on one side of a plane: the places p with `normal` · p ≤ `limit`. The normal is 1 long. */
export interface HalfSpace {
  normal: Vector
  limit: number
}

/** The same from a normal of any length. */
export function halfSpace({ x, y, z }: Vector, limit: number): HalfSpace {
  const length = Math.hypot(x, y, z)
  return { normal: { x: x / length, y: y / length, z: z / length }, limit: limit / length }
}

/** The half-space with its plane moved inward by `depth`. */
export const inset = <Side extends HalfSpace>(side: Side, depth: number): Side => ({
  ...side,
  limit: side.limit - depth,
})

/** A sheet of paper held in space: where its origin is, and where its x and its y point. */
export interface Plane {
  origin: Vector
  right: Vector
  up: Vector
}

export const inSpace = ({ origin, right, up }: Plane, { x, y }: Point): Vector =>
  moved(moved(origin, right, x), up, y)

/** Where a place of the sheet's plane is on it. */
export function onSheet({ origin, right, up }: Plane, place: Vector): Point {
  const way = moved(place, origin, -1)
  return { x: dot(way, right), y: dot(way, up) }
}

/** The line in which a half-space ends on a plane. */
export const traceOn = ({ origin, right, up }: Plane, { normal, limit }: HalfSpace): Edge => ({
  x: dot(normal, right),
  y: dot(normal, up),
  limit: limit - dot(normal, origin),
})

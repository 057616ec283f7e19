import { clamp } from '../numbers'

/** A place in the plane of a drawing, in the drawing's units. */
export interface Point {
  x: number
  y: number
}

/** An upright rectangle from its corner with the least x and y. */
export interface Rect extends Point {
  w: number
  h: number
}

/** A straight boundary: what lies inside has x · `x` + y · `y` ≤ `limit`. */
export interface Edge extends Point {
  limit: number
}

/** How far a point lies inside the boundary, times the length of its normal; below 0 it is outside. */
export const depthInside = (edge: Edge, { x, y }: Point) => edge.limit - edge.x * x - edge.y * y

/** The part of an outline that lies inside a boundary. */
export function cutOff(outline: Point[], edge: Edge): Point[] {
  return outline.flatMap((point, i) => {
    const next = outline[(i + 1) % outline.length]
    const [here, there] = [depthInside(edge, point), depthInside(edge, next)]
    const kept = here >= 0 ? [point] : []
    if (here * there >= 0) return kept
    const share = here / (here - there)
    return [...kept, { x: point.x + share * (next.x - point.x), y: point.y + share * (next.y - point.y) }]
  })
}

/** Area in mm², whichever way round the outline runs. */
export function areaOf(outline: Point[]): number {
  const twice = outline.reduce((sum, { x, y }, i) => {
    const next = outline[(i + 1) % outline.length]
    return sum + x * next.y - next.x * y
  }, 0)
  return Math.abs(twice) / 2
}

/** Whether an outline holds a point: a ray from it crosses the outline an odd number of times. */
export function holds(outline: readonly Point[], { x, y }: Point): boolean {
  return outline.reduce((inside, a, i) => {
    const b = outline[(i + 1) % outline.length]
    const crosses = a.y > y !== b.y > y && x < a.x + ((y - a.y) / (b.y - a.y)) * (b.x - a.x)
    return crosses ? !inside : inside
  }, false)
}

/** From a point to the nearest edge of an outline. */
export function distanceToEdge(outline: Point[], { x, y }: Point): number {
  const distances = outline.map((a, i) => {
    const b = outline[(i + 1) % outline.length]
    const [dx, dy] = [b.x - a.x, b.y - a.y]
    const share = clamp(((x - a.x) * dx + (y - a.y) * dy) / (dx * dx + dy * dy || 1), 0, 1)
    return Math.hypot(x - a.x - share * dx, y - a.y - share * dy)
  })
  return Math.min(...distances)
}

/** The upright rectangle around some points. */
export interface Bounds {
  minX: number
  minY: number
  maxX: number
  maxY: number
}

/** In a loop: an imported outline has more corners than a call takes arguments. */
export function boundsOf(points: Iterable<Point>): Bounds {
  const bounds = { minX: Infinity, minY: Infinity, maxX: -Infinity, maxY: -Infinity }
  for (const { x, y } of points) {
    bounds.minX = Math.min(bounds.minX, x)
    bounds.minY = Math.min(bounds.minY, y)
    bounds.maxX = Math.max(bounds.maxX, x)
    bounds.maxY = Math.max(bounds.maxY, y)
  }
  return bounds
}

export const sizeOf = ({ minX, minY, maxX, maxY }: Bounds) => ({ width: maxX - minX, height: maxY - minY })

/** Anticlockwise from its lower left corner. */
export const rectangle = ({ minX, minY, maxX, maxY }: Bounds): Point[] => [
  { x: minX, y: minY },
  { x: maxX, y: minY },
  { x: maxX, y: maxY },
  { x: minX, y: maxY },
]

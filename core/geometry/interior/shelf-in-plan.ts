import type { DesignElement, PlanPoint } from '../../../contract/design-element'
import type { Point } from '../outline'
import { placeOf, type SpanField, spanOf } from './element-place'
import { freeEndsOf, isTransverse, turnInRadians } from './panel-record'

// The line on which a shelf stands, for its symbol, the chambers, the warnings and the cut file alike. In mm:
// x from the left wall at the front, y back from the baffle.

export type Shelf = Partial<Pick<DesignElement, 'nx' | 'nz' | 'angleDeg' | SpanField>> & {
  axis?: unknown
  planPoints?: unknown
}

/** Inner width at the front and inner depth. */
interface PlanSize {
  iW: number
  iD: number
}

export const inPlan = ({ nx, nz }: PlanPoint, { iW, iD }: PlanSize): Point => ({ x: nx * iW, y: nz * iD })

/** The point `across` and `along` a panel that is turned about `pivot`. A positive angle turns clockwise in plan. */
export function turnedPoint(pivot: Point, across: number, along: number, radians: number): Point {
  const [cos, sin] = [Math.cos(radians), Math.sin(radians)]
  return { x: pivot.x + across * cos - along * sin, y: pivot.y + across * sin + along * cos }
}

interface TurnedStrip {
  pivot: Point
  length: number
  radians: number
}

/**
 * A lateral shelf by its position, depth pair and angle, or by the free ends that replace them. The pair gives its
 * length and the depth about which it turns.
 */
export function lateralStrip(shelf: Shelf, size: PlanSize): TurnedStrip {
  const free = freeEndsOf(shelf)
  if (free) return stripBetween(...(free.map(end => inPlan(end, size)) as [Point, Point]))
  const [front, back] = spanOf(shelf, 'z')
  return {
    pivot: inPlan({ nx: placeOf(shelf).nx, nz: (front + back) / 2 }, size),
    length: (back - front) * size.iD,
    radians: turnInRadians(shelf),
  }
}

const stripBetween = (start: Point, end: Point): TurnedStrip => ({
  pivot: { x: (start.x + end.x) / 2, y: (start.y + end.y) / 2 },
  length: Math.hypot(end.x - start.x, end.y - start.y),
  radians: Math.atan2(start.x - end.x, end.y - start.y),
})

/** How wide and how deep the rectangle is that holds a turned strip of this thickness. */
export function extentOfStrip({ length, radians }: TurnedStrip, thickness: number) {
  const [cos, sin] = [Math.abs(Math.cos(radians)), Math.abs(Math.sin(radians))]
  return { width: thickness * cos + length * sin, depth: thickness * sin + length * cos }
}

/** Both ends of the shelf's middle plane: the left one, the front one before any turn, or `p1` first. */
export function endsInPlan(shelf: Shelf, size: PlanSize): [Point, Point] {
  if (isTransverse(shelf)) {
    const [left, right] = spanOf(shelf, 'x').map(nx => inPlan({ nx, nz: placeOf(shelf).nz }, size))
    return [left, right]
  }
  const { pivot, length, radians } = lateralStrip(shelf, size)
  return [turnedPoint(pivot, 0, -length / 2, radians), turnedPoint(pivot, 0, length / 2, radians)]
}

/** What rounding leaves of two equal lengths, mm. */
const NOISE = 1e-6

/**
 * A lateral shelf that a turn of 90° or its free ends put square across the cabinet, as the transverse shelf that it
 * then is. Everything else stays as it is.
 */
export function asItStands<Element extends Shelf>(shelf: Element, size: PlanSize): Element {
  const [a, b] = endsInPlan(shelf, size)
  const runsAcross = Math.abs(a.y - b.y) < NOISE && Math.abs(a.x - b.x) > NOISE
  if (isTransverse(shelf) || !runsAcross || !(size.iW > 0 && size.iD > 0)) return shelf
  const [spanNxStart, spanNxEnd] = [a.x / size.iW, b.x / size.iW]
  const place = { nx: (spanNxStart + spanNxEnd) / 2, nz: a.y / size.iD }
  return { ...shelf, axis: 'transverse', angleDeg: 0, planPoints: null, ...place, spanNxStart, spanNxEnd }
}

/**
 * An end at or beyond width 0 or 1 is meant to reach the wall. Where the box grows toward the back, the wall stands up
 * to `overhang` mm further out than at the front, and so far such an end is carried.
 */
export function reachingWall(x: number, iW: number, overhang: number): number {
  if (x <= NOISE) return Math.min(x, -overhang)
  return x >= iW - NOISE ? Math.max(x, iW + overhang) : x
}

/** Two ends in plan, each carried along their line as `reachingWall` says. The line never gets shorter. */
export function reachingWalls([a, b]: [Point, Point], iW: number, overhang: number): [Point, Point] {
  const carried = (end: Point, other: Point): Point => {
    const [dx, dy] = [end.x - other.x, end.y - other.y]
    const share = Math.abs(dx) > NOISE ? Math.max(0, (reachingWall(end.x, iW, overhang) - end.x) / dx) : 0
    return { x: end.x + share * dx, y: end.y + share * dy }
  }
  return [carried(a, b), carried(b, a)]
}

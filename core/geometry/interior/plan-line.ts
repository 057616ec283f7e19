import { cutOff, depthInside, type Edge, type Point } from '../outline'

/** The middle plane of an upright panel as a line in plan. */
export interface PlanLine {
  length: number
  along: Point
  /** The point so many mm from the start, and `aside` mm off the line. */
  at(mm: number, aside?: number): Point
}

export function planLine(start: Point, end: Point): PlanLine {
  const length = Math.hypot(end.x - start.x, end.y - start.y)
  const along = { x: (end.x - start.x) / length, y: (end.y - start.y) / length }
  return {
    length,
    along,
    at: (mm, aside = 0) => ({
      x: start.x + along.x * mm - along.y * aside,
      y: start.y + along.y * mm + along.x * aside,
    }),
  }
}

/** An end nearer than this to a wall, mm, is meant to touch it. */
export const TOUCHES = 0.5

/** Where a fitted panel begins and ends on its line, mm, and how its ends are cut. */
interface Fit {
  from: number
  to: number
  mitres: string[]
}

/**
 * Fits a panel of this thickness between the walls. Where it meets a wall at an angle its end is mitred; the panel is
 * then as long as its longer face, because wood can be taken off but not put on. Undefined when it lies outside.
 */
export function fitBetween(
  walls: Edge[],
  { length, along, at }: PlanLine,
  thickness: number,
): Fit | undefined {
  /** Whether the panel runs into the wall at one end, `outward` being −1 for its start and 1 for its end. */
  const runsInto = (wall: Edge, outward: number) => outward * (wall.x * along.x + wall.y * along.y) > 1e-6
  const reachesWall = (mm: number, outward: number) =>
    walls.some(wall => runsInto(wall, outward) && depthInside(wall, at(mm)) < TOUCHES)

  const farAway = 100 * (length + thickness)
  const from = reachesWall(0, -1) ? -farAway : 0
  const to = reachesWall(length, 1) ? length + farAway : length
  const half = thickness / 2
  const footprint = walls.reduce(cutOff, [at(from, -half), at(to, -half), at(to, half), at(from, half)])
  if (!footprint.length) return undefined

  const start = at(0)
  const reach = footprint.map(({ x, y }) => (x - start.x) * along.x + (y - start.y) * along.y)
  const carriesAnEdge = (wall: Edge) =>
    footprint.filter(point => Math.abs(depthInside(wall, point)) < 1e-6).length > 1
  const mitresAt = (end: string, outward: number) =>
    walls
      .filter(wall => runsInto(wall, outward) && carriesAnEdge(wall))
      .map(wall => mitreDegrees(wall, along))
      .filter(angle => angle > 0)
      .map(angle => `${end} end mitred ${angle} deg`)
  return {
    from: Math.min(...reach),
    to: Math.max(...reach),
    mitres: [...mitresAt('left', -1), ...mitresAt('right', 1)],
  }
}

/** Angle off square at which an end is cut to lie flat on the wall, to a tenth. */
function mitreDegrees(wall: Edge, along: Point): number {
  const cosine = Math.abs(wall.x * along.x + wall.y * along.y) / Math.hypot(wall.x, wall.y)
  return Math.round((Math.acos(Math.min(1, cosine)) * 1800) / Math.PI) / 10
}

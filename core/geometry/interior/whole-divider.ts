import type { DesignElement } from '../../../contract/design-element'
import { sum } from '../../numbers'
import type { Point } from '../outline'
import { type Axis, type Span, type SpanField, spanOf } from './element-place'
import { isAirtight } from './panel-record'

// A divider that ends a little short of a wall still counts as whole, so it is also drawn and cut to meet that wall.

/** By which share of its way from wall to wall an end may miss one. */
export const TIGHT = 0.02

/** What tells whether a panel is a divider, and from where to where it stands. */
export type Divider = Partial<Pick<DesignElement, SpanField>> & {
  type?: unknown
  role?: unknown
  mwAutoDivider?: unknown
}

/** An end that counts as meeting a wall is at it. */
export const atWall = (share: number) =>
  share > 0 && share <= TIGHT ? 0 : share < 1 && share >= 1 - TIGHT ? 1 : share

/** From where to where a panel is built. Only an airtight one has to meet the walls. */
export function builtSpan(panel: Divider, axis: Axis): Span {
  const [low, high] = spanOf(panel, axis)
  return isAirtight(panel) ? [atWall(low), atWall(high)] : [low, high]
}

/** A line in plan, mm. */
export interface Run {
  centre: Point
  along: Point
  length: number
}

/**
 * By how much a line's start and end miss the wall of the rectangular footprint; below 0 they run into it. Nothing for
 * a line that misses the footprint.
 */
export function gapsToWalls(
  { centre, along, length }: Run,
  { iW, iD }: { iW: number; iD: number },
): [atStart: number, atEnd: number] | undefined {
  /** How far the line may run either way between two opposite walls. */
  const reach = (from: number, step: number, size: number) =>
    Math.abs(step) < 1e-9 ? [-Infinity, Infinity] : [-from / step, (size - from) / step].sort((a, b) => a - b)
  const [across, deep] = [reach(centre.x, along.x, iW), reach(centre.y, along.y, iD)]
  const [first, last] = [Math.max(across[0], deep[0]), Math.min(across[1], deep[1])]
  return Number.isFinite(last - first) && last > first ? [-first - length / 2, last - length / 2] : undefined
}

export const isTight = (gap: number, length: number, gaps: readonly number[]) =>
  gap <= TIGHT * (length + sum(gaps))

/** What each end that counts as meeting its wall still lacks, mm. */
export const closedGaps = (gaps: readonly number[], length: number) =>
  gaps.map(gap => (gap > 0 && isTight(gap, length, gaps) ? gap : 0))

/** By how many mm a panel between these ends in plan is built longer at either, likewise to meet the walls. */
export function builtBeyond(
  panel: Divider,
  [a, b]: [Point, Point],
  size: { iW: number; iD: number },
): number[] {
  const length = Math.hypot(b.x - a.x, b.y - a.y)
  const along = { x: (b.x - a.x) / length, y: (b.y - a.y) / length }
  const centre = { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 }
  const gaps = isAirtight(panel) && gapsToWalls({ centre, along, length }, size)
  return gaps ? closedGaps(gaps, length) : [0, 0]
}

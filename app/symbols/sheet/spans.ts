import type { DesignElement } from '../../../contract/design-element'
import { type Axis, atShare, ordered, type Span } from '../../../core/geometry/interior/element-place'
import { builtSpan } from '../../../core/geometry/interior/whole-divider'
import type { Rect } from '../../../core/geometry/outline'
import { clamp, storedNumber } from '../../../core/numbers'
import { cavityRect, type Sheet, sharesRect } from './mapping'

/** Where the shares 0 and 1 lie. Heights count up from the floor, so theirs begins at the larger y. */
export type Range = [lo: number, hi: number]

/** The places of a pair's smaller and larger share between `lo` and `hi`, also beyond them. */
export function applySpanNoClamp(lo: number, hi: number, start?: number, end?: number): Range {
  const [low, high] = ordered(storedNumber(start, 0), storedNumber(end, 1))
  return [atShare([lo, hi], low), atShare([lo, hi], high)]
}

/** The same, stopped at `lo` and `hi`. */
export function applySpan(lo: number, hi: number, start?: number, end?: number): Range {
  return applySpanNoClamp(lo, hi, clamp(storedNumber(start, 0), 0, 1), clamp(storedNumber(end, 1), 0, 1))
}

function along({ x, y, w, h }: Rect, { view }: Sheet, axis: Axis): Range {
  if (axis === 'y') return [y + h, y]
  return axis === 'z' && view === 'plan' ? [y, y + h] : [x, x + w]
}

/** An axis that the plan, front or side sheet shows, px. */
export const rangeOf = (sheet: Sheet, axis: Axis): Range => along(sharesRect(sheet), sheet, axis)

/** Where a panel's end is drawn, px. One at or beyond 0 or 1 reaches the wall, also where the box grows toward the back. */
export function endAt(sheet: Sheet, axis: Axis, share: number): number {
  const touches = share <= 0 || share >= 1
  return atShare(touches ? along(cavityRect(sheet), sheet, axis) : rangeOf(sheet, axis), share)
}

/** A brace stops at every wall and a shelf at floor and ceiling; in plan a shelf keeps its length wherever it is dragged. */
export function drawnShare(panel: DesignElement, axis: Axis, share: number): number {
  return panel.type === 'h_brace' || axis === 'y' ? clamp(share, 0, 1) : share
}

/** From where to where a brace or shelf is drawn along an axis: the smaller px first. */
export function drawnSpan(sheet: Sheet, panel: DesignElement, axis: Axis): Span {
  const [a, b] = builtSpan(panel, axis).map(share => endAt(sheet, axis, drawnShare(panel, axis, share)))
  return ordered(a, b)
}

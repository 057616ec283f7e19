import type { DesignElement } from '../../contract/design-element'
import {
  type Axis,
  SPAN_FIELDS,
  type SpanField,
  storedSpan,
} from '../../core/geometry/interior/element-place'
import type { Point } from '../../core/geometry/outline'
import type { Sheet } from './sheet/mapping'
import { drawnShare, endAt, rangeOf } from './sheet/spans'

// What a symbol offers to be dragged, in canvas px. A range's Lo end is the share 0, and need not be the smaller one.

/** Moves one end of a span along the screen's x or y. */
export interface EndHandle extends Point {
  axis: 'x' | 'y'
  axisField: SpanField
  rangeLo: number
  rangeHi: number
}

export interface RotateHandle extends Point {
  axis: 'rotate'
  axisField: 'angleDeg'
  pivotX: number
  pivotY: number
}

export interface FreePointHandle extends Point {
  axis: 'freepoint'
  axisField: 'planPoints.p1' | 'planPoints.p2'
  point: 'p1' | 'p2'
}

/** Moves one end of a turned panel along the panel; the anchor is its other end. */
export interface TurnedEndHandle extends Point {
  axis: 'rotlen'
  axisField: 'spanNzStart' | 'spanNzEnd'
  anchorX: number
  anchorY: number
  angleRad: number
  dir: 1 | -1
}

export type SpanHandle = EndHandle | RotateHandle | FreePointHandle | TurnedEndHandle

/** Equal x ends mark a handle that only moves up and down. */
export interface FaceRanges {
  rangeXLo: number
  rangeXHi: number
  rangeYLo: number
  rangeYHi: number
}

export interface CornerHandle extends Point, FaceRanges {
  corner: 'c1' | 'c2' | 'c3' | 'c4'
}

export interface HoleHandle extends Point, FaceRanges {
  holeIdx: number
}

/** The side of a handle's square, px. */
export const HANDLE_SIZE = 10

/**
 * The handle that a press takes: the one it lands on, else the first within the tolerance. On a dense display the
 * tolerance reaches from one handle over the middle of the next.
 */
export function handleAt<Handle extends Point>(
  handles: Handle[],
  press: Point,
  tolerance: number,
): Handle | undefined {
  const within = (reach: number) => handles.find(({ x, y }) => Math.hypot(x - press.x, y - press.y) < reach)
  return within(Math.min(tolerance, HANDLE_SIZE / 2)) ?? within(tolerance)
}

/** The handles of a span's start and end, each on the end that it writes, on the row or column through `through`. */
export function endHandles(sheet: Sheet, panel: DesignElement, axis: Axis, through: Point): EndHandle[] {
  const [rangeLo, rangeHi] = rangeOf(sheet, axis)
  const onScreen = axis === 'y' || (axis === 'z' && sheet.view === 'plan') ? 'y' : 'x'
  return storedSpan(panel, axis).map((share, i) => ({
    ...through,
    [onScreen]: endAt(sheet, axis, drawnShare(panel, axis, share)),
    axis: onScreen,
    axisField: SPAN_FIELDS[axis][i],
    rangeLo,
    rangeHi,
  }))
}

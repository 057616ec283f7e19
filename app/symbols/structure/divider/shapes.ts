import type { DesignElement } from '../../../../contract/design-element'
import { wallOverhangMm } from '../../../../core/geometry/box-dims'
import { cavityIn } from '../../../../core/geometry/interior/cavity'
import { atShare, type Span } from '../../../../core/geometry/interior/element-place'
import {
  type FacePoint,
  freeCornersOf,
  freeEndsOf,
  holesOf,
  thicknessOf,
  turnOf,
} from '../../../../core/geometry/interior/panel-record'
import { shelfCut } from '../../../../core/geometry/interior/shelf-cut'
import { endsInPlan, extentOfStrip, lateralStrip } from '../../../../core/geometry/interior/shelf-in-plan'
import { builtBeyond, builtSpan } from '../../../../core/geometry/interior/whole-divider'
import { boundsOf, type Point } from '../../../../core/geometry/outline'
import { shellOf } from '../../../../core/geometry/shell/walls'
import { clamp } from '../../../../core/numbers'
import { type Sheet, scaleOf, sharesRect, sideTaperedHalfHeightPx, toCanvas } from '../../sheet/mapping'
import { drawnSpan, type Range, rangeOf } from '../../sheet/spans'

// Where a shelf lies on a sheet, px. Its drawing and its handles both take it from here.

/** A lateral shelf on the plan: its stored line, on whose ends the handles sit. */
export function lineOnPlan(el: DesignElement, sheet: Sheet) {
  const [corner, scale] = [sharesRect(sheet), scaleOf(sheet)]
  const [start, end] = endsInPlan(el, sheet.bd).map(({ x, y }) => ({
    x: corner.x + x * scale,
    y: corner.y + y * scale,
  }))
  const middle = { x: (start.x + end.x) / 2, y: (start.y + end.y) / 2 }
  return { start, end, middle, length: Math.hypot(end.x - start.x, end.y - start.y) }
}

/** By how many px a lateral shelf is built longer than its line at either end, to meet its wall. */
export function reachBeyondLine(el: DesignElement, sheet: Sheet): number[] {
  const shell = wallOverhangMm(sheet.bd) > 0 && (turnOf(el) || freeEndsOf(el)) && shellOf(sheet.bd)
  if (!shell) return builtBeyond(el, endsInPlan(el, sheet.bd), sheet.bd).map(mm => mm * scaleOf(sheet))
  const { line, outline } = shelfCut({ ...el, corners: null }, cavityIn(shell, sheet.bd))
  const { minX, maxX } = boundsOf(outline)
  return [-minX, maxX - line.length].map(mm => Math.max(0, mm) * scaleOf(sheet))
}

/** How wide a lateral shelf reads from the front, and how deep from the side, when it stands at an angle. */
export function turnedExtent(el: DesignElement, sheet: Sheet) {
  const { width, depth } = extentOfStrip(lateralStrip(el, sheet.bd), thicknessOf(el))
  return { width: width * scaleOf(sheet), depth: depth * scaleOf(sheet) }
}

/** A shelf's face on the front or side sheet. */
export interface Face {
  columns: Span
  /** The y of its lower and upper edge at an x. */
  edgesAt(x: number): Range
}

export function pointOn({ columns, edgesAt }: Face, { u, v }: FacePoint): Point {
  const x = atShare(columns, u)
  return { x, y: atShare(edgesAt(x), v) }
}

export const holeCentresOn = (face: Face, el: DesignElement): Point[] =>
  holesOf(el).map(({ u, v }) => pointOn(face, { u: clamp(u, 0, 1), v: clamp(v, 0, 1) }))

/** From the front a transverse shelf shows its face, and a lateral one has all of it in the column at `x`. */
export function faceFromFront(el: DesignElement, sheet: Sheet, columns = drawnSpan(sheet, el, 'x')): Face {
  const [top, bottom] = drawnSpan(sheet, el, 'y')
  return { columns, edgesAt: () => [bottom, top] }
}

/** The y of floor and ceiling at an x of the side sheet. Those of a wedge slope. */
export function floorAndCeilingAt(sheet: Sheet, x: number): Range {
  const [baffle, back] = rangeOf(sheet, 'z')
  const middle = atShare(rangeOf(sheet, 'y'), 0.5)
  const half = sideTaperedHalfHeightPx((x - baffle) / (back - baffle), sheet.bd, scaleOf(sheet))
  return [middle + half, middle - half]
}

/** A lateral shelf from the side, foreshortened when it stands at an angle. */
export function faceFromSide(el: DesignElement, sheet: Sheet): Face {
  const middle = atShare(rangeOf(sheet, 'z'), lateralStrip(el, sheet.bd).pivot.y / sheet.bd.iD)
  const half = turnedExtent(el, sheet).depth / 2
  const [low, high] = builtSpan(el, 'y').map(share => clamp(share, 0, 1))
  return {
    columns: turnOf(el) || freeEndsOf(el) ? [middle - half, middle + half] : drawnSpan(sheet, el, 'z'),
    edgesAt(x) {
      const height = floorAndCeilingAt(sheet, x)
      return [atShare(height, low), atShare(height, high)]
    },
  }
}

/** `c1` to `c4` on the side sheet, if the shelf has free corners. */
export const cornersToPx = (el: DesignElement, sheet: Sheet): Point[] | undefined =>
  freeCornersOf(el)?.map(({ ny, nz }) => toCanvas(sheet, { nx: 0.5, ny, nz }))

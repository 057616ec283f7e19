import type { BoxDims } from '../../../contract/box-dims'
import type { Place } from '../../../core/geometry/interior/element-place'
import { anchorOf } from '../../../core/geometry/interior/panel-record'
import type { Point, Rect } from '../../../core/geometry/outline'

// From shares of the cavity to millimetres in a sheet's plane, to canvas pixels, and back. x runs right, y down.

export type View = 'plan' | 'front' | 'side' | 'back'

export interface Margins {
  l: number
  t: number
  r: number
  b: number
}

/** Around the drawing area, canvas px. The bottom one holds a dimension line and the title strip. */
export const MARGIN: Margins = { l: 52, t: 28, r: 14, b: 56 }

/** One view of one box on one canvas: all that the mapping needs. */
export interface Sheet {
  view: View
  /** The canvas, px. */
  CW: number
  CH: number
  /** The drawing area in px, not the millimetres that `bd` has under the same names. */
  iW: number
  iH: number
  bd: BoxDims
  ml: Margins
}

export function sheetOf(view: View, CW: number, CH: number, bd: BoxDims, ml = MARGIN): Sheet {
  return { view, CW, CH, iW: CW - ml.l - ml.r, iH: CH - ml.t - ml.b, bd, ml }
}

/** What a symbol is told when it draws one element on one sheet. */
export interface GeomCtx extends Sheet {
  /** The element's anchor, px. */
  pt: Point
  isSel: boolean
}

export function geomCtxOf(sheet: Sheet, element: Parameters<typeof anchorOf>[0], isSel = false): GeomCtx {
  return { ...sheet, pt: toCanvas(sheet, anchorOf(element)), isSel }
}

/** How the box is fitted into the drawing area. */
interface ViewFrame {
  /** The extent shown, mm. */
  mmW: number
  mmH: number
  /** px per mm, the same on both axes. */
  scale: number
  usedW: number
  usedH: number
  /** What centres it in the drawing area, px. */
  offX: number
  offY: number
}

function extentOf(view: View, { W, H, D, backW, backH }: BoxDims): [mmW: number, mmH: number] {
  if (view === 'plan') return [Math.max(W, backW || W), D]
  if (view === 'side') return [D, Math.max(H, backH || H)]
  return view === 'back' ? [backW || W, backH || H] : [W, H]
}

export function computeViewScale(view: View, bd: BoxDims, aW: number, aH: number): ViewFrame {
  const [mmW, mmH] = extentOf(view, bd)
  const scale = Math.min(aW / mmW, aH / mmH)
  const [usedW, usedH] = [mmW * scale, mmH * scale]
  return { mmW, mmH, scale, usedW, usedH, offX: (aW - usedW) / 2, offY: (aH - usedH) / 2 }
}

export const frameOf = ({ view, bd, iW, iH }: Sheet) => computeViewScale(view, bd, iW, iH)

/** px per mm. */
export const scaleOf = (sheet: Sheet) => frameOf(sheet).scale

/** Where the shares run from 0 to 1, in mm from the outline's corner: the front's cavity, centred in the extent. */
function sharesInMm(view: View, bd: BoxDims): Rect {
  const [mmW, mmH] = extentOf(view, bd)
  const [w, h] = [view === 'side' ? bd.iD : bd.iW, view === 'plan' ? bd.iD : bd.iH]
  return { x: (mmW - w) / 2, y: (mmH - h) / 2, w, h }
}

/** mm from the outline's top left corner. The plan has the baffle at the top, the side at the left. */
export function normToMM(view: View, nx: number, ny: number, nz: number, bd: BoxDims): Point {
  const { x, y, w, h } = sharesInMm(view, bd)
  const across = view === 'side' ? nz : view === 'back' ? 1 - nx : nx
  const down = view === 'plan' ? nz : 1 - ny
  return { x: x + across * w, y: y + down * h }
}

/** The box's outer extent, px. */
export function outlineRect(sheet: Sheet): Rect {
  const { offX, offY, usedW, usedH } = frameOf(sheet)
  return { x: sheet.ml.l + offX, y: sheet.ml.t + offY, w: usedW, h: usedH }
}

/** The outline less the walls, px. */
export function cavityRect(sheet: Sheet): Rect {
  const { x, y, w, h } = outlineRect(sheet)
  const wall = sheet.bd.T * scaleOf(sheet)
  return { x: x + wall, y: y + wall, w: w - 2 * wall, h: h - 2 * wall }
}

/** Where the shares run from 0 to 1, px. It is the cavity rectangle unless the sheet shows a back of another size. */
export function sharesRect(sheet: Sheet): Rect {
  const [outline, scale] = [outlineRect(sheet), scaleOf(sheet)]
  const { x, y, w, h } = sharesInMm(sheet.view, sheet.bd)
  return { x: outline.x + x * scale, y: outline.y + y * scale, w: w * scale, h: h * scale }
}

export function toCanvas(sheet: Sheet, { nx, ny, nz }: Place): Point {
  const { offX, offY, scale } = frameOf(sheet)
  const mm = normToMM(sheet.view, nx, ny, nz, sheet.bd)
  return { x: sheet.ml.l + offX + mm.x * scale, y: sheet.ml.t + offY + mm.y * scale }
}

/** Not held within the walls. The share that the sheet doesn't show is 0.5. */
export function toNorm(sheet: Sheet, point: Point): Place {
  const { x, y, w, h } = sharesRect(sheet)
  const [across, down] = [(point.x - x) / w, (point.y - y) / h]
  if (sheet.view === 'plan') return { nx: across, ny: 0.5, nz: down }
  if (sheet.view === 'side') return { nx: 0.5, ny: 1 - down, nz: across }
  return { nx: sheet.view === 'back' ? 1 - across : across, ny: 1 - down, nz: 0.5 }
}

/** Half the cavity's height on the side sheet of a wedge, px. Floor and ceiling slope alike. */
export function sideTaperedHalfHeightPx(nzFrac: number, bd: BoxDims, scale: number): number {
  const [front, back] = [bd.iH / 2, (bd.backH || bd.H) / 2 - bd.T].map(mm => Math.max(0, mm))
  return (front + (back - front) * nzFrac) * scale
}

/** Begins a closed path around a wedge's cavity between two depths, which lie at `x0` and `x1`. */
export function traceSideTaperedQuad(
  ctx: CanvasRenderingContext2D,
  x0: number,
  x1: number,
  nz0: number,
  nz1: number,
  centerY: number,
  bd: BoxDims,
  scale: number,
): void {
  const [h0, h1] = [nz0, nz1].map(nz => sideTaperedHalfHeightPx(nz, bd, scale))
  ctx.beginPath()
  ctx.moveTo(x0, centerY - h0)
  ctx.lineTo(x1, centerY - h1)
  ctx.lineTo(x1, centerY + h1)
  ctx.lineTo(x0, centerY + h0)
  ctx.closePath()
}

/*
 * Paints the parts that an upright panel's drawings share: name, edge-on strip, joint ticks, face
 * and holes. Each painter takes a `Drawing`, which joins the sheet's mapping and the selection
 * state to the pen and the element, along with a shape already in pixels. Colour follows one order
 * throughout the outlines and names: selection first, then the acoustic role, then the element's
 * own colour.
 */
import type { DesignElement } from '../../../../contract/design-element'
import { type Axis, spanOf } from '../../../../core/geometry/interior/element-place'
import { holeRadiusOf, isAcousticDivider, thicknessOf } from '../../../../core/geometry/interior/panel-record'
import type { Rect } from '../../../../core/geometry/outline'
import { boundsOf, type Point } from '../../../../core/geometry/outline'
import {
  colorOr,
  crossAt,
  fill,
  type Pen,
  SELECTED,
  type Segment,
  stroke,
  strokeOnPaper,
  strokeSegments,
  traceCircle,
  tracePolygon,
  traceRect,
} from '../../../display/ink'
import { archHatch } from '../../drawing/drafting'
import { letter } from '../../drawing/lettering'
import { drawSelectionGlow, glow } from '../../drawing/marks'
import { type GeomCtx, scaleOf } from '../../sheet/mapping'
import { type Face, holeCentresOn } from './shapes'

const NAVY = '#204080'
const CUT_OUT = '#e04040'

/** One shelf being drawn on one sheet. */
export interface Drawing extends GeomCtx {
  ctx: Pen
  el: DesignElement
}

/**
 * The acoustic role overrides a colour stored on the element.
 */
export const dividerRoleColor = (el: DesignElement) =>
  isAcousticDivider(el) ? '#e0803a' : colorOr(el.color, NAVY)

export const labelColor = ({ el, isSel }: Drawing) => (isSel ? SELECTED : dividerRoleColor(el))

/** "DIVIDER T18", what the sheet adds, and the role. */
export function letterName(drawing: Drawing, addition: string, at: Point, size = 6.5, below = 0): void {
  const { ctx, el } = drawing
  const name = `DIVIDER T${thicknessOf(el)}${addition}${isAcousticDivider(el) ? ' 🔊 ACOUSTIC DIVIDER' : ''}`
  letter(ctx, name, at.x, at.y, { size, color: labelColor(drawing), below })
}

/** The shelf seen edge-on. */
export function paintStrip(drawing: Drawing, strip: Rect): void {
  const { ctx, isSel } = drawing
  const { x, y, w, h } = strip
  traceRect(ctx, strip)
  fill(ctx, '#4060a0')
  archHatch(ctx, x, y, w, h, -45, NAVY, 4)
  // The outline is traced again after the hatch, so that the stroke follows the strip and covers
  // the hatch's ends.
  traceRect(ctx, strip)
  strokeOnPaper(ctx, { color: labelColor(drawing), width: isSel ? 2 : 1 })
  if (isSel) drawSelectionGlow(ctx, x, y, w, h)
}

/** A tick across each end of a strip at which the span along `axis` reaches the wall. A height begins at the lower end. */
export function paintJoints({ ctx, el, isSel }: Drawing, { x, y, w, h }: Rect, axis: Axis): void {
  const [low, high] = spanOf(el, axis)
  // A span from 0 to 0.6 gets one tick, at its beginning; one that touches neither wall gets none.
  const ends = [...(low <= 0 ? [0] : []), ...(high >= 1 ? [1] : [])]
  const ticks = ends.map((end): Segment => {
    // Ticks stick out by 0.9 of the thickness on both sides: a strip 10 px thick that begins at
    // 100 has ticks from 91 to 119.
    if (axis === 'x') return [x + end * w, y - 0.9 * h, x + end * w, y + 1.9 * h]
    const row = y + (axis === 'y' ? 1 - end : end) * h
    return [x - 0.9 * w, row, x + 1.9 * w, row]
  })
  strokeSegments(ctx, ticks, { color: isSel ? SELECTED : NAVY, width: 0.9 })
}

/** The shelf seen face-on. Answers the rectangle that holds it. */
export function paintFace(drawing: Drawing, corners: Point[], isRectangle: boolean): Rect {
  const { ctx, el, isSel } = drawing
  const { minX: x, minY: y, maxX, maxY } = boundsOf(corners)
  const [w, h] = [maxX - x, maxY - y]
  tracePolygon(ctx, corners)
  fill(ctx, isAcousticDivider(el) ? 'rgba(224,128,58,0.22)' : 'rgba(64,96,160,0.22)')
  // The hatch covers the whole bounding rectangle, so it is clipped to the polygon. Without the
  // restore, everything drawn later would be clipped as well.
  ctx.save()
  ctx.clip()
  archHatch(ctx, x, y, w, h, -45, NAVY, 7)
  ctx.restore()
  // Restoring the context doesn't bring back the path, so the polygon must be traced again before
  // the stroke.
  tracePolygon(ctx, corners)
  stroke(ctx, { color: labelColor(drawing), ...(isSel ? { width: 2.4 } : { width: 1.4, dash: [6, 3] }) })
  if (isSel && isRectangle) drawSelectionGlow(ctx, x, y, w, h)
  // `glow` is given no coordinates and depends on the path traced above, so nothing may begin
  // another path in between.
  if (isSel && !isRectangle) glow(ctx, 2.4, 8)
  return { x, y, w, h }
}

export function drawVShelfHoles(drawing: Drawing, face: Face): void {
  const { ctx, el, bd } = drawing
  for (const centre of holeCentresOn(face, el)) {
    // At least 2 px, so that a small hole can still be seen on a small sheet: a radius of 15 mm at
    // 0.1 px per mm would be 1.5 px.
    traceCircle(ctx, centre, Math.max(2, holeRadiusOf(el, bd.iW) * scaleOf(drawing)))
    stroke(ctx, { color: CUT_OUT, width: 1.2, dash: [3, 2] })
    strokeSegments(ctx, crossAt(centre, 4), { color: CUT_OUT, width: 1 })
  }
}

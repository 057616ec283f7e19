/*
 * Draws a horn's mouth to scale as a trapezoid, wide edge up, with a caption of its size and
 * profile. The size in mm comes from one helper that the outline, the caption and the hit radius
 * share, so a change to its fallbacks reaches all three.
 */
import { type DesignElement, ET } from '../../../contract/design-element'
import { storedSize } from '../../../core/numbers'
import { colorOr, fill, type Pen, rectAbout, SELECTED, stroke, tracePolygon } from '../../display/ink'
import { captionAround } from '../drawing/caption'
import { drawHandle, drawSelectionGlow } from '../drawing/marks'
import { MIN_HIT_RADIUS, registerHitRadius, registerOnSections } from '../registry'
import { type GeomCtx, scaleOf } from '../sheet/mapping'

/**
 * Width comes first, then height: the renderer unpacks them by position and the caption prints
 * them in that order.
 */
const mouthMmOf = (el: DesignElement) => [storedSize(el.mouthWidthMm, 300), storedSize(el.mouthHeightMm, 150)]

/** A horn's mouth at its true size, the same flare on every sheet. */
function render(ctx: Pen, el: DesignElement, geomCtx: GeomCtx): void {
  const { pt, isSel } = geomCtx
  const own = colorOr(el.color, '#e07820')
  const color = isSel ? SELECTED : own
  const [w, h] = mouthMmOf(el).map(mm => mm * scaleOf(geomCtx))
  const mouth = rectAbout(pt, w, h)
  const { x, y } = mouth
  // Taken from the shorter side, the two insets use up at most 0.56 of the width, so the lower
  // edge never closes. A mouth of 300 by 150 px has insets of 42 and a lower edge of 216.
  const inset = 0.28 * Math.min(w, h)
  tracePolygon(ctx, [
    { x, y },
    { x: x + w, y },
    { x: x + w - inset, y: y + h },
    { x: x + inset, y: y + h },
  ])
  fill(ctx, 'rgba(224,120,32,0.16)')
  stroke(ctx, { color, width: isSel ? 2 : 1 })
  if (isSel) drawSelectionGlow(ctx, x, y, w, h)
  captionAround(ctx, mouth, 'HORN', `${mouthMmOf(el).join('×')}mm ${el.profile || 'cd'}`, color)
  drawHandle(ctx, pt.x, pt.y, isSel, own)
}

registerOnSections(ET.GROUP_HORN, render)
registerHitRadius(ET.GROUP_HORN, (el, _view, geomCtx) =>
  Math.max(MIN_HIT_RADIUS, (Math.max(...mouthMmOf(el)) * scaleOf(geomCtx)) / 2),
)

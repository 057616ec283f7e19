/*
 * Draws a reflector to scale as a tinted, hatched rectangle with its size as a caption. Drawing,
 * caption and hit radius read the same pair of millimetre sizes, which the sheet's scale turns
 * into px.
 */
import { type DesignElement, ET } from '../../../contract/design-element'
import { storedSize } from '../../../core/numbers'
import { colorOr, fill, type Pen, rectAbout, SELECTED, stroke, traceRect } from '../../display/ink'
import { captionAround } from '../drawing/caption'
import { archHatch } from '../drawing/drafting'
import { drawHandle, drawSelectionGlow } from '../drawing/marks'
import { MIN_HIT_RADIUS, registerHitRadius, registerOnSections } from '../registry'
import { type GeomCtx, scaleOf } from '../sheet/mapping'

const YELLOW = '#c0a020'

const sizeMmOf = (el: DesignElement) => [storedSize(el.widthMm, 100), storedSize(el.heightMm, 60)]

/** A panel at its true size, the same rectangle on every sheet. */
function render(ctx: Pen, el: DesignElement, geomCtx: GeomCtx): void {
  const { pt, isSel } = geomCtx
  const color = isSel ? SELECTED : YELLOW
  const [w, h] = sizeMmOf(el).map(mm => mm * scaleOf(geomCtx))
  const panel = rectAbout(pt, w, h)
  traceRect(ctx, panel)
  fill(ctx, 'rgba(192,160,32,0.16)')
  archHatch(ctx, panel.x, panel.y, w, h, -45, '#8a6f18', 6)
  // The outline is traced again because the hatch has been drawn since the fill, and the border
  // belongs on top of it.
  traceRect(ctx, panel)
  stroke(ctx, { color, width: isSel ? 2 : 1 })
  if (isSel) drawSelectionGlow(ctx, panel.x, panel.y, w, h)
  captionAround(ctx, panel, 'REFLECTOR', `${sizeMmOf(el).join('×')}mm`, color)
  drawHandle(ctx, pt.x, pt.y, isSel, colorOr(el.color, YELLOW))
}

registerOnSections(ET.REFLECTOR, render)
// Half the longer side covers the panel's whole length and reaches past its long edges: 100 by 60
// px gives a radius of 50, which is 20 beyond the upper and lower edge.
registerHitRadius(ET.REFLECTOR, (el, _view, geomCtx) =>
  Math.max(MIN_HIT_RADIUS, (Math.max(...sizeMmOf(el)) * scaleOf(geomCtx)) / 2),
)

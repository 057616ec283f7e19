/*
 * Draws a level plate on the front, side and plan sheets, and on loading registers its drawing,
 * hit radius and end handles for `ET.H_BRACE`. Front and side share one strip, measured along x or
 * z, while the plan shows the face, either as a rectangle from the spans or as a free outline.
 * Strip, rectangle and handles all start from `fittedBrace`, so a change to the fitting moves them
 * together. Grips are painted after the body, so they lie on top of it.
 */
import { type DesignElement, ET, type PlanPoint } from '../../../contract/design-element'
import { braceCut, fittedBrace } from '../../../core/geometry/interior/brace-cut'
import { cavityIn } from '../../../core/geometry/interior/cavity'
import { freeOutlineOf, holeRadiusOf, thicknessOf } from '../../../core/geometry/interior/panel-record'
import { shellOf } from '../../../core/geometry/shell/walls'
import {
  colorOr,
  fill,
  type Line,
  type Pen,
  paintDisc,
  SELECTED,
  stroke,
  strokeOnPaper,
  tracePolygon,
  traceRect,
} from '../../display/ink'
import { archHatch } from '../drawing/drafting'
import { letter } from '../drawing/lettering'
import { drawHandle, drawSelectionGlow, glow } from '../drawing/marks'
import { endHandles, type SpanHandle } from '../handles'
import { registerHitRadius, registerSpanHandles, registerSymbol } from '../registry'
import { type GeomCtx, scaleOf, toCanvas, type View } from '../sheet/mapping'
import { drawnSpan } from '../sheet/spans'
import { drawGrips, panelHitRadius, thicknessPx } from './panel-grip'

// A level plate: a strip on the front and side sheets, its whole face in plan.

const OCHRE = '#c09030'
/**
 * `OCHRE` at 22% opacity, so that what lies under the face stays visible. Change the two together.
 */
const OCHRE_FACE = 'rgba(192,144,48,0.22)'
const BROWN = '#8a6020'
const DARK_BROWN = '#5a3c0a'

const nameOf = (el: DesignElement) => `H-BRACE T${thicknessOf(el)}`
const anchorColorOf = (el: DesignElement) => colorOr(el.color, '#8B6914')

const faceLine = (isSel: boolean): Line =>
  isSel ? { color: SELECTED, width: 2.4 } : { color: BROWN, width: 1.4, dash: [6, 3] }

/**
 * These are asked of the fitted brace, the same one that `renderStrip` measures, and not of the
 * raw element. The front sheet shows the width and the side sheet the depth; other sheets offer no
 * end to drag.
 */
function spanHandles(el: DesignElement, view: View, geomCtx: GeomCtx): SpanHandle[] {
  if (view !== 'front' && view !== 'side') return []
  return endHandles(geomCtx, fittedBrace(el, geomCtx.bd), view === 'front' ? 'x' : 'z', geomCtx.pt)
}

/** The holes that are cut: from above where they lie, from the front all at the height `y`. */
function drawHoles(ctx: Pen, el: DesignElement, geomCtx: GeomCtx, width: number, y?: number): void {
  const { bd } = geomCtx
  const shell = shellOf(bd)
  // A box without a shell has no cavity to fit the cut into, so no hole is drawn.
  for (const hole of shell ? braceCut(el, cavityIn(shell, bd)).holes : []) {
    // The cut gives millimetres within the cavity, which become shares here: with an inner width
    // of 400, a hole at 100 lies at nx 0.25. The height share is only a filler, since the plan
    // ignores it and the front passes its own `y`.
    const at = toCanvas(geomCtx, { nx: hole.x / bd.iW, ny: 0.5, nz: hole.y / bd.iD })
    paintDisc(ctx, { x: at.x, y: y ?? at.y }, holeRadiusOf(el, bd.iW) * scaleOf(geomCtx), {
      fill: '#fff',
      line: { color: BROWN, width },
    })
  }
}

function renderStrip(ctx: Pen, el: DesignElement, geomCtx: GeomCtx): void {
  const { view, pt, isSel } = geomCtx
  const isFront = view === 'front'
  const [left, right] = drawnSpan(geomCtx, fittedBrace(el, geomCtx.bd), isFront ? 'x' : 'z')
  const h = thicknessPx(el, geomCtx)
  // The anchor marks the middle of the thickness, so half of it lies above `pt.y` and half below.
  const strip = { x: left, y: pt.y - h / 2, w: right - left, h }
  traceRect(ctx, strip)
  fill(ctx, OCHRE)
  archHatch(ctx, strip.x, strip.y, strip.w, h, 45, BROWN, 4)
  if (isFront) drawHoles(ctx, el, geomCtx, 0.8, pt.y)
  // Traced once more because hatch and holes have drawn in between. The outline then follows the
  // strip and lies over both.
  traceRect(ctx, strip)
  strokeOnPaper(ctx, isSel ? { color: SELECTED, width: 2 } : { color: DARK_BROWN, width: 1 })
  if (isSel && isFront) glow(ctx, 2, 8)
  if (isSel && !isFront) drawSelectionGlow(ctx, strip.x, strip.y, strip.w, h)

  const lettering = { color: DARK_BROWN, below: 3 }
  // The name stands 4 px outside the strip and is aligned so that it grows away from it: leftward
  // on the front sheet, rightward on the side sheet.
  if (isFront) letter(ctx, nameOf(el), left - 4, pt.y, { ...lettering, size: 7, align: 'right' })
  else letter(ctx, nameOf(el), right + 4, pt.y, { ...lettering, size: 6.5, align: 'left' })
  drawGrips(ctx, geomCtx, anchorColorOf(el), spanHandles(el, view, geomCtx))
}

function renderPlan(ctx: Pen, el: DesignElement, geomCtx: GeomCtx): void {
  const outline = freeOutlineOf(el)
  // A free outline replaces the rectangle altogether; the spans are then not read for the body.
  if (outline) drawFreeFace(ctx, el, outline, geomCtx)
  else drawFace(ctx, el, geomCtx)
  drawGrips(ctx, geomCtx, anchorColorOf(el), [])
}

function drawFace(ctx: Pen, el: DesignElement, geomCtx: GeomCtx): void {
  const { isSel, bd } = geomCtx
  // In plan the depth runs down the canvas, so the z span gives top and bottom. `drawnSpan` puts
  // the smaller pixel first, which keeps width and height from going negative when a stored pair
  // is reversed.
  const [[x, right], [y, bottom]] = (['x', 'z'] as const).map(axis =>
    drawnSpan(geomCtx, fittedBrace(el, bd), axis),
  )
  const [w, h] = [right - x, bottom - y]
  traceRect(ctx, { x, y, w, h })
  fill(ctx, OCHRE_FACE)
  archHatch(ctx, x, y, w, h, 45, BROWN, 7)
  traceRect(ctx, { x, y, w, h })
  stroke(ctx, faceLine(isSel))
  if (isSel) drawSelectionGlow(ctx, x, y, w, h)
  drawHoles(ctx, el, geomCtx, 0.7)
  letter(ctx, `${nameOf(el)} (FACE VIEW)`, x + w / 2, y - 5, { size: 7, color: isSel ? SELECTED : BROWN })
}

function drawFreeFace(ctx: Pen, el: DesignElement, outline: PlanPoint[], geomCtx: GeomCtx): void {
  const { pt, isSel } = geomCtx
  // The plan doesn't use the height share, so 0.5 merely completes the place.
  const corners = outline.map(({ nx, nz }) => toCanvas(geomCtx, { nx, ny: 0.5, nz }))
  tracePolygon(ctx, corners)
  fill(ctx, OCHRE_FACE)
  stroke(ctx, faceLine(isSel))
  if (isSel) for (const { x, y } of corners) drawHandle(ctx, x, y, true, SELECTED)
  // y grows downward, so the smallest one is the highest corner. The name stands 8 px above it, at
  // the anchor's x.
  const top = Math.min(...corners.map(({ y }) => y))
  const name = `${nameOf(el)} (BEBAS, ${corners.length} titik)`
  letter(ctx, name, pt.x, top - 8, { size: 7, color: isSel ? SELECTED : BROWN })
}

registerSymbol(ET.H_BRACE, 'front', renderStrip)
registerSymbol(ET.H_BRACE, 'plan', renderPlan)
registerSymbol(ET.H_BRACE, 'side', renderStrip)
// The flag tells whether the sheet shows the plate's face, which is so in plan only.
registerHitRadius(ET.H_BRACE, (el, view, geomCtx) => panelHitRadius(el, geomCtx, view === 'plan'))
registerSpanHandles(ET.H_BRACE, spanHandles)

/*
 * Draws one duct or chamber as a small marker with its name above and its measurements below.
 * Front and plan share one renderer, whose icon is a share of the drawing area, while the side
 * view uses a fixed size in px. Only a segType of 'chamber' makes a chamber; any other value is
 * drawn as a duct.
 */
import { type DesignElement, ET } from '../../../contract/design-element'
import {
  colorOr,
  fill,
  type Pen,
  rectAbout,
  SELECTED,
  stroke,
  strokeSegments,
  traceRect,
} from '../../display/ink'
import { archHatch } from '../drawing/drafting'
import { letter } from '../drawing/lettering'
import { drawHandle, labelLane } from '../drawing/marks'
import { type HitCtx, MIN_HIT_RADIUS, registerHitRadius, registerSymbol } from '../registry'
import type { GeomCtx } from '../sheet/mapping'

// One duct or chamber of an internal path: a schematic marker, sized by the sheet and not by the segment.

const LILAC = '#f0e8ff'

const isChamber = (el: DesignElement) => el.segType === 'chamber'
const colorOf = (el: DesignElement) => colorOr(el.color, '#00b8a0')

/**
 * On a drawing area of 600 by 500 px a chamber is 30 by 25 px and a duct 30 by 12. The hit radius
 * takes its size from here too.
 */
const iconOf = (el: DesignElement, { pt, iW, iH }: HitCtx) =>
  rectAbout(pt, 0.05 * iW, (isChamber(el) ? 0.05 : 0.024) * iH)

const nameOf = (el: DesignElement) => String(el.label ?? '')

/**
 * A measurement that is null or undefined reads as a dash, while a stored 0 is still printed as 0.
 */
const detailOf = (el: DesignElement) =>
  isChamber(el) ? `${el.volumeL ?? '–'}L` : `${el.lengthMm ?? '–'}mm A=${el.areaCm2 ?? '–'}cm²`

function renderFrontOrPlan(ctx: Pen, el: DesignElement, geomCtx: GeomCtx): void {
  const { view, pt, isSel } = geomCtx
  const color = colorOf(el)
  const icon = iconOf(el, geomCtx)
  const { x, y, w, h } = icon
  const cornerRadius = isChamber(el) ? 0 : 0.3 * h
  traceRect(ctx, icon, cornerRadius)
  // The two digits appended are an alpha in hex, so the colour has to be a six-digit hex one for
  // this to parse.
  fill(ctx, isChamber(el) ? `${color}22` : `${LILAC}11`)
  if (isChamber(el)) archHatch(ctx, x, y, w, h, 45, color, 4)
  else strokeSegments(ctx, [[x, pt.y, x + w, pt.y]], { color: `${color}99`, width: 0.6, dash: [3, 2] })
  // Traced a second time so that the border can be stroked over the hatch or centre line drawn
  // since the fill.
  traceRect(ctx, icon, cornerRadius)
  stroke(ctx, isSel ? { color: SELECTED, width: 2.2 } : { color, width: 1.3 })
  // Each label lane lifts the name by another 8 px, so that neighbours' names can avoid each
  // other: offset -5 in lane 0, -13 in lane 1.
  letter(ctx, nameOf(el), pt.x, y, { size: 6.5, color, below: -5 - 8 * labelLane(el) })
  letter(ctx, detailOf(el), pt.x, y + h, { size: 6.5, color, below: 10 })
  if (view === 'front') drawHandle(ctx, pt.x, pt.y, isSel, color)
}

function renderSide(ctx: Pen, el: DesignElement, { pt, isSel }: GeomCtx): void {
  const color = colorOf(el)
  if (isChamber(el)) traceRect(ctx, rectAbout(pt, 7, 7))
  else traceRect(ctx, rectAbout(pt, 9, 4), 1.5)
  fill(ctx, `${isChamber(el) ? color : LILAC}33`)
  stroke(ctx, { color: isSel ? SELECTED : color, width: 1.2 })
  letter(ctx, nameOf(el), pt.x, pt.y, { size: 6, color, below: -9 - 8 * labelLane(el) })
  letter(ctx, detailOf(el), pt.x, pt.y, { size: 6, color, below: 13 })
}

registerSymbol(ET.GROUP_DUCT, 'front', renderFrontOrPlan)
registerSymbol(ET.GROUP_DUCT, 'plan', renderFrontOrPlan)
registerSymbol(ET.GROUP_DUCT, 'side', renderSide)
// The side marker is of fixed size and takes the minimum radius. Elsewhere 0.6 of the longer side
// reaches a little past the icon's edge: an icon 30 px wide asks for 18.
registerHitRadius(ET.GROUP_DUCT, (el, view, geomCtx) => {
  const { w, h } = iconOf(el, geomCtx)
  return view === 'side' ? MIN_HIT_RADIUS : Math.max(MIN_HIT_RADIUS, 0.6 * w, 0.6 * h)
})

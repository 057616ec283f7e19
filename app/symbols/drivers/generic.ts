/*
 * Draws a loudspeaker driver face-on for the front sheet and edge-on for plan and side, and
 * registers both drawings with a hit radius. Sizes come from the element for a group's driver and
 * from the form for the single one; `radiiOf` turns them into flange and cutout radii in px, which
 * the drawings and the hit area share. Nothing is kept between calls, so a changed form or scale
 * shows at the next draw.
 */
import { type DesignElement, ET } from '../../../contract/design-element'
import { toRadians } from '../../../core/geometry/angles'
import { driverFacingAngleDeg } from '../../../core/geometry/interior/driver-facing'
import type { Point } from '../../../core/geometry/outline'
import { storedNumber, storedSize } from '../../../core/numbers'
import {
  colorOr,
  crossAt,
  type Pen,
  paintDisc,
  rectAbout,
  SELECTED,
  stroke,
  strokeSegments,
  traceCircle,
  traceRect,
  turned,
} from '../../display/ink'
import { page } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { captionUnder } from '../drawing/caption'
import { letter, textGrowth } from '../drawing/lettering'
import { drawHandle, drawSelectionGlow, labelLane } from '../drawing/marks'
import { MIN_HIT_RADIUS, registerHitRadius, registerSymbol } from '../registry'
import { type GeomCtx, type Sheet, scaleOf, type View } from '../sheet/mapping'
import { computeFlangeGeometry } from './flange'
import { DRIVER_FRONT_IMG, DRIVER_SIDE_IMG } from './pictures'

const NAVY = '#1a2a4a'
const DARK_BLUE = '#1040a0'
const SELECTED_FACE = '#0060ff'
const DASH = [3, 2]

const isOfGroup = ({ type }: DesignElement) => type === ET.GROUP_DRIVER

/** Inches; 0 when there is none. The single driver's sizes are the form's. */
const basketOf = (el: DesignElement) => storedSize(isOfGroup(el) ? el.basketIn : g('basketIn'), 0)

/**
 * A basket size wins over the cone area, which counts only when `basketOf` gives 0. The numbers
 * here are the fallback areas in cm².
 */
function radiiOf(el: DesignElement, sheet: Sheet) {
  const sdCm2 = isOfGroup(el) ? storedSize(el.sdCm2, 100) : storedSize(g('Sd'), 530)
  return computeFlangeGeometry(sdCm2, basketOf(el), scaleOf(sheet))
}

function nameOf(el: DesignElement): string {
  if (!isOfGroup(el)) return basketOf(el) ? `${basketOf(el)}" DRIVER` : 'DRIVER'
  const quantity = storedNumber(el.quantity, 1)
  // `unitIndex` counts from 0 and is shown from 1: index 1 of quantity 3 reads " #2/3". A lone
  // unit gets no number.
  const unit =
    el.unitIndex != null && quantity > 1 ? ` #${storedNumber(el.unitIndex, 0) + 1}/${quantity}` : ''
  return String(el.label ?? '').toUpperCase() + unit
}

/** Face-on. Several pictures on one baffle would hide each other, so the drivers of groups then become plain discs. */
function renderFront(ctx: Pen, el: DesignElement, geomCtx: GeomCtx): void {
  const { pt, isSel } = geomCtx
  const { flange, cutout } = radiiOf(el, geomCtx)
  const color = isSel ? SELECTED_FACE : isOfGroup(el) ? colorOr(el.color, NAVY) : NAVY
  // Counts the group drivers of the whole design, wherever they sit; before a design exists the
  // count is 0. The single driver is never crowded and keeps its picture.
  const isCrowded = isOfGroup(el) && (page.DS?.elements.filter(isOfGroup).length ?? 0) > 1
  if (isCrowded) drawDisc(ctx, geomCtx, flange, color)
  else drawBasket(ctx, geomCtx, flange, cutout, color)

  // The radius in px goes back to a diameter in mm: 100 px at 0.8 px/mm gives 250.
  const cutoutMm = Math.round((2 * cutout) / scaleOf(geomCtx))
  captionUnder(ctx, el, { x: pt.x, y: pt.y + flange }, 11, [nameOf(el), `Ø${cutoutMm}mm CUTOUT`], color)
  drawHandle(ctx, pt.x, pt.y, isSel, DARK_BLUE)
}

function drawDisc(ctx: Pen, { pt, isSel }: GeomCtx, flange: number, color: string): void {
  paintDisc(ctx, pt, flange, { fill: 'rgba(255,255,255,0.85)', line: { color, width: isSel ? 2 : 1.1 } })
  strokeSegments(ctx, crossAt(pt, 0.22 * flange), { color, width: 0.8 })
  if (isSel) drawSelectionGlow(ctx, pt.x - flange, pt.y - flange, 2 * flange, 2 * flange)
}

function drawBasket(ctx: Pen, { pt, isSel }: GeomCtx, flange: number, cutout: number, color: string): void {
  const width = isSel ? 2 : 1
  // The frame is cut flat, so the picture is lower than wide: a flange of 56 px gives 112 by 100.
  const { x, y, w, h } = rectAbout(pt, 2 * flange, 2 * flange * DRIVER_FRONT_IMG.heightPerWidth)
  const isPictured = DRIVER_FRONT_IMG.draw(ctx, x, y, w, h)
  traceCircle(ctx, pt, cutout)
  stroke(ctx, { color, width: 0.8 * width, dash: DASH })
  // Both strokes below use this one path. The solid rim stands in for the picture until that has
  // loaded; the dashed one marks the selection either way.
  traceCircle(ctx, pt, flange)
  if (!isPictured) stroke(ctx, { color, width })
  if (isSel) stroke(ctx, { color: SELECTED, width: 1.5, dash: DASH })
}

/** Which way the body runs from the flange on the screen: (sin a, cos a) in plan, and what the other sheets see of that. */
function backwardOn(view: View, el: DesignElement): Point {
  // At 0° the body runs down the plan, (0, 1), and to the right on the side sheet, (1, 0). Outside
  // the plan only the sign counts, so a driver at an angle is drawn there as if square to the
  // sheet.
  const angle = toRadians(driverFacingAngleDeg(el))
  if (view === 'plan') return { x: Math.sin(angle), y: Math.cos(angle) }
  return { x: (view === 'side' ? Math.cos(angle) : Math.sin(angle)) < 0 ? -1 : 1, y: 0 }
}

/** Edge-on: the flange lies across the anchor. */
function renderPlanOrSide(ctx: Pen, el: DesignElement, geomCtx: GeomCtx): void {
  const { pt, isSel } = geomCtx
  const { flange } = radiiOf(el, geomCtx)
  const back = backwardOn(geomCtx.view, el)
  const color = isOfGroup(el) ? colorOr(el.color, DARK_BLUE) : DARK_BLUE
  // Turns the local y axis onto `back`: for (1, 0) the angle is -90°, which carries (0, 1) to (1,
  // 0). Inside the callback the anchor is the origin and the body extends toward positive y.
  turned(ctx, pt, Math.atan2(-back.x, back.y), () => {
    const box = { x: -flange, y: 0, w: 2 * flange, h: 2 * flange * DRIVER_SIDE_IMG.heightPerWidth }
    const isPictured = DRIVER_SIDE_IMG.draw(ctx, box.x, box.y, box.w, box.h)
    if (!isPictured) strokeSegments(ctx, [[-flange, 0, flange, 0]], { color, width: 1.2 })
    // Leaves only the callback; the name and the handle still follow.
    if (!isSel) return
    traceRect(ctx, box)
    stroke(ctx, { color: SELECTED, width: 1.5, dash: DASH })
  })
  if (isOfGroup(el)) {
    // The name stands 6 px beyond the flange on the side away from the body, and moves sideways by
    // its lane so that names of one group don't overlap. With a flange of 50, index 1 and a growth
    // of 1, a body running down puts it 11 px left of the anchor and 56 above.
    const [ahead, aside] = [flange + 6, storedNumber(el.groupIndex, labelLane(el)) * 11 * textGrowth()]
    const [x, y] = [pt.x - back.x * ahead - back.y * aside, pt.y - back.y * ahead + back.x * aside]
    letter(ctx, nameOf(el), x, y, { size: 6.5, color })
  }
  drawHandle(ctx, pt.x, pt.y, isSel, color)
}

for (const kind of [ET.DRIVER, ET.GROUP_DRIVER]) {
  registerSymbol(kind, 'front', renderFront)
  registerSymbol(kind, 'plan', renderPlanOrSide)
  registerSymbol(kind, 'side', renderPlanOrSide)
  // The circle spans the full flange even where the driver is seen edge-on, and a flange of 10 px
  // still answers within 16.
  registerHitRadius(kind, (el, _view, geomCtx) => Math.max(MIN_HIT_RADIUS, radiiOf(el, geomCtx).flange))
}

/*
 * Composes the engineering sheet: paper and frames, title block, the views with their names and
 * section marks, and the outer dimensions. layOutSheet decides the rectangles and the common
 * scale, and the painters of the views receive both, so that the views agree in size. The lower
 * row, with plan, section and position list, is drawn only if the layout has room for it. Text and
 * symbols go on after the view they belong to.
 */
import type { BoxDims } from '../../../contract/box-dims'
import type { Rect } from '../../../core/geometry/outline'
import { inset, rect } from '../../../core/geometry/rect'
import { numberIn } from '../../design/form-values'
import { type Pen, paintRect } from '../../display/ink'
import { g } from '../../shell/page-helpers'
import { drawnCabinet, drawnElements } from '../drawn-cabinet'
import { write } from '../pen/lettering'
import type { Picture } from '../pen/picture'
import { onceSized } from '../sized-picture'
import { drawFullDimLine, drawingLabel, drawSectionMark, INK, visibleEdge, WHITE } from './drafting'
import { featurePositions } from './feature-positions'
import { drawingLayers } from './layers'
import { layOutSheet, SHEET_SIZE, TITLE_BLOCK } from './layout'
import { drawTitleBlock } from './title-block'
import { drawFrontElevation, drawSectionAA, drawSideElevation, drawTopPlan, type Placed } from './views'

/** Four views of the single-driver cabinet over a title block. The chosen drawing scale is only written on it. */
export const ENGINEERING_SHEET: Picture = onceSized({ ...SHEET_SIZE, draw })

/** px above a view: clear of the front's axis in the upper row, and of the plan's section mark in the lower. */
const LABEL_RISE = { upper: 24, lower: 27 }

function draw(ctx: Pen): void {
  const cabinet = drawnCabinet()
  const { W, H, D, T, boxType, port } = cabinet
  // This number goes into the titles and the title block; the drawing itself is sized by s, in px
  // per mm.
  const scale = numberIn(g, 'drawScale', 10)
  const { s, front, side, plan, section, hasLowerRow } = layOutSheet(cabinet)
  // The tuple is spread into the painters' arguments, so its order must match theirs. The fifth
  // value is the wall in px: 18 mm at 0.4 px per mm gives 7.2.
  const placed = ({ x, y, w, h }: Rect): Placed => [x, y, w, h, T * s, s]
  const name = ({ x, y, w }: Rect, text: string) =>
    drawingLabel(ctx, x + w / 2, y - LABEL_RISE[y === front.y ? 'upper' : 'lower'], text, scale)

  // Has to come first, as its white fill covers the whole canvas.
  drawPaper(ctx)
  const { x, y, w, h } = TITLE_BLOCK
  drawTitleBlock(ctx, x, y, w, h, W, H, D, T, scale, boxType, cabinet.material)
  drawFrontElevation(ctx, ...placed(front), cabinet)
  name(front, 'FRONT ELEVATION')
  drawSectionMark(ctx, front.x - 5, front.y + front.h / 2, 'A')
  drawSideElevation(ctx, ...placed(side), cabinet)
  name(side, 'SIDE ELEVATION (RIGHT)')
  if (hasLowerRow) {
    drawTopPlan(ctx, ...placed(plan), cabinet)
    name(plan, 'TOP PLAN')
    drawSectionMark(ctx, plan.x + plan.w / 2, plan.y - 5, 'A')
    // The list starts 16 px below the plan and may run down to 640 px, at the plan's width.
    if (drawingLayers.dims) drawFeaturePositionList(ctx, plan.x, plan.y + plan.h + 16, 640, plan.w, cabinet)
    // The height is passed in cm but a slot's width in mm, and a round port passes 0 for it.
    // Without a port the section is drawn as sealed, whatever the box type says.
    if (port) drawSectionAA(ctx, ...placed(section), boxType, port.height / 10, port.isSlot ? port.width : 0)
    else drawSectionAA(ctx, ...placed(section), 'sealed', 0)
    name(section, 'SECTION A-A (HORIZONTAL)')
  }
  dimensionBelow(ctx, front, W)
  // Runs 22 px left of the front view, with its figure turned upright.
  drawFullDimLine(ctx, front.x - 22, front.y, front.x - 22, front.y + front.h, `${H} mm`, INK, true)
  dimensionBelow(ctx, side, D)
}

function drawPaper(ctx: Pen): void {
  const paper = rect(0, 0, SHEET_SIZE.width, SHEET_SIZE.height)
  paintRect(ctx, paper, { fill: WHITE })
  for (const margin of [6, 14]) paintRect(ctx, inset(paper, margin), { line: visibleEdge(2) })
}

function dimensionBelow(ctx: Pen, { x, y, w, h }: Rect, mm: number): void {
  drawFullDimLine(ctx, x, y + h + 18, x + w, y + h + 18, `${mm} mm`)
}

/** Lines that would stand below `yMax` are left out. */
export function drawFeaturePositionList(
  ctx: Pen,
  x: number,
  yStart: number,
  yMax: number,
  widthPx: number,
  bd: BoxDims,
): void {
  // Reckons 3.6 px to a character, and at least 20 characters: 360 px give 100, while 50 px would
  // give 13 and are raised to 20.
  const lines = featurePositions(drawnElements(), bd, Math.max(20, Math.floor(widthPx / 3.6)))
  for (const [i, { text, isTitle }] of lines.entries()) {
    const y = yStart + 9 * i
    // A line exactly at yMax is still written. From 516 to 640 px, at 9 px a line, 14 lines fit.
    if (y > yMax) return
    write(
      ctx,
      text,
      x,
      y,
      isTitle ? { size: 7, color: INK, bold: true } : { size: 7, color: '#1565c0', figures: true },
    )
  }
}

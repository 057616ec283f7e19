/*
 * Draws the sheet's four views of the cabinet: front, side, plan and a typical section. Each
 * paints from the back forward: silhouette, hatched walls, then what lies in the cavity. In the
 * first three, `drawWalls` returns the cavity rectangle, and the design's elements are placed
 * within that instead of the outer view. The section takes no box dimensions and draws its own
 * lining, brace and port. Rectangles are in px; `s` converts mm where a real size is needed.
 */
import type { BoxDims } from '../../../contract/box-dims'
import type { Rect } from '../../../core/geometry/outline'
import { bands, inset, rect, within } from '../../../core/geometry/rect'
import { boxDims } from '../../design/box-dims'
import { line, type Pen, paintRect, type Segment, strokeSegments } from '../../display/ink'
import { write } from '../pen/lettering'
import { clearOfWalls, paintMouth } from '../port-mouth'
import { centreLine, drawWoodHatch, INK, strokeOutline, visibleEdge, WHITE } from './drafting'
import { drawDesignerElementsOverlay } from './element-overlay'
import { drawChamberPressureHeatmap } from './heatmap'
import { drawingLayers } from './layers'
import { buildSideOutline, buildTopPlanOutline } from './layout'

/** A view's corner and extents in px, its wall band in px, and the sheet's scale in px per mm. */
export type Placed = [x: number, y: number, w: number, h: number, t: number, s: number]
/**
 * When `bd` is omitted, the current design's dimensions are read at the moment of drawing.
 */
type ViewArguments = [...Placed, bd?: BoxDims]

const FACE = '#f5f5f5'
const SILHOUETTE = { fill: FACE, line: visibleEdge(1.5) }

/** `angle` is for all four; without it each band is hatched along its length. */
function hatchBands(ctx: Pen, area: Rect, thickness: number, color: string, angle?: number): void {
  // The first two bands are the horizontal ones, hence 0° for them and 90° for the other two.
  for (const [i, { x, y, w, h }] of bands(area, thickness).entries()) {
    drawWoodHatch(ctx, x, y, w, h, angle ?? (i < 2 ? 0 : 90), color)
  }
}

/** The walls lie on the view's full rectangle, whatever the silhouette. Returns the cavity. */
function drawWalls(ctx: Pen, view: Rect, t: number): Rect {
  const cavity = inset(view, t)
  hatchBands(ctx, view, t, '#777')
  paintRect(ctx, cavity, { line: visibleEdge(1) })
  return cavity
}

export function drawFrontElevation(ctx: Pen, ...[x, y, w, h, t, s, bd = boxDims()]: ViewArguments): void {
  const view = rect(x, y, w, h)
  paintRect(ctx, view, SILHOUETTE)
  const cavity = drawWalls(ctx, view, t)
  // The hatching was laid over the silhouette's border, so the edge is stroked again.
  paintRect(ctx, view, { line: visibleEdge(1) })
  drawDesignerElementsOverlay(ctx, 'front', cavity.x, cavity.y, cavity.w, cavity.h, bd, s)
  strokeSegments(ctx, [[x + w / 2, y - 10, x + w / 2, y + h + 10]], centreLine())
}

/** The baffle is at the left. */
export function drawSideElevation(ctx: Pen, ...[x, y, w, h, t, s, bd = boxDims()]: ViewArguments): void {
  const view = rect(x, y, w, h)
  // Only a tilt changes the side silhouette; a nose or taper shows in the plan instead.
  if (bd.tiltDeg) strokeOutline(ctx, buildSideOutline(bd, x, y, w, h, s), FACE)
  else paintRect(ctx, view, SILHOUETTE)
  const cavity = drawWalls(ctx, view, t)
  drawDesignerElementsOverlay(ctx, 'side', cavity.x, cavity.y, cavity.w, cavity.h, bd, s)
  // Two leaders mark the outer and inner faces of the top wall. The label between them gives the
  // thickness in mm from `bd`, while their spacing is `t` in px.
  const leaders = [y, y + t].map((at): Segment => [x, at, x - 20, at])
  strokeSegments(ctx, leaders, line(INK, 0.5, [2, 2]))
  write(ctx, `${bd.T}mm`, x - 23, y + t / 2 + 3, { size: 8, color: INK, figures: true, align: 'right' })
}

/** The baffle is at the top. */
export function drawTopPlan(ctx: Pen, ...[x, y, w, d, t, s, bd = boxDims()]: ViewArguments): void {
  const view = rect(x, y, w, d)
  if (bd.noseLengthMm > 0 || bd.taperDeg) strokeOutline(ctx, buildTopPlanOutline(bd, x, y, w, d, s), FACE)
  else paintRect(ctx, view, SILHOUETTE)
  const cavity = drawWalls(ctx, view, t)
  // The heatmap goes down before the elements, so that they stay visible on top of it.
  if (drawingLayers.heatmap) drawChamberPressureHeatmap(ctx, cavity.x, cavity.y, cavity.w, cavity.h, bd)
  drawDesignerElementsOverlay(ctx, 'top', cavity.x, cavity.y, cavity.w, cavity.h, bd, s)
}

/** A typical cut: it shows a lining and a brace whatever the design has. */
export function drawSectionAA(
  ctx: Pen,
  ...[x, y, w, d, t, s, boxType, portDiamCm, slotWidthMm = 0]: [
    ...Placed,
    boxType: string,
    portDiamCm: number,
    slotWidthMm?: number,
  ]
): void {
  const view = rect(x, y, w, d)
  const cavity = inset(view, t)
  paintRect(ctx, view, { ...SILHOUETTE, fill: '#fffde7' })
  hatchBands(ctx, view, t, '#555', 45)
  for (const edge of [view, cavity]) paintRect(ctx, edge, { line: visibleEdge(1) })
  // The added "c" is an alpha digit, 12/15 or 80 % opaque, which works only while `WHITE` is a
  // three-digit hex colour.
  paintRect(ctx, cavity, { fill: `${WHITE}c` })
  hatchBands(ctx, cavity, 0.55 * t, '#4caf50')
  // Centred at half the depth: it starts 0.3 t above the middle and is 0.6 t thick, with a gap of
  // 2 px at either side wall.
  const brace = rect(cavity.x + 2, y + d / 2 - 0.3 * t, cavity.w - 4, 0.6 * t)
  drawWoodHatch(ctx, brace.x, brace.y, brace.w, brace.h, 45, '#8B6914')
  paintRect(ctx, brace, { line: line('#8B6914', 0.8) })
  if (boxType !== 'ported') return
  // Centimetres become mm, then px at 90 % of true size: a 10 cm port at s = 0.466 is 41.9 px.
  // Without a slot width both extents are the diameter; with one, the diameter gives the slot's
  // height.
  const [width, height] = [slotWidthMm || 10 * portDiamCm, 10 * portDiamCm].map(mm => mm * s * 0.9)
  const { x: across, y: down } = within(view, 0.72, 0.65)
  // Only the place across depends on the mouth's width; the place down stays at 65 % of the view.
  const centre = { x: clearOfWalls(cavity, across, width), y: down }
  paintMouth(ctx, centre, width, height, slotWidthMm > 0, { fill: WHITE, line: line('#7c4dff', 1.5) })
}

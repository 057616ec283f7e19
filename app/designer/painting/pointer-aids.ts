/*
 * Draws the passing aids around the pointer and the selection: a ghost of the element to be
 * placed, projection lines, the origin, a crosshair with its readout and the outline being drawn.
 * Pointer positions are canvas px, while stored places are shares of the box that are mapped onto
 * the sheet at each drawing. Nothing here changes the design or the pointer's state; the functions
 * just read them and paint.
 */
import { ET } from '../../../contract/design-element'
import { isWithin } from '../../../core/geometry/interior/element-place'
import type { Point, Rect } from '../../../core/geometry/outline'
import {
  crossAt,
  fill,
  type Pen,
  paintDisc,
  paintRect,
  type Segment,
  stroke,
  strokeSegments,
  traceCircle,
} from '../../display/ink'
import { textGrowth } from '../../symbols/drawing/lettering'
import { cavityRect, geomCtxOf, type Sheet, scaleOf, toCanvas, toNorm } from '../../symbols/sheet/mapping'
import { selectedElement } from '../design-state'
import { onPlanSheet } from '../sheets/hit-test'
import { type PointerState, vState } from '../sheets/views'
import { figures, setLettering } from './captions'

// What helps the hand while it works. None of it is part of the design.

const dashed = (color: string) => ({ color, width: 1.5, dash: [3, 2] })

/**
 * Types whose ghost is a ring, with its colour. A type that is neither in here nor one of the two
 * boards below gets no ghost.
 */
const GHOST_RINGS = new Map<string, string>([
  [ET.PORT, '#7030b0'],
  [ET.TERMINAL, '#c09000'],
  [ET.DAMPING, '#2a8a4a'],
])

/** What the next press would place. */
export function drawGhostElement(ctx: Pen, sheet: Sheet, type: string, pointer: Point): void {
  const [cavity, scale, ring] = [cavityRect(sheet), scaleOf(sheet), GHOST_RINGS.get(type)]
  const thick = sheet.bd.T * scale
  ctx.globalAlpha = 0.4
  // A board is shown where it is seen edge-on, across the whole cavity and centred on the pointer:
  // a T of 18 mm at 0.5 px per mm gives a bar of 9 px, 4.5 to each side. On other sheets these
  // types fall through and draw nothing.
  if (type === ET.H_BRACE && (sheet.view === 'front' || sheet.view === 'side')) {
    paintRect(
      ctx,
      { ...cavity, y: pointer.y - thick / 2, h: thick },
      { fill: '#c09030', line: dashed('#8a6020') },
    )
  } else if (type === ET.V_SHELF && sheet.view === 'plan') {
    paintRect(
      ctx,
      { ...cavity, x: pointer.x - thick / 2, w: thick },
      { fill: '#4060a0', line: dashed('#204080') },
    )
  } else if (ring) {
    // Damping is drawn to scale with a radius of 80 mm, 40 px at 0.5 px per mm. The other rings
    // are 12 px at any scale.
    traceCircle(ctx, pointer, type === ET.DAMPING ? 80 * scale : 12)
    stroke(ctx, dashed(ring))
  }
  // Set to 1 rather than restored, so a caller's own transparency would be lost. Without it all
  // later drawing would stay faint.
  ctx.globalAlpha = 1
}

/** Lines through the selected element along the axes that this sheet shares with its neighbours. */
export function drawProjectionLines(ctx: Pen, sheet: Sheet): void {
  const selected = selectedElement()
  if (!selected) return
  const { x, y } = geomCtxOf(sheet, selected).pt
  const lines: Segment[] = []
  // Height is shared by front and side, width by front and plan, so the front sheet gets both
  // lines and the back sheet none. They run over the full canvas, not just the box.
  if (sheet.view === 'front' || sheet.view === 'side') lines.push([0, y, sheet.CW, y])
  if (sheet.view === 'front' || sheet.view === 'plan') lines.push([x, 0, x, sheet.CH])
  strokeSegments(ctx, lines, { color: 'rgba(0,128,255,.25)', width: 0.8, dash: [5, 4] })
}

export function drawOriginMarker(ctx: Pen, sheet: Sheet): void {
  const [origin, color] = [toCanvas(sheet, { nx: 0, ny: 0, nz: 0 }), '#e03030']
  traceCircle(ctx, origin, 3.5)
  fill(ctx, color)
  strokeSegments(ctx, crossAt(origin, 8.5), { color, width: 1.3 })
  // The text goes towards the canvas's middle, where there is more room.
  const [aside, align] = origin.x < sheet.CW / 2 ? ([10.5, 'left'] as const) : ([-10.5, 'right'] as const)
  figures(ctx, '(0,0,0)', origin.x + aside, origin.y - 7.5, { size: 7.5, bold: true, color, align })
}

/** X and Y count from the outer faces, Z from the baffle's inner one. */
function readoutAt(sheet: Sheet, pointer: Point): string {
  const { iW, iH, iD, T } = sheet.bd
  const { nx, ny, nz } = toNorm(sheet, pointer)
  // With iW 400 and T 18, an nx of 0.5 reads X=218mm; with iD 300, an nz of 0.5 reads Z=150mm, as
  // no wall is added.
  const mm = { X: nx * iW + T, Y: ny * iH + T, Z: nz * iD }
  const axes = [sheet.view === 'side' ? 'Z' : 'X', sheet.view === 'plan' ? 'Z' : 'Y'] as const
  return axes.map(axis => `${axis}=${Math.round(mm[axis])}mm`).join('  ')
}

/** Returns the box of its readout. */
export function drawHoverCrosshair(
  ctx: Pen,
  sheet: Sheet,
  { hovering, mx, my }: PointerState,
): Rect | undefined {
  const { l: left, t: top } = sheet.ml
  const [right, bottom] = [left + sheet.iW, top + sheet.iH]
  if (!hovering || !isWithin(mx, [left, right]) || !isWithin(my, [top, bottom])) return
  const lines: Segment[] = [
    [left, my, right, my],
    [mx, top, mx, bottom],
  ]
  strokeSegments(ctx, lines, { color: 'rgba(0,100,220,0.55)', width: 1, dash: [4, 3] })

  const [text, ink, growth] = [readoutAt(sheet, { x: mx, y: my }), '#00408c', textGrowth()]
  // Must come before measureText, which goes by the pen's current font.
  setLettering(ctx, { size: 8, bold: true, color: ink, align: 'left' })
  const [w, h] = [ctx.measureText(text).width + 8 * growth, 14 * growth]
  // Above the pointer and to its right, unless the drawing area ends there.
  const x = mx + 5 + w > right - 4 ? mx - 13 - w : mx + 5
  // Flips below the pointer on its own, whatever the side chosen for x. With top 40, h 14 and my
  // 50 the box would begin at 30, so it goes to 59.
  const y = my - 6 - h < top ? my + 9 : my - 6 - h
  paintRect(ctx, { x, y, w, h }, { fill: 'rgba(255,255,255,0.92)', line: { color: '#0064dc', width: 1 } })
  // The box has been painted in other colours since the lettering was set; font and alignment are
  // still those that were measured.
  ctx.fillStyle = ink
  ctx.fillText(text, x + 4 * growth, y + 10 * growth - 1)
  return { x, y, w, h }
}

/** The outline of a free brace as far as it is drawn, and on to the pointer. */
export function drawOutlinePreview(ctx: Pen, sheet: Sheet): void {
  const { polyDrawPoints, mx, my } = vState.plan
  const [corners, color] = [polyDrawPoints.map(corner => onPlanSheet(sheet, corner)), '#ff9f43']
  ctx.beginPath()
  // On an empty path the first lineTo acts as a moveTo, so no corner needs special treatment. The
  // pointer is already in px and is not mapped.
  for (const { x, y } of [...corners, { x: mx, y: my }]) ctx.lineTo(x, y)
  stroke(ctx, { color, width: 1.8, dash: [5, 3] })
  for (const [i, corner] of corners.entries()) {
    // The first corner is larger and filled, to tell the outline's start from the later corners.
    paintDisc(ctx, corner, i === 0 ? 5 : 3.5, { fill: i === 0 ? color : '#fff', line: { color, width: 1.2 } })
  }
}

/*
 * Shared drawing helpers for dark pictures on one fixed canvas size. Text on the open ground
 * passes through darkLabel, which adapts its colour to GROUND, keeps it inside the right edge and
 * hands it to the lettering; header, callouts and dimension lines build on that. Filled faces go
 * through drawCut, which layers fill, hatch and outline. The legend writes its own text and
 * reserves its area with keepClear.
 */
import type { Rect } from '../../../core/geometry/outline'
import { rect } from '../../../core/geometry/rect'
import { type Line, line, type Pen, paintRect, type Segment, strokeSegments, ticked } from '../../display/ink'
import { keepClear } from '../../display/text/label-layer'
import { legibleOn } from '../../display/text/legible'
import { hatch } from '../pen/hatch'
import { extentOf, type Lettering, label, write } from '../pen/lettering'

// The style of the Internal tab's drawings, which are dark in either theme.

/** px of the section canvas. */
export const SECTION_SIZE = { width: 640, height: 480 }
/**
 * Stays a six-digit hex colour, since the legend appends two alpha digits to it.
 */
export const INTERIOR = '#0d1520'
export const GROUND = '#0a0d14'
const HEADING = '#7abaff'

const inkOnGround = legibleOn(GROUND)

/** A text on a plate of the ground. What would pass the canvas's right edge moves in. */
export function darkLabel(
  ctx: Pen,
  text: string,
  x: number,
  y: number,
  style: Lettering,
  isPinned = false,
): void {
  const extent = extentOf(ctx, text, x, y, style)
  // Keeps 2 px free at the right: an extent from 600 that is 60 wide gives 660 - 640 + 2 = 22, so
  // the text moves 22 px left. A text that fits gives 0.
  const beyond = Math.max(0, extent.x + extent.w - SECTION_SIZE.width + 2)
  label(ctx, text, x - beyond, y, { ...style, color: inkOnGround(style.color), plate: GROUND, isPinned })
}

/**
 * Fills the whole canvas, so it has to run before anything else is drawn.
 */
export function drawGround(ctx: Pen): void {
  const { width, height } = SECTION_SIZE
  paintRect(ctx, rect(0, 0, width, height), { fill: GROUND })
  const grid: Segment[] = []
  for (let x = 0; x < width; x += 20) grid.push([x, 0, x, height])
  for (let y = 0; y < height; y += 20) grid.push([0, y, width, y])
  strokeSegments(ctx, grid, line('#111826', 0.5))
}

export function drawHeader(ctx: Pen, title: string, info: string, infoColor = '#4a6a8a'): void {
  darkLabel(ctx, title, 10, 16, { size: 11, color: HEADING, bold: true }, true)
  darkLabel(ctx, info, 10, 30, { size: 9, color: infoColor, figures: true }, true)
}

export function drawEngrHatch(
  ctx: Pen,
  x: number,
  y: number,
  w: number,
  h: number,
  angle: number,
  color: string,
) {
  hatch(ctx, rect(x, y, w, h), angle, line(color, 0.8))
}

/** How the cut face of a material looks. */
export interface Cut {
  fill: string
  /**
   * Spread as the last two arguments of drawEngrHatch, so the order matters.
   */
  hatch: [angle: number, color: string]
  outline?: Line
}

/**
 * The outline comes last so that the hatch doesn't run over it.
 */
export function drawCut(ctx: Pen, face: Rect, cut: Cut): void {
  paintRect(ctx, face, { fill: cut.fill })
  drawEngrHatch(ctx, face.x, face.y, face.w, face.h, ...cut.hatch)
  paintRect(ctx, face, { line: cut.outline })
}

export function darkCallout(
  ctx: Pen,
  x: number,
  y: number,
  text: string,
  color: string,
  endsAtX = false,
): void {
  // The 4 px drop puts the middle of the small letters, not their baseline, at about `y`.
  darkLabel(ctx, text, x, y + 4, { size: 8, color, align: endsAtX ? 'right' : 'left' })
}

export function darkDimLine(
  ctx: Pen,
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  text: string,
  upward = false,
): void {
  strokeSegments(ctx, ticked(x1, y1, x2, y2, upward), line('#4a6a8a99', 0.8))
  // Takes its offset from the first end alone, so the line must be level or upright. From (100,
  // 50) to (300, 50) the text stands at (200, 45).
  const [x, y] = upward ? [x1 - 5, (y1 + y2) / 2] : [(x1 + x2) / 2, y1 - 5]
  darkLabel(ctx, text, x, y, { size: 8.5, color: HEADING, figures: true, align: 'center', upward }, true)
}

/** Its entries stand below each other, or side by side `inOneRow`. */
export function drawDarkLegend(
  ctx: Pen,
  x: number,
  y: number,
  lining: boolean,
  braces: boolean,
  port: boolean,
  bitumen: boolean,
  inOneRow = false,
): void {
  // Wood is shown in every case, so there is at least one row and `more` can't be negative.
  const rows = [
    { name: 'Wood Wall (ANSI-31)', color: '#7a5a30', isShown: true },
    { name: 'Acoustic Foam', color: '#3aaa3a', isShown: lining },
    { name: 'Bracing Panel', color: '#d09030', isShown: braces },
    { name: 'Port Tube', color: '#9050e0', isShown: port },
    { name: 'Bitumen Pad', color: '#aa6000', isShown: bitumen },
  ].filter(({ isShown }) => isShown)
  const [across, down] = inOneRow ? [122, 0] : [0, 15]
  const more = rows.length - 1
  // Three entries give 136 by 59 px stacked, or 380 by 18 in one row.
  const plate = rect(x - 4, y - 4, 136 + across * more, inOneRow ? 18 : 29 + down * more)
  keepClear(ctx, plate)
  paintRect(ctx, plate, { fill: `${INTERIOR}e8`, line: line('#2a4060', 1) }, 4)
  for (const [i, { name, color }] of rows.entries()) {
    const swatch = rect(x + across * i, y + down * i, 10, 9)
    paintRect(ctx, swatch, { fill: color, line: line(`${color}88`, 0.5) })
    write(ctx, name, swatch.x + 14, swatch.y + 8, { size: 8.5, color: '#aac0d8' })
  }
}

import type { Rect } from '../../../core/geometry/outline'
import { rect } from '../../../core/geometry/rect'
import { type Line, type Pen, type Segment, strokeSegments } from '../../display/ink'
import { hatch } from '../pen/hatch'
import { write } from '../pen/lettering'
import { line, paintRect, ticked } from '../pen/shapes'

// The style of the Internal tab's drawings, which are dark in either theme.

/** px of the section canvas. */
export const SECTION_SIZE = { width: 640, height: 480 }
export const INTERIOR = '#0d1520'
export const GROUND = '#0a0d14'
const HEADING = '#7abaff'

export function drawGround(ctx: Pen): void {
  const { width, height } = SECTION_SIZE
  paintRect(ctx, rect(0, 0, width, height), { fill: GROUND })
  const grid: Segment[] = []
  for (let x = 0; x < width; x += 20) grid.push([x, 0, x, height])
  for (let y = 0; y < height; y += 20) grid.push([0, y, width, y])
  strokeSegments(ctx, grid, line('#111826', 0.5))
}

export function drawHeader(ctx: Pen, title: string, info: string, infoColor = '#4a6a8a'): void {
  write(ctx, title, 10, 16, { size: 11, color: HEADING, bold: true })
  write(ctx, info, 10, 30, { size: 9, color: infoColor, figures: true })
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
  hatch: [angle: number, color: string]
  outline?: Line
}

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
  // What would pass the canvas's right edge is squeezed.
  const room = endsAtX ? undefined : Math.max(30, SECTION_SIZE.width - x - 2)
  write(ctx, text, x, y + 4, { size: 8, color, align: endsAtX ? 'right' : 'left', rim: GROUND, room })
}

export function darkDimLine(
  ctx: Pen,
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  label: string,
  upward = false,
): void {
  strokeSegments(ctx, ticked(x1, y1, x2, y2, upward), line('#4a6a8a99', 0.8))
  const [x, y] = upward ? [x1 - 5, (y1 + y2) / 2] : [(x1 + x2) / 2, y1 - 5]
  write(ctx, label, x, y, { size: 8.5, color: HEADING, figures: true, align: 'center', upward, rim: GROUND })
}

export function drawDarkLegend(
  ctx: Pen,
  x: number,
  y: number,
  lining: boolean,
  braces: boolean,
  port: boolean,
  bitumen: boolean,
): void {
  const rows = [
    { label: 'Wood Wall (ANSI-31)', color: '#7a5a30', isShown: true },
    { label: 'Acoustic Foam', color: '#3aaa3a', isShown: lining },
    { label: 'Bracing Panel', color: '#d09030', isShown: braces },
    { label: 'Port Tube', color: '#9050e0', isShown: port },
    { label: 'Bitumen Pad', color: '#aa6000', isShown: bitumen },
  ].filter(({ isShown }) => isShown)
  const plate = rect(x - 4, y - 4, 136, 15 * rows.length + 14)
  paintRect(ctx, plate, { fill: `${INTERIOR}e8`, line: line('#2a4060', 1) }, 4)
  for (const [i, { label, color }] of rows.entries()) {
    paintRect(ctx, rect(x, y + 15 * i, 10, 9), { fill: color, line: line(`${color}88`, 0.5) })
    write(ctx, label, x + 14, y + 15 * i + 9, { size: 8.5, color: '#aac0d8' })
  }
}

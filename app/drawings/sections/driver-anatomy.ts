import { coneRadiusMm } from '../../../core/geometry/cone'
import { rect } from '../../../core/geometry/rect'
import {
  type Line,
  line,
  type Pen,
  paint,
  paintRect,
  type Segment,
  stroke,
  strokeSegments,
} from '../../display/ink'
import { fontScale } from '../../shell/theme'
import { drawnCabinet } from '../drawn-cabinet'
import { darkCallout, darkLabel, drawCut } from './dark-drafting'

/** Heights in cone radii below the axis. */
const CALLOUTS = [
  ['SURROUND', -0.95, '#808080'],
  ['CONE', -0.55, '#808080'],
  ['SPIDER', -0.28, '#8B5E20'],
  ['V/COIL', -0.1, '#d08030'],
  ['MAGNET', 0.25, '#6060a0'],
  ['BACK PLATE', 0.55, '#4a5a6a'],
] as const

/** The upper half, then its mirror image. */
const HALVES = [-1, 1]

/**
 * A cone driver cut along its axis `Y`, behind the baffle's inner face `X`; `R` is the cone's radius. Its callouts
 * stand clear of a baffle `wall` thick. All in px.
 */
export function drawDriverCrossSection(ctx: Pen, X: number, Y: number, R: number, wall = 6): void {
  if (!(R > 0)) return
  ctx.save()
  ctx.translate(X, Y)
  drawSuspension(ctx, R)
  ctx.restore()
  drawMotor(ctx, X, Y, R)
  const outside = X - wall - 6
  const rows = calloutRows(R)
  for (const [i, [text, , color]] of CALLOUTS.entries())
    darkCallout(ctx, outside, Y + rows[i], text, color, true)
  drawDiameter(ctx, X, outside - 60, Y, 1.05 * R)
}

/** px below the axis. Beside a small driver the callouts keep their order and a line's distance. */
function calloutRows(R: number): number[] {
  const rows: number[] = []
  for (const [, height] of CALLOUTS)
    rows.push(Math.max(height * R, (rows.at(-1) ?? -Infinity) + 10 * fontScale()))
  const excess = Math.max(...rows.map((row, i) => row - CALLOUTS[i][1] * R))
  return rows.map(row => row - excess / 2)
}

/** Frame, basket, surround, cone and spider, about the origin. */
function drawSuspension(ctx: Pen, R: number): void {
  for (const half of HALVES) {
    const spoke = ([x1, y1, x2, y2]: Segment, pen: Line) =>
      strokeSegments(ctx, [[x1 * R, half * y1 * R, x2 * R, half * y2 * R]], pen)
    paintRect(ctx, rect(0, half * 0.95 * R, 0.12 * R, half * 0.1 * R), { fill: '#2a3040' })
    spoke([0.12, 0.95, 0.55, 0.42], line('#404858', 1.2))
    ctx.beginPath()
    ctx.arc(0.06 * R, half * 0.86 * R, 0.09 * R, 0, Math.PI, half > 0)
    paint(ctx, { fill: '#1a1a1a', line: line('#3a3a3a', 1.2) })
    spoke([0.22, 0.2, 0.06, 0.86], line('#404040', 1.5))
    drawSpider(ctx, R, half)
  }
}

function drawSpider(ctx: Pen, R: number, half: number): void {
  const step = 0.0825
  const y = half * 0.28 * R
  ctx.beginPath()
  ctx.moveTo(0.22 * R, y)
  for (let i = 0; i < 4; i++) {
    const bulge = (i % 2 ? 0.12 : -0.12) * half * R
    ctx.quadraticCurveTo((0.22 + (i + 0.5) * step) * R, y + bulge, (0.22 + (i + 1) * step) * R, y)
  }
  stroke(ctx, line('#5a3a1a', 1))
}

/** Voice coil, pole piece, plates, magnet and dust cap. */
function drawMotor(ctx: Pen, X: number, Y: number, R: number): void {
  const block = (x0: number, x1: number, y0: number, y1 = -y0) =>
    rect(X + x0 * R, Y + y0 * R, (x1 - x0) * R, (y1 - y0) * R)
  const plates = (x0: number, x1: number, near: number, far: number, edge: string) => {
    for (const half of HALVES) {
      paintRect(ctx, block(x0, x1, half * near, half * far), { fill: '#1a2030', line: line(edge, 0.8) })
    }
  }
  paintRect(ctx, block(0.18, 0.26, -0.28), { fill: '#3a2a1a' })
  paintRect(ctx, block(0.28, 0.5, -0.5), { fill: '#1a2030', line: line('#3a4a5a', 1) })
  plates(0.1, 0.5, 0.5, 0.62, '#4a5a6a')
  drawCut(ctx, block(0.08, 0.53, -0.275), {
    fill: '#0d1018',
    hatch: [0, '#4a4060'],
    outline: line('#3a3050', 1.2),
  })
  plates(0.05, 0.56, 0.275, 0.415, '#3a4a5a')
  ctx.beginPath()
  ctx.ellipse(X + 0.18 * R, Y, 0.18 * R, 0.15 * R, 0, Math.PI, 0)
  paint(ctx, { fill: '#252525', line: line('#404040', 1) })
  // Last, or the magnet would hide the winding that a callout names.
  paintRect(ctx, block(0.18, 0.26, -0.22), { line: line('#d08030', 1.8) })
}

/** The dimension stands at `x`, with extension lines from the flange. */
function drawDiameter(ctx: Pen, flange: number, x: number, Y: number, reach: number): void {
  const extensions = HALVES.map((half): Segment => [flange, Y + half * reach, x - 2, Y + half * reach])
  strokeSegments(ctx, [...extensions, [x, Y - reach, x, Y + reach]], line('#406080', 0.7, [3, 3]))
  const label = `Ø${Math.round(2 * coneRadiusMm(drawnCabinet().Sd))}mm`
  darkLabel(ctx, label, x - 5, Y, {
    size: 8,
    color: '#00d4ff',
    bold: true,
    figures: true,
    align: 'center',
    upward: true,
  })
}

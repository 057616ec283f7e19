import type { Point, Rect } from '../../../core/geometry/outline'
import {
  fill,
  PAPER,
  type Pen,
  stroke,
  strokeSegments,
  tracePolygon,
  traceRect,
  turned,
} from '../../display/ink'
import { figuresFont } from '../../display/text/faces'
import { page } from '../../shell/page'
import { fontScale } from '../../shell/theme'
import { inkOnPaper, SIGN_WIDTH, textGrowth } from './lettering'

/** From an arrow's tip to the middle of its base, px. */
const ARROW_BASES = new Map([
  ['left', [5, 0]],
  ['right', [-5, 0]],
  ['up', [0, 5]],
])

/** An arrowhead with its tip at (x, y), pointing "left", "right", "up", or else down. */
export function drawArrow(ctx: Pen, x: number, y: number, dir: string, color: string): void {
  const [dx, dy] = ARROW_BASES.get(dir) ?? [0, -5]
  tracePolygon(ctx, [
    { x, y },
    { x: x + dx - dy / 2, y: y + dy - dx / 2 },
    { x: x + dx + dy / 2, y: y + dy + dx / 2 },
  ])
  fill(ctx, color)
}

/** What the label of a level dimension line covers, about this point of the line. */
export function dimLabelBox(label: string, { x, y }: Point): Rect {
  const growth = textGrowth()
  const w = Math.max(36, SIGN_WIDTH * 7.5 * fontScale() * label.length + 4) * growth
  const [baseline, unit] = [y + 2 * growth, growth * fontScale()]
  return { x: x - w / 2, y: baseline - 8 * unit, w, h: 10 * unit }
}

/**
 * A dimension line. Its label interrupts it and follows the user's text size; a vertical one reads upwards.
 * The label of a level one stands `aside` px right of the middle.
 */
export function archDimLine(
  ctx: Pen,
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  label: string,
  vertical = false,
  color = '#1a2a4a',
  aside = 0,
): void {
  strokeSegments(ctx, [[x1, y1, x2, y2]], { color, width: 0.8 })
  drawArrow(ctx, x1, y1, vertical ? 'up' : 'left', color)
  drawArrow(ctx, x2, y2, vertical ? 'down' : 'right', color)

  const growth = textGrowth()
  const middle = { x: (x1 + x2) / 2 - (vertical ? 4 + 2 * growth : -aside), y: (y1 + y2) / 2 }
  turned(ctx, middle, vertical ? -Math.PI / 2 : 0, () => {
    const { x, y, w, h } = dimLabelBox(label, { x: 0, y: 0 })
    ctx.fillStyle = PAPER
    ctx.fillRect(x, y, w, h)
    ctx.font = figuresFont(7.5 * fontScale() * growth)
    ctx.textAlign = 'center'
    ctx.textBaseline = 'alphabetic'
    ctx.fillStyle = inkOnPaper(color)
    ctx.fillText(label, 0, 2 * growth)
  })
}

/** A rectangle this large, px, comes from a mistyped size. Hatching it would freeze the window. */
const TOO_LARGE_TO_HATCH = 50_000

/** Material hatching of a rectangle at 45°, −45° or 0°. `color` is "#" and six digits. None in wireframe mode. */
export function archHatch(
  ctx: Pen,
  x: number,
  y: number,
  w: number,
  h: number,
  angle: number,
  color: string,
  spacing = 5,
): void {
  if (page.DS?.wireframe2D || !(w + h < TOO_LARGE_TO_HATCH)) return
  const step = spacing > 0 ? spacing : 5
  const line = (x1: number, y1: number, x2: number, y2: number) => {
    ctx.moveTo(x1, y1)
    ctx.lineTo(x2, y2)
  }
  ctx.save()
  traceRect(ctx, { x, y, w, h })
  ctx.clip()
  ctx.beginPath()
  if (angle === 0) for (let i = 0; i < h; i += step) line(x, y + i, x + w, y + i)
  if (Math.abs(angle) === 45) {
    const run = Math.sign(angle) * h
    // Only the lines that meet the rectangle.
    const [first, last] = [-Math.max(0, run), w - Math.min(0, run)]
    for (let i = -2 * (w + h); i <= last; i += step) if (i >= first) line(x + i, y, x + i + run, y + h)
  }
  stroke(ctx, { color: `${color}80`, width: 0.6 })
  ctx.restore()
}

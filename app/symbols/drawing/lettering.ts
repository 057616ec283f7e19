import type { Point, Rect } from '../../../core/geometry/outline'
import { clamp } from '../../../core/numbers'
import { PAPER, type Pen, turned } from '../../display/ink'
import { figuresFont } from '../../display/text/faces'
import { addLabel, type Label, pinLabel } from '../../display/text/label-layer'
import { legibleOn } from '../../display/text/legible'
import { SHARE_BEFORE } from '../../display/text/lettering'

/** A sheet's canvas has this many pixels per display pixel. Its texts, and the gaps between them, grow by as much. */
export const textGrowth = () => Math.min(2, globalThis.devicePixelRatio || 1)

export interface SheetLettering {
  /** px on a display that isn't dense. */
  size: number
  color: string
  align?: 'left' | 'center' | 'right'
  bold?: boolean
  /** Moves the baseline down, or up, by so many px that grow with the text. */
  below?: number
}

/** Every sign of the figures face is this share of its size wide. Asking the canvas would cost a third of a repaint. */
export const SIGN_WIDTH = 0.6

export const widthOf = (text: string, { size }: SheetLettering, growth = textGrowth()) =>
  SIGN_WIDTH * size * growth * text.length

/** From one line of a label to the next, in px that grow with the text. */
const LINE_PITCH = 11

export const inkOnPaper = legibleOn(PAPER)

/** What lines of text cover whose first baseline passes through the origin. */
function coverOf(lines: string[], style: SheetLettering): Rect {
  const growth = textGrowth()
  const w = Math.max(...lines.map(line => widthOf(line, style, growth)))
  const h = (1.1 * style.size + LINE_PITCH * (lines.length - 1)) * growth
  const [left, margin] = [-SHARE_BEFORE[style.align ?? 'center'] * w, 1.5 * growth]
  return { x: left - margin, y: -0.87 * style.size * growth, w: w + 2 * margin, h }
}

/** A patch of paper keeps the lines legible over grid, hatching and pictures. */
function writeOnPaper(ctx: Pen, lines: string[], { x, y }: Point, patch: Rect, style: SheetLettering): void {
  const { size, color, bold, align = 'center' } = style
  const growth = textGrowth()
  ctx.fillStyle = PAPER
  ctx.fillRect(x + patch.x, y + patch.y, patch.w, patch.h)
  ctx.font = figuresFont(size * growth, bold ? 'bold' : 'normal')
  ctx.textAlign = align
  ctx.textBaseline = 'alphabetic'
  ctx.fillStyle = inkOnPaper(color)
  for (const [i, line] of lines.entries()) ctx.fillText(line, x, y + i * LINE_PITCH * growth)
}

/** px. Further left a sheet has its height's dimension. */
export const LEFTMOST = 24

/** Text that would be cut by that, or by the canvas's side or top, moves in as far as it must. */
function labelAt(ctx: Pen, lines: string[], x: number, y: number, style: SheetLettering): Label {
  const extent = coverOf(lines, style)
  const box = {
    ...extent,
    x: clamp(x + extent.x, LEFTMOST, ctx.canvas.width - 1 - extent.w),
    y: Math.max(1, y + (style.below ?? 0) * textGrowth() + extent.y),
  }
  return {
    text: lines.join(),
    box,
    yields: ['y', 'x'],
    write: shift =>
      writeOnPaper(
        ctx,
        lines,
        { x: box.x - extent.x + shift.x, y: box.y - extent.y + shift.y },
        extent,
        style,
      ),
  }
}

/** A symbol's label of one line or several, whatever the user's text size. It gives way where its place is taken. */
export function letter(ctx: Pen, text: string | string[], x: number, y: number, style: SheetLettering): void {
  addLabel(ctx, labelAt(ctx, typeof text === 'string' ? [text] : text, x, y, style))
}

/** A text that means something only where it stands. Labels give way to it. */
export function letterInPlace(ctx: Pen, text: string, x: number, y: number, style: SheetLettering): void {
  pinLabel(ctx, { ...labelAt(ctx, [text], x, y, style), yields: [] })
}

/** A label that reads from the bottom up. */
export function letterUpwards(ctx: Pen, text: string, x: number, y: number, style: SheetLettering): void {
  const [level, column] = [coverOf([text], style), x + (style.below ?? 0) * textGrowth()]
  addLabel(ctx, {
    text,
    box: { x: column + level.y, y: y - level.x - level.w, w: level.h, h: level.w },
    yields: ['x'],
    write: shift =>
      turned(ctx, { x: column + shift.x, y }, -Math.PI / 2, () =>
        writeOnPaper(ctx, [text], { x: 0, y: 0 }, level, style),
      ),
  })
}

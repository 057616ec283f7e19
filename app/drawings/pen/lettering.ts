import type { Point, Rect } from '../../../core/geometry/outline'
import { rect } from '../../../core/geometry/rect'
import { type Pen, paintRect } from '../../display/ink'
import { FIGURES_FACE, setFont, TEXT_FACE } from '../../display/text/faces'
import { addLabel, pinLabel } from '../../display/text/label-layer'
import { SHARE_BEFORE } from '../../display/text/lettering'
import { fontScale } from '../../shell/theme'

export interface Lettering {
  /** px; it follows the user's text size. */
  size: number
  color: string
  bold?: boolean
  /** In the monospaced face. */
  figures?: boolean
  align?: 'left' | 'center' | 'right'
  /** A quarter turn, reading upward. */
  upward?: boolean
  /** Colour of a rim that keeps the text legible over lines. */
  rim?: string
  /** px into which a longer text is squeezed. */
  room?: number
}

const takeFace = (ctx: Pen, { size, bold, figures }: Lettering) =>
  setFont(ctx, size, bold ? 700 : 400, figures ? FIGURES_FACE : TEXT_FACE)

/** Writes a line of text on the baseline through (x, y). */
export function write(ctx: Pen, text: string, x: number, y: number, style: Lettering): void {
  ctx.save()
  takeFace(ctx, style)
  ctx.textAlign = style.align ?? 'left'
  if (style.upward) ctx.transform(0, -1, 1, 0, x - y, x + y)
  if (style.rim) {
    ctx.setLineDash([])
    ctx.strokeStyle = style.rim
    ctx.lineWidth = style.size / 2.5
    ctx.lineJoin = 'round'
    ctx.strokeText(text, x, y, style.room)
  }
  ctx.fillStyle = style.color
  ctx.fillText(text, x, y, style.room)
  ctx.restore()
}

/** What `write` would cover, with a narrow margin. */
export function extentOf(ctx: Pen, text: string, x: number, y: number, style: Lettering): Rect {
  takeFace(ctx, style)
  const [width, size] = [ctx.measureText(text).width, style.size * fontScale()]
  const [before, above] = [SHARE_BEFORE[style.align ?? 'left'] * width + 2, size]
  const [along, across] = [width + 4, 1.25 * size]
  return style.upward
    ? rect(x - above, y + before - along, across, along)
    : rect(x - before, y - above, along, across)
}

interface Plated extends Lettering {
  /** Colour of the plate on which it stands. */
  plate: string
  /** It holds its place, and other labels give way to it. */
  isPinned?: boolean
}

/** A text among the lines of a picture. It is written after them all, and moves up or down where its place is taken. */
export function label(ctx: Pen, text: string, x: number, y: number, style: Plated): void {
  const box = extentOf(ctx, text, x, y, style)
  const writeMoved = (shift: Point) => {
    paintRect(ctx, { ...box, y: box.y + shift.y }, { fill: style.plate }, 2)
    write(ctx, text, x, y + shift.y, style)
  }
  const add = style.isPinned ? pinLabel : addLabel
  add(ctx, { text, box, yields: ['y'], write: writeMoved })
}

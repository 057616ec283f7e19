import { FIGURES_FACE, setFont, TEXT_FACE } from '../../display/faces'
import type { Pen } from '../../display/ink'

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

/** Writes a line of text on the baseline through (x, y). */
export function write(ctx: Pen, text: string, x: number, y: number, style: Lettering): void {
  ctx.save()
  setFont(ctx, style.size, style.bold ? 700 : 400, style.figures ? FIGURES_FACE : TEXT_FACE)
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

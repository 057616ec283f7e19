import type { Pen } from '../../display/ink'
import { FIGURES_FACE, setFont, TEXT_FACE } from '../../display/text/faces'
import { fontScale } from '../../shell/theme'
import { letter, letterInPlace, type SheetLettering, textGrowth } from '../../symbols/drawing/lettering'

// The editor's own texts. Unlike a symbol's label they follow the user's text size.

/** Figures that stand among the lines of the drawing. */
export function figures(ctx: Pen, text: string, x: number, y: number, style: SheetLettering): void {
  letterInPlace(ctx, text, x, y, { ...style, size: style.size * fontScale() })
}

/** A name that gives way where its place is taken, as a symbol's does. */
export function movableLabel(ctx: Pen, text: string, x: number, y: number, style: SheetLettering): void {
  letter(ctx, text, x, y, { ...style, size: style.size * fontScale() })
}

/** Prepares the pen for a text that has a box or a strip of its own, and may be measured first. */
export function setLettering(
  ctx: Pen,
  { size, color, align = 'center', bold }: SheetLettering,
  face = FIGURES_FACE,
): void {
  setFont(ctx, size * textGrowth(), bold ? 700 : 400, face)
  ctx.fillStyle = color
  ctx.textAlign = align
  ctx.textBaseline = 'alphabetic'
}

/** Words: titles, section letters, notes. */
export function caption(ctx: Pen, text: string, x: number, y: number, style: SheetLettering): void {
  setLettering(ctx, style, TEXT_FACE)
  ctx.fillText(text, x, y)
}

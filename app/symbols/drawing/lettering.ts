import { clamp } from '../../../core/numbers'
import { FIGURES_FACE } from '../../display/faces'
import { PAPER, type Pen, turned } from '../../display/ink'

/** A sheet's canvas has this many pixels per display pixel. Its texts, and the gaps between them, grow by as much. */
export const textGrowth = () => Math.min(2, globalThis.devicePixelRatio || 1)

export interface Lettering {
  /** px on a display that isn't dense. */
  size: number
  color: string
  align?: 'left' | 'center' | 'right'
  bold?: boolean
  /** Moves the baseline down, or up, by so many px that grow with the text. */
  below?: number
}

/** Every sign of the figures face is 0.6 of its size wide. Asking the canvas would cost a third of a repaint. */
export const widthOf = (text: string, { size }: Lettering) => 0.6 * size * textGrowth() * text.length

/** Whatever the user's text size. */
function setFace(ctx: Pen, { size, bold, align = 'center' }: Lettering): void {
  ctx.font = `${bold ? 'bold ' : ''}${size * textGrowth()}px ${FIGURES_FACE}`
  ctx.textAlign = align
}

/** Writes in the face that is set. A rim of paper keeps the text legible over grid, hatching and pictures. */
export function writeOnPaper(ctx: Pen, text: string, x: number, y: number, color: string): void {
  ctx.textBaseline = 'alphabetic'
  ctx.strokeStyle = PAPER
  ctx.lineWidth = 2.5 * textGrowth()
  ctx.lineJoin = 'round'
  ctx.strokeText(text, x, y)
  ctx.lineJoin = 'miter'
  ctx.fillStyle = color
  ctx.fillText(text, x, y)
}

const SHARE_BEFORE_X = { left: 0, center: 0.5, right: 1 }

/** A symbol's label. One that would be cut by the canvas's sides or top moves in as far as it must. */
export function letter(ctx: Pen, text: string, x: number, y: number, style: Lettering): void {
  const { size, color, align = 'center', below = 0 } = style
  const width = widthOf(text, style)
  const left = x - SHARE_BEFORE_X[align] * width
  const shift = clamp(left, 2, ctx.canvas.width - 2 - width) - left
  setFace(ctx, style)
  writeOnPaper(ctx, text, x + shift, Math.max(size * textGrowth(), y + below * textGrowth()), color)
}

/** A label that reads from the bottom up. */
export function letterUpwards(ctx: Pen, text: string, x: number, y: number, style: Lettering): void {
  turned(ctx, { x, y }, -Math.PI / 2, () => {
    setFace(ctx, style)
    writeOnPaper(ctx, text, 0, (style.below ?? 0) * textGrowth(), style.color)
  })
}

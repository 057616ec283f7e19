import { FIGURES_FACE } from '../../display/faces'
import { PAPER, type Pen } from './ink'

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

/** A symbol's label, whatever the user's text size. A rim of paper keeps it legible over grid, hatching and lines. */
export function letter(ctx: Pen, text: string, x: number, y: number, style: Lettering): void {
  const growth = textGrowth()
  const baseline = y + (style.below ?? 0) * growth
  ctx.font = `${style.bold ? 'bold ' : ''}${style.size * growth}px ${FIGURES_FACE}`
  ctx.textAlign = style.align ?? 'center'
  ctx.textBaseline = 'alphabetic'
  ctx.strokeStyle = PAPER
  ctx.lineWidth = 2 * growth
  ctx.lineJoin = 'round'
  ctx.strokeText(text, x, baseline)
  ctx.lineJoin = 'miter'
  ctx.fillStyle = style.color
  ctx.fillText(text, x, baseline)
}

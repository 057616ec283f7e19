import { publish } from '../shell/page'
import { setFont } from './text/faces'

type Pen = CanvasRenderingContext2D

/** Begins a path that holds one rounded rectangle. */
export function roundRect(ctx: Pen, x: number, y: number, w: number, h: number, r: number): void {
  ctx.beginPath()
  ctx.roundRect(x, y, w, h, r)
}

/** Writes centred text; `size` in px follows the user's text size. */
export function label(ctx: Pen, text: string, x: number, y: number, color: string, size = 10): void {
  ctx.fillStyle = color
  setFont(ctx, size)
  ctx.textAlign = 'center'
  ctx.fillText(text, x, y)
}

/** A dimension line with a tick at both ends. */
export function dimArrow(ctx: Pen, x1: number, y: number, x2: number, y2 = y, color = '#8a94aa'): void {
  ctx.strokeStyle = color
  ctx.lineWidth = 1
  ctx.beginPath()
  ctx.moveTo(x1, y)
  ctx.lineTo(x2, y2)
  ctx.moveTo(x1, y - 3)
  ctx.lineTo(x1, y + 3)
  ctx.moveTo(x2, y2 - 3)
  ctx.lineTo(x2, y2 + 3)
  ctx.stroke()
}

const published = publish({ roundRect, label, dimArrow })
type Published = typeof published
declare module '../shell/page' {
  interface Page extends Published {}
}

import { publish } from '../shell/page'
import { type Pen, strokeSegments, ticked, traceRect } from './ink'
import { setFont } from './text/faces'

/** Begins a path that holds one rounded rectangle. */
export const roundRect = (ctx: Pen, x: number, y: number, w: number, h: number, r: number): void =>
  traceRect(ctx, { x, y, w, h }, r)

/** Writes centred text; `size` in px follows the user's text size. */
export function label(ctx: Pen, text: string, x: number, y: number, color: string, size = 10): void {
  ctx.fillStyle = color
  setFont(ctx, size)
  ctx.textAlign = 'center'
  ctx.fillText(text, x, y)
}

export const dimArrow = (ctx: Pen, x1: number, y: number, x2: number, y2 = y, color = '#8a94aa'): void =>
  strokeSegments(ctx, ticked(x1, y, x2, y2, false, 3), { color, width: 1 })

const published = publish({ roundRect, label, dimArrow })
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

import type { Point, Rect } from '../../../core/geometry/outline'
import { fill, type Line, type Pen, type Segment, stroke, traceCircle, traceRect } from '../../display/ink'

export const line = (color: string, width: number, dash?: number[]): Line => ({ color, width, dash })

/** A level or upright dimension line with a tick across each end. */
export function ticked(x1: number, y1: number, x2: number, y2: number, isUpright: boolean): Segment[] {
  const [dx, dy] = isUpright ? [4, 0] : [0, 4]
  return [
    [x1, y1, x2, y2],
    [x1 - dx, y1 - dy, x1 + dx, y1 + dy],
    [x2 - dx, y2 - dy, x2 + dx, y2 + dy],
  ]
}

export interface Look {
  fill?: string
  line?: Line
}

/** Fills the current path, then outlines it. */
export function paint(ctx: Pen, look: Look): void {
  if (look.fill) fill(ctx, look.fill)
  if (look.line) stroke(ctx, look.line)
}

export function paintRect(ctx: Pen, place: Rect, look: Look, cornerRadius = 0): void {
  traceRect(ctx, place, cornerRadius)
  paint(ctx, look)
}

export function paintDisc(ctx: Pen, centre: Point, radius: number, look: Look): void {
  traceCircle(ctx, centre, radius)
  paint(ctx, look)
}

import type { Point, Rect } from '../../../core/geometry/outline'
import { middleWithin } from '../../../core/numbers'
import {
  fill,
  type Line,
  type Pen,
  rectAbout,
  type Segment,
  stroke,
  traceCircle,
  traceRect,
} from '../../display/ink'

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

/** A port's mouth seen face-on: a disc as wide as `w`, or a slot of `w` by `h` px. */
export function paintMouth(ctx: Pen, centre: Point, w: number, h: number, isSlot: boolean, look: Look): void {
  if (isSlot) paintRect(ctx, rectAbout(centre, w, h), look)
  else paintDisc(ctx, centre, w / 2, look)
}

/** Where a mouth of this width is drawn that was to stand at `x`: a wide slot would else cross a side wall. */
export const clearOfWalls = (clear: Rect, x: number, width: number) =>
  middleWithin(x, width, clear.x, clear.x + clear.w)

export function paintDisc(ctx: Pen, centre: Point, radius: number, look: Look): void {
  traceCircle(ctx, centre, radius)
  paint(ctx, look)
}

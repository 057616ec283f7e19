import type { Point, Rect } from '../../core/geometry/outline'
import { middleWithin } from '../../core/numbers'
import { type Look, type Pen, paintDisc, paintRect, rectAbout } from '../display/ink'

/** A port's mouth seen face-on: a disc as wide as `w`, or a slot of `w` by `h` px. */
export function paintMouth(ctx: Pen, centre: Point, w: number, h: number, isSlot: boolean, look: Look): void {
  if (isSlot) paintRect(ctx, rectAbout(centre, w, h), look)
  else paintDisc(ctx, centre, w / 2, look)
}

/** Where a mouth of this width is drawn that was to stand at `x`: a wide slot would else cross a side wall. */
export const clearOfWalls = (clear: Rect, x: number, width: number) =>
  middleWithin(x, width, clear.x, clear.x + clear.w)

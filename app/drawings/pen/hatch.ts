import type { Rect } from '../../../core/geometry/outline'
import { type Line, type Pen, type Segment, strokeSegments, traceRect } from '../../display/ink'

const SPACING = 5
/** px. No drawing is larger, so nothing beyond needs lines, however thick a wall is typed. */
const REACH = 1100

/** Every `SPACING` from `first` on that lies from `low` to below `high`. */
function steps(first: number, low: number, high: number): number[] {
  const start = low + ((((first - low) % SPACING) + SPACING) % SPACING)
  return Array.from({ length: Math.ceil((high - start) / SPACING) }, (_, i) => start + i * SPACING)
}

/** Lines that cover a rectangle: level (0), upright (90), or falling to the right (45) or the left (−45). */
export function hatchLines({ x, y, w, h }: Rect, angle: number): Segment[] {
  const [left, right] = [Math.max(0, x), Math.min(REACH, x + w)]
  const [top, bottom] = [Math.max(0, y), Math.min(REACH, y + h)]
  if (!(left < right && top < bottom)) return []
  const drop = bottom - top
  if (angle === 0) return steps(y, top, bottom).map(at => [left, at, right, at])
  if (angle === 90) return steps(x, left, right).map(at => [at, top, at, bottom])
  if (angle === 45) return steps(x, left - drop, right).map(at => [at, top, at + drop, bottom])
  if (angle === -45) return steps(x, left, right + drop).map(at => [at, top, at - drop, bottom])
  return []
}

/** The lines are drawn at 40 % of their colour. */
export function hatch(ctx: Pen, area: Rect, angle: number, line: Line): void {
  ctx.save()
  traceRect(ctx, area)
  ctx.clip()
  ctx.globalAlpha = 0.4
  strokeSegments(ctx, hatchLines(area, angle), line)
  ctx.restore()
}

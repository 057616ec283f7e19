import type { DesignElement } from '../../../contract/design-element'
import type { Point, Rect } from '../../../core/geometry/outline'
import { storedNumber } from '../../../core/numbers'
import { type Pen, strokeSegments } from '../../display/ink'
import { letter, textGrowth } from './lettering'

/** Lines of text `gap` px under `foot`. Every other driver group's stand a row lower, on a leader, to keep apart. */
export function captionUnder(
  ctx: Pen,
  el: DesignElement,
  foot: Point,
  gap: number,
  lines: string[],
  color: string,
): void {
  const lane = storedNumber(el.groupIndex, 0) % 2
  const below = gap + lane * 18
  if (lane === 1) {
    const end = foot.y + (below - 9) * textGrowth()
    strokeSegments(ctx, [[foot.x, foot.y + 2, foot.x, end]], {
      color: `${color}80`,
      width: 0.6,
      dash: [2, 2],
    })
  }
  letter(ctx, lines, foot.x, foot.y, { size: 7, color, below })
}

/** A name above a box and its size under it. */
export function captionAround(
  ctx: Pen,
  { x, y, w, h }: Rect,
  name: string,
  size: string,
  color: string,
): void {
  letter(ctx, name, x + w / 2, y, { size: 6.5, color, below: -4 })
  letter(ctx, size, x + w / 2, y + h, { size: 6, color, below: 9 })
}

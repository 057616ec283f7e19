import { planLine } from '../../../core/geometry/interior/plan-line'
import type { Point } from '../../../core/geometry/outline'
import { INK, line, path, pen, text } from './marks'

const THIN = pen(INK.main, 0.15)

/** A dimension between two points of a view. Its line is level at `y`, or upright at `x`. */
export function dimension(
  from: Point,
  to: Point,
  place: { x: number } | { y: number },
  figure: string,
): string {
  const [start, end] = [from, to].map(point => ({ ...point, ...place }))
  const isUpright = 'x' in place
  const { at, length } = planLine(start, end)
  const middle = { x: (start.x + end.x) / 2, y: (start.y + end.y) / 2 }
  const arrow = (tip: number, tail: number) =>
    path('polygon', [at(tip), at(tail, 0.45), at(tail, -0.45)], { fill: INK.main })
  const arrows = length > 5 ? arrow(0, 2.2) + arrow(length, length - 2.2) : ''
  const label = isUpright ? { ...middle, x: middle.x - 1 } : { ...middle, y: middle.y - 1 }
  return [
    extension(from, start),
    extension(to, end),
    line(start, end, THIN),
    arrows,
    text(label, figure, { anchor: 'middle', upright: isUpright }),
  ].join('')
}

/** It begins a little off the cabinet and ends a little beyond the dimension's line. */
function extension(point: Point, foot: Point): string {
  const { at, length } = planLine(point, foot)
  return line(at(1), at(length + 1.2), THIN)
}

import type { Axis } from '../../../core/geometry/interior/element-place'
import type { Point } from '../../../core/geometry/outline'
import type { Vector } from '../../../core/geometry/space'
import { element, INK, line, mm, path, pen, rect, text } from './marks'
import { axesOf, inwardOf, type Opening } from './openings'

/** Where a place in the cabinet is on the paper. */
type Projection = (place: Vector) => Point

const HIDDEN = '1.6 1'

/** The openings in a view that looks along `sight`; `scale` mm of the cabinet make one of the paper. */
export const openingMarks = (openings: Opening[], sight: Axis, scale: number, onPaper: Projection): string =>
  openings
    .map(opening =>
      axesOf(opening).through === sight
        ? faceOn(opening, onPaper(opening), scale)
        : edgeOn(opening, sight, onPaper),
    )
    .join('')

export const sizeOfOpening = ({ isSlot, width, height, estimated }: Opening) =>
  (isSlot ? `${mm(width)} × ${mm(height)}` : `Ø${mm(width)}`) + (estimated === 'size' ? '*' : '')

const inkOf = ({ fault }: Opening) => (fault ? INK.red : INK.blue)

/** What isn't cut in the baffle is dashed. */
function faceOn(opening: Opening, { x, y }: Point, scale: number): string {
  const [width, height] = [opening.width / scale, opening.height / scale]
  const look = pen(inkOf(opening), 0.4, opening.panel === 'baffle' ? undefined : HIDDEN)
  const shape = opening.isSlot
    ? rect({ x: x - width / 2, y: y - height / 2, width, height }, look)
    : element('circle', { cx: x, cy: y, r: width / 2, ...look })
  const centreMark = [
    line({ x: x - 1, y }, { x: x + 1, y }, pen(INK.main, 0.15)),
    line({ x, y: y - 1 }, { x, y: y + 1 }, pen(INK.main, 0.15)),
  ]
  // A small opening has its tag above it, and its size in the list alone.
  const lettering = { anchor: 'middle', fill: inkOf(opening), size: 2.6 } as const
  const isRoomy = Math.min(width, height) > 12
  const tag = text({ x, y: y - (isRoomy ? 1.8 : height / 2 + 1) }, opening.tag, { ...lettering, bold: true })
  const size = isRoomy
    ? text({ x, y: y + 4 }, sizeOfOpening(opening), { ...lettering, room: 0.7 * width })
    : ''
  return [shape, ...centreMark, tag, size].join('')
}

/** A bar as long as the opening is, and a port's tube running into the cabinet. */
function edgeOn(opening: Opening, sight: Axis, onPaper: Projection): string {
  const { through, across } = axesOf(opening)
  const [axis, size] = sight === 'y' ? [across, opening.width] : (['y', opening.height] as const)
  const inward = inwardOf(opening)
  const rim = (depth: number) =>
    [-size / 2, size / 2].map(aside =>
      onPaper({ ...opening, [axis]: opening[axis] + aside, [through]: opening[through] + inward * depth }),
    )
  const [from, to] = rim(0)
  const mouth = line(from, to, pen(inkOf(opening), 0.7))
  if (!opening.length) return mouth
  const end = rim(Math.min(opening.length, opening.reach))
  return mouth + path('polyline', [from, ...end, to], pen(inkOf(opening), 0.2, HIDDEN))
}

import type { Point } from '../../../core/geometry/outline'
import { between } from '../../../core/signal/interpolation'

interface Rectangle {
  left: number
  top: number
  width: number
  height: number
}

/** What a label should keep off: handles and other texts, and the curves as closely spaced points. */
export interface Occupied {
  boxes: Rectangle[]
  lines: Point[]
}

/** Between two points of a curve, and between a curve and a label, px. */
const SPACING = 4

/** A line through `corners` as points that no label fits between. */
export const pointsAlong = (corners: Point[]): Point[] =>
  corners.slice(1).flatMap((to, i) => {
    const from = corners[i]
    const length = Math.ceil(Math.hypot(to.x - from.x, to.y - from.y) / SPACING)
    return Array.from({ length }, (_, step) => ({
      x: between(from.x, to.x, step / length),
      y: between(from.y, to.y, step / length),
    }))
  })

/** Area of `place` that `other` covers, px². */
function covered(place: Rectangle, other: Rectangle): number {
  const span = (from: number, length: number, otherFrom: number, otherLength: number) =>
    Math.max(0, Math.min(from + length, otherFrom + otherLength) - Math.max(from, otherFrom))
  return (
    span(place.left, place.width, other.left, other.width) *
    span(place.top, place.height, other.top, other.height)
  )
}

type Size = Pick<Rectangle, 'width' | 'height'>

/** The nearest start from which `length` fits between 0 and `end`. */
const fitted = (start: number, length: number, end: number) => Math.max(0, Math.min(start, end - length))

/** Covering the least bit of a text or a handle is worse than covering any length of a curve. */
function harmOf(place: Rectangle, { boxes, lines }: Occupied): number {
  const isNear = (at: number, from: number, length: number) =>
    at > from - SPACING && at < from + length + SPACING
  const crossed = lines.filter(
    ({ x, y }) => isNear(x, place.left, place.width) && isNear(y, place.top, place.height),
  )
  return boxes.reduce((sum, box) => sum + covered(place, box), 0) * (lines.length + 1) + crossed.length
}

/** Of the places at these upper left corners, each moved into the area, the first that does the least harm. */
function clearest(corners: number[][], { width, height }: Size, area: Size, occupied: Occupied): Rectangle {
  const places = corners.map(([left, top]) => ({
    left: fitted(left, width, area.width),
    top: fitted(top, height, area.height),
    width,
    height,
  }))
  const harms = places.map(place => harmOf(place, occupied))
  return places[Math.max(0, harms.indexOf(Math.min(...harms)))]
}

/** Distance from a handle's centre to its label, px. */
const GAP = 12

/** Where a handle's label stands: to its right, or to its left, below or above if it is clearer there. */
export function placeLabel({ x, y }: Point, size: Size, area: Size, occupied: Occupied): Rectangle {
  const { width, height } = size
  const beside = y - height / 2 - 2
  const corners = [
    [x + GAP, beside],
    [x - GAP - width, beside],
  ]
  for (const gap of [GAP, GAP + height / 2, GAP + height]) {
    for (const left of [x - GAP / 2, x + GAP / 2 - width, x - width / 2, x + GAP, x + 2 * GAP])
      corners.push([left, y + gap], [left, y - gap - height])
  }
  return clearest(corners, size, area, occupied)
}

/** Where a curve's caption stands: at the `wanted` place, or beside or below it if it is clearer there. */
export function placeCaption(wanted: Rectangle, area: Size, occupied: Occupied): Rectangle {
  const corners = [0, 1, 2, 3, 4, 5].flatMap(line =>
    [0, 24, 48, 96, 192, -48, -96].map(shift => [wanted.left + shift, wanted.top + line * wanted.height]),
  )
  return clearest(corners, wanted, area, occupied)
}

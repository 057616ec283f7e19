export interface Rectangle {
  left: number
  top: number
  width: number
  height: number
}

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

/** Distance from a handle's centre to its label, px. */
const GAP = 12

/**
 * Where a handle's label stands: to its right, or to its left, below or above if that covers less of what is `taken`,
 * which the handles themselves are too.
 */
export function placeLabel(
  { x, y }: { x: number; y: number },
  { width, height }: Size,
  area: Size,
  taken: Rectangle[],
): Rectangle {
  const beside = y - height / 2 - 2
  const corners = [
    [x + GAP, beside],
    [x - GAP - width, beside],
  ]
  for (const gap of [GAP, GAP + height]) {
    for (const left of [x - GAP / 2, x + GAP / 2 - width])
      corners.push([left, y + gap], [left, y - gap - height])
  }
  let best: Rectangle = { left: corners[0][0], top: beside, width, height }
  let least = Number.POSITIVE_INFINITY
  for (const [left, top] of corners) {
    const place = {
      left: fitted(left, width, area.width),
      top: fitted(top, height, area.height),
      width,
      height,
    }
    const cost = taken.reduce((sum, other) => sum + covered(place, other), 0)
    if (cost < least) [best, least] = [place, cost]
  }
  return best
}

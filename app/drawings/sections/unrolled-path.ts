import type { NetworkSegment } from '../../../contract/network-segment'
import { toRadians } from '../../../core/geometry/angles'
import { foldAt } from '../../../core/geometry/duct-fold'
import { turnedPoint } from '../../../core/geometry/interior/shelf-in-plan'
import type { Point } from '../../../core/geometry/outline'
import { storedNumber, storedSize } from '../../../core/numbers'

/** A segment laid flat, in mm from the driver's throat. The heading is in radians, clockwise from the right. */
export type PathNode = { start: Point; end: Point; heading: number; length: number } & (
  | { type: 'duct'; areaStart: number; areaEnd: number; fill: string }
  | { type: 'chamber'; volume: number }
)

/** One segment after the other, folded as its boards are. A chamber is a square that grows with its volume. */
export function unroll(segments: readonly NetworkSegment[]): PathNode[] {
  let start = { x: 0, y: 0 }
  let heading = 0
  return segments.map((segment, i) => {
    heading += toRadians(foldAt(segments, i))
    const body = bodyOf(segment)
    const node = { ...body, start, end: turnedPoint(start, body.length, 0, heading), heading }
    start = node.end
    return node
  })
}

function bodyOf(segment: NetworkSegment) {
  if (segment.type !== 'duct') {
    const volume = storedNumber(segment.volume)
    return {
      type: 'chamber',
      volume,
      length: Math.max(60, 165 * Math.cbrt(Math.max(0.1, volume || 1))),
    } as const
  }
  const areaStart = storedSize(segment.areaStart, 10)
  const areaEnd = storedSize(segment.areaEnd, areaStart)
  const length = Math.max(10, storedNumber(segment.length) || 100)
  return { type: 'duct', length, areaStart, areaEnd, fill: segment.fill || 'none' } as const
}

const MARGIN = 60

/** The scale in px per mm at which a path fits a canvas, and where a point of it then lies. */
export function fitPath(nodes: PathNode[], { width, height }: { width: number; height: number }) {
  const corners = ({ type, start, heading, length }: PathNode) =>
    type === 'chamber' ? [-0.5, 0.5].map(side => turnedPoint(start, 0, side * length, heading)) : []
  const points = [{ x: 0, y: 0 }, ...nodes.flatMap(node => [node.end, ...corners(node)])]
  const [across, down] = (['x', 'y'] as const).map(axis => {
    const values = points.map(point => point[axis])
    const [least, most] = [Math.min(...values), Math.max(...values)]
    return { middle: (least + most) / 2, size: Math.max(1, most - least) }
  })
  const scale = Math.min((width - 2 * MARGIN) / across.size, (height - 2 * MARGIN) / down.size, 1.4)
  const place = ({ x, y }: Point): Point => ({
    x: width / 2 + (x - across.middle) * scale,
    y: height / 2 + (y - down.middle) * scale,
  })
  return { scale, place }
}

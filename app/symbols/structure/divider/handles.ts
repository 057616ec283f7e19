import type { DesignElement } from '../../../../contract/design-element'
import { atShare, storedSpan } from '../../../../core/geometry/interior/element-place'
import {
  CORNER_NAMES,
  freeCornersOf,
  freeEndsOf,
  isTransverse,
  turnInRadians,
} from '../../../../core/geometry/interior/panel-record'
import { turnedPoint } from '../../../../core/geometry/interior/shelf-in-plan'
import { clamp } from '../../../../core/numbers'
import { type CornerHandle, endHandles, type HoleHandle, type SpanHandle } from '../../handles'
import type { GeomCtx, View } from '../../sheet/mapping'
import { drawnSpan, rangeOf } from '../../sheet/spans'
import {
  cornersToPx,
  faceFromFront,
  faceFromSide,
  floorAndCeilingAt,
  holeCentresOn,
  lineOnPlan,
} from './shapes'

/** The rotate handle stands so far beside the shelf's back end, px, so that a press on the end doesn't take it. */
const BESIDE = 14

/** In the order in which a press tries them. */
export function getSpanHandles(el: DesignElement, view: View, geomCtx: GeomCtx): SpanHandle[] {
  if (view === 'back') return []
  if (isTransverse(el)) return transverseHandles(el, geomCtx)
  if (view === 'plan') return planHandles(el, geomCtx)
  if (view === 'front') return endHandles(geomCtx, el, 'y', geomCtx.pt)
  return freeCornersOf(el) ? [] : sideHandles(el, geomCtx)
}

function transverseHandles(el: DesignElement, geomCtx: GeomCtx): SpanHandle[] {
  const { view, pt } = geomCtx
  if (view === 'side') return endHandles(geomCtx, el, 'y', pt)
  // A height drag may leave the anchor above or below the face. The handles stay on its edges.
  const y = view === 'front' ? clamp(pt.y, ...drawnSpan(geomCtx, el, 'y')) : pt.y
  return endHandles(geomCtx, el, 'x', { x: pt.x, y })
}

/** On the face's lower and upper edge, at its middle depth. */
function sideHandles(el: DesignElement, geomCtx: GeomCtx): SpanHandle[] {
  const x = atShare(faceFromSide(el, geomCtx).columns, 0.5)
  const [rangeLo, rangeHi] = floorAndCeilingAt(geomCtx, x)
  const shares = storedSpan(el, 'y')
  return endHandles(geomCtx, el, 'y', { x, y: 0 }).map((handle, i) => ({
    ...handle,
    y: atShare([rangeLo, rangeHi], clamp(shares[i], 0, 1)),
    rangeLo,
    rangeHi,
  }))
}

function planHandles(el: DesignElement, geomCtx: GeomCtx): SpanHandle[] {
  const { start, end, middle } = lineOnPlan(el, geomCtx)
  if (freeEndsOf(el))
    return [
      { ...start, axis: 'freepoint', axisField: 'planPoints.p1', point: 'p1' },
      { ...end, axis: 'freepoint', axisField: 'planPoints.p2', point: 'p2' },
    ]
  const angleRad = turnInRadians(el)
  const rotate = { axis: 'rotate', axisField: 'angleDeg', pivotX: middle.x, pivotY: middle.y } as const
  if (!angleRad) return [...endHandles(geomCtx, el, 'z', middle), { ...rotate, x: end.x + BESIDE, y: end.y }]
  return [
    { ...rotate, ...turnedPoint(end, -BESIDE, 0, angleRad) },
    { ...end, axis: 'rotlen', axisField: 'spanNzEnd', anchorX: start.x, anchorY: start.y, angleRad, dir: 1 },
    { ...start, axis: 'rotlen', axisField: 'spanNzStart', anchorX: end.x, anchorY: end.y, angleRad, dir: -1 },
  ]
}

export function getCornerHandles(el: DesignElement, view: View, geomCtx: GeomCtx): CornerHandle[] {
  if (view !== 'side') return []
  const [[rangeXLo, rangeXHi], [rangeYLo, rangeYHi]] = [rangeOf(geomCtx, 'z'), rangeOf(geomCtx, 'y')]
  const ranges = { rangeXLo, rangeXHi, rangeYLo, rangeYHi }
  return cornersToPx(el, geomCtx)?.map((point, i) => ({ ...point, corner: CORNER_NAMES[i], ...ranges })) ?? []
}

/** Each on its drawn hole. From the front only a hole's height is true, so there it only moves up and down. */
export function getHoleHandlesVShelf(el: DesignElement, view: View, geomCtx: GeomCtx): HoleHandle[] {
  if ((view !== 'front' && view !== 'side') || isTransverse(el) || freeCornersOf(el)) return []
  const face =
    view === 'side' ? faceFromSide(el, geomCtx) : faceFromFront(el, geomCtx, [geomCtx.pt.x, geomCtx.pt.x])
  const [rangeXLo, rangeXHi] = face.columns
  return holeCentresOn(face, el).map((centre, holeIdx) => {
    const [rangeYLo, rangeYHi] = face.edgesAt(centre.x)
    return { ...centre, holeIdx, rangeXLo, rangeXHi, rangeYLo, rangeYHi }
  })
}

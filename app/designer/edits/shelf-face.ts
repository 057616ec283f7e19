import type { BoxDims } from '../../../contract/box-dims'
import type { DesignElement } from '../../../contract/design-element'
import { cavityIn } from '../../../core/geometry/interior/cavity'
import type { Place } from '../../../core/geometry/interior/element-place'
import { type FacePoint, freeCornersOf } from '../../../core/geometry/interior/panel-record'
import { holeOn, shelfCut } from '../../../core/geometry/interior/shelf-cut'
import { inPlan } from '../../../core/geometry/interior/shelf-in-plan'
import { boundsOf } from '../../../core/geometry/outline'
import { shellOf } from '../../../core/geometry/shell/walls'

/** A shelf's own face, of which its holes are shares, as the cut file reads it. */
export interface ShelfFace {
  /** Millimetres from the front (or left) edge and from the lower one, as they are measured on the cut piece. */
  mmOf(point: FacePoint): FacePoint
  /** The shares at which those millimetres lie. */
  uAt(mm: number): number
  vAt(mm: number, u: number): number
  /** Where a place of the cavity lies when it is looked at square to the face. It may be beyond the edges. */
  pointOf(place: Place): FacePoint
}

/** Nothing in a box without a cavity. */
export function faceOf(shelf: DesignElement, bd: BoxDims): ShelfFace | undefined {
  const shell = shellOf(bd)
  if (!shell) return undefined
  const cut = shelfCut(shelf, cavityIn(shell, bd))
  const { line, outline, edgesAt } = cut
  // A wall may shorten or lengthen the piece, so its edge need not be the stored end.
  const bounds = outline.length ? boundsOf(outline) : undefined
  const frontEdge = bounds?.minX ?? 0
  const lowerEdgeAt = (x: number) => (bounds && freeCornersOf(shelf) ? bounds.minY : edgesAt(x)[0])
  const shareOfHeight = (x: number, y: number) => {
    const [low, high] = edgesAt(x)
    return (y - low) / (high - low)
  }
  return {
    mmOf(point) {
      const { x, y } = holeOn(cut, point)
      return { u: x - frontEdge, v: y - lowerEdgeAt(x) }
    },
    uAt: mm => (frontEdge + mm) / line.length,
    vAt: (mm, u) => shareOfHeight(u * line.length, lowerEdgeAt(u * line.length) + mm),
    pointOf(place) {
      const [at, start] = [inPlan(place, bd), line.at(0)]
      const x = (at.x - start.x) * line.along.x + (at.y - start.y) * line.along.y
      return { u: x / line.length, v: shareOfHeight(x, place.ny * bd.iH) }
    },
  }
}

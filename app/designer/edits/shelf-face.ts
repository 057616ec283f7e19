import type { BoxDims } from '../../../contract/box-dims'
import type { DesignElement } from '../../../contract/design-element'
import { type Place, spanOf } from '../../../core/geometry/element-place'
import { type FacePoint, freeCornersOf } from '../../../core/geometry/panel-record'
import { planLine } from '../../../core/geometry/plan-line'
import { endsInPlan, inPlan } from '../../../core/geometry/shelf-in-plan'
import { clearAt, shellOf } from '../../../core/geometry/shell/walls'
import { clamp } from '../../../core/numbers'

/** A shelf's own face, of which its holes are shares, as the cut file reads it. */
export interface ShelfFace {
  /** Millimetres from the front (or left) edge and from the lower one. */
  mmOf(point: FacePoint): FacePoint
  /** The shares at which those millimetres lie. */
  uAt(mm: number): number
  vAt(mm: number, u: number): number
  /** Where a place of the cavity lies when it is looked at square to the face. It may be beyond the edges. */
  pointOf(place: Place): FacePoint
}

export function faceOf(shelf: DesignElement, bd: BoxDims): ShelfFace {
  // Free corners are cut as the side sheet shows them: without a turn, and without a wedge's slope.
  const hasCorners = freeCornersOf(shelf) !== undefined
  const line = planLine(...endsInPlan(hasCorners ? { ...shelf, angleDeg: 0, planPoints: null } : shelf, bd))
  const shell = hasCorners ? undefined : shellOf(bd)
  const [low, high] = spanOf(shelf, 'y').map(share => clamp(share, 0, 1))
  /** From floor to ceiling, mm. They slope alike, about the cavity's middle. */
  const clearHeight = (u: number) =>
    shell ? clearAt(shell, bd.T + line.at(u * line.length).y).height : bd.iH
  return {
    mmOf: ({ u, v }) => ({ u: u * line.length, v: v * (high - low) * clearHeight(u) }),
    uAt: mm => mm / line.length,
    vAt: (mm, u) => mm / ((high - low) * clearHeight(u)),
    pointOf(place) {
      const [{ x, y }, start] = [inPlan(place, bd), line.at(0)]
      const u = ((x - start.x) * line.along.x + (y - start.y) * line.along.y) / line.length
      const share = 0.5 + (place.ny - 0.5) * (bd.iH / clearHeight(u))
      return { u, v: (share - low) / (high - low) }
    },
  }
}

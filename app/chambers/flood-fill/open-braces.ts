import type { BoxDims } from '../../../contract/box-dims'
import { type DesignElement, ET } from '../../../contract/design-element'
import { placeOf, spanOf } from '../../../core/geometry/interior/element-place'
import { isAcousticDivider, thicknessOf } from '../../../core/geometry/interior/panel-record'
import { floodedChambers, type PlacedGroup } from './flooded-chambers'

/** A divider that ends within so many boards of a brace's middle ends at that brace. */
const BOARDS_APART = 1.5
/** A brace over a larger share of the plan may stiffen the shell also where a divider ends. */
const LARGEST_LID = 0.5

/**
 * The panels without the braces that are cut open. A small one at which a divider ends is the floor or the lid of a
 * closed room; any other is open, unless the air of two cones comes together without it. Braces without such a divider
 * are asked first, and the lower ones before the higher: a midrange's box then keeps its own floor.
 */
export function withoutOpenBraces(
  elements: DesignElement[],
  bd: BoxDims,
  cones: PlacedGroup[],
  gridMm?: number,
): DesignElement[] {
  const dividerEnds = elements.filter(isAcousticDivider).flatMap(divider => spanOf(divider, 'y'))
  const asked = elements
    .filter(({ type }) => type === ET.H_BRACE)
    .map(brace => {
      const { ny } = placeOf(brace)
      const reach = (BOARDS_APART * thicknessOf(brace)) / bd.iH
      return { brace, ny, endsDivider: dividerEnds.some(end => Math.abs(end - ny) <= reach) }
    })
    .filter(({ brace, endsDivider }) => !(endsDivider && shareOfPlan(brace) <= LARGEST_LID))
    .sort((a, b) => Number(a.endsDivider) - Number(b.endsDivider) || a.ny - b.ny)

  const roomsOfCones = (panels: DesignElement[]) => {
    const flooded = floodedChambers(panels, bd, cones, gridMm)
    return new Set(flooded.valid ? flooded.chambers.map(({ regionId }) => regionId) : []).size
  }
  let closed = elements
  let rooms = roomsOfCones(closed)
  for (const { brace } of asked) {
    const others = closed.filter(element => element !== brace)
    const left = roomsOfCones(others)
    if (left >= rooms) [closed, rooms] = [others, left]
  }
  return closed
}

function shareOfPlan(brace: DesignElement): number {
  const [[left, right], [front, back]] = [spanOf(brace, 'x'), spanOf(brace, 'z')]
  return (right - left) * (back - front)
}

import type { BoxDims } from '../../../contract/box-dims'
import { type DesignElement, ET } from '../../../contract/design-element'
import { placeOf, spanOf } from '../../../core/geometry/interior/element-place'
import { isAcousticDivider, thicknessOf } from '../../../core/geometry/interior/panel-record'
import { mean } from '../../../core/numbers'
import { floodedChambers, type PlacedGroup, type RegionEntry } from './flooded-chambers'

/** A divider that ends within so many boards of a brace's middle ends at that brace. */
const BOARDS_APART = 1.5
/** A lid and the room that it closes take no larger share of the plan. */
const LARGEST_LID = 0.5

/**
 * The panels without the braces that are cut open. The floor or the lid of a small room, at which a divider ends, is
 * closed. Any other brace is open, unless the air of two cones comes together without it. Those at which no divider ends
 * are asked first, and the lower ones before the higher: a midrange's box then keeps its own floor.
 */
export function withoutOpenBraces(
  elements: DesignElement[],
  bd: BoxDims,
  cones: PlacedGroup[],
  gridMm?: number,
): DesignElement[] {
  const dividerEnds = elements.filter(isAcousticDivider).flatMap(divider => spanOf(divider, 'y'))
  function endsDivider(brace: DesignElement): boolean {
    const reach = (BOARDS_APART * thicknessOf(brace)) / bd.iH
    return dividerEnds.some(end => Math.abs(end - placeOf(brace).ny) <= reach)
  }
  /** Above and below a mere stiffener the air goes on beside it. */
  function closesRoom(brace: DesignElement): boolean {
    const [nx, nz] = [mean(spanOf(brace, 'x')), mean(spanOf(brace, 'z'))]
    const away = (2 * thicknessOf(brace)) / bd.iH
    const sides = [-away, away].map(up => ({ label: '', nx, ny: placeOf(brace).ny + up, nz }))
    const flooded = floodedChambers(elements, bd, sides, gridMm)
    const isSmall = ({ xMinMm, xMaxMm, zMinMm, zMaxMm }: RegionEntry) =>
      (xMaxMm - xMinMm) * (zMaxMm - zMinMm) <= LARGEST_LID * bd.iW * bd.iD
    return flooded.valid && flooded.chambers.some(isSmall)
  }
  const isLid = (brace: DesignElement) =>
    endsDivider(brace) && shareOfPlan(brace) <= LARGEST_LID && closesRoom(brace)
  const asked = elements
    .filter(element => element.type === ET.H_BRACE && !isLid(element))
    .sort(
      (a, b) =>
        Number(endsDivider(a)) - Number(endsDivider(b)) ||
        placeOf(a).ny - placeOf(b).ny ||
        shareOfPlan(a) - shareOfPlan(b),
    )

  const roomsOfCones = (panels: DesignElement[]) => {
    const flooded = floodedChambers(panels, bd, cones, gridMm)
    return new Set(flooded.valid ? flooded.chambers.map(({ regionId }) => regionId) : []).size
  }
  const rooms = roomsOfCones(elements)
  let closed = elements
  /** One after the other, but most can go at once, which takes a single fill. */
  function open(braces: DesignElement[]): void {
    const others = closed.filter(element => !braces.includes(element))
    const half = Math.ceil(braces.length / 2)
    if (roomsOfCones(others) >= rooms) closed = others
    else if (half < braces.length) for (const part of [braces.slice(0, half), braces.slice(half)]) open(part)
  }
  open(asked)
  return closed
}

function shareOfPlan(brace: DesignElement): number {
  const [[left, right], [front, back]] = [spanOf(brace, 'x'), spanOf(brace, 'z')]
  return (right - left) * (back - front)
}

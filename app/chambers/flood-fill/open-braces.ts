import type { BoxDims } from '../../../contract/box-dims'
import { type DesignElement, ET } from '../../../contract/design-element'
import { placeOf, spanOf } from '../../../core/geometry/interior/element-place'
import { isAcousticDivider, thicknessOf } from '../../../core/geometry/interior/panel-record'
import { mean } from '../../../core/numbers'
import { floodedChambers, type PlacedGroup } from './flooded-chambers'

/** A divider that ends within so many boards of a brace's middle ends at that brace. */
const BOARDS_APART = 1.5
/** A lid and the room that it closes take no larger share of the plan. */
const LARGEST_LID = 0.5

/**
 * The panels without the braces that are cut open. The floor or the lid of a small room, at which a divider ends, is
 * closed. Any other brace is open, unless the air of two cones comes together without it. Large ones at which a divider
 * ends are asked last, and the lower ones before the higher: a midrange's deep box then keeps its own floor and lid.
 */
export function withoutOpenBraces(
  elements: DesignElement[],
  bd: BoxDims,
  cones: PlacedGroup[],
  gridMm?: number,
): DesignElement[] {
  const braces = elements.filter(({ type }) => type === ET.H_BRACE)
  const dividerEnds = elements.filter(isAcousticDivider).flatMap(divider => spanOf(divider, 'y'))
  const atDividerEnd = braces.filter(brace => {
    const reach = (BOARDS_APART * thicknessOf(brace)) / bd.iH
    return dividerEnds.some(end => Math.abs(end - placeOf(brace).ny) <= reach)
  })
  const small = atDividerEnd.filter(brace => shareOfPlan(brace) <= LARGEST_LID)
  const large = without(small, atDividerEnd)
  const stiffeners = without(atDividerEnd, braces)
  const lids = closingRooms(small, without(stiffeners, elements), bd, gridMm)
  const asked = without(lids, braces).sort(
    (a, b) => Number(large.includes(a)) - Number(large.includes(b)) || placeOf(a).ny - placeOf(b).ny,
  )

  const roomsOfCones = (panels: DesignElement[]) =>
    new Set(chambersAt(cones, panels, bd, gridMm).map(({ regionId }) => regionId)).size
  const rooms = roomsOfCones(elements)
  let closed = elements
  /** One after the other, but most can go at once, which takes a single fill. */
  function open(batch: DesignElement[]): void {
    const others = without(batch, closed)
    const half = Math.ceil(batch.length / 2)
    if (roomsOfCones(others) >= rooms) closed = others
    else if (half < batch.length) for (const part of [batch.slice(0, half), batch.slice(half)]) open(part)
  }
  open(asked)
  return closed
}

const without = (some: DesignElement[], elements: DesignElement[]) =>
  elements.filter(element => !some.includes(element))

/** Those with a small room above or below. Beside a mere stiffener the air goes on. */
function closingRooms(
  braces: DesignElement[],
  elements: DesignElement[],
  bd: BoxDims,
  gridMm?: number,
): DesignElement[] {
  if (!braces.length) return []
  const places = braces.flatMap((brace, i) => {
    const [nx, nz] = [mean(spanOf(brace, 'x')), mean(spanOf(brace, 'z'))]
    const away = (2 * thicknessOf(brace)) / bd.iH
    return [-away, away].map(up => ({ label: `${i}`, nx, ny: placeOf(brace).ny + up, nz }))
  })
  const small = chambersAt(places, elements, bd, gridMm).filter(
    ({ xMinMm, xMaxMm, zMinMm, zMaxMm }) =>
      (xMaxMm - xMinMm) * (zMaxMm - zMinMm) <= LARGEST_LID * bd.iW * bd.iD,
  )
  return braces.filter((_, i) => small.some(({ label }) => label === `${i}`))
}

function chambersAt(places: PlacedGroup[], elements: DesignElement[], bd: BoxDims, gridMm?: number) {
  const flooded = floodedChambers(elements, bd, places, gridMm)
  return flooded.valid ? flooded.chambers : []
}

function shareOfPlan(brace: DesignElement): number {
  const [[left, right], [front, back]] = [spanOf(brace, 'x'), spanOf(brace, 'z')]
  return (right - left) * (back - front)
}

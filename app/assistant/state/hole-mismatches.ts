/*
 * Warns when a shelf's cutout does not suit the driver it stands at. Every shelf that has holes
 * and is not flagged `notDriverHole` is paired with every driver group, and a pair yields one
 * Indonesian sentence or nothing. Distances are taken in plan: positions are shares of the box,
 * scaled to millimetres by its inner width and depth.
 */
import type { BoxDims } from '../../../contract/box-dims'
import { type DesignElement, ET } from '../../../contract/design-element'
import { atShare, type Place, placeOf, spanOf } from '../../../core/geometry/interior/element-place'
import {
  holeRadiusOf,
  isTransverse,
  turnInRadians,
  turnOf,
} from '../../../core/geometry/interior/panel-record'
import { elTag } from '../../chambers/layout/wording'
import { type GroupPlace, mountingRadiusMm } from '../../designer/edits/shelf-holes'
import { percentOff } from './shape-record'

/** Shelves that stand at a driver with a hole of another size: mostly the default hole that nobody has fitted. */
export function holeMismatches(elements: DesignElement[], groups: GroupPlace[], bd: BoxDims): string[] {
  return elements
    .filter(({ type, holes, notDriverHole }) => type === ET.V_SHELF && holes?.length && !notDriverHole)
    .flatMap(shelf => groups.flatMap(group => mismatch(shelf, group, bd) ?? []))
}

function mismatch(shelf: DesignElement, group: GroupPlace, bd: BoxDims): string | undefined {
  const radius = mountingRadiusMm(group)
  const distance = distanceMm(shelf, group, bd)
  const hole = holeRadiusOf(shelf, bd.iW)
  const off = percentOff(hole, radius)
  // The zero radius is ruled out first because it is the divisor in `percentOff`. With a mounting
  // radius of 120mm, a hole of 100mm is 16.7% off and is reported, while one of 103mm is 14.2% off
  // and passes.
  if (!radius || distance > radius || off <= 15) return undefined
  const [turned, measured] = turnOf(shelf)
    ? [` (dipasang miring ${shelf.angleDeg}°)`, 'jarak tegak lurus']
    : ['', 'jarak']
  const { round } = Math
  return `${elTag(shelf)}${turned}: panel ini berada tepat di driver "${group.grp.label}" (${measured} ${round(distance)}mm, dalam radius mounting ${round(radius)}mm) tapi lubangnya Ø${round(2 * hole)}mm — beda ${round(off)}% dari mounting real driver (Ø${round(2 * radius)}mm, dari Sd=${group.grp.driver?.Sd}cm²). Kemungkinan masih nilai default, belum di-"Pasang utk Driver".`
}

/** Square to the shelf's line in plan. A lateral shelf turns about the middle of its depth span. */
function distanceMm(shelf: DesignElement, driver: Place, { iW, iD }: BoxDims): number {
  const { nx, nz } = placeOf(shelf)
  // A transverse shelf runs across the width, so only the depth counts and its angle is not read.
  if (isTransverse(shelf)) return Math.abs(driver.nz - nz) * iD
  const turn = turnInRadians(shelf)
  const [dx, dz] = [(driver.nx - nx) * iW, (driver.nz - atShare(spanOf(shelf, 'z'), 0.5)) * iD]
  return Math.abs(dx * Math.cos(turn) + dz * Math.sin(turn))
}

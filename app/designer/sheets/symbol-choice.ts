import type { BoxDims } from '../../../contract/box-dims'
import { type DesignElement, ET } from '../../../contract/design-element'
import { coneRadiusMm, FLANGE_PER_CONE } from '../../../core/geometry/cone'
import { driverFacingAngleDeg } from '../../../core/geometry/interior/driver-facing'
import { placeOf } from '../../../core/geometry/interior/element-place'
import { anchorOf } from '../../../core/geometry/interior/panel-record'
import type { Point } from '../../../core/geometry/outline'
import { clamp, storedNumber } from '../../../core/numbers'
import { symbolRegistry } from '../../symbols/registry'
import { type Sheet, toCanvas, type View } from '../../symbols/sheet/mapping'

// Which symbol shows an element on a sheet, and where. Painting and hit tests share it: what is drawn can be pressed.

/** Whether a driver points more to a side wall than to front or back. On a diagonal it doesn't. */
export function isSideFiringAngle(el: Pick<DesignElement, 'facing'>): boolean {
  // In degrees: sine and cosine of a diagonal differ in their last digit.
  const offAxis = Math.abs(driverFacingAngleDeg(el)) % 180
  return offAxis > 45 && offAxis < 135
}

const firesSideways = (el: DesignElement) =>
  (el.type === ET.DRIVER || el.type === ET.GROUP_DRIVER) && isSideFiringAngle(el)

/** A side-firing driver is seen edge-on from the front and face-on from the side. */
export function symbolViewOf(el: DesignElement, view: View): View {
  if (!firesSideways(el)) return view
  return view === 'front' ? 'side' : view === 'side' ? 'front' : view
}

export const rendererOf = (el: DesignElement, view: View) => symbolRegistry[el.type]?.[symbolViewOf(el, view)]

/** As how many icons a marker is drawn that stands for a whole group. */
export function groupDriverFanCount(el: DesignElement, isSideFiringDriver: boolean): number {
  if (el.type !== ET.GROUP_DRIVER || isSideFiringDriver || typeof el.unitIndex === 'number') return 1
  return clamp(Math.floor(storedNumber(el.quantity, 1)), 1, 6)
}

export function groupDriverFanNx(el: DesignElement, bd: BoxDims, k: number, fanQty: number): number {
  const flangeRadiusMm = coneRadiusMm(storedNumber(el.sdCm2, 100)) * FLANGE_PER_CONE
  const spacing = (2.3 * flangeRadiusMm) / Math.max(1, bd.iW)
  return clamp(placeOf(el).nx + (k - (fanQty - 1) / 2) * spacing, 0, 1)
}

/** The anchors of an element's icons, px: its own, or those of its fan. */
export function iconAnchors(sheet: Sheet, el: DesignElement): Point[] {
  const count = groupDriverFanCount(el, firesSideways(el))
  const place = anchorOf(el)
  return Array.from({ length: count }, (_, k) =>
    toCanvas(sheet, count > 1 ? { ...place, nx: groupDriverFanNx(el, sheet.bd, k, count) } : place),
  )
}

/** A project may bring an element without one. */
export const hasAnchor = ({ nx, ny, nz }: DesignElement) => [nx, ny, nz].every(Number.isFinite)

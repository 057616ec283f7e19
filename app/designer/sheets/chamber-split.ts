import type { ChamberId } from '../../../contract/chamber-model'
import type { DesignElement } from '../../../contract/design-element'
import { placeOf } from '../../../core/geometry/interior/element-place'
import { isTransverse } from '../../../core/geometry/interior/panel-record'
import { asItStands } from '../../../core/geometry/interior/shelf-in-plan'
import type { Point } from '../../../core/geometry/outline'
import { geomCtxOf, type Sheet } from '../../symbols/sheet/mapping'

/** Where a divider parts a sheet: chamber A lies at the smaller px along that axis of the canvas. */
export interface ChamberSplit {
  along: 'x' | 'y'
  at: number
  /** The divider's share of the depth. */
  nz: number
}

/** Nothing on a sheet that doesn't show the divider edge-on. */
export function chamberSplit(sheet: Sheet, shelf: DesignElement | undefined): ChamberSplit | undefined {
  const divider = shelf && asItStands(shelf, sheet.bd)
  if (!divider || !['plan', isTransverse(divider) ? 'side' : 'front'].includes(sheet.view)) return undefined
  const along = isTransverse(divider) && sheet.view === 'plan' ? 'y' : 'x'
  return { along, at: geomCtxOf(sheet, divider).pt[along], nz: placeOf(divider).nz }
}

export const chamberAt = ({ along, at }: ChamberSplit, point: Point): ChamberId =>
  point[along] < at ? 'chamber-a' : 'chamber-b'

import type { ChamberId } from '../../../contract/chamber-model'
import type { DesignElement } from '../../../contract/design-element'
import { isTransverse } from '../../../core/geometry/interior/panel-record'
import type { Point } from '../../../core/geometry/outline'
import { geomCtxOf, type Sheet } from '../../symbols/sheet/mapping'

/** Where a divider parts a sheet: chamber A lies at the smaller px along that axis of the canvas. */
export interface ChamberSplit {
  along: 'x' | 'y'
  at: number
}

/** Nothing on a sheet that doesn't show the divider edge-on. */
export function chamberSplit(sheet: Sheet, divider: DesignElement | undefined): ChamberSplit | undefined {
  if (!divider || !['plan', isTransverse(divider) ? 'side' : 'front'].includes(sheet.view)) return undefined
  const along = isTransverse(divider) && sheet.view === 'plan' ? 'y' : 'x'
  return { along, at: geomCtxOf(sheet, divider).pt[along] }
}

export const chamberAt = ({ along, at }: ChamberSplit, point: Point): ChamberId =>
  point[along] < at ? 'chamber-a' : 'chamber-b'

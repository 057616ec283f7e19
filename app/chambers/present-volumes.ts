import type { BoxDims } from '../../contract/box-dims'
import { boxDims } from '../design/box-dims'
import { page, publish } from '../shell/page'
import {
  type FloodFillChamberVolumes,
  floodedChambers,
  type PlacedGroup,
} from './flood-fill/flooded-chambers'
import { type ChamberPressureHeatmap, pressureHeatmap } from './pressure-heatmap'
import { type DividerChamberVolumes, straightChambers } from './straight-chambers'

// The calculators, applied to the design as it is at the moment of the call.

interface FloodFillOptions {
  bd?: BoxDims
  gridMm?: number
}

/** Exact for straight, whole dividers of one axis. Where it refuses or finds no chamber, ask the flood fill. */
export function computeChamberVolumesFromDividers(): DividerChamberVolumes | null {
  return page.DS ? straightChambers(page.DS.elements, boxDims()) : null
}

function placedGroups(): PlacedGroup[] {
  if (!page.driverGroups?.length) return []
  const layout = page.groupLayoutPositions?.() ?? []
  return layout.map(({ grp, nx, ny, nz }) => ({ label: grp.label, nx, ny, nz }))
}

export function computeChamberVolumesPolygon(opts?: FloodFillOptions): FloodFillChamberVolumes {
  return floodedChambers(page.DS?.elements ?? [], opts?.bd ?? boxDims(), placedGroups(), opts?.gridMm)
}

export function computeChamberPressureHeatmap(opts?: FloodFillOptions): ChamberPressureHeatmap {
  return pressureHeatmap(computeChamberVolumesPolygon(opts))
}

const published = publish({
  computeChamberVolumesFromDividers,
  computeChamberVolumesPolygon,
  computeChamberPressureHeatmap,
})
type Published = typeof published
declare module '../shell/page' {
  interface Page extends Published {}
}

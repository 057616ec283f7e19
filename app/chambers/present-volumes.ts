import type { BoxDims } from '../../contract/box-dims'
import { type DesignElement, ET } from '../../contract/design-element'
import { placeOf } from '../../core/geometry/interior/element-place'
import { takesShare } from '../../core/takes-share'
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

/** Without the braces that are cut open: all but those that part one cone from another. */
function airtightElements(): DesignElement[] {
  const cones = (page.groupLayoutPositions?.() ?? []).filter(({ grp }) => takesShare(grp))
  const partsCones = (brace: DesignElement) => {
    const { ny } = placeOf(brace)
    return cones.some(cone => cone.ny < ny) && cones.some(cone => cone.ny > ny)
  }
  return (page.DS?.elements ?? []).filter(element => element.type !== ET.H_BRACE || partsCones(element))
}

export function computeChamberVolumesPolygon(opts?: FloodFillOptions): FloodFillChamberVolumes {
  return floodedChambers(airtightElements(), opts?.bd ?? boxDims(), placedGroups(), opts?.gridMm)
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

import type { BoxDims } from '../../contract/box-dims'
import { takesShare } from '../../core/takes-share'
import { boxDims } from '../design/box-dims'
import { page, publish } from '../shell/page'
import { type FloodFillChamberVolumes, floodedChambers } from './flood-fill/flooded-chambers'
import { withoutOpenBraces } from './flood-fill/open-braces'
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

const placedGroups = () =>
  (page.groupLayoutPositions?.() ?? []).map(({ grp, inChamber }) => ({ grp, label: grp.label, ...inChamber }))

export function computeChamberVolumesPolygon(opts?: FloodFillOptions): FloodFillChamberVolumes {
  const [bd, groups] = [opts?.bd ?? boxDims(), placedGroups()]
  const cones = groups.filter(({ grp }) => takesShare(grp))
  const panels = withoutOpenBraces(page.DS?.elements ?? [], bd, cones, opts?.gridMm)
  return floodedChambers(panels, bd, groups, opts?.gridMm)
}

export function computeChamberPressureHeatmap(opts?: FloodFillOptions): ChamberPressureHeatmap {
  return pressureHeatmap(computeChamberVolumesPolygon(opts))
}

const published = publish({
  computeChamberVolumesFromDividers,
  computeChamberVolumesPolygon,
  computeChamberPressureHeatmap,
})
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

import type { BoxDims } from '../../../contract/box-dims'
import { rect, within } from '../../../core/geometry/rect'
import { computeChamberPressureHeatmap } from '../../chambers/present-volumes'
import { type PressureRegion, pressureInk } from '../../chambers/pressure-heatmap'
import { line, type Pen, paintRect } from '../../display/ink'
import { annotate, INK } from './drafting'

/** Tints each chamber of the plan's cavity, from blue for the lowest pressure to red for the highest. */
export function drawChamberPressureHeatmap(
  ctx: Pen,
  ox: number,
  oy: number,
  iwPx: number,
  idPx: number,
  { iW, iD }: BoxDims,
): void {
  const heatmap = computeChamberPressureHeatmap({})
  if (!heatmap?.valid) return
  const [across, back] = [iwPx / iW, idPx / iD]
  for (const { xMinMm, xMaxMm, zMinMm, zMaxMm, pressureIndex, ...region } of eachOnce(heatmap.regions)) {
    const area = rect(
      ox + xMinMm * across,
      oy + zMinMm * back,
      (xMaxMm - xMinMm) * across,
      (zMaxMm - zMinMm) * back,
    )
    if (!(area.w > 0 && area.h > 0)) continue
    const rgb = pressureInk(pressureIndex)
    paintRect(ctx, area, { fill: `rgba(${rgb}, 0.38)`, line: line(`rgba(${rgb}, 0.7)`, 0.75) })
    const text = `${region.label || `#${region.regionId}`} ${region.volumeL}L`
    annotate(ctx, text, within(area, 0.5, 0.5), INK)
  }
}

/** A region is listed for each group that stands in it; tinted and named as often, it would be illegible. */
function eachOnce(regions: PressureRegion[]): PressureRegion[] {
  const byId = new Map<number, PressureRegion>()
  for (const region of regions) {
    const labels = [byId.get(region.regionId)?.label, region.label]
    byId.set(region.regionId, { ...region, label: labels.filter(Boolean).join(' + ') })
  }
  return [...byId.values()]
}

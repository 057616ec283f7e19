import type { BoxDims } from '../../contract/box-dims'
import type { Point, Rect } from '../../core/geometry/outline'
import { rect, within } from '../../core/geometry/rect'
import { line, type Pen, paintRect } from '../display/ink'
import { computeChamberPressureHeatmap } from './present-volumes'
import type { PressureRegion } from './pressure-heatmap'

/** Red, green and blue of an index, from blue for the least pressure to red. */
export const pressureInk = (pressureIndex: number): string =>
  [55 + 180 * pressureIndex, 70, 220 - 165 * pressureIndex].map(Math.round).join()

/** Tints each chamber of a plan. The smaller one is, the more pressure the same cone builds in it. */
export function tintByPressure(
  ctx: Pen,
  cavity: Rect,
  { iW, iD }: BoxDims,
  write: (text: string, at: Point) => void,
): void {
  const heatmap = computeChamberPressureHeatmap({})
  if (!heatmap.valid) return
  const [across, back] = [cavity.w / iW, cavity.h / iD]
  for (const { xMinMm, xMaxMm, zMinMm, zMaxMm, pressureIndex, ...region } of eachOnce(heatmap.regions)) {
    const area = rect(
      cavity.x + xMinMm * across,
      cavity.y + zMinMm * back,
      (xMaxMm - xMinMm) * across,
      (zMaxMm - zMinMm) * back,
    )
    if (!(area.w > 0 && area.h > 0)) continue
    const rgb = pressureInk(pressureIndex)
    paintRect(ctx, area, { fill: `rgba(${rgb}, 0.38)`, line: line(`rgba(${rgb}, 0.7)`, 0.75) })
    write(`${region.label || `#${region.regionId}`} ${region.volumeL}L`, within(area, 0.5, 0.5))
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

import { numberIn } from '../../../design/form-values'
import { page } from '../../../shell/page'
import { g } from '../../../shell/page-helpers'
import { coneRadius } from '../../cabinet-rules'
import { drawnCabinet, drawnElements } from '../../drawn-cabinet'
import { computeDriverPlacements } from '../../geometry/present-geometry'
import { frameOf } from '../frame'
import type { ModelDesign } from './model'

/** What the form, the groups and the designer hold at this moment. */
export function presentDesign(isWireframe: boolean): ModelDesign {
  const cabinet = drawnCabinet()
  const { w, d, T, H, hb, wb } = frameOf(cabinet)
  const isMultiWay = page.isMultiWayActive?.() ?? false
  const groups = (isMultiWay && page.driverGroups) || []
  return {
    cabinet,
    hasMassLayer: numberIn(g, 'massLoadingKgM2') > 0,
    elements: page.DS && drawnElements(),
    groups,
    recommendedPorts: page.multiwayData?.bands?.map(band => band.unfilteredMetrics?.portRecommendation) ?? [],
    placements: computeDriverPlacements(isMultiWay, groups, w, d, T, coneRadius(cabinet.Sd) / 100, H, hb, wb),
    isWireframe,
  }
}

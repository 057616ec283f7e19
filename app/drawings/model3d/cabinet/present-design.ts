import { numberIn } from '../../../design/form-values'
import { page } from '../../../shell/page'
import { g } from '../../../shell/page-helpers'
import { drawnCabinet, recommendedPorts } from '../../drawn-cabinet'
import { placementsFor } from '../../geometry/present-geometry'
import type { ModelDesign } from './model'

/** What the form, the groups and the designer hold at this moment. */
export function presentDesign(isWireframe: boolean): ModelDesign {
  const cabinet = drawnCabinet()
  const withoutNose = { ...cabinet, noseWidthMm: 0, noseLengthMm: 0 }
  const isMultiWay = page.isMultiWayActive?.() ?? false
  const groups = (isMultiWay && page.driverGroups) || []
  return {
    cabinet,
    hasMassLayer: numberIn(g, 'massLoadingKgM2') > 0,
    elements: page.DS?.elements,
    groups,
    recommendedPorts: recommendedPorts(),
    placements: placementsFor(withoutNose, isMultiWay, groups, cabinet.Sd),
    isWireframe,
  }
}

import { coneRadiusMm } from '../../../../core/geometry/cone'
import { isMultiWayActive, numberIn } from '../../../design/form-values'
import { getBuiltPort } from '../../../design/simulation'
import { driverGroups } from '../../../multiway/groups/driver-groups'
import { simulatedPorts } from '../../../multiway/results/stored-result'
import { page } from '../../../shell/page'
import { g } from '../../../shell/page-helpers'
import { drawnCabinet } from '../../drawn-cabinet'
import { placementsFor } from '../../geometry/present-geometry'
import type { ModelDesign } from './model'

/** What the form, the groups and the designer hold at this moment. */
export function presentDesign(isWireframe: boolean): ModelDesign {
  const cabinet = drawnCabinet()
  const withoutNose = { ...cabinet, noseWidthMm: 0, noseLengthMm: 0 }
  const isMultiWay = isMultiWayActive()
  const groups = isMultiWay ? driverGroups : []
  return {
    // The scene is rebuilt while a simulation is due, and its port would jump to and fro.
    cabinet: { ...cabinet, port: cabinet.port && getBuiltPort() },
    hasMassLayer: numberIn(g, 'massLoadingKgM2') > 0,
    elements: page.DS?.elements,
    groups,
    simulatedPorts: simulatedPorts(),
    placements: placementsFor(withoutNose, isMultiWay, groups, coneRadiusMm(cabinet.Sd) / 10),
    isWireframe,
  }
}

import { page } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { MODELS, PROJECT_CABINET } from '../model/loudspeakers/loudspeaker-catalogue'
import { type CabinetDesign, quorselModel } from '../model/loudspeakers/project-cabinet'
import { applyStoredPolarOverrides } from './polar/polar-overrides'
import { redraw } from './redraw'

/** What the designers publish of the cabinet. */
interface Designers extends Pick<CabinetDesign, 'simData' | 'driverGroups' | 'multiwayData'> {
  __mwResultStatus?: string
}

/** Puts the cabinet that is being designed into the catalogue, which stays as it is before the first simulation. */
export function buildQuorselModel(): void {
  const designers = page as Designers
  const model = quorselModel({
    boxW: g('boxW'),
    boxH: g('boxH'),
    boxD: g('boxD'),
    simData: designers.simData,
    mwEnabled: Boolean((document.getElementById('mwEnabled') as HTMLInputElement | null)?.checked),
    driverGroups: designers.driverGroups,
    multiwayData: designers.multiwayData,
    mwResultStatus: designers.__mwResultStatus,
  })
  if (model) MODELS.set(PROJECT_CABINET, model)
}

/** For a cabinet that has just been simulated: speakers of its model take the new values at once. */
export function refreshQuorselModel(): void {
  buildQuorselModel()
  applyStoredPolarOverrides()
  redraw.populateModelDropdown()
  redraw.renderLists()
  redraw.renderInsp()
  redraw.scheduleMap()
}

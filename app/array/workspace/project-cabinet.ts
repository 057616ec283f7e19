import { page } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { PROJECT_CABINET } from '../model/loudspeakers/loudspeaker-catalogue'
import { quorselModel } from '../model/loudspeakers/project-cabinet'
import { takeSimulated } from './project-models'
import { P } from './project-store'
import { redraw } from './redraw'

/** Puts the cabinet that is being designed into the catalogue, which stays as it is before the first simulation. */
export function buildQuorselModel(): void {
  const model = quorselModel({
    boxW: g('boxW'),
    boxH: g('boxH'),
    boxD: g('boxD'),
    weight: page.presentWeight?.(),
    simData: page.simData,
    mwEnabled: page.isMultiWayActive?.() ?? false,
    driverGroups: page.driverGroups,
    multiwayData: page.multiwayData,
    mwResultStatus: page.__mwResultStatus,
  })
  if (model) takeSimulated(model, P)
}

/** For a cabinet that has just been simulated: speakers of its model take the new values at once. */
export function refreshQuorselModel(): void {
  buildQuorselModel()
  // They have its size, and can't be drawn at all before its first result.
  if (P.spk.some(({ model }) => model === PROJECT_CABINET)) redraw.buildSpeakers()
  redraw.populateModelDropdown()
  redraw.renderLists()
  redraw.renderInsp()
  redraw.scheduleMap()
}

import { page } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import type { LoudspeakerModel } from '../model/loudspeakers/loudspeaker-model'
import { type CabinetDesign, quorselModel } from '../model/loudspeakers/project-cabinet'
import { isMereLook, playsOwnCabinet, takeSimulated } from './played-cabinet'
import { showModelsOf } from './project-models'
import { P, playDesignedCabinet } from './project-store'
import { redraw } from './redraw'

/**
 * Puts the cabinet that is being designed into the catalogue. Where the venue has another one, that stays until
 * someone has changed the design, or wants it. Returns null before the first simulation.
 */
export function buildQuorselModel(isWanted = false): LoudspeakerModel | null {
  const design: CabinetDesign = {
    boxW: g('boxW'),
    boxH: g('boxH'),
    boxD: g('boxD'),
    weight: page.presentWeight?.(),
    simData: page.simData,
    mwEnabled: page.isMultiWayActive?.() ?? false,
    driverGroups: page.driverGroups,
    multiwayData: page.multiwayData,
    mwResultStatus: page.__mwResultStatus,
  }
  const model = quorselModel(design)
  const isLook = design.mwEnabled && page.areFirstDrivers?.() && isMereLook(P)
  // While the driver groups' result is on its way, the model is made of leftovers.
  const isNoDesign = isLook || (P.cabinet && isUnfinished(design))
  if (!model || (isNoDesign && !isWanted)) return model
  const isChanged = takeSimulated(model, page.isStartDesign?.(), design.mwEnabled)
  if (isChanged || isWanted) playDesignedCabinet()
  showModelsOf(P)
  return model
}

const isUnfinished = ({ mwEnabled, driverGroups, mwResultStatus }: CabinetDesign) =>
  mwEnabled && Boolean(driverGroups?.length) && mwResultStatus !== 'current'

/** For a cabinet that has just been simulated: speakers of its model take the new values at once. */
export function refreshQuorselModel(): void {
  buildQuorselModel()
  showCabinet()
}

/** For whoever wants the designed cabinet in the venue, whatever sounds there. Returns null while there is none. */
export function loadDesignedCabinet(): LoudspeakerModel | null {
  const model = buildQuorselModel(true)
  showCabinet()
  return model
}

function showCabinet(): void {
  // They have its size, and can't be drawn at all before its first result.
  if (playsOwnCabinet(P)) redraw.buildSpeakers()
  redraw.populateModelDropdown()
  redraw.renderLists()
  redraw.renderInsp()
  redraw.scheduleMap()
}

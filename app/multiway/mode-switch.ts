import { isOfMultiWayCabinet, isOfSingleCabinet } from '../../contract/design-element'
import { syncNetworkDucts } from '../design/network/segment-markers'
import { updatePortGeometryBanner } from '../design/results/port-geometry-banner'
import { refreshCharts } from '../design/results/response-charts'
import { runSimulation } from '../design/simulation'
import { closeFloatChart, floatChartOrigin } from '../shell/dialogs/floating-chart'
import { page, publish } from '../shell/page'
import { show } from '../shell/page-helpers'
import { tellOfOwnCrossovers } from './device-crossovers'
import { populateAmpPresetSelect } from './editor/amp-presets'
import { renderDriverGroups } from './editor/cards'
import { addDriverGroup } from './editor/group-edits'
import { driverGroups } from './groups/driver-groups'
import { isMultiWayActive, modeMemory } from './mode'
import { SLOTS } from './results/chart-slot'

/** Applies the state of the mode's check box. */
export function toggleMultiWayMode(): void {
  const isActive = isMultiWayActive()
  const hasLeft = !isActive && modeMemory.wasActive
  // What was shown alone may be a part of the other cabinet.
  if (isActive !== modeMemory.wasActive) page.DS?.isolateIds.clear()
  // All before any resynchronisation, which strips the other cabinet's parts or adds a driver that is missing.
  if (isActive && !modeMemory.wasActive) putSingleCabinetAside()
  if (hasLeft) {
    putMultiWayCabinetAside()
    bringSingleCabinetBack()
  }
  modeMemory.wasActive = isActive

  if (!isActive && SLOTS.some(({ canvasId }) => canvasId === floatChartOrigin?.canvasId)) closeFloatChart()

  show('mwEditorBody', isActive)
  show('mwEditorHeader', isActive)
  if (isActive && !driverGroups.length) {
    addDriverGroup()
    addDriverGroup()
  }
  if (isActive) populateAmpPresetSelect()
  renderDriverGroups()
  syncNetworkDucts()
  page.refreshChamberVolumeState?.()
  updatePortGeometryBanner()
  refreshCharts()
  page.updateSpectrumFromSim?.()
  page.refreshReverseForMode?.()
  // Chips, charts and the venue's model of the cabinet still show the multi-way figures.
  if (hasLeft) runSimulation()
}

/** The user's own switch. */
function switchMultiWayMode(): void {
  toggleMultiWayMode()
  tellOfOwnCrossovers()
}

function putSingleCabinetAside(): void {
  modeMemory.isStripDue = true
  if (page.DS) modeMemory.snapshot = structuredClone(page.DS.elements.filter(isOfSingleCabinet))
}

function putMultiWayCabinetAside(): void {
  if (page.DS) modeMemory.multiWaySnapshot = structuredClone(page.DS.elements.filter(isOfMultiWayCabinet))
}

function bringSingleCabinetBack(): void {
  const { DS } = page
  if (!DS || !modeMemory.snapshot) return
  const others = DS.elements.filter(element => !isOfSingleCabinet(element))
  DS.elements = [...others, ...structuredClone(modeMemory.snapshot)]
}

const published = publish({ toggleMultiWayMode, switchMultiWayMode })
type Published = typeof published
declare module '../shell/page' {
  interface Page extends Published {}
}

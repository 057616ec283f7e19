/*
 * Switches the design between a single-driver cabinet and a multi-way one. Both share one list of
 * elements, so the parts of the cabinet being left are copied into modeMemory first. The single
 * cabinet's parts are put back here on the way out, while entering only marks them as due for
 * removal. The editor, charts and markers are refreshed after that, and leaving ends with a new
 * simulation.
 */
import { ET, isOfMultiWayCabinet, isOfSingleCabinet } from '../../contract/design-element'
import { isMultiWayActive } from '../design/form-values'
import { syncNetworkDucts } from '../design/network/segment-markers'
import { presentBox } from '../design/present-design'
import { updatePortGeometryBanner } from '../design/results/port-geometry-banner'
import { refreshCharts } from '../design/results/response-charts'
import { runSimulation } from '../design/simulation'
import { closeFloatChart, floatChartOrigin } from '../shell/dialogs/floating-chart'
import { inLanguage } from '../shell/i18n/tr'
import { page, publish } from '../shell/page'
import { g, show, toast } from '../shell/page-helpers'
import { ownCrossoversNotice } from './device-crossovers'
import { populateAmpPresetSelect } from './editor/amp-presets'
import { renderDriverGroups } from './editor/cards'
import { appendDriverGroup } from './editor/group-edits'
import { textOfGroups } from './groups/compared-groups'
import { driverGroups, newDriverGroup } from './groups/driver-groups'
import { wooferOf } from './groups/form-woofer'
import { areFirstGroups, modeMemory } from './mode'
import { SLOTS } from './results/chart-slot'

/** Applies the state of the mode's check box. */
export function toggleMultiWayMode(): void {
  const isActive = isMultiWayActive()
  // Both flags are false when the mode is applied again without a change, as when the assistant
  // sends groups to a design that is already multi-way. Nothing is set aside then, but the editor
  // and charts are still redrawn.
  const hasLeft = !isActive && modeMemory.wasActive
  const hasEntered = isActive && !modeMemory.wasActive
  // What was shown alone may be a part of the other cabinet.
  if (isActive !== modeMemory.wasActive) page.DS?.isolateIds.clear()
  // All before any resynchronisation, which strips the other cabinet's parts or adds a driver that is missing.
  if (hasEntered) putSingleCabinetAside()
  if (hasLeft) {
    putMultiWayCabinetAside()
    bringSingleCabinetBack()
  }
  modeMemory.wasActive = isActive

  if (!isActive && SLOTS.some(({ canvasId }) => canvasId === floatChartOrigin?.canvasId)) closeFloatChart()

  show('mwEditorBody', isActive)
  show('mwEditorHeader', isActive)
  // Untouched groups are begun anew on entering, so that the first takes the woofer that the form
  // holds now. Groups with entries are kept. applyDriverGroups empties firstGroups before it gets
  // here, or its groups could pass for untouched ones.
  if (isActive && (!driverGroups.length || (hasEntered && areFirstGroups()))) beginGroups()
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

/** Two groups, or those that nothing was entered in yet. The first gets the form's woofer. */
function beginGroups(): void {
  if (!driverGroups.length) {
    appendDriverGroup()
    appendDriverGroup()
  }
  const [{ id, label, crossoverLow, crossoverHigh }] = driverGroups
  const woofer = wooferOf(g, presentBox())
  // The order of the spreads matters: the woofer goes over the defaults, and the group's former
  // crossovers go over both.
  driverGroups[0] = { ...newDriverGroup(label, id), ...woofer, crossoverLow, crossoverHigh }
  // Comes last, because areFirstGroups compares the whole text: taken before the woofer went in,
  // it would make the groups look edited.
  modeMemory.firstGroups = textOfGroups(driverGroups)
}

/** The user's own switch. */
function switchMultiWayMode(): void {
  toggleMultiWayMode()
  page.__onMultiwayDataUpdated?.()
  const notices = [ownCrossoversNotice(), bracesNotice()].filter(Boolean)
  if (notices.length) toast(notices.join(' '))
}

const BRACES_ASIDE = {
  single: {
    id: 'Brace dari mode single-driver tidak ikut di gambar dan cut list sampai mode itu aktif lagi.',
    en: 'Braces placed in single-driver mode are left out of drawings and cut list until that mode returns.',
  },
  multiWay: {
    id: 'Brace dari mode Multi-Way tidak ikut di gambar dan cut list sampai mode itu aktif lagi.',
    en: 'Braces placed in Multi-Way mode are left out of drawings and cut list until that mode returns.',
  },
}

/** For whoever has just changed the mode; empty when the other one has no braces. */
export function bracesNotice(): string {
  // Looks at the cabinet that was just put aside, not the one on screen. A snapshot that is still
  // null gives no notice.
  const [parts, text] = isMultiWayActive()
    ? [modeMemory.snapshot, BRACES_ASIDE.single]
    : [modeMemory.multiWaySnapshot, BRACES_ASIDE.multiWay]
  return parts?.some(({ type }) => type === ET.H_BRACE) ? `⚠ ${inLanguage(text)}` : ''
}

function putSingleCabinetAside(): void {
  modeMemory.isStripDue = true
  // Cloned, so that later edits of the elements on the drawing cannot reach the snapshot.
  if (page.DS) modeMemory.snapshot = structuredClone(page.DS.elements.filter(isOfSingleCabinet))
}

function putMultiWayCabinetAside(): void {
  if (page.DS) modeMemory.multiWaySnapshot = structuredClone(page.DS.elements.filter(isOfMultiWayCabinet))
}

function bringSingleCabinetBack(): void {
  const { DS } = page
  // Without a snapshot the elements stay as they are. An empty one does count: the cabinet had no
  // such parts, so those there now are removed.
  if (!DS || !modeMemory.snapshot) return
  const others = DS.elements.filter(element => !isOfSingleCabinet(element))
  // Cloned once more, since the snapshot stays in modeMemory and must not change with the drawing.
  DS.elements = [...others, ...structuredClone(modeMemory.snapshot)]
}

const published = publish({ toggleMultiWayMode, switchMultiWayMode })
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

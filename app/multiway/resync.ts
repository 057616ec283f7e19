import { ET } from '../../contract/design-element'
import { updateBOMPreview } from '../design/bill/bom-preview'
import { onBoxTypeChange } from '../design/box-form'
import { isMultiWayActive } from '../design/form-values'
import { updateMatInfo } from '../design/material-card'
import { updateDspRecommendation } from '../design/results/metrics-panel'
import { updatePanelResTable } from '../design/results/panel-resonance-table'
import { schedDesignerRedraw } from '../design/simulation'
import { page, publish } from '../shell/page'
import { show } from '../shell/page-helpers'
import { syncMultiWayDividers } from './interior/dividers'
import {
  syncMultiWayDriverElements,
  syncMultiWayDucts,
  syncMultiWayHorns,
  syncMultiWayPorts,
} from './interior/markers'
import { updateVolumeFitCheck } from './interior/volume-fit'
import { modeMemory } from './mode'
import { refreshMultiwayHeaderChips, refreshMultiwayLeftSummary } from './rails'

const MULTI_WAY_ONLY = [
  'mwDesignerBanner',
  'mwChartsBanner',
  'mwDrawingsBanner',
  'mwLeftSummary',
  'mwReverseBanner',
]
const SINGLE_DRIVER_ONLY = ['acc-driver', 'mwDisabledBoxFields']
const NETWORK_CARDS = ['networkEditorCard', 'networkPanelsCard']

/**
 * Brings the window in line with the mode and the groups. It runs with every step of a marker drag, so whatever is
 * dear goes through the delayed redraw.
 */
export function syncDesignerForMultiWay(): void {
  const isActive = isMultiWayActive()
  for (const id of MULTI_WAY_ONLY) show(id, isActive)
  for (const id of SINGLE_DRIVER_ONLY) show(id, !isActive)
  if (isActive) for (const id of NETWORK_CARDS) show(id, false)
  else onBoxTypeChange()

  if (isActive) exchangeCabinetOnce()
  syncMultiWayDriverElements()
  syncMultiWayPorts()
  syncMultiWayDucts()
  syncMultiWayHorns()
  syncMultiWayDividers()
  page.followDrivers?.()

  refreshMultiwayLeftSummary()
  refreshMultiwayHeaderChips()
  updateVolumeFitCheck()
  // After the elements, which the bill counts.
  updateBOMPreview()
  updateDspRecommendation()
  updatePanelResTable()
  updateMatInfo()
  schedDesignerRedraw()
}

/** Only once: a port or brace that the user places in multi-way mode stays. The dividers are adopted by their keys. */
function exchangeCabinetOnce(): void {
  const { DS } = page
  if (!DS || !modeMemory.isStripDue) return
  const others = DS.elements.filter(({ type }) => type !== ET.PORT && type !== ET.H_BRACE)
  DS.elements = [...others, ...(modeMemory.multiWaySnapshot ?? [])]
  modeMemory.multiWaySnapshot = null
  modeMemory.isStripDue = false
}

const published = publish({ syncDesignerForMultiWay })
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

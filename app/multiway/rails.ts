/*
 * Writes the multi-way groups and their figures into the page's summary list and chips. Both
 * functions read the present groups afresh and can be called again at will.
 */
import { html } from 'lit-html'
import type { DriverGroup } from '../../contract/driver-group'
import { isMultiWayActive } from '../design/form-values'
import { weightText } from '../design/results/metric-texts'
import { presentWeight } from '../design/results/metrics-panel'
import { staleMark } from '../design/simulation'
import { publish } from '../shell/page'
import { t } from '../shell/page-helpers'
import { renderInto } from '../shell/render-into'
import { driverGroups } from './groups/driver-groups'
import { shellNetInternalLiters } from './interior/volume-fit'
import { liveMetricTexts } from './results/level-texts'
import { stored } from './results/stored-result'

/**
 * A ported box shows its tuning frequency, another its type. A missing value becomes a dash, but a
 * 0 is shown as 0.
 */
function boxSummary({ driver, volume, boxType, tuningFreq }: DriverGroup): string {
  const tuning = boxType === 'ported' ? `${tuningFreq ?? '—'}Hz` : (boxType ?? '—')
  return `Fs ${driver?.Fs ?? '—'}Hz · ${volume ?? '—'}L · ${tuning}`
}

export function refreshMultiwayLeftSummary(): void {
  // Outside the mode the list is rendered empty, which removes the rows of former groups.
  const rows = (isMultiWayActive() ? driverGroups : []).map(
    group => html`<div class="long"><dt>${group.label}</dt><dd>${boxSummary(group)}</dd></div>`,
  )
  renderInto('mwLeftSummaryBody', rows)
}

/** The designer's chips and the live metrics, over those of the hidden single driver. */
export function refreshMultiwayHeaderChips(): void {
  if (!isMultiWayActive()) return
  const litres = shellNetInternalLiters()
  // With no groups left, the stored result belongs to none, so its metrics are not used.
  const metrics = driverGroups.length ? stored.result?.metrics : undefined
  // The weight and the empty note follow the spread, so they win over entries of the same name.
  const texts = {
    ...liveMetricTexts(metrics, driverGroups, staleMark(), litres),
    mlWeight: weightText(presentWeight()),
    // Each group has its own among the warnings.
    f3Note: '',
  }
  for (const [id, text] of Object.entries(texts)) t(id, text)
}

const published = publish({ refreshMultiwayLeftSummary, refreshMultiwayHeaderChips })
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

import { html } from 'lit-html'
import type { DriverGroup } from '../../contract/driver-group'
import { publish } from '../shell/page'
import { t } from '../shell/page-helpers'
import { renderInto } from '../shell/render-into'
import { driverGroups } from './groups/driver-groups'
import { shellNetInternalLiters } from './interior/volume-fit'
import { isMultiWayActive } from './mode'
import { liveMetricTexts } from './results/level-texts'
import { stored } from './results/stored-result'

function boxSummary({ driver, volume, boxType, tuningFreq }: DriverGroup): string {
  const tuning = boxType === 'ported' ? `${tuningFreq ?? '—'}Hz` : (boxType ?? '—')
  return `Fs ${driver?.Fs ?? '—'}Hz · ${volume ?? '—'}L · ${tuning}`
}

export function refreshMultiwayLeftSummary(): void {
  const rows = (isMultiWayActive() ? driverGroups : []).map(
    group => html`<div class="long"><dt>${group.label}</dt><dd>${boxSummary(group)}</dd></div>`,
  )
  renderInto('mwLeftSummaryBody', rows)
}

/** The designer's chips and the live metrics are the single driver's until there is a multi-way result. */
export function refreshMultiwayHeaderChips(): void {
  const metrics = stored.result?.metrics
  if (!isMultiWayActive() || !metrics) return
  const texts = liveMetricTexts(metrics, driverGroups, stored.status, shellNetInternalLiters())
  for (const [id, text] of Object.entries(texts)) t(id, text)
}

const published = publish({ refreshMultiwayLeftSummary, refreshMultiwayHeaderChips })
type Published = typeof published
declare module '../shell/page' {
  interface Page extends Published {}
}

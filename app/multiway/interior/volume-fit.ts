import { html } from 'lit-html'
import { storedNumber } from '../../../core/numbers'
import { boxDims } from '../../design/box-dims'
import { publish } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { renderInto } from '../../shell/render-into'
import { driverGroups } from '../groups/driver-groups'
import { isMultiWayActive } from '../mode'

/** Litres inside the shell, before dividers and braces. */
export function shellNetInternalLiters(): number {
  const { avgW, avgH, D, T } = boxDims()
  return [avgW, avgH, D].reduce((volume, outer) => volume * Math.max(0, outer - 2 * T), 1) / 1e6
}

/** Says whether the groups' sub-boxes fit into the shell together. */
export function updateVolumeFitCheck(): void {
  renderInto('mwVolumeFit', isMultiWayActive() && driverGroups.length ? verdict() : '')
}

function verdict() {
  const net = shellNetInternalLiters()
  const needed = driverGroups.reduce((sum, { volume }) => sum + storedNumber(volume), 0)
  if (needed <= net) {
    const fits = `✓ Total volume grup (${needed.toFixed(1)}L) muat dalam shell fisik (${net.toFixed(1)}L net internal).`
    return html`<p class="note">${fits}</p>`
  }
  const warning =
    `⚠ Total volume sub-box semua grup (${needed.toFixed(1)}L) LEBIH BESAR dari volume internal shell fisik saat ini ` +
    `(${net.toFixed(1)}L, dari ${g('boxW')}×${g('boxH')}×${g('boxD')}mm dinding ${g('wallThick')}mm). ` +
    'Perbesar Box Dimensions atau kecilkan volume grup — belum termasuk ruang untuk divider/bracing.'
  return html`<p class="warn-box banner bad">${warning}</p>`
}

const published = publish({ shellNetInternalLiters, updateVolumeFitCheck })
type Published = typeof published
declare module '../../shell/page' {
  interface Page extends Published {}
}

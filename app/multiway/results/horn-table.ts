/*
 * Lists the hardware of each horn band in a table, or empties the place of the table when the
 * result has no horn. Label and profile come from the result, but mouth, coverage and quantity are
 * read from the current driverGroups, so the order of the groups must still be that of the bands.
 */
import { html } from 'lit-html'
import type { MultiwayResult } from '../../../contract/multiway-result'
import { publish } from '../../shell/page'
import { renderInto } from '../../shell/render-into'
import { driverGroups } from '../groups/driver-groups'
import { type HornBand, hornBands } from './chart-layouts'

/** The horns to buy or to have made. */
export function renderHornBom(result: MultiwayResult): void {
  const horns = hornBands(result)
  renderInto('mwHornBom', horns.length ? table(horns) : '')
}

const table = (
  horns: HornBand[],
) => html`<p class="title">Horn/Waveguide Hardware (item beli/fabrikasi terpisah, bukan panel MDF)</p>
  <div class="fit-table">
    <table class="bom-table-wrap" style="--row-cells: 2">
      <thead>
        <tr>
          <th>Band</th>
          <th>Profil</th>
          <th class="num">Mulut</th>
          <th class="num">Coverage</th>
          <th class="num">Qty</th>
        </tr>
      </thead>
      <tbody>${horns.map(row)}</tbody>
    </table>
  </div>`

function row({ label, profile, group: place }: HornBand) {
  // If the list has become shorter, this is undefined: mouth and coverage then show dashes. The
  // quantity falls back to 1, as it also does for 0 or an empty one.
  const group = driverGroups.at(place)
  const horn = group?.horn
  return html`<tr>
    <td class="row-title">${label}</td>
    <td data-head="Profil">${profile.toUpperCase()}</td>
    <td class="num" data-head="Mulut">${horn?.mouthWidth ?? '—'}×${horn?.mouthHeight ?? '—'} mm</td>
    <td class="num" data-head="Coverage">${horn?.coverageH ?? '—'}°×${horn?.coverageV ?? '—'}°</td>
    <td class="num" data-head="Qty">${group?.quantity || 1}</td>
  </tr>`
}

const published = publish({ renderHornBom })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

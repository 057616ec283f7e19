/*
 * Lists the panel resonances of the current result as a table, with a risk and a piece of advice
 * for each. `listedResonances` brings both modes into one shape, `panelRow` turns each entry into
 * texts, and `table` lays them out.
 */
import { html } from 'lit-html'
import { tr } from '../../shell/i18n/tr'
import { page, publish } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { renderInto } from '../../shell/render-into'
import { isMultiWayActive } from '../form-values'
import { simData, staleMark } from '../simulation'
import { type PanelRow, panelRow } from './panel-resonances'

/** The resonances to list, with the band's label in multi-way mode; none without a result that has them. */
function listedResonances() {
  // The undefined label makes `panelRow` show the bare panel name; with the label `LF` a side
  // panel reads `[LF] Side`.
  if (!isMultiWayActive())
    return simData?.panelResonances?.map(resonance => ({ resonance, label: undefined }))
  // When no band has resonances the answer is undefined, not an empty list, which would pass for a
  // result and draw a table without rows.
  const bands = page.multiwayData?.bands.filter(band => band.panelResonances)
  if (!bands?.length) return undefined
  return bands.flatMap(({ label, panelResonances = [] }) =>
    panelResonances.map(resonance => ({ resonance, label })),
  )
}

export function updatePanelResTable(): void {
  // The resonance is the last result's, but the lining is read from the form now, so choosing
  // another one changes efficiency and advice without a new simulation.
  const rows = listedResonances()?.map(({ resonance, label }) => {
    const row = panelRow(resonance, g('damping'), label)
    return { ...row, frequency: row.frequency + staleMark() }
  })
  renderInto('panelResTable', rows ? table(rows) : isMultiWayActive() ? tr('mw_no_results_run') : '')
}

const table = (rows: PanelRow[]) => html`<table>
      <thead>
        <tr>
          <th>Panel</th>
          <th class="num">Resonance Freq</th>
          <th>Risk Level</th>
          <th class="num">Damping Eff</th>
          <th>Recommendation</th>
        </tr>
      </thead>
      <tbody>
        ${rows.map(
          row => html`<tr>
            <td class="row-title">${row.panel}</td>
            <td class="num" data-head="Resonance Freq">${row.frequency}</td>
            <td class="risk" data-head="Risk Level">${row.risk}</td>
            <td class="num" data-head="Damping Eff">${row.damping}</td>
            <td class="row-wide" data-head="Recommendation">${row.advice}</td>
          </tr>`,
        )}
      </tbody>
    </table>`

const published = publish({ updatePanelResTable })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

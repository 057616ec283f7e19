/*
 * Renders the controls of the measurement charts and has the chart of the chosen mode drawn. Each
 * entry of `MODES` pairs its pickers with a draw function that refers to them by id, so the
 * pickers must be on the page before it runs. The chosen mode is kept in the host element's
 * `data-mode` attribute.
 */
import { html, type TemplateResult } from 'lit-html'
import { keyed } from 'lit-html/directives/keyed.js'
import { g } from '../../shell/page-helpers'
import { renderInto } from '../../shell/render-into'
import { measurements, nameOf } from '../files/dataset-list'
import {
  clearCharts,
  renderImpulseResponse,
  renderMagnitudePhase,
  renderTransferFunction,
} from './analysis-charts'

/**
 * If `chosen` is beyond the list, no option is marked and the browser shows the first one.
 */
const datasetPicker = (id: string, name: string, chosen = 0) => html`
  <label class="field">${name}
    <select id=${id}>
      ${measurements.map(
        (dataset, i) =>
          html`<option value=${dataset.id ?? ''} ?selected=${i === chosen}>${`${nameOf(dataset)} (${dataset.type ?? '?'})`}</option>`,
      )}
    </select>
  </label>`

const smoothingPicker = () => html`
  <label class="field">Smoothing
    <select id="measSmoothing">
      <option value="0">Tanpa smoothing</option>
      ${[3, 6, 12, 24].map(fraction => html`<option value=${fraction}>1/${fraction} oktaf</option>`)}
    </select>
  </label>`

interface Mode {
  title: string
  pickers(): TemplateResult[]
  draw(): void
}

const MODES: Record<string, Mode> = {
  mag: {
    title: 'Magnitude/Phase',
    pickers: () => [datasetPicker('measDataset', 'Dataset'), smoothingPicker()],
    draw: () => renderMagnitudePhase(g('measDataset')),
  },
  tf: {
    title: 'Transfer Function',
    // B starts at the second dataset, so that with two or more the first chart doesn't compare a
    // dataset with itself.
    pickers: () => [
      datasetPicker('measDatasetA', 'Referensi (A)'),
      datasetPicker('measDatasetB', 'Dibandingkan (B)', 1),
      smoothingPicker(),
    ],
    draw: () => renderTransferFunction(g('measDatasetA'), g('measDatasetB')),
  },
  ir: {
    title: 'Impulse Response (IFFT)',
    pickers: () => [datasetPicker('measDataset', 'Dataset')],
    draw: () => renderImpulseResponse(g('measDataset')),
  },
}

/** Only the mode outlasts a render: the pickers are made anew, with their first choices. */
export function renderMeasurementChartControls(): void {
  const host = document.getElementById('measChartControls')
  if (!host) return
  // The charts are cleared too, or they would go on showing a dataset that is no longer listed.
  if (measurements.length === 0) {
    renderInto(host.id, html`<p class="empty">Import measurement dulu untuk melihat grafik.</p>`)
    clearCharts()
    return
  }
  const mode = MODES[host.dataset.mode ?? 'mag']
  // The mode is stored first, because the new render reads it from the host.
  const choose = (name: string) => {
    host.dataset.mode = name
    renderMeasurementChartControls()
  }
  const modeButton = ([name, other]: [string, Mode]) =>
    html`<button aria-pressed=${other === mode} @click=${() => choose(name)}>${other.title}</button>`
  // The fresh symbol makes lit rebuild the pickers; otherwise it would reuse a select along with
  // the user's last choice. Change events bubble, so one listener on the container serves every
  // picker.
  renderInto(
    host.id,
    html`
      <div class="btn-group">${Object.entries(MODES).map(modeButton)}</div>
      <div class="fields" @change=${mode.draw}>${keyed(Symbol(), mode.pickers())}</div>
      <p class="note" id="measChartError" role="status"></p>`,
  )
  mode.draw()
}

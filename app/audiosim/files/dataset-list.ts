/*
 * Holds the imported measurements in one module-level list and draws them as rows with a delete
 * button. Adding and deleting change the list first and then redraw dialog and analysis card.
 * Replacing the list draws nothing, so that is left to the caller.
 */
import { html } from 'lit-html'
import type { MeasurementDataset as StoredDataset } from '../../project/project-file'
import { page } from '../../shell/page'
import { renderInto } from '../../shell/render-into'

/** In import order. Opening a project replaces the list with the file's records, however incomplete they are. */
export let measurements: StoredDataset[] = []

export function replaceMeasurements(datasets: StoredDataset[]): void {
  measurements = datasets
}

export function addMeasurement(dataset: StoredDataset): void {
  measurements.push(dataset)
  showMeasurements()
}

export function deleteMeasurement(id: StoredDataset['id']): void {
  // Makes a new array, whereas `push` above changes the present one, which may be the very array
  // given to `replaceMeasurements`.
  measurements = measurements.filter(dataset => dataset.id !== id)
  showMeasurements()
}

/** In the dialog and in the analysis card. */
export function showMeasurements(): void {
  renderMeasurementList()
  page.renderMeasurementChartControls?.()
}

export const nameOf = ({ label, id }: StoredDataset) => label || id || 'Measurement'

function detailsOf({ type, data, reference }: StoredDataset): string {
  // Spreading an absent reference gives an empty object, so a record without one doesn't throw
  // here.
  const { axis, distanceM }: Record<string, unknown> = { ...reference }
  // Three SPL points with axis "on" at distance 1 read "— SPL · 3 titik · on · 1m".
  const details = [type?.toUpperCase() ?? '?', `${data?.length ?? 0} titik`]
  if (axis && typeof axis === 'string') details.push(axis)
  if (typeof distanceM === 'number' || typeof distanceM === 'string') details.push(`${distanceM}m`)
  return `— ${details.join(' · ')}`
}

const row = (dataset: StoredDataset) => html`
  <div class="dataset-row">
    <span class="grow">${nameOf(dataset)} <span class="note">${detailsOf(dataset)}</span></span>
    <button class="btn-quiet btn-small" title="Hapus measurement ini" @click=${() => deleteMeasurement(dataset.id)}>✕</button>
  </div>`

export function renderMeasurementList(): void {
  const none = html`<p class="empty">Belum ada measurement diimpor.</p>`
  renderInto('measurementList', measurements.length > 0 ? measurements.map(row) : none)
}

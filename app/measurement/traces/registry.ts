// The DATA tab's list of predictions and traces, and the comparison of one with the other.
import { html, nothing } from 'lit-html'
import { repeat } from 'lit-html/directives/repeat.js'
import { figure, signed } from '../../../core/numbers'
import type { ArrayTrace } from '../../array/model/array-project'
import { isEnglish, tr } from '../../shell/i18n/tr'
import { fieldOf } from '../../shell/input/fields'
import { storedText } from '../../shell/input/stored-text'
import { g } from '../../shell/page-helpers'
import { renderInto } from '../../shell/render-into'
import { emptyRow, fillSelect, labelChoices } from '../form'
import { M, traceById } from '../state'
import { getTraceRegistry, meanDifferenceDb, type RegistryRow, typedPoint } from './comparison'
import { AXES, isPredicted, type MeasTrace, predictedPoint } from './trace'
import { importPredictedTrace, measSetTraceMicPos, predictionById, predictions } from './trace-store'

/** Up to this distance the microphone stands where the prediction was made, m. */
const SAME_PLACE = 0.5
const IMPORT_HINT =
  'Salin trace ini sebagai trace biasa, supaya bisa dipilih di TF/XOVER/EQ seperti hasil capture lapangan'

/**
 * The store marks saved predictions 'predicted' and imported copies 'predicted-imported', so a
 * copy counts as measured here: it gets position fields and joins the measured side of the
 * comparison.
 */
const isPrediction = (row: RegistryRow) => row.kind === 'predicted'

function predictedPosition(prediction: ArrayTrace) {
  const pt = predictedPoint(prediction)
  return html`<span class="num">${pt ? `${pt.map(metres => figure(metres)).join(', ')} m` : '—'}</span>`
}

/**
 * Each axis is stored by itself when its field is committed. The text goes on as typed, and the
 * store turns an empty one into null.
 */
const positionFields = ({ id, micPosM }: MeasTrace) =>
  html`<span class="field-inline">${AXES.map(
    axis => html`<input type="number" step="0.1" placeholder=${axis} aria-label=${axis} ${storedText(micPosM?.[axis])}
      @change=${(event: Event) => measSetTraceMicPos(id, axis, fieldOf(event).value)} />`,
  )}</span>`

const importButton = ({ id }: ArrayTrace) =>
  html`<button class="btn-small" type="button" title=${IMPORT_HINT} @click=${() => importPredictedTrace(id)}>Impor ke TF</button>`

const tableRow = (row: RegistryRow) => html`
  <tr>
    <td data-head="Jenis"><span class="chip tinted ${isPrediction(row) ? 'meas-predicted' : 'ok'}">${isPrediction(row) ? 'Prediksi' : 'Aktual'}</span></td>
    <td class="row-title">${row.label}</td>
    <td class="meas-position" data-head="Posisi Mic (X, Y, Z)">${isPrediction(row) ? predictedPosition(row) : positionFields(row)}</td>
    <td data-head="Disimpan">${row.savedAt ? new Date(row.savedAt).toLocaleString('id-ID') : '—'}</td>
    <td>${isPrediction(row) ? importButton(row) : nothing}</td>
  </tr>`

/**
 * With no rows the one choice has an empty value. That matches no numeric prediction id, so a
 * comparison then asks for a choice.
 */
const fillCompareList = (id: string, rows: RegistryRow[], none: string) =>
  fillSelect(id, rows.length > 0 ? labelChoices(rows) : [['', none]])

export function renderTraceRegistry(): void {
  const rows = getTraceRegistry(predictions(), M.traces)
  // Predictions and traces count their ids apart, so both may have an id 1. The kind in front
  // keeps the keys distinct: "true 1" and "false 1".
  const table = repeat(rows, row => `${isPrediction(row)} ${row.id}`, tableRow)
  renderInto(
    'meas-traceRegistry-rows',
    rows.length > 0 ? table : emptyRow(5, tr('trace_registry_empty_hint')),
  )
  fillCompareList('meas-traceCompare-pred', rows.filter(isPrediction), tr('no_predicted_trace_yet'))
  fillCompareList(
    'meas-traceCompare-meas',
    rows.filter(row => !isPrediction(row)),
    tr('no_measured_trace_yet'),
  )
  // Last, because the chosen pair is read back from the two lists filled above.
  renewComparison()
}

/**
 * Without a full typed point the user is asked for one; without a usable prediction point there is
 * no note. A microphone at (3, 1.2, 12) against a prediction at (0, 1.2, 8) is hypot(3, 0, 4) = 5
 * m off and gets the warning.
 */
function positionNote(prediction: ArrayTrace, trace: MeasTrace) {
  const point = typedPoint(trace)
  if (!point) return html`<p class="warn">${tr('mic_pos_not_filled_warning')}</p>`
  const pt = predictedPoint(prediction)
  if (!pt) return nothing
  const distance = Math.hypot(...point.map((metres, axis) => metres - pt[axis]))
  const apart = distance.toFixed(2)
  // The unrounded distance decides: 0.504 m is shown as 0.50 and still draws the warning.
  if (distance <= SAME_PLACE) return html`<p class="ok">✓ Posisi mic sesuai prediksi (selisih ${apart}m).</p>`
  return html`<p class="warn">⚠ Posisi mic berbeda ${apart}m dari posisi Prediksi — pindahkan mic lebih dekat ke titik prediksi untuk perbandingan yang valid.</p>`
}

const scalesNote = () =>
  isEnglish()
    ? 'This figure holds the difference of two scales: the trace is relative to REF, the prediction in dB SPL. Only differences between results count.'
    : 'Angka ini memuat beda skala: trace relatif terhadap REF, prediksi dalam dB SPL. Hanya selisih antarhasil yang berarti.'

/**
 * An imported prediction is in dB SPL like the prediction itself, so the note on two scales is
 * left out for it.
 */
const comparison = (prediction: ArrayTrace, trace: MeasTrace) => html`
  <b>Selisih rata-rata (Aktual − Prediksi): ${signed(meanDifferenceDb(prediction, trace), 1)} dB</b>
  ${isPredicted(trace) ? nothing : html`<p class="note">${scalesNote()}</p>`}
  ${positionNote(prediction, trace)}`

const chosenPair = () => ({
  prediction: predictionById(g('meas-traceCompare-pred')),
  trace: traceById(g('meas-traceCompare-meas')),
})

/** Tells one pair from another, and from itself with the microphone elsewhere. */
function keyOfPair(): string {
  const { prediction, trace } = chosenPair()
  // Absent parts become null in the JSON, so an empty choice has a key too. Prediction 1 saved at
  // 5, with trace 3 that has a null position, gives [1,5,3,null]. Labels aren't in it, so renaming
  // keeps the result.
  return JSON.stringify([prediction?.id, prediction?.savedAt, trace?.id, trace?.micPosM])
}

/** The pair that the result was worked out for; null while there is no result. */
let compared: string | null = null

export function measCompareTraces(): void {
  const { prediction, trace } = chosenPair()
  // Kept for an incomplete pair as well, so that the request to pick both also follows the
  // language.
  compared = keyOfPair()
  renderInto(
    'meas-traceCompare-result',
    prediction && trace ? comparison(prediction, trace) : tr('pick_pred_and_meas_first'),
  )
}

/** A result goes with its pair, and follows the language. */
export function renewComparison(): void {
  // Nothing was compared yet, and choosing a pair must not start a comparison by itself.
  if (compared === null) return
  if (compared === keyOfPair()) measCompareTraces()
  else {
    // From here on, going back to the former pair shows nothing until a comparison is asked for
    // again.
    compared = null
    renderInto('meas-traceCompare-result', nothing)
  }
}

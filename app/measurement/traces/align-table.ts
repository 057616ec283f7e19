/*
 * Shows the alignment table and handles what the user does in it. A tick or a choice of reference
 * changes the shared state, is then kept in the browser's database, and has the whole table
 * rendered again. The rows are worked out anew from that state and the air temperature each time,
 * both for the table and for the copied summary, so the two agree. The microphone's position is
 * only held for the summary and needs no rendering.
 */
import { html } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { signed } from '../../../core/numbers'
import { isEnglish, tr } from '../../shell/i18n/tr'
import { listen } from '../../shell/input/fields'
import { t } from '../../shell/page-helpers'
import { renderInto, withBold } from '../../shell/render-into'
import { speedOfSound } from '../dsp/speed-of-sound'
import { checkBox, emptyRow } from '../form'
import { M, traceById } from '../state'
import { type AlignmentRow, alignmentRows, alignmentSummary, hasArrival, polarityWord } from './alignment'
import { keepReference, keepTick } from './kept-traces'
import { isPredicted } from './trace'
import { airTemperature } from './trace-store'

const presentRows = () => alignmentRows(M.traces, M.alignReference, airTemperature())

export function alignSetInclude(id: number, on: boolean): void {
  const trace = traceById(id)
  if (!trace) return
  trace.alignInclude = Boolean(on)
  // Has to follow the assignment, since keepTick reads the tick from the trace.
  keepTick(trace)
  // One tick can move the reference to another trace and so change the other suggestions, hence
  // the whole table.
  renderAlignTable()
}

/**
 * The choice is kept by id and holds while that trace is included; otherwise the latest arrival
 * serves as reference. It must be set before keepReference, which looks it up.
 */
export function alignSetReference(id: number): void {
  M.alignReference = id
  keepReference()
  renderAlignTable()
}

/** Only a word for the summary's first line. */
export function measAlignSetMicPosition(text: string): void {
  M.alignMicPosition = text
}

export function measAlignCopySummary(): void {
  if (M.traces.length === 0) return
  const summary = alignmentSummary(presentRows(), M.alignMicPosition, airTemperature())
  // Some pages have no clipboard, and then the whole chain is skipped. A refused write is ignored
  // without a message.
  navigator.clipboard?.writeText(summary).catch(() => {})
}

/**
 * With a reference at 12.50 ms, a trace that arrives at 10.00 ms is to wait 2.50 ms more. A pinned
 * reference that isn't the latest gives negative values to those after it. An excluded trace gets
 * a dash.
 */
function suggestion({ isReference, suggestedMs }: AlignmentRow): string {
  if (isReference) return 'ACUAN'
  return suggestedMs === null ? '—' : `${signed(suggestedMs, 2)} ms`
}

/**
 * Predictions are asked about first, because they have no arrival whatever their other fields say.
 */
function whyNoArrival(trace: AlignmentRow['trace']): string {
  if (isPredicted(trace))
    return isEnglish() ? 'Prediction · nothing to align' : 'Prediksi · tidak ada yang diselaraskan'
  if (trace.arrivalUnknown === 'unsought') return tr('arrival_unsought')
  return isEnglish() ? 'Delay not found · align it in X-OVER' : 'Delay tidak ditemukan · selaraskan di X-OVER'
}

/**
 * The spans add up to the seven columns of a full row: 2 + 1 + 4.
 */
const rowWithoutArrival = (trace: AlignmentRow['trace']) => html`
  <tr>
    <td colspan="2"></td>
    <td class="row-title">${trace.label}</td>
    <td colspan="4">${whyNoArrival(trace)}</td>
  </tr>`

function tableRow(row: AlignmentRow) {
  const { trace, isIncluded, isReference, distanceM } = row
  if (!hasArrival(trace)) return rowWithoutArrival(trace)
  // A click changes the radio button before the state does. `live` compares with what the page
  // really shows, not with the last rendered value, so the button can't drift from the reference.
  return html`
    <tr class=${isIncluded ? '' : 'meas-excluded'}>
      <td data-head=${tr('meas_th_hitung')}>${checkBox(isIncluded, on => alignSetInclude(trace.id, on), 'Ikut dihitung')}</td>
      <td data-head=${tr('meas_th_acuan')}>
        <input type="radio" name="meas-align-acuan" title="Jadikan acuan (referensi)" .checked=${live(isReference)}
          @click=${() => alignSetReference(trace.id)} />
      </td>
      <td class="row-title">${trace.label}</td>
      <td class="num" data-head=${tr('meas_th_tiba')}>${trace.delayMs.toFixed(2)} ms</td>
      <td class="num" data-head=${tr('meas_th_jarak')}>${distanceM.toFixed(2)} m</td>
      <td class=${trace.polarity === 'inverted' ? 'bad' : ''} data-head=${tr('meas_th_polaritas')}>${polarityWord(trace)}</td>
      <td class="num" data-head=${tr('meas_th_saran_delay')}><b>${suggestion(row)}</b></td>
    </tr>`
}

export function renderAlignTable(): void {
  t('meas-align-cspeed', `${speedOfSound(airTemperature()).toFixed(1)} m/s`)
  // The translation marks bold with b tags, while withBold gets asterisks, so the tags are
  // exchanged first.
  const none = emptyRow(7, withBold(tr('align_table_empty').replace(/<\/?b>/g, '**')))
  renderInto('meas-align-rows', M.traces.length > 0 ? presentRows().map(tableRow) : none)
}

export function initAlignControls(): void {
  // Another temperature changes the speed of sound and the distances, but not the suggestions,
  // which are differences in time.
  listen('meas-align-temp', 'input', renderAlignTable)
  // Takes the visible text of the chosen option, not its value, because the summary prints it as
  // it stands.
  listen('meas-align-micpos', 'change', select =>
    measAlignSetMicPosition(select.querySelector(':checked')?.textContent ?? ''),
  )
}

// The traces in the sidebar's capture panel.
import { html } from 'lit-html'
import { repeat } from 'lit-html/directives/repeat.js'
import { tr } from '../../shell/i18n/tr'
import { fieldOf } from '../../shell/input/fields'
import { storedText } from '../../shell/input/stored-text'
import { renderInto } from '../../shell/render-into'
import { polarityText } from '../figures'
import { checkBox } from '../form'
import { M } from '../state'
import { hueOfPlace, type MeasTrace } from './trace'
import { removeTrace, renameTrace } from './trace-store'

export function toggleTfOverlay(id: number, on: boolean): void {
  if (on) M.tfOverlaySelected.add(id)
  else M.tfOverlaySelected.delete(id)
  // Draws the boxes again from the set, which holds the choice; the check box just shows it.
  renderTraceList()
}

/** Without an arrival of its own, a trace has but the delay that is taken out of its phase. */
const arrivalText = ({ delayMs, polarity, distanceM, arrivalUnknown }: MeasTrace) =>
  arrivalUnknown
    ? `Kompensasi ${delayMs.toFixed(2)}ms`
    : `${delayMs.toFixed(2)}ms · ${polarityText(polarity)} · ${distanceM.toFixed(2)}m`

/**
 * The second argument is the position that repeat passes, and the colour comes from it: places 0
 * to 3 get 0, 90, 180 and 270 degrees, place 4 gets 0 again. Removing a trace therefore recolours
 * those after it.
 */
function entry(trace: MeasTrace, place: number) {
  // The handlers for name and removal pass the id, not the trace; the store looks it up anew and
  // ignores one that is gone.
  const { id, label } = trace
  return html`
    <div class="inset meas-box" style="--hue: ${hueOfPlace(place)}">
      <div class="meas-line">
        <input type="text" aria-label="Nama trace" ${storedText(label)}
          @change=${(event: Event) => renameTrace(id, fieldOf(event).value)} />
        <button class="btn-quiet btn-small" type="button" @click=${() => removeTrace(id)}>✕</button>
      </div>
      <div class="bar">
        <span class="note">${arrivalText(trace)}</span>
        <label class="field-inline meas-end" title="Tampilkan trace ini sebagai garis referensi di grafik TF">
          ${checkBox(M.tfOverlaySelected.has(id), on => toggleTfOverlay(id, on))}<i class="meas-swatch"></i>Grafik TF
        </label>
      </div>
    </div>`
}

export function renderTraceList(): void {
  const none = html`<p class="note">${tr('trace_list_empty')}</p>`
  // The bare id will do as key, since the saved predictions, which count theirs apart, aren't in
  // this list.
  renderInto('meas-tf-traceList', M.traces.length > 0 ? repeat(M.traces, ({ id }) => id, entry) : none)
}

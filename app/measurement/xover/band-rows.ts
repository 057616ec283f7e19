// The X-OVER tab's chips, its choice of the reference, and a row for every other ticked trace.
import { html, nothing } from 'lit-html'
import { repeat } from 'lit-html/directives/repeat.js'
import { tr } from '../../shell/i18n/tr'
import { field, fieldOf, listen } from '../../shell/input/fields'
import { storedText } from '../../shell/input/stored-text'
import { renderInto } from '../../shell/render-into'
import { metresOfDelay } from '../dsp/speed-of-sound'
import { checkBox, fillSelect, labelChoices } from '../form'
import { M } from '../state'
import { hueOfPlace, type MeasTrace } from '../traces/trace'
import {
  dropStaleReport,
  repairReference,
  selectedBands,
  tickedTraces,
  toggleXoverSelect,
  xoverAutoBand,
  xoverReset,
  xoverResetAll,
  xoverSaveAsTrace,
  xoverSetDelay,
  xoverSetPolarity,
  xoverSetReference,
  xoverStep,
} from './adjustments'
import type { Band } from './band-sum'

/**
 * `place` counts in the whole trace list, so ticking other traces doesn't change a chip's colour.
 * The box takes its state from the selection, which refuses a fifth trace.
 */
const chip = ({ id, label }: MeasTrace, place: number) => html`
  <label class="field-inline meas-traceChip" style="--hue: ${hueOfPlace(place)}">
    ${checkBox(M.xoverSelected.has(id), ticked => toggleXoverSelect(id, ticked))}
    <i class="meas-dot"></i><span class="meas-name">${label}</span>
  </label>`

function renderXoverChecks(): void {
  const none = html`<span class="note">${tr('xover_trace_empty')}</span>`
  renderInto('meas-xover-checks', M.traces.length > 0 ? M.traces.map(chip) : none)
  const ticked = tickedTraces()
  // Without ticked traces the list holds one placeholder with an empty value.
  fillSelect(
    'meas-xover-reference',
    ticked.length > 0 ? labelChoices(ticked) : [['', 'Pilih trace']],
    M.xoverReferenceId,
  )
  // A single ticked trace is the reference already, which leaves nothing to choose.
  field('meas-xover-reference')?.toggleAttribute('disabled', ticked.length < 2)
}

/**
 * The sign of `deltaMs` picks both the symbol and the verb. For −0.1 the button reads "−0.1" and
 * its title "Kurangi 0,1 ms", with a decimal comma. The click passes the signed number on to
 * `xoverStep`, which adds it to the delay of that moment and rounds to 0.01 ms.
 */
function stepButton(id: number, deltaMs: number) {
  const [sign, verb] = deltaMs < 0 ? ['−', 'Kurangi'] : ['+', 'Tambah']
  const size = String(Math.abs(deltaMs))
  return html`<button type="button" title="${verb} ${size.replace('.', ',')} ms" @click=${() => xoverStep(id, deltaMs)}>${sign}${size}</button>`
}

/** `index` counts from the first band; the reference has the first colour. */
const bandRow = ({ trace: { id, label }, delayMs, flipped }: Band, index: number) => html`
  <div class="bar meas-bandRow" style="--hue: ${hueOfPlace(index + 1)}">
    <span class="meas-line grow"><i class="meas-dot" title="Warna trace di grafik"></i><b class="meas-name">Band · ${label}</b></span>
    <span class="meas-stepper" role="group" aria-label="Atur delay band">
      ${stepButton(id, -0.1)} ${stepButton(id, -0.01)}
      <label class="field-inline">
        <input type="number" step="0.01" aria-label="Delay band dalam milidetik" ${storedText(delayMs.toFixed(2))}
          @change=${(event: Event) => xoverSetDelay(id, fieldOf(event).value)} /> ms
      </label>
      ${stepButton(id, 0.01)} ${stepButton(id, 0.1)}
    </span>
    <span class="note num meas-distance">${metresOfDelay(delayMs).toFixed(2)} m</span>
    <label class="field-inline">${checkBox(flipped, flip => xoverSetPolarity(id, flip))}Balik polaritas</label>
    <button type="button" title="Cari delay dan polaritas optimal untuk band ini" @click=${() => xoverAutoBand(id)}>Auto</button>
    <button type="button" @click=${() => xoverReset(id)}>Reset</button>
    <button type="button" title="Simpan trace ini dengan delay/polaritas XOVER saat ini sebagai trace baru"
      @click=${() => xoverSaveAsTrace(id)}>Simpan ke trace</button>
  </div>`

/**
 * `selectedBands` puts the reference first, so the slice leaves the bands that can be adjusted.
 * Rows are keyed by trace id, so that a row stays with its trace when another is ticked or
 * removed.
 */
function renderXoverBands(): void {
  const bands = selectedBands().slice(1)
  const rows = repeat(bands, ({ trace }) => trace.id, bandRow)
  // One negative delay among the bands is enough for the note; a delay kept by the reference
  // doesn't count.
  const isAnyEarlier = bands.some(({ delayMs }) => delayMs < 0)
  const note = isAnyEarlier ? html`<p class="note">${tr('xover_negative_delay')}</p>` : nothing
  renderInto('meas-xover-bands', [rows, note])
}

/**
 * The reference has to be repaired first, because the report is checked against it. If 1 was the
 * reference of 2 and 3 and is unticked, 2 takes over and the report about 1 goes. In the other
 * order the report would stay, as only its bands are checked for a tick.
 */
export function renderXover(): void {
  repairReference()
  dropStaleReport()
  renderXoverChecks()
  renderXoverBands()
}

/**
 * Only the two lasting controls are bound here; the chips and rows bring their handlers with each
 * rendering.
 */
export function initXoverControls(): void {
  listen('meas-xover-reference', 'change', ({ value }) => xoverSetReference(value))
  listen('meas-xover-reset', 'click', xoverResetAll)
}

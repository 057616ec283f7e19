/*
 * Renders the panel beside the response plot: saved traces, headroom at the microphone and per
 * speaker, arrival times, and a button that aligns the delays. Figures are worked out anew on each
 * render, from the project and the microphone's position, so the panel holds no state of its own.
 * Its inputs write to the project, then redraw the response and save; aligning goes through
 * `commit` instead.
 */
import { html, nothing, render } from 'lit-html'
import { figure } from '../../../../core/numbers'
import { tr } from '../../../shell/i18n/tr'
import { storedText } from '../../../shell/input/stored-text'
import { alignDelays } from '../../model/align-delays'
import type { ArrayMic, TestSignal } from '../../model/array-project'
import type { Vector } from '../../model/vectors'
import { acousticScene, audibleSpeakers } from '../active-speakers'
import { commit, P, save } from '../project-store'
import { redraw } from '../redraw'
import { selection } from '../selection'
import { arrivalsAt } from './arrivals'
import { dB, signedDb } from './decibels'
import { headroomAt, speakerHeadroomRows, TEST_SIGNALS } from './headroom'
import { saveTrace, traceTable } from './traces'

/** Redraws in place after every coverage map: what is being typed or scrolled stays. */
export function drawSidePanel(mic: ArrayMic | undefined): void {
  // Looked up on each call, so a page without the panel is simply passed over.
  const panel = document.getElementById('a3d-respSide')
  // Rendering `nothing` empties the panel when there is no microphone. Otherwise lit-html updates
  // only the parts of the template that changed.
  if (panel) render(mic ? content(mic) : nothing, panel)
}

function content(mic: ArrayMic) {
  // A copy of the coordinates. The align button's handler holds on to it, so a click aligns to the
  // place that the shown figures belong to.
  const point: Vector = [mic.x, mic.y, mic.z]
  return html`
    <button type="button" @click=${saveTrace}>📍 Simpan Trace (respons saat ini)</button>
    ${notchMessage()}
    ${traceTable()}
    <h4>Headroom di "${mic.name}"</h4>
    ${headroomSettings()}
    ${headroomTable(point)}
    <h4>Headroom per speaker (vs rating sendiri)</h4>
    ${speakerTable()}
    <p class="note">Headroom per speaker = jarak gain saat ini dari rating SPL maksimumnya sendiri (bukan model Xmax/thermal penuh).</p>
    <h4>Kedatangan di "${mic.name}"</h4>
    ${arrivalTable(point)}
    <p class="note">*Kabinet dengan waktu tiba paling awal dalam grup; waktu sudah mencakup delay DSP.</p>
    <button type="button" @click=${() => alignTo(point)}>Selaraskan delay ke mikrofon ini</button>
    <p class="note">Menyetel delay agar semua speaker tiba bersamaan di titik ini. Speaker yang paling jauh mendapat delay nol.</p>
    <p class="note">${tr('array_align_all_seats')}</p>
    <p class="note">${tr('array_align_second_area')}</p>`
}

function notchMessage() {
  const { autoFixMsg } = selection
  return autoFixMsg
    ? html`<p class=${autoFixMsg.ok ? 'a3d-good' : 'note'} role="status">${autoFixMsg.text}</p>`
    : nothing
}

function headroomSettings() {
  // The change comes first, so that the redraw and the save already find the new value in the
  // project.
  const set = (change: () => void) => {
    change()
    redraw.drawResp()
    save()
  }
  const chooseSignal = ({ target }: Event) =>
    set(() => {
      // The options take their values from the keys of `TEST_SIGNALS`, which is what the cast
      // relies on.
      P.headroom.signal = (target as HTMLSelectElement).value as TestSignal
    })
  const setTarget = ({ target }: Event) =>
    set(() => {
      // An emptied field reads as an empty string and becomes 0, as does anything that isn't a
      // number; NaN never gets into the project.
      P.headroom.targetSpl = Number((target as HTMLInputElement).value) || 0
    })
  // The choice is bound to each option's `selected` property, not its attribute, as the attribute
  // only sets the initial state.
  return html`
    <label class="a3d-row">Sinyal uji
      <select @change=${chooseSignal}>
        ${Object.entries(TEST_SIGNALS).map(
          ([key, { name, crestDb }]) =>
            html`<option value=${key} .selected=${key === P.headroom.signal}>${name} (crest ${crestDb}dB)</option>`,
        )}
      </select>
    </label>
    <label class="a3d-row">Target SPL (dB)
      <input type="number" step="1" ${storedText(P.headroom.targetSpl)} @change=${setTarget} />
    </label>`
}

/**
 * Exactly 0 dB still counts as good: the target is just met.
 */
const tone = (headroomDb: number) => (headroomDb < 0 ? 'bad' : 'a3d-good')

/**
 * Average, peak and headroom come from one `headroomAt` call, so the three rows describe the same
 * moment and test signal.
 */
function headroomTable(point: Vector) {
  const { crestDb, averageDb, peakDb, headroomDb } = headroomAt(point)
  return html`
    <table>
      <tbody>
        <tr><td>Rata-rata (30Hz–16kHz)</td><td class="num">${dB(averageDb)}</td></tr>
        <tr><td>Puncak (+${crestDb}dB crest)</td><td class="num">${dB(peakDb)}</td></tr>
        <tr title=${tr('array_headroom_meaning')}>
          <td><b>Headroom vs target</b></td>
          <td class="num ${tone(headroomDb)}"><b>${signedDb(headroomDb)}</b></td>
        </tr>
      </tbody>
    </table>`
}

/**
 * Takes no point: each cabinet is held against its own rating, so these rows don't depend on which
 * microphone is shown. Only negative headroom is marked; the rest stays plain.
 */
const speakerTable = () => html`
  <table class="a3d-bySpeaker">
    <thead><tr><th>Speaker</th><th class="num">Max rating</th><th class="num">Headroom</th></tr></thead>
    <tbody>
      ${speakerHeadroomRows().map(
        ({ name, model, maxSpl, headroomDb }) => html`
          <tr>
            <td title="${name} · ${model}">${name}</td>
            <td class="num">${dB(maxSpl, 0)}</td>
            <td class="num ${headroomDb < 0 ? 'bad' : ''}">${signedDb(headroomDb)}</td>
          </tr>`,
      )}
    </tbody>
  </table>`

const arrivalTable = (point: Vector) => html`
  <table class="a3d-bySpeaker">
    <thead>
      <tr><th>Speaker</th><th class="num">Jarak*</th><th class="num">Tiba*</th><th class="num">1 kHz</th></tr>
    </thead>
    <tbody>
      ${arrivalsAt(point).map(
        ({ name, distanceM, arrivalMs, levelDb }) => html`
          <tr>
            <td title=${name}>${name}</td>
            <td class="num">${figure(distanceM)} m</td>
            <td class="num">${figure(arrivalMs)} ms</td>
            <td class="num">${dB(levelDb, 0)}</td>
          </tr>`,
      )}
    </tbody>
  </table>`

function alignTo(point: Vector): void {
  // The result serves only as a go-ahead. When it is falsy, nothing is committed.
  if (!alignDelays(audibleSpeakers(), acousticScene(), point)) return
  commit(true)
}

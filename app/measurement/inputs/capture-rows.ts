// The capture panel's row for each slot: name, arm, level bars, delay.
import { html } from 'lit-html'
import { tr } from '../../shell/i18n/tr'
import { field, fieldOf } from '../../shell/input/fields'
import { t } from '../../shell/page-helpers'
import { renderInto } from '../../shell/render-into'
import { waveformOf } from '../audio/tap'
import { announce } from '../changes'
import { type MicSlot, micHue } from '../mic-slot'
import { M, micById } from '../state'
import { measCaptureFindDelay } from '../tf/delay'
import { perMic } from './mic-list'
import { setMicName } from './mic-slots'

/**
 * Applied twice: as the editor's maxlength, which limits only what the user types, and as a cut
 * when the name is saved.
 */
const LONGEST_NAME = 48

export function measRenameMic(id: number): void {
  const slot = micById(id)
  if (!slot) return
  slot.renameEditing = true
  // The editor is drawn only for a slot with `renameEditing` set, so the field is looked up after
  // this. If it isn't there, the optional calls do nothing.
  announce('captureRows')
  field(`meas-captureRename-${id}`)?.focus()
  field(`meas-captureRename-${id}`)?.select()
}

/**
 * Saving an empty or blank name leaves the editor open with a message. Cancelling skips that check
 * and closes it with the old label.
 */
export function measFinishMicRename(id: number, save: boolean): void {
  const slot = micById(id)
  if (!slot) return
  const editor = field(`meas-captureRename-${id}`)
  const name = editor?.value.trim().slice(0, LONGEST_NAME)
  if (save && !name) {
    editor?.setCustomValidity(tr('mic_name_required'))
    editor?.reportValidity()
    return
  }
  if (save && name) setMicName(slot, name)
  slot.renameEditing = false
  announce('inputs')
}

export function measToggleMicArmed(id: number): void {
  const slot = micById(id)
  if (!slot) return
  slot.armed = !slot.armed
  announce('captureRows')
}

/**
 * `every` is true for an empty list, so without the length check a panel with no microphones would
 * offer to stop them all.
 */
const areAllArmed = () => M.mics.length > 0 && M.mics.every(({ armed }) => armed)

export function measToggleAllArmed(): void {
  // Settled once, before the loop changes the slots. With two of three armed, all become armed,
  // and the next call disarms all. Asked anew for each slot, three armed ones would end as off,
  // on, on.
  const armed = !areAllArmed()
  for (const slot of M.mics) slot.armed = armed
  announce('captureRows')
}

const smallButton = (sign: string, title: string, act: () => void, classes = '') =>
  html`<button class="btn-quiet btn-small ${classes}" type="button" title=${title} @click=${act}>${sign}</button>`

/**
 * `value` is bound as an attribute, which gives only the initial text, so a redraw of the same
 * field keeps what has been typed.
 */
function nameEditor({ id, label }: MicSlot) {
  const onKey = ({ key }: KeyboardEvent) => {
    if (key === 'Enter' || key === 'Escape') measFinishMicRename(id, key === 'Enter')
  }
  return html`
    <input id="meas-captureRename-${id}" type="text" maxlength=${LONGEST_NAME} value=${label} aria-label="Nama Mic ${id}"
      @keydown=${onKey} @input=${(event: Event) => fieldOf(event).setCustomValidity('')} />
    ${smallButton('✓', 'Simpan nama', () => measFinishMicRename(id, true))}
    ${smallButton('×', 'Batal', () => measFinishMicRename(id, false))}`
}

const name = ({ id, label }: MicSlot) =>
  html`<b class="meas-name">${label}</b>${smallButton('✎', 'Ganti nama', () => measRenameMic(id))}`

/**
 * The bars' ids are how `updateCaptureMeters` finds them. Their width isn't part of the template,
 * so the two don't overwrite each other.
 */
function captureRow(slot: MicSlot) {
  const { id, label, armed } = slot
  const armTitle = `${armed ? 'Matikan arm' : 'Arm mic ini'} · ${tr('meas_arm_only_marks')}`
  return html`
    <div class="meas-captureRow" style="--hue: ${micHue(id)}">
      <i class="meas-dot"></i>
      <span class="meas-captureName">${slot.renameEditing ? nameEditor(slot) : name(slot)}</span>
      ${smallButton('▶', armTitle, () => measToggleMicArmed(id), armed ? 'meas-armed' : '')}
      <span class="meas-bars">
        M <span><i class="meas-barMic" id="meas-meterM-${id}"></i></span>
        R <span><i class="meas-barRef" id="meas-meterR-${id}"></i></span>
      </span>
      <span class="num" id="meas-captureDelay-${id}" title="Delay (Find delay) mic ini">${slot.delayMs.toFixed(2)}</span>
      ${smallButton('○', `Find delay untuk ${label}`, () => measCaptureFindDelay(id), 'meas-findDelay')}
    </div>`
}

export function renderCaptureMicRows(): void {
  const armed = M.mics.filter(slot => slot.armed).length
  // Two of three armed give "2/3 ON", none of three "0/3 OFF", and a panel without slots just
  // "OFF".
  const count = M.mics.length > 0 ? `${armed}/${M.mics.length} ` : ''
  t('meas-captureBadge', count + (armed > 0 ? 'ON' : 'OFF'))
  t('meas-captureToggleAll', areAllArmed() ? 'Stop semua' : 'Start semua')
  renderInto('meas-captureMicRows', perMic(captureRow))
}

/** Full at about −3 dBFS. */
function fillBar(id: string, tap: AnalyserNode | null): void {
  const bar = document.getElementById(id)
  // A peak of 0.5 fills 70 %. One of 0.8 would give 112 %, hence the cap. Without a tap the bar
  // keeps its last width.
  if (bar && tap) bar.style.width = `${Math.min(100, waveformOf(tap).latestPeak * 140)}%`
}

/**
 * Writes straight to the drawn rows, without a redraw. There is one REF tap, so the R bars of all
 * rows show the same level.
 */
export function updateCaptureMeters(): void {
  for (const { id, analyser } of M.mics) {
    fillBar(`meas-meterM-${id}`, analyser)
    fillBar(`meas-meterR-${id}`, M.refAnalyser)
  }
}

/*
 * Runs the measurement settings: it switches tabs, and shows each microphone's calibration with
 * fields to change it. Opening redraws the contents before the dialog is shown. Setting an offset
 * or a target goes through the calibration functions, and then the boxes are drawn again from the
 * slots in `M`. The outcome of an attempt is only passed through one drawing and never kept, so a
 * later one tells what the slot itself holds.
 */
import { html } from 'lit-html'
import { repeat } from 'lit-html/directives/repeat.js'
import { tr } from '../../shell/i18n/tr'
import { fieldOf, listen } from '../../shell/input/fields'
import { storedText } from '../../shell/input/stored-text'
import { typedNumber } from '../../shell/input/typed-number'
import { g, show } from '../../shell/page-helpers'
import { renderInto } from '../../shell/render-into'
import { renderAlarmRules, updateAlarmCalNotice } from '../alarms/alarm-tab'
import type { MicSlot } from '../mic-slot'
import { M } from '../state'
import {
  type CalibrationOutcome,
  isCalibrationStored,
  measCalibrateMicTo,
  measClearMicCalibration,
  measSetMicCalOffset,
} from './calibration'
import { measSetSplWarn } from './cards'
import { micCalOffset } from './metrics'

/** The shell's settings use the same classes, so nothing is looked up outside this dialog. */
const inDialog = (selector: string) =>
  document.querySelectorAll<HTMLElement>(`#measSettingsModal ${selector}`)

export function measSetSettingsTab(tab: string): void {
  M.settingsTab = tab
  for (const item of inDialog('.meas-settings-navItem')) item.ariaPressed = String(item.dataset.tab === tab)
  // A name that no panel has hides them all.
  for (const panel of inDialog('.meas-settings-panel')) panel.hidden = panel.dataset.tab !== tab
  if (tab === 'alarm') updateAlarmCalNotice()
}

/** Without a tab it opens on the one shown last. */
export function measOpenSettings(tab?: string): void {
  renderMeasSettingsMics()
  measSetSplWarn(M.splWarnDb)
  renderAlarmRules()
  // An empty name counts as none here, so both a call with '' and a remembered '' fall through to
  // the next choice.
  measSetSettingsTab(tab || M.settingsTab || 'kalibrasi')
  show('measSettingsModal', true)
}

export const measCloseSettings = () => show('measSettingsModal', false)

export function measCalibrateMicToUi(micId: number | string): void {
  // Where the field yields no number, NaN is handed on, so that a missing target can't pass for a
  // level of 0 dB.
  const outcome = measCalibrateMicTo(micId, typedNumber(g(`meas-cal-target-${micId}`)) ?? Number.NaN)
  // Slot ids are numbers, but the caller may pass '2', hence the conversion. The other boxes get
  // no outcome and show their stored state.
  renderMicBoxes(mic => (mic.id === Number(micId) ? outcome : undefined))
}

function status(mic: MicSlot, outcome?: CalibrationOutcome): [text: string, tone: string] {
  // The refusal comes first: a microphone that was calibrated before would otherwise read as
  // stored, although this attempt failed.
  if (outcome && !outcome.ok) return [outcome.reason, 'bad']
  if (!mic.calibrated) return ['Belum dikalibrasi', '']
  // This stands before the success text, so even an attempt that went well is marked bad when its
  // result isn't stored.
  if (!isCalibrationStored(mic)) return [tr('calib_not_stored'), 'bad']
  return [outcome ? `Tersimpan · offset ${outcome.offsetDb.toFixed(1)} dB` : 'Kalibrasi tersimpan', 'ok']
}

function micBox(mic: MicSlot, outcome?: CalibrationOutcome) {
  const { id } = mic
  const [text, tone] = status(mic, outcome)
  const takeOffset = (event: Event) => {
    measSetMicCalOffset(id, fieldOf(event).valueAsNumber)
    // An emptied field changes nothing, and gets its number back.
    renderMeasSettingsMics()
  }
  // The target is a text field: a number field would swallow a decimal comma, and read "94,0" as 940.
  return html`
    <div class="inset meas-box">
      <b class="meas-name">${mic.label}</b>
      <div class="bar">
        <label class="field-inline">
          Offset
          <input id="meas-cal-offset-${id}" type="number" step="0.1" ${storedText(micCalOffset(mic).toFixed(1))}
            @change=${takeOffset} /> dB
        </label>
        <label class="field-inline">
          Target referensi
          <input class="num" id="meas-cal-target-${id}" type="text" inputmode="decimal" placeholder="mis. 94.0" /> dB SPL
        </label>
        <button type="button" @click=${() => measCalibrateMicToUi(id)}>Set</button>
        <button type="button" title="Hapus kalibrasi" @click=${() => measClearMicCalibration(id)}>↺</button>
        <span class="note ${tone}" id="meas-cal-status-${id}" role="status">${text}</span>
      </div>
    </div>`
}

function renderMicBoxes(outcomeOf: (mic: MicSlot) => CalibrationOutcome | undefined): void {
  // Keyed by id, a box keeps its elements when another microphone is removed. The target field
  // isn't bound to any state, so a half-typed target stays with its own microphone.
  const boxes = repeat(
    M.mics,
    ({ id }) => id,
    mic => micBox(mic, outcomeOf(mic)),
  )
  const none = html`<p class="note">Belum ada mic. Tambahkan mic dulu di panel sidebar.</p>`
  renderInto('meas-settings-mics', M.mics.length > 0 ? boxes : none)
}

export const renderMeasSettingsMics = () => renderMicBoxes(() => undefined)

export function initSettingsDialog(): void {
  listen('meas-settings-close', 'click', measCloseSettings)
  listen('meas-settings-warn', 'change', ({ valueAsNumber }) => measSetSplWarn(valueAsNumber))
  // The items are looked up once, so they must be in the page by now; one added later would not
  // react.
  for (const item of inDialog('.meas-settings-navItem')) {
    item.addEventListener('click', () => measSetSettingsTab(item.dataset.tab ?? ''))
  }
}

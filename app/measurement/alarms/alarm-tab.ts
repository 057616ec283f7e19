// The settings' tab for the alarm rules, with each rule's present reading.
import { html } from 'lit-html'
import { repeat } from 'lit-html/directives/repeat.js'
import { figure } from '../../../core/numbers'
import { tr } from '../../shell/i18n/tr'
import { field, fieldOf, listen } from '../../shell/input/fields'
import { storedText } from '../../shell/input/stored-text'
import { show, t } from '../../shell/page-helpers'
import { renderInto } from '../../shell/render-into'
import { type Choice, emptyRow, fillSelect, labelChoices, options, showText } from '../form'
import { micNameOf } from '../inputs/mic-slots'
import { splMetricOptionsHtml } from '../levels/metric-options'
import { computeSplMetric } from '../levels/metrics'
import { M, micById } from '../state'
import {
  activeRules,
  addAlarmRule,
  applyAlarmStandard,
  removeAlarmRule,
  setAlarmActive,
  setAlarmRuleField,
} from './alarm-store'
import { ALARM_STANDARDS, type AlarmRule, alarmStateFor, appliesTo, type NewRule } from './rules'

const NO_RULES = 'Belum ada batas. Klik "+ Tambah batas" atau pilih standar di atas.'
/**
 * Starts in lower case because updateAlarmCalNotice puts the microphones' labels in front of it.
 */
const NOT_CALIBRATED =
  'belum dikalibrasi: batas yang memakai mic ini tidak jalan, karena tanpa kalibrasi angka dB SPL tidak bermakna. ' +
  'Kalibrasi di tab Kalibrasi (pilih mic lewat pilihan mic RTA).'

function ruleRow(rule: AlarmRule) {
  // Makes a handler for one field of this rule. It passes the control's text on as it is, and
  // setAlarmRuleField turns it into a number, a null or a metric.
  const take = (name: keyof NewRule) => (event: Event) =>
    setAlarmRuleField(rule.id, name, fieldOf(event).value)
  // A level that isn't finite shows as an empty box, not as NaN.
  const levelField = (name: 'warnDb' | 'limitDb', label: string) => html`
    <label class="field-inline">
      <input type="number" step="0.5" aria-label=${label} ${storedText(Number.isFinite(rule[name]) ? rule[name] : '')}
        @change=${take(name)} /> dB
    </label>`
  // The empty value stands for any microphone: setAlarmRuleField turns '' into 0 and then into
  // null.
  const mics: Choice[] = [['', 'Mic manapun'], ...labelChoices(M.mics)]
  // A rule can name a microphone that is no longer in the list. It gets a marked choice of its
  // own, as the select would otherwise have no option for the value that the rule still holds.
  if (rule.micId !== null && !micById(rule.micId))
    mics.push([rule.micId, `⚠ ${micNameOf(rule.micId)} · ${tr('mic_unavailable')}`])
  // The reading's dash is fixed template text, so drawing a kept row again doesn't reset what
  // tickAlarmRows has written there. The cell's id is how that function finds it.
  return html`
    <tr>
      <td data-head="Metrik"><select aria-label="Metrik" @change=${take('metric')}>${splMetricOptionsHtml(rule.metric)}</select></td>
      <td data-head="Mic"><select aria-label="Mic" @change=${take('micId')}>${options(mics, rule.micId)}</select></td>
      <td data-head="Peringatan">${levelField('warnDb', 'Peringatan')}</td>
      <td data-head="Batas">${levelField('limitDb', 'Batas')}</td>
      <td class="num meas-alarmReading" data-head="Sekarang" id="meas-alarm-now-${rule.id}">—</td>
      <td><button class="btn-quiet btn-small" type="button" title="Hapus batas ini" @click=${() => removeAlarmRule(rule.id)}>✕</button></td>
    </tr>`
}

/**
 * Rows are keyed by rule id, so removing one from the middle takes away its own elements and
 * leaves its neighbours' inputs and readings in place. Rules that were loaded anew have new ids
 * and therefore get new rows.
 */
export function renderAlarmRules(): void {
  renderInto(
    'meas-alarm-rows',
    M.splAlarms.length > 0 ? repeat(M.splAlarms, ({ id }) => id, ruleRow) : emptyRow(6, NO_RULES),
  )
  const standards = [...ALARM_STANDARDS].map(([key, { label }]): Choice => [key, label])
  fillSelect('meas-alarm-standard', [['', '— Kustom —'], ...standards], M.splAlarmStandard)
  // Custom rules have the key '', which the map lacks, so the note is emptied.
  t('meas-alarm-standardNote', ALARM_STANDARDS.get(M.splAlarmStandard)?.note ?? '')
  const active = field('meas-alarm-active')
  if (active) active.checked = M.splAlarmActive
}

/** A reading's colour speaks for all rules of its metric and microphone, not for its own row alone. */
export function tickAlarmRows(): void {
  for (const rule of M.splAlarms) {
    const id = `meas-alarm-now-${rule.id}`
    // A rule for any microphone shows the first in the list, calibrated or not. If none fits, the
    // value is NaN and there is no state.
    const mic = M.mics.find(each => appliesTo(rule, each))
    const value = mic ? computeSplMetric(mic, rule.metric).val : Number.NaN
    // With LAfast limits of 100 for any microphone and 90 for microphone 2, a reading of 95 there
    // marks both rows 'limit' when microphone 2 is the first in the list. With alarms switched
    // off, the readings go on but the state is null.
    const state = mic && alarmStateFor(activeRules(), rule.metric, mic, value)
    showText(id, figure(value))
    // An empty value is written as well, to clear the mark of an earlier tick.
    document.getElementById(id)?.setAttribute('data-alarm', state ?? '')
  }
}

/**
 * Names each uncalibrated microphone that some rule covers; one rule for any microphone covers
 * them all. It looks at M.splAlarms, so the notice appears even while alarms are switched off.
 */
export function updateAlarmCalNotice(): void {
  const lacking = M.mics.filter(mic => !mic.calibrated && M.splAlarms.some(rule => appliesTo(rule, mic)))
  show('meas-alarm-calNotice', lacking.length > 0)
  t('meas-alarm-calNotice', `${lacking.map(({ label }) => label).join(', ')} ${NOT_CALIBRATED}`)
}

/**
 * Binds just the controls outside the rows; ruleRow binds its own. Nothing is drawn here, since
 * the store announces 'alarms' after each change.
 */
export function initAlarmControls(): void {
  listen('meas-alarm-active', 'change', ({ checked }) => setAlarmActive(checked))
  listen('meas-alarm-standard', 'change', ({ value }) => applyAlarmStandard(value))
  listen('meas-alarm-add', 'click', addAlarmRule)
}

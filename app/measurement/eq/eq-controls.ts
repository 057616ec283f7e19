// The EQ tab's selects, its overall controls and the table of filters.
import { html } from 'lit-html'
import type { EqFilter } from '../../../core/signal/filter-response'
import { tr } from '../../shell/i18n/tr'
import { fieldOf, listen } from '../../shell/input/fields'
import { storedText } from '../../shell/input/stored-text'
import { page } from '../../shell/page'
import { renderInto } from '../../shell/render-into'
import { type Choice, checkBox, fillSelect, labelChoices, options } from '../form'
import { M } from '../state'
import { changeFilter, measEqSaveAsTrace, removeEqFilter, updateEqFilter } from './chain'
import { measEqDeletePreset, measEqLoadPreset, measEqSavePreset, renderEqPresetSelect } from './presets'
import { EQ_SCALE_OPTIONS, type EqTraceSettings, FILTER_TYPES, octaveFromQ, qFromOctave } from './settings'
import { currentEqTraceId, eqFiltersFor, eqGlobalFor, eqSetGlobal } from './target'

/**
 * Builds the EQ tab's controls as lit-html templates and draws them from the target that the trace
 * and output selects name at that moment. It keeps no copy of the values: a render reads them
 * through eqGlobalFor and eqFiltersFor, and a change event writes them back through eqSetGlobal or
 * the chain functions. initEqControls ties the selects and buttons to these steps and follows the
 * shared store of outputs.
 */
const SCALES = EQ_SCALE_OPTIONS.map((db): Choice => [db, `±${db} dB`])
const WIDTHS: Choice[] = [
  ['q', 'Q'],
  ['oct', 'Octave'],
]

function overallControls({ gainDb, delayMs, polarity, bypass, qDisplay, avg, scaleDb }: EqTraceSettings) {
  // The trace is looked up when the setter runs, not when the template is built, so a change goes
  // to the trace chosen at that moment.
  const set = (key: keyof EqTraceSettings) => (value: number | string | boolean) =>
    eqSetGlobal(currentEqTraceId(), key, value)
  // Hands on the field's text. eqSetGlobal makes numbers of gain and delay only, so the scale's
  // select calls Number itself.
  const take = (key: keyof EqTraceSettings) => (event: Event) => set(key)(fieldOf(event).value)
  const polarities: Choice[] = [
    ['normal', 'Normal'],
    ['inverted', tr('meas_polarity_inverted')],
  ]
  // With an output chosen, gain, delay and polarity show and change that output's processing;
  // bypass, Q display, averaging and scale stay with the trace.
  return html`
    <label class="field-inline">
      Gain <input id="meas-eq-globalGain" type="number" step="0.5" ${storedText(gainDb)} @change=${take('gainDb')} /> dB
    </label>
    <label class="field-inline">
      Delay <input id="meas-eq-globalDelay" type="number" step="0.01" ${storedText(delayMs)} @change=${take('delayMs')} /> ms
    </label>
    <label class="field-inline">
      ${tr('meas_polarity')}
      <select id="meas-eq-globalPolarity" @change=${take('polarity')}>${options(polarities, polarity)}</select>
    </label>
    <label class="field-inline">${checkBox(bypass, set('bypass'))}Bypass</label>
    <label class="field-inline meas-end">
      Tulis Q sebagai <select @change=${take('qDisplay')}>${options(WIDTHS, qDisplay)}</select>
    </label>
    <label class="field-inline">${checkBox(avg, set('avg'))}Rata-rata</label>
    <label class="field-inline">
      Skala
      <select id="meas-eq-scaleSel" @change=${(event: Event) => set('scaleDb')(Number(fieldOf(event).value))}>
        ${options(SCALES, scaleDb)}
      </select>
    </label>`
}

/** Numbers are taken as typed, without bounds. */
function filterRow(
  traceId: number,
  { type, freq, gainDb, q, bypass }: EqFilter,
  index: number,
  inOctaves: boolean,
) {
  // `change` turns the typed number into the part of the filter to overwrite, so one builder
  // serves frequency, gain and width.
  const numberField = (
    shown: number | string,
    step: string,
    unit: string,
    change: (typed: number) => Partial<EqFilter>,
  ) => html`
    <label class="field-inline">
      <input type="number" step=${step} ${storedText(shown)}
        @change=${(event: Event) => changeFilter(traceId, index, change(Number(fieldOf(event).value)))} />${unit}
    </label>`
  // The filter always stores Q; octaves exist only in the field. A new filter's Q of 1.4 shows as
  // 1.010 oct, and typing 1 there stores a Q of about 1.414.
  const [width, widthUnit] = inOctaves ? [octaveFromQ(q), 'oct'] : [q, 'Q']
  // The handlers keep the index of this render, so the table has to be drawn again after a filter
  // is added or removed.
  return html`
    <div class="inset meas-box meas-filter">
      <div class="meas-line">
        <select aria-label="Tipe filter" @change=${(event: Event) => updateEqFilter(traceId, index, 'type', fieldOf(event).value)}>
          ${options(Object.entries(FILTER_TYPES), type)}
        </select>
        <label class="field-inline">${checkBox(bypass, on => changeFilter(traceId, index, { bypass: on }))}Bypass</label>
        <button class="btn-quiet btn-small" type="button" @click=${() => removeEqFilter(traceId, index)}>✕</button>
      </div>
      <div class="meas-line">
        ${numberField(freq, 'any', 'Hz', typed => ({ freq: typed }))}
        ${numberField(gainDb, '0.5', 'dB', typed => ({ gainDb: typed }))}
        ${numberField(Number(width).toFixed(3), '0.1', widthUnit, typed => ({ q: inOctaves ? qFromOctave(typed) : typed }))}
      </div>
    </div>`
}

/** A target whose output has gone falls back to the trace's own chain. */
function renderEqOutputSelect(): void {
  const outputs = page.QuorselSystemSync?.getState().outputs ?? []
  const choices = outputs.map(
    ({ outputId, label, cabinetCount }): Choice => [outputId, `${label} · ${cabinetCount} box`],
  )
  // The local entry must stay first: fillSelect keeps the present choice, and when no option
  // matches it any more, the select shows its first.
  fillSelect('meas-eq-outputSel', [['', 'Trace lokal'], ...choices])
}

function renderEqOutputControls(): void {
  renderInto('meas-eq-processing', overallControls(eqGlobalFor(currentEqTraceId())))
}

function renderEqFilterTable(): void {
  const traceId = currentEqTraceId()
  const inOctaves = eqGlobalFor(traceId).qDisplay === 'oct'
  // Without a trace an empty list is rendered, so the rows of an earlier one disappear.
  const rows =
    traceId === null ? [] : eqFiltersFor(traceId).map((filter, i) => filterRow(traceId, filter, i, inOctaves))
  renderInto('meas-eq-filterTable', rows)
}

/** Shows the target's values. A field in which the user is typing is left alone. */
export function renderEqTarget(): void {
  renderEqOutputControls()
  renderEqFilterTable()
}

export function renderEqTraceSelect(): void {
  renderEqOutputSelect()
  // Filled before renderEqTarget, which reads the trace from this select. If the chosen trace is
  // gone, the select has moved to its first entry by then.
  fillSelect('meas-eq-traceSel', labelChoices(M.traces))
  // Without a name this puts the preset select back to its heading.
  renderEqPresetSelect()
  renderEqTarget()
}

export function initEqControls(): void {
  listen('meas-eq-traceSel', 'change', renderEqTarget)
  listen('meas-eq-outputSel', 'change', renderEqTarget)
  listen('meas-eq-presetSel', 'change', ({ value }) => measEqLoadPreset(value))
  listen('meas-eq-savePreset', 'click', measEqSavePreset)
  listen('meas-eq-deletePreset', 'click', measEqDeletePreset)
  listen('meas-eq-saveTrace', 'click', measEqSaveAsTrace)
  // Outputs also change outside this tab. The select comes first, since the target depends on
  // which output it still offers.
  page.QuorselSystemSync?.subscribe(() => {
    renderEqOutputSelect()
    renderEqTarget()
  })
}

// The RTA tab's two panels. Each shows an analyser, a spectrogram or level cards.
import { html } from 'lit-html'
import { tr } from '../../shell/i18n/tr'
import { field, fieldOf } from '../../shell/input/fields'
import { show } from '../../shell/page-helpers'
import { renderInto } from '../../shell/render-into'
import { type Choice, options } from '../form'
import { measResetSplCards, measSetSplWarn } from '../levels/cards'
import { measOpenSettings } from '../levels/settings-dialog'
import { M, PANELS, type Panel } from '../state'

import { measResetPeakHold } from './analyser'

/**
 * The first item of each pair is also part of an element id, `meas-rta-view-…`, which setRtaView
 * shows or hides. A new view needs an element with such an id.
 */
const VIEWS: Choice[] = [
  ['rta', 'RTA'],
  ['spectro', 'SPEKTROGRAM'],
  ['splcards', 'SPL METER'],
]
/**
 * The value is the number of bands to an octave, which hearBands passes to octaveBands.
 */
const RESOLUTIONS = [1, 3, 6, 12, 24, 48].map((n): Choice => [n, `1/${n} oct`])
/**
 * Time constants in seconds; 0 bypasses the smoothers.
 */
const AVERAGES: Choice[] = [
  [0, 'Off'],
  [0.25, '250ms'],
  [0.5, '500ms'],
  [1, '1s'],
]
/**
 * Seconds, except for the two words, which heldPeaks handles before it turns the value into a
 * number.
 */
const HOLDS: Choice[] = [
  ['off', 'Off'],
  [1, '1s'],
  [5, '5s'],
  [10, '10s'],
  ['all', 'All time'],
]
const STYLES: Choice[] = [
  ['bar', 'Bar'],
  ['line', 'Line'],
]
const decibelChoices = (...values: number[]) => values.map((db): Choice => [db, `${db}dB`])

/**
 * Views are found by id, controls by class, because one class can sit on several elements:
 * `meas-rta-only` marks both the hold controls and the legend. Views are only hidden, so their
 * elements and settings survive a switch.
 */
export function setRtaView(panel: Panel, view: string): void {
  for (const [each] of VIEWS) show(`meas-rta-view-${each}-${panel}`, each === view)
  // Analyser and spectrogram share the microphone, resolution and average. With "spectro" those
  // stay, while the hold controls and the legend go.
  const controls = {
    'meas-splcards-controls': view === 'splcards',
    'meas-spectrum-controls': view !== 'splcards',
    'meas-rta-only': view === 'rta',
  }
  for (const [name, shown] of Object.entries(controls)) {
    for (const element of document.getElementsByClassName(`${name}-${panel}`))
      element.toggleAttribute('hidden', !shown)
  }
  // Keeps the choice in step when the view is set from code. Setting `value` fires no change
  // event, so this doesn't call itself again.
  const select = field(`meas-rta-view-${panel}`)
  if (select) select.value = view
}

/** Both panels draw in the same style. */
export function measSetRtaChartStyle(style: string): void {
  // Whatever isn't "line" becomes "bar", so the state holds one of the two styles after this call.
  // The loop then updates the select in the other panel as well.
  M.rtaChartStyle = style === 'line' ? 'line' : 'bar'
  for (const panel of PANELS) {
    const select = field(`meas-rta-chartStyle-${panel}`)
    if (select) select.value = M.rtaChartStyle
  }
}

export function measSetRtaTraceVisible(panel: Panel, trace: 'mic' | 'ref', visible: boolean): void {
  // The types don't exist at run time; an unknown panel would throw on the next line, and an
  // unknown trace would add a stray entry.
  if (!PANELS.includes(panel) || (trace !== 'mic' && trace !== 'ref')) return
  M.rtaVisibility[panel][trace] = Boolean(visible)
  const box = field(`meas-rta-show-${trace}-${panel}`)
  if (box) box.checked = Boolean(visible)
}

/**
 * Resolution and average need no handler, since hearBands reads them by id for each block. Hold
 * has one because peaks kept under the old setting would otherwise linger into the new one. The
 * microphone select starts without options.
 */
const spectrumControls = (p: Panel) => html`
  <div class="meas-contents meas-spectrum-controls-${p}">
    <label class="field-inline">Mic <select id="meas-rta-micSel-${p}"></select></label>
    <button type="button" title="Kalibrasi mikrofon agar level RTA dapat ditampilkan dalam dB SPL"
      @click=${() => measOpenSettings('kalibrasi')}>⚙ Kalibrasi</button>
    <select id="meas-rta-res-${p}" aria-label="Resolusi">${options(RESOLUTIONS, 12)}</select>
    <label class="field-inline">Avg <select id="meas-rta-avg-${p}">${options(AVERAGES, 0.25)}</select></label>
  </div>
  <div class="field-inline meas-rta-only-${p}">
    <label class="field-inline">
      Hold <select id="meas-rta-peak-${p}" @change=${() => measResetPeakHold(p)}>${options(HOLDS, 1)}</select>
    </label>
    <button type="button" aria-label="Reset hold" @click=${() => measResetPeakHold(p)}>↺</button>
  </div>`

/**
 * Both panels start from the one shared `splWarnDb`. An emptied number field hands NaN to
 * measSetSplWarn.
 */
const cardControls = (p: Panel) => html`
  <div class="bar meas-end meas-splcards-controls-${p}">
    <span class="note" id="meas-splc-micLabel-${p}">Belum ada mic aktif</span>
    <button type="button" @click=${() => measResetSplCards(p)}>↺ Reset</button>
    <span class="note" data-i18n="meas_reset_scope" .textContent=${tr('meas_reset_scope')}></span>
    <button type="button" title="Settings — kalibrasi mic, warning threshold" @click=${() => measOpenSettings()}>⚙</button>
    <label class="field-inline">
      Warning ≥
      <input id="meas-splc-warn-${p}" type="number" step="0.5" value=${M.splWarnDb}
        @change=${(event: Event) => measSetSplWarn(fieldOf(event).valueAsNumber)} /> dBFS
    </label>
  </div>`

/**
 * `trace` goes into the id that measSetRtaTraceVisible looks up and into the name of the colour
 * variable. The box starts checked to match the initial `rtaVisibility`, where every trace is on;
 * the two must change together.
 */
const traceSwitch = (p: Panel, trace: 'mic' | 'ref', text: string, title: string) => html`
  <label class="field-inline" title=${title}>
    <input id="meas-rta-show-${trace}-${p}" type="checkbox" checked
      @change=${(event: Event) => measSetRtaTraceVisible(p, trace, fieldOf(event).checked)} />
    <i class="meas-swatch" style="background: var(--meas-${trace})"></i>${text}
  </label>`

/**
 * The style select takes its initial choice from the state at rendering, so `rtaChartStyle` has to
 * be set by then.
 */
const analyserView = (p: Panel) => html`
  <div class="meas-analyser" id="meas-rta-view-rta-${p}">
    <canvas id="meas-rta-canvas-${p}"
      title="Klik kanan lalu tarik atas/bawah untuk zoom sumbu Y. Tahan Shift untuk langkah halus."></canvas>
    <div class="meas-legend meas-rta-only-${p}">
      ${traceSwitch(p, 'mic', 'Mic', 'Tampilkan level akustik mic. dB SPL tersedia setelah kalibrasi.')}
      ${traceSwitch(p, 'ref', 'REF', 'Tampilkan sinyal referensi dari input REF atau generator. Level digital dBFS.')}
      <span class="field-inline"><i class="meas-swatch" style="background: var(--meas-amber)"></i>Hold</span>
      <select id="meas-rta-chartStyle-${p}" @change=${(event: Event) => measSetRtaChartStyle(fieldOf(event).value)}
        title="Bar = kolom per pita frekuensi (lebih berat digambar). Line = satu garis outline, sama datanya, jauh lebih ringan — disarankan di HP.">
        ${options(STYLES, M.rtaChartStyle)}
      </select>
    </div>
  </div>`

/**
 * Each time drawSpectrogram has a canvas it rewrites the two legend numbers from the selects: a
 * top of −20 and a range of 60 read −80 and −20.
 */
const spectrogramView = (p: Panel) => html`
  <div class="meas-column" id="meas-rta-view-spectro-${p}">
    <div class="bar">
      <span class="field-inline num">
        <span id="meas-spectro-legendMin-${p}">-100</span><i class="meas-spectroKey"></i>
        <span id="meas-spectro-legendMax-${p}">-20</span> dB
      </span>
      <label class="field-inline">
        Top <select id="meas-spectro-top-${p}">${options(decibelChoices(-10, -20, -30, -40), -20)}</select>
      </label>
      <label class="field-inline">
        Range <select id="meas-spectro-range-${p}">${options(decibelChoices(40, 60, 80, 100), 60)}</select>
      </label>
    </div>
    <canvas id="meas-rta-spectro-${p}"></canvas>
  </div>`

/**
 * All three views are rendered at once, and setRtaView decides which is seen. The panel's letter
 * ends each id, which keeps the two copies apart.
 */
const buildRtaPanelHtml = (p: Panel) => html`
  <section class="card qz-panel" id="meas-rta-slotpanel-${p}">
    <div class="bar">
      <select class="meas-viewChoice" id="meas-rta-view-${p}" aria-label="Panel ${p}"
        @change=${(event: Event) => setRtaView(p, fieldOf(event).value)}>${options(VIEWS, 'rta')}</select>
      ${cardControls(p)} ${spectrumControls(p)}
    </div>
    ${analyserView(p)} ${spectrogramView(p)}
    <div id="meas-rta-view-splcards-${p}"><div class="meas-splCards" id="meas-splc-cards-${p}"></div></div>
  </section>`

export function initRtaPanels(): void {
  // A line is far lighter to draw than hundreds of bars, which phones feel.
  M.rtaChartStyle ??= matchMedia('(pointer: coarse)').matches ? 'line' : 'bar'
  // Comes after the style is settled, which the style select reads, and before setRtaView, which
  // needs the elements on the page.
  renderInto('meas-rta-panels', PANELS.map(buildRtaPanelHtml))
  setRtaView('A', 'rta')
  // Both view selects are rendered with "rta" chosen; this call moves the second panel and its
  // select to the level cards.
  setRtaView('B', 'splcards')
}

// The four level cards of each analyser panel: any metric of any microphone, with its maximum.
import { html } from 'lit-html'
import { figure } from '../../../core/numbers'
import { field, fieldOf } from '../../shell/input/fields'
import { renderInto } from '../../shell/render-into'
import { activeRules } from '../alarms/alarm-store'
import { cardStateFor } from '../alarms/rules'
import { type Choice, isShown, options, showText } from '../form'
import { M, micById, PANELS, type Panel } from '../state'
import { heldLevelText, meterMic } from './meter'
import { splMetricOptionsHtml } from './metric-options'
import {
  computeSplMetric,
  isMetricCode,
  levelUnit,
  type MetricCode,
  restartMetrics,
  SPL_METRICS,
} from './metrics'

/** A card whose own microphone is gone follows the meter's, and keeps its pin. */
const splCardMicFor = (p: Panel, index: number) => micById(M.splCardMic[p][index]) ?? meterMic()

/**
 * The panel is checked first: for an unknown one there is no list, and `in` would throw on
 * undefined. For a list of four cards the indexes 0 to 3 pass and 4 doesn't.
 */
const isCard = (p: Panel, index: number) => PANELS.includes(p) && index in M.splCardConfig[p]

export function measSetSplCardMetric(p: Panel, index: number, code: string): void {
  if (!isCard(p, index) || !isMetricCode(code)) return
  M.splCardConfig[p][index] = code
  // The unit and the line below the value depend on the metric, so the cards are drawn anew and
  // not just given new numbers.
  renderSplCards()
}

/** An empty id lets the card follow the meter again. */
export function measSetSplCardMic(p: Panel, index: number, micId: number | string | null): void {
  if (!isCard(p, index)) return
  // The select gives text: `3` becomes 3, while an empty string becomes 0 and then null. Text that
  // is no number ends as null too.
  M.splCardMic[p][index] = Number(micId) || null
  renderSplCards()
}

/** Restarts all metrics of the panel's microphones, wherever they are shown. */
export function measResetSplCards(p: Panel): void {
  // An unknown panel has no list, and the loop then runs over nothing.
  for (const index of M.splCardConfig[p]?.keys() ?? []) {
    const mic = splCardMicFor(p, index)
    if (!mic) continue
    restartMetrics(mic)
    // Without this, beginListening could bring the levels from before the reset back when the same
    // input reopens.
    mic.splFormer = null
  }
}

/** Sets the threshold in dBFS, and shows it in its three fields. */
export function measSetSplWarn(db: number): void {
  // A value that isn't finite leaves the threshold as it was, but the fields are still written,
  // which puts the valid number back in place of a bad entry.
  if (Number.isFinite(db)) M.splWarnDb = db
  for (const id of ['meas-splc-warn-A', 'meas-splc-warn-B', 'meas-settings-warn']) {
    const threshold = field(id)
    if (threshold) threshold.value = `${M.splWarnDb}`
  }
}

const micChoices = () =>
  M.mics.map(({ id, label, inputChannel }): Choice => [id, `Mic RTA · ${label} (Ch ${inputChannel + 1})`])

function card(p: Panel, code: MetricCode, index: number) {
  const mic = splCardMicFor(p, index)
  // A metric with a unit of its own, such as Hz, keeps it. The others take theirs from the
  // microphone, which may be undefined when there is none.
  const { unit = levelUnit(mic), sub } = SPL_METRICS[code]
  return html`
    <div class="meas-splCard" id="meas-splc-card-${p}-${index}">
      <header>
        <select aria-label="Metrik" @change=${(event: Event) => measSetSplCardMetric(p, index, fieldOf(event).value)}>
          ${splMetricOptionsHtml(code)}
        </select>
        <select aria-label="Mic" @change=${(event: Event) => measSetSplCardMic(p, index, fieldOf(event).value)}>
          ${options(micChoices(), mic?.id)}
        </select>
      </header>
      <p class="meas-splCardMax">MAX <span class="num" id="meas-splc-max-${p}-${index}">—</span></p>
      <p class="meas-splCardValue"><b class="num" id="meas-splc-value-${p}-${index}">—</b> <span>${unit}</span></p>
      <p class="meas-splCardSub">${sub}</p>
    </div>`
}

/**
 * Draws the frame of the cards with dashes for the numbers. The value, the maximum and the alarm
 * state are written by updateCard, which finds its elements by the ids built from panel and index.
 */
export function renderSplCards(): void {
  for (const p of PANELS) {
    renderInto(
      `meas-splc-cards-${p}`,
      M.splCardConfig[p].map((code, index) => card(p, code, index)),
    )
  }
}

function updateCard(p: Panel, code: MetricCode, index: number): void {
  const mic = splCardMicFor(p, index)
  // Without a microphone both readings are NaN, so the card still gets its text and doesn't keep
  // the numbers of one that has gone.
  const { val, max } = mic ? computeSplMetric(mic, code) : { val: Number.NaN, max: Number.NaN }
  const isHertz = SPL_METRICS[code].unit === 'Hz'
  showText(`meas-splc-value-${p}-${index}`, figure(val, isHertz ? 0 : 1))
  // A frequency is shown without decimals in both places. Only a level's maximum goes through
  // heldLevelText.
  showText(`meas-splc-max-${p}-${index}`, isHertz ? figure(max, 0) : heldLevelText(max))
  const state = mic && cardStateFor(activeRules(), M.splWarnDb, code, mic, val)
  // The attribute is emptied when there is no state, or the card would keep its last alarm.
  document.getElementById(`meas-splc-card-${p}-${index}`)?.setAttribute('data-alarm', state ?? '')
}

export function updateSplCards(p: Panel): void {
  // A hidden panel costs nothing here. No level is lost by it, since hearLevels counts the blocks
  // whether or not the cards are drawn.
  if (!isShown(`meas-rta-view-splcards-${p}`)) return
  // The label above the cards names the meter's microphone, even if a card below is pinned to
  // another.
  const mic = meterMic()
  showText(
    `meas-splc-micLabel-${p}`,
    mic ? `${mic.label} · Ch ${mic.inputChannel + 1}` : 'Belum ada mic aktif',
  )
  for (const [index, code] of M.splCardConfig[p].entries()) updateCard(p, code, index)
}

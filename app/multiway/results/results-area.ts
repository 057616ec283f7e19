/*
 * Puts an accepted multiway result on the page and takes it off again. Rendering refreshes the
 * design panels first, then fills the summary, power budget, warnings, notes, charts and horn
 * table. Charts live in the shared slots, and a card's visibility follows from its slot, so
 * showCard has to come after build or clear. Some texts combine the result with the current
 * driverGroups, and the power budget reads the stored result instead of the one passed in, so that
 * must be stored before rendering.
 */
import { html, nothing } from 'lit-html'
import type { MultiwayResult } from '../../../contract/multiway-result'
import { isMultiWayActive } from '../../design/form-values'
import { updateMatInfo } from '../../design/material-card'
import { totalQNote } from '../../design/results/driver-note'
import { ratedPower } from '../../design/results/driver-totals'
import { updateDspRecommendation } from '../../design/results/metrics-panel'
import { updatePanelResTable } from '../../design/results/panel-resonance-table'
import { updatePortGeometryBanner } from '../../design/results/port-geometry-banner'
import { refreshCharts } from '../../design/results/response-charts'
import { closeFloatChart, floatChartOrigin } from '../../shell/dialogs/floating-chart'
import { typedNumber } from '../../shell/input/typed-number'
import { page, publish } from '../../shell/page'
import { g, show, t } from '../../shell/page-helpers'
import { renderInto } from '../../shell/render-into'
import { driverGroups } from '../groups/driver-groups'
import { combinedLayout, directionalLayout, directivityLayout, hornBands } from './chart-layouts'
import { combined, directional, directivity, SLOTS } from './chart-slot'
import { ensureXoDragListeners, ensureXoDragToggle, xoDragLinesPlugin } from './crossover-lines'
import { renderHornBom } from './horn-table'
import { type Chip, levelAt, powerBudgetChips, summaryChips } from './level-texts'
import { renderPolarPlot } from './polar-plot'
import { stored } from './stored-result'

/**
 * With nothing, lit leaves the title attribute out, so a chip without a title has no empty
 * tooltip.
 */
const chip = ({ tone, text, title }: Chip) =>
  html`<span class="chip tinted c-${tone}" title=${title ?? nothing}>${text}</span>`

/** Shows an accepted result. It leaves the group cards alone: rebuilding them would mark it stale. */
export function renderMultiwayResults(result: MultiwayResult): void {
  updatePortGeometryBanner()
  refreshCharts()
  updatePanelResTable()
  updateMatInfo()
  updateDspRecommendation()
  page.drawPredictedSpectrum?.()

  renderInto('mwSummary', summaryChips(result.metrics, driverGroups).map(chip))
  refreshMultiwayPowerBudget()
  renderInto('mwWarnings', warnings(result))
  // A band without an override writes an empty text, which removes the note of an earlier result.
  for (const [index, { unfilteredMetrics }] of result.bands.entries())
    t(`mwTuningNote${index}`, unfilteredMetrics.fbPortLengthOverride?.note ?? '')
  for (const [index, { driver }] of driverGroups.entries()) t(`mwTotalQNote${index}`, totalQNote(driver))
  renderCombinedChart(result)
  renderDirectionalChart(result)
  renderDirectivityChart(result)
  renderPolarPlot(result)
  renderHornBom(result)
}

export function clearMultiwayResults(): void {
  t('mwAmpPresetNote', '')
  for (const id of ['mwSummary', 'mwPowerBudget', 'mwWarnings', 'mwHornBom']) renderInto(id, '')
  // The slots are emptied before the cards are updated: showCard closes a floating window only
  // once it finds its chart gone.
  for (const slot of SLOTS) slot.clear()
  showCard('mwDirectionalCard', directional)
  showCard('mwDirCard', directivity)
  for (const id of ['mwPolarCard', 'mwXoDragLabel']) show(id, false)
  show('mwNoResult', true)
}

/**
 * Band warnings come first, each under its band's label, then those on alignment, which may be
 * absent. A band without a warning adds nothing.
 */
const warnings = ({ bands, alignmentWarnings }: MultiwayResult) =>
  [
    ...bands.flatMap(({ label, warning }) => (warning ? html`<b>${label}</b>: ${warning}` : [])),
    ...(alignmentWarnings ?? []),
  ].map(warning => html`<p class="warn-box banner warn">⚠ ${warning}</p>`)

function renderCombinedChart(result: MultiwayResult): void {
  // The plugin is added here and not in the layout, so the directional chart, built on the same
  // level chart, has no crossover lines.
  combined.build({ ...combinedLayout(result), plugins: [xoDragLinesPlugin] })
  // Without its canvas or the chart kit nothing is built; the notice then stays as it was and no
  // drag controls are set up.
  if (!combined.chart) return
  show('mwNoResult', false)
  ensureXoDragToggle()
  ensureXoDragListeners()
}

/** One group alone radiates alike in all directions in this model. */
function renderDirectionalChart(result: MultiwayResult): void {
  if (result.bands.length > 1) directional.build(directionalLayout(result))
  else directional.clear()
  showCard('mwDirectionalCard', directional)
}

function renderDirectivityChart(result: MultiwayResult): void {
  const horns = hornBands(result)
  if (horns.length) directivity.build(directivityLayout(horns))
  else directivity.clear()
  showCard('mwDirCard', directivity)
}

/** A card stays hidden while its chart is in the floating window, and that closes when the chart is no more. */
function showCard(id: string, { chart, canvasId }: (typeof SLOTS)[number]): void {
  // With no floating chart the left side is undefined, which equals no canvas id.
  const isFloating = floatChartOrigin?.canvasId === canvasId
  if (isFloating && !chart) closeFloatChart()
  show(id, Boolean(chart) && !isFloating)
}

/**
 * Can also run by itself, without a new render, since it reads the three wishes and the groups
 * afresh each time. Outside multiway mode, or with no stored result, it empties the place.
 */
function refreshMultiwayPowerBudget(): void {
  const metrics = isMultiWayActive() ? stored.result?.metrics : undefined
  const wish = {
    target: typedNumber(g('mwTargetSPL')),
    margin: typedNumber(g('mwTargetMarginDB')),
    watts: typedNumber(g('mwAmpPowerW')),
  }
  renderInto('mwPowerBudget', metrics ? powerBudgetChips(metrics, driverGroups, wish).map(chip) : '')
}

/**
 * Plain scaling by rated power, without the simulated limits: 100 dB at 1 W and 1100 W give 130.4
 * dB. With a total of 0 W the level is returned unchanged.
 */
function computeMultiwayMaxSPLAtPe(combinedPeakSPL_1W: number): { totalPe: number; maxSPLatPe: number } {
  const totalPe = ratedPower(driverGroups)
  return { totalPe, maxSPLatPe: levelAt(combinedPeakSPL_1W, totalPe) }
}

const published = publish({
  renderMultiwayResults,
  renderDirectionalChart,
  renderDirectivityChart,
  refreshMultiwayPowerBudget,
  computeMultiwayMaxSPLAtPe,
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

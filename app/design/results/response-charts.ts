/*
 * Draws the result's curves over frequency in six charts: five responses and the level at 1 W and
 * at rated power. `initCharts` loads the charting library on demand, builds the charts empty and
 * ends with a repaint; until then a refresh only shows or hides the cards. `refreshCharts` then
 * paints either the single driver's curves or one per driver group. Both modes share the same
 * charts, so `perBand` remembers which of them hold group curves and need their own series back.
 */
import type { Chart, TooltipItem } from 'chart.js'
import { groupColor, MW_GROUP_COLORS } from '../../../contract/driver-group'
import type { MultiwayResult } from '../../../contract/multiway-result'
import type { PanelResonance, SimResult } from '../../../contract/simulation'
import type { Point } from '../../../core/geometry/outline'
import {
  configuration,
  exact,
  type FrequencyChart,
  fitToBox,
  type Series,
} from '../../display/frequency-chart'
import { page, publish } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { noteFailedLoad } from '../../shell/server/design-server'
import { isMultiWayActive, isTicked, numberIn } from '../form-values'
import { simData } from '../simulation'
import { curve, powerGain } from './response-series'

interface ResponseChart {
  canvas: string
  /** Limits of the value axis */
  axis: [min: number, max: number]
  /**
   * Six hex digits, because `responseSeries` appends two more for the opacity of the fill.
   */
  color: string
  unit: string
  /** Check box that shows the chart */
  box: string
  /**
   * Names the array to read both in a single-driver result and in a band of a multi-way result.
   */
  curve: 'spl' | 'phase' | 'impedance' | 'groupDelay' | 'excursion'
}

const RESPONSES = {
  spl: { canvas: 'cSPL', axis: [50, 120], color: '#00d4ff', unit: 'dBSPL', box: 'showSPL', curve: 'spl' },
  phase: {
    canvas: 'cPhase',
    axis: [-200, 200],
    color: '#b36bff',
    unit: '°',
    box: 'showPhase',
    curve: 'phase',
  },
  imp: { canvas: 'cImp', axis: [0, 80], color: '#00e676', unit: 'Ω', box: 'showImp', curve: 'impedance' },
  gd: { canvas: 'cGD', axis: [0, 200], color: '#ffab40', unit: 'ms', box: 'showGD', curve: 'groupDelay' },
  xmax: { canvas: 'cXmax', axis: [0, 30], color: '#ff5252', unit: 'mm', box: 'showXmax', curve: 'excursion' },
} satisfies Record<string, ResponseChart>

type ResponseKey = keyof typeof RESPONSES
/**
 * `Object.entries` types its keys as plain strings; the cast restores the keys of the table.
 */
const RESPONSE_LIST = Object.entries(RESPONSES) as [ResponseKey, ResponseChart][]

/** A key stays absent when its canvas is missing. */
export const charts: Partial<Record<ResponseKey | 'power', FrequencyChart>> = {}

/**
 * `0d` is 13 of 255, a fill of about 5% opacity.
 */
const responseSeries = ({ color }: ResponseChart): Series[] => [
  { data: [], borderColor: color, borderWidth: 1.8, backgroundColor: `${color}0d`, fill: 'origin' },
]
/**
 * `showSingleDriver` takes the two series by position, so 1 W has to stay first.
 */
const powerSeries = (): Series[] => [
  { label: '1W', data: [], borderColor: '#00d4ff', borderWidth: 1.8 },
  { label: 'Max', data: [], borderColor: '#ff5252', borderWidth: 1.5, borderDash: [4, 2] },
]

/** Charts that hold one curve per driver group at the moment. */
const perBand = new Set<FrequencyChart>()

/** The design server was away when the charting library was asked for. The next result asks again. */
let isKitMissing = false

/** Builds the six charts once, empty, and fills them if a result has been faster than the charting library. */
export async function initCharts(): Promise<void> {
  // Cleared before the wait, so that a refresh during the load doesn't start another one.
  isKitMissing = false
  const kit = await import('../../display/chart-kit').catch(() => undefined)
  isKitMissing = !kit
  if (!kit) return noteFailedLoad(initCharts)
  // Stands after the wait to catch calls that overlapped. The power chart is built last, so once
  // it exists the others have had their turn, and Chart.js refuses a second chart on a canvas in
  // use.
  if (charts.power) return
  const build = (canvasId: string, options: Parameters<typeof configuration>[0]) => {
    const canvas = document.getElementById(canvasId)
    if (!(canvas instanceof HTMLCanvasElement)) return undefined
    const chart = new kit.Chart(canvas, configuration(options))
    fitToBox(chart)
    return chart
  }
  for (const [key, response] of RESPONSE_LIST) {
    const [min, max] = response.axis
    charts[key] = build(response.canvas, {
      min,
      max,
      series: responseSeries(response),
      legend: false,
      tooltip: item => `${response.unit}: ${oneDecimal(item)}`,
    })
  }
  charts.power = build('cPower', {
    min: 50,
    max: 130,
    series: powerSeries(),
    legend: true,
    tooltip: item => `${item.dataset.label}: ${oneDecimal(item)}`,
  })
  refreshCharts()
}

const oneDecimal = (item: TooltipItem<'line'>) => item.parsed.y?.toFixed(1)

/** Repaints every chart from the current result: of the driver groups while multi-way mode is on. */
export function refreshCharts(): void {
  // Not awaited: this refresh goes on without the charts, and `initCharts` repaints once they are
  // built.
  if (isKitMissing) initCharts()
  if (isMultiWayActive()) refreshChartsMultiway()
  else if (simData) showSingleDriver(simData)
}

/**
 * Goes by the canvas and not by the chart, so cards follow their check boxes even before the
 * library has loaded.
 */
function setChartCardVisible(canvasId: string, visible: boolean): void {
  const card = document.getElementById(canvasId)?.closest<HTMLElement>('.card')
  if (card) card.hidden = !visible
}

function showSingleDriver(result: SimResult): void {
  for (const [key, response] of RESPONSE_LIST) {
    const shown = isTicked(response.box)
    setChartCardVisible(response.canvas, shown)
    const chart = charts[key]
    if (!chart) continue
    // Comes before the check for hidden charts, so that those drop their group curves as well.
    backToSingleDriver(chart, responseSeries(response), false)
    if (!shown) continue
    chart.data.datasets[0].data = curve(result.frequencies, result[response.curve])
    // Has to precede the update, which draws curve and markers together, without animation.
    if (key === 'spl') showPanelResonances(chart, result)
    chart.update('none')
  }
  const { power } = charts
  if (!power) return
  backToSingleDriver(power, powerSeries(), true)
  const [atOneWatt, atFullPower] = power.data.datasets
  atOneWatt.data = curve(result.frequencies, result.spl)
  // With `Pe` at 100 the gain is 10·log10(100) = 20 dB, so 85 dB at 1 W is drawn at 105 dB.
  atFullPower.data = curve(result.frequencies, result.spl, powerGain(numberIn(g, 'Pe')))
  power.update('none')
}

function backToSingleDriver(chart: FrequencyChart, series: Series[], legend: boolean): void {
  // `delete` is true only for a chart that held group curves. Any other keeps its datasets, and
  // with them the resonance markers.
  if (perBand.delete(chart)) lay(chart, series, legend)
}

/**
 * Changes the data only; the caller has to update the chart.
 */
function lay(chart: FrequencyChart, series: Series[], legend: boolean): void {
  chart.data.datasets = series.map(exact)
  if (chart.options.plugins?.legend) chart.options.plugins.legend.display = legend
}

function showPanelResonances(chart: FrequencyChart, { panelResonances, metrics }: SimResult): void {
  if (isTicked('showPanelRes') && panelResonances) {
    // Unticked or without resonances, the marker dataset is emptied but stays in place for the
    // next time.
    addPanelResAnnotations(chart, panelResonances, metrics.maxSPL_1W)
  } else if (chart.data.datasets[1]) chart.data.datasets[1].data = []
}

/** Marks panel resonances at the height `refSPL` in dB. */
function addPanelResAnnotations(
  chart: Chart<'line', Point[]>,
  resonances: PanelResonance[],
  refSPL?: number,
): void {
  const { datasets } = chart.data
  // Index 0 is the response curve and index 1 is kept for the markers. They are created on first
  // use, and again after `lay` has replaced the datasets.
  datasets[1] ??= {
    label: 'Panel Res',
    data: [],
    showLine: false,
    pointStyle: 'triangle',
    pointRadius: 6,
    pointHoverRadius: 6,
    borderColor: 'rgba(255,171,64,.6)',
    backgroundColor: 'rgba(255,171,64,.6)',
    borderWidth: 1,
  }
  // A missing or zero level puts the markers at 90 dB: a panel at 150 Hz becomes the point (150,
  // 90).
  datasets[1].data = resonances.map(({ freq }) => ({ x: freq, y: refSPL || 90 }))
}

const NO_BANDS: BandCurves = { bands: [], frequencies: [] }

/** One curve per driver group in every chart; without a result none, for another design's would pass for theirs. */
function refreshChartsMultiway(): void {
  const result = page.multiwayData ?? NO_BANDS
  for (const [key, response] of RESPONSE_LIST) {
    const shown = isTicked(response.box)
    setChartCardVisible(response.canvas, shown)
    if (shown) showBands(charts[key], result, band => ({ label: band.label, values: band[response.curve] }))
  }
  showBands(charts.power, result, (band, i) => {
    // Band and driver group are matched by index, so both lists must have the same order. A
    // missing or zero `Pe` counts as 1 W, which raises nothing.
    const watts = page.driverGroups?.[i]?.driver?.Pe || 1
    return { label: `${band.label} (${watts}W)`, values: band.spl, raise: powerGain(watts) }
  })
}

type BandCurves = Pick<MultiwayResult, 'bands' | 'frequencies'>
/**
 * Without `values` the group keeps its legend entry but has no points; without `raise` the values
 * are drawn as they are.
 */
type BandCurve = { label: string; values?: number[]; raise?: number }

function showBands(
  chart: FrequencyChart | undefined,
  { bands, frequencies }: BandCurves,
  read: (band: MultiwayResult['bands'][number], index: number) => BandCurve,
): void {
  if (!chart) return
  const series = bands.map((band, i): Series => {
    const { label, values, raise } = read(band, i)
    return { label, data: curve(frequencies, values, raise), borderColor: groupColor(i), borderWidth: 1.6 }
  })
  lay(chart, series, true)
  // Needed even with no bands: `lay` has then left no dataset at all, and the single-driver view,
  // which writes into the first one, must know to lay its own again.
  perBand.add(chart)
  chart.update('none')
}

const published = publish({
  charts,
  MW_GROUP_COLORS,
  initCharts,
  refreshCharts,
  refreshChartsMultiway,
  setChartCardVisible,
  addPanelResAnnotations,
})
/**
 * Adds the published members to the type of the shared page, so that other modules can use them
 * with their types.
 */
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

// The three charts of the analysis card. Each computes its rows once; zooming and panning only draw them again.
import { isEnglish } from '../../shell/i18n/tr'
import { messageOf } from '../../shell/message-of'
import { g, t } from '../../shell/page-helpers'
import { computeImpulseResponse } from '../analysis/impulse-response'
import { smoothFractionalOctave } from '../analysis/smoothing'
import { computeTransferFunction } from '../analysis/transfer-function'
import { type MeasuredPoint, pointsOf } from '../files/dataset'
import { measurements } from '../files/dataset-list'
import { clearChart, drawLineChart } from './line-chart'
import { attachPanZoom } from './pan-zoom'
import { wholeRange } from './viewport'

/**
 * The cast doesn't check that the canvas exists: both must be in the page before a chart is
 * rendered or cleared.
 */
const magnitudeCanvas = () => document.getElementById('measChartMag') as HTMLCanvasElement
const phaseCanvas = () => document.getElementById('measChartPhase') as HTMLCanvasElement

/**
 * Only a message that begins with ⚠ gets the warning look. An ℹ or ✓ note, or the empty string,
 * takes it away again, so the first character of a message matters.
 */
function say(message: string): void {
  t('measChartError', message)
  document.getElementById('measChartError')?.classList.toggle('warn', message.startsWith('⚠'))
}

/** Blank, and no wheel step brings back what they showed. */
export function clearCharts(): void {
  for (const canvas of [magnitudeCanvas(), phaseCanvas()]) {
    // The last render's redraw still holds its rows in a closure, so it has to be replaced by one
    // that does nothing. No viewport is passed, so the zoom itself stays.
    attachPanZoom(canvas, () => {})
    clearChart(canvas)
  }
}

interface Chartable {
  type: string
  label: string
  data: MeasuredPoint[]
}

/**
 * Charts the datasets with these ids, if all are in the list. One that a project file left incomplete blanks the
 * charts; when the arithmetic refuses, they keep what they showed.
 */
function withDatasets(ids: string[], chart: (...datasets: Chartable[]) => void): void {
  // The result follows the order of the ids, which the callbacks rely on when they take their
  // datasets by position. A stored dataset without an id answers to the empty id.
  const stored = ids.map(id => measurements.find(dataset => (dataset.id ?? '') === id))
  // An unknown id leaves both the charts and the message as they are.
  if (!stored.every(dataset => dataset !== undefined)) return
  // An incomplete dataset maps to nothing, so the shorter list gives it away below. Points at 0 Hz
  // or less go first, because a logarithmic axis can't place them and its ratio xMax / xMin needs
  // a positive start.
  const complete = stored.flatMap(({ type, label, data, reference }) => {
    const points = pointsOf(data).filter(point => point.frequencyHz > 0)
    return type && label && reference && points.length > 0 ? { type, label, data: points } : []
  })
  if (complete.length < ids.length) {
    clearCharts()
    say(
      isEnglish()
        ? 'ℹ This dataset is incomplete — there is nothing to draw.'
        : 'ℹ Dataset ini tidak lengkap — tidak ada yang bisa digambar.',
    )
    return
  }
  // Cleared before the chart is made, not after it, because the callbacks leave notes of their own
  // here.
  say('')
  try {
    chart(...complete)
  } catch (error) {
    say(`⚠ ${messageOf(error)}`)
  }
}

interface ResponseLook {
  color: string
  label: string
  yLabel: string
  phaseLabel: string
}

/** Magnitude above phase, on one viewport, with the chosen smoothing. False when there is no phase to show. */
function showResponse(points: MeasuredPoint[], { color, label, yLabel, phaseLabel }: ResponseLook): boolean {
  // Smoothing is part of the rows, not of the drawing, so a new choice takes effect with the next
  // render.
  const rows = smoothFractionalOctave(points, Number(g('measSmoothing')))
  const x = rows.map(row => row.frequencyHz)
  const magnitude = { x, y: rows.map(row => row.value), color, label }
  const phase = { x, y: rows.map(row => row.phaseDeg), color: '#fcc419', label: phaseLabel }
  // The ends come from the first and last row, so the rows must be in ascending order of
  // frequency.
  const axis = { logX: true, xLabel: 'Hz', xMin: x[0], xMax: x[x.length - 1] }
  // One measured phase is enough to show the lower chart; rows without one are gaps in its curve.
  const hasPhase = phase.y.some(degrees => degrees !== null)
  const redraw = () => {
    drawLineChart(magnitudeCanvas(), [magnitude], { ...axis, yLabel })
    if (hasPhase) drawLineChart(phaseCanvas(), [phase], { ...axis, yLabel: 'deg' })
  }
  // Set before anything is drawn, so that a canvas that comes back has its layout when it is
  // measured.
  phaseCanvas().hidden = !hasPhase
  // Both canvases must get this same object: pan-zoom changes it in place, so a wheel step on
  // either moves both. A fresh one for each render also resets the zoom.
  const viewport = wholeRange()
  attachPanZoom(magnitudeCanvas(), redraw, viewport)
  attachPanZoom(phaseCanvas(), redraw, viewport)
  redraw()
  return hasPhase
}

export function renderMagnitudePhase(datasetId: string): void {
  withDatasets([datasetId], ({ type, label, data }) => {
    const yLabel = type === 'impedance' ? 'Ω' : 'dB SPL'
    showResponse(data, { color: '#4dabf7', label, yLabel, phaseLabel: 'Phase' })
  })
}

export function renderTransferFunction(idA: string, idB: string): void {
  withDatasets([idA, idB], (A, B) => {
    // Renaming the magnitude to `value` gives the rows the shape of measured points, so they take
    // the same path as a dataset.
    const points = computeTransferFunction(A, B).map(({ frequencyHz, magnitudeDb, phaseDeg }) => ({
      frequencyHz,
      value: magnitudeDb,
      phaseDeg,
    }))
    const label = `${B.label} / ${A.label}`
    const yLabel = A.type === 'impedance' ? 'Ω' : 'dB'
    const hasPhase = showResponse(points, { color: '#51cf66', label, yLabel, phaseLabel: 'Phase Δ' })
    // Must follow the drawing, since only showResponse can tell whether a phase is left to show.
    if (!hasPhase)
      say('ℹ Salah satu/kedua dataset tidak punya data phase — hanya magnitude (dB) yang dihitung.')
  })
}

export function renderImpulseResponse(datasetId: string): void {
  withDatasets([datasetId], dataset => {
    phaseCanvas().hidden = true
    const { timeMs, amplitude, fs, usedMinimumPhase } = computeImpulseResponse(dataset, { nBins: 1024 })
    say(
      usedMinimumPhase
        ? 'ℹ Dataset ini tidak punya data phase — impulse response dihitung dengan asumsi minimum-phase (pendekatan standar, bukan phase hasil ukur sebenarnya).'
        : `✓ Dihitung dari phase hasil ukur. Sample rate efektif: ${Math.round(fs)} Hz.`,
    )
    const series = { x: timeMs, y: amplitude, color: '#be4bdb', label: `${dataset.label} (IR)` }
    const axes = { logX: false, xLabel: 'ms', yLabel: 'amplitude', xMin: 0, xMax: timeMs[timeMs.length - 1] }
    const redraw = () => drawLineChart(magnitudeCanvas(), [series], axes)
    // Without a viewport argument the canvas keeps the window it had, as shares of the new time
    // axis.
    attachPanZoom(magnitudeCanvas(), redraw)
    redraw()
  })
}

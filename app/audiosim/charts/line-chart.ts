/*
 * Draws a line chart on a canvas, limited to the window that pan-zoom holds for it. drawLineChart
 * turns that window into an x range, fits the y range to the values inside it, and hands
 * keepPainted a painter that lays out the plot box and draws grid, curves, titles and legend in
 * turn. The ranges are fixed when drawLineChart is called, so a changed viewport shows only after
 * another call. The helpers share one pen, and its font carries over from one to the next.
 */
import { clamp, rounded } from '../../../core/numbers'
import { between } from '../../../core/signal/interpolation'
import { DECADE_LINES, drawFrequencyGrid, xOfFrequency } from '../../display/frequency-axis'
import { keepPainted } from '../../display/keep-painted'
import { fitCanvasToDisplay, isLaidOut, rule, type Surface } from '../../display/surface'
import { FIGURES_FACE, fitting, setFont } from '../../display/text/faces'
import { thinnedRuns } from '../../display/thinned-curve'
import { cssVar } from '../../shell/css-var'
import { chartGridColor } from '../../shell/theme'
import { type Curve, type Range, valueRange, visibleRange, type XAxis } from './chart-ranges'
import { viewportOf } from './pan-zoom'

interface Series extends Curve {
  color: string
  label: string
}

interface ChartOptions extends XAxis {
  xLabel: string
  yLabel: string
}

/** The box that holds the curves, in CSS pixels, and what it shows. */
interface Plot extends Surface {
  left: number
  right: number
  top: number
  bottom: number
  logX: boolean
  xRange: Range
  yRange: Range
}

const TEXT_PX = 10
const FIFTHS = [0, 0.2, 0.4, 0.6, 0.8, 1]
/** Of the margin at the left, so much belongs to the y title. */
const TITLE_ROOM = 13

const frequencyAxis = ({ xRange: [fromHz, toHz], left, right }: Plot) => ({ fromHz, toHz, left, right })
/**
 * Share 0 is the start of the range and 1 its end: 120 in [20, 220] gives 0.5. The range must have
 * a width. For y the headroom sees to that, for x the check in drawLineChart.
 */
const shareOf = (value: number, [from, to]: Range) => (value - from) / (to - from)
/**
 * From a million on, the plain figure would be too wide for the margin: 1,500,000 becomes
 * "1.5e+6".
 */
const tickText = (value: number) =>
  Math.abs(value) < 1e6 ? rounded(value, 1).toFixed(1) : value.toExponential(1)

/** Draws the part of the series that the canvas's viewport shows. */
export function drawLineChart(
  canvas: HTMLCanvasElement,
  series: readonly Series[],
  options: ChartOptions,
): void {
  const xRange = visibleRange(options, viewportOf(canvas))
  const yRange = valueRange(series, xRange)
  keepPainted(canvas, () => {
    if (!isLaidOut(canvas)) return
    const surface = fitCanvasToDisplay(canvas)
    const { pen, width, height } = surface
    // The left margin holds the y title and the tick numbers, the lower one a row of tick labels
    // with the x title beneath it, and the upper one the legend.
    const box = { left: 48, right: width - 12, top: 14, bottom: height - 26 }
    const plot: Plot = { ...surface, ...box, logX: options.logX, xRange, yRange }
    pen.fillStyle = cssVar('--bg1')
    pen.fillRect(0, 0, width, height)
    setFont(pen, TEXT_PX, 400, FIGURES_FACE)
    drawValueGrid(plot)
    // A dataset with a single frequency has an x range of no width, which would mean dividing by
    // zero. Value grid, titles and legend still appear.
    if (xRange[1] > xRange[0]) {
      drawXGrid(plot)
      for (const one of series) drawCurve(plot, one)
    }
    // Back from the figures face of the tick labels; drawLegend also measures its texts in this
    // font.
    setFont(pen, TEXT_PX)
    drawTitles(plot, options)
    drawLegend(plot, series)
  })
}

export function clearChart(canvas: HTMLCanvasElement): void {
  keepPainted(canvas, () => fitCanvasToDisplay(canvas))
}

function drawValueGrid(plot: Plot): void {
  const { pen, left, right, top, bottom, yRange } = plot
  pen.textAlign = 'right'
  for (const share of FIFTHS) {
    // Canvas y grows downwards, so share 0 must be the bottom edge.
    const y = between(bottom, top, share)
    pen.fillStyle = chartGridColor()
    rule(plot, left, y, right - left)
    pen.fillStyle = cssVar('--t2')
    // The last argument is the greatest width, 48 − 3 − 13 = 32 px. A longer number is squeezed
    // rather than run into the y title.
    pen.fillText(tickText(between(...yRange, share)), left - 3, y + 3, left - 3 - TITLE_ROOM)
  }
}

function drawXGrid(plot: Plot): void {
  const { pen, left, right, top, bottom, xRange } = plot
  const grid = { top, bottom, labelY: bottom + 13, lineColour: chartGridColor(), labelColour: cssVar('--t2') }
  if (plot.logX) {
    drawFrequencyGrid(plot, frequencyAxis(plot), { ...grid, lines: DECADE_LINES })
    return
  }
  pen.textAlign = 'center'
  for (const share of FIFTHS) {
    const x = between(left, right, share)
    const text = tickText(between(...xRange, share))
    pen.fillStyle = grid.lineColour
    rule(plot, x, top, bottom - top, true)
    pen.fillStyle = grid.labelColour
    // The last label is centred on the right edge of the plot, only 12 px from that of the canvas.
    // One 40 px wide moves left to end 1 px inside the canvas.
    pen.fillText(text, Math.min(x, plot.width - pen.measureText(text).width / 2 - 1), grid.labelY)
  }
}

function drawCurve(plot: Plot, series: Series): void {
  const { pen, left, right, top, bottom, ratio, xRange, yRange } = plot
  const axis = frequencyAxis(plot)
  const xOf = (x: number) => (plot.logX ? xOfFrequency(axis, x) : between(left, right, shareOf(x, xRange)))
  // All that lies beyond an edge counts as one column.
  const columnOf = (x: number) => Math.floor(clamp(xOf(x), left - 2, right + 2) * ratio)
  // The clip holds until restore; without that pair it would cut off the titles and the legend,
  // which lie outside the box.
  pen.save()
  pen.beginPath()
  pen.rect(left, top, right - left, bottom - top)
  pen.clip()
  pen.strokeStyle = series.color
  pen.lineWidth = 1.5
  pen.lineJoin = 'bevel'
  // Each run has a path of its own, so the gap between two runs stays open. The first lineTo of an
  // empty path only sets its start.
  for (const run of thinnedRuns(series.x, series.y, columnOf)) {
    pen.beginPath()
    for (const i of run) pen.lineTo(xOf(series.x[i]), between(bottom, top, shareOf(series.y[i]!, yRange)))
    pen.stroke()
  }
  pen.restore()
}

function drawTitles({ pen, left, right, top, bottom, height }: Plot, { xLabel, yLabel }: ChartOptions): void {
  pen.fillStyle = cssVar('--t2')
  pen.textAlign = 'center'
  pen.fillText(xLabel, (left + right) / 2, height - 2)
  pen.save()
  // The origin moves to the middle of the left margin first, so that the quarter turn leaves the
  // title centred there, reading upwards.
  pen.translate(TITLE_ROOM - 4, (top + bottom) / 2)
  pen.rotate(-Math.PI / 2)
  pen.fillText(yLabel, 0, 0)
  pen.restore()
}

/** In a row above the plot's right end: inside it, it would lie on the peaks. */
function drawLegend({ pen, left, right, top }: Plot, series: readonly Series[]): void {
  const [swatch, gap] = [13, 10]
  pen.textAlign = 'left'
  // Starts one gap too far right because each entry subtracts a gap after its text. The last text
  // thus ends exactly at the plot's edge.
  let x = right + gap
  // Entries are placed from right to left, so the list is reversed to read in its own order.
  for (const { label, color } of series.toReversed()) {
    // Each entry gets an equal part of the plot's width: two in 540 px have 270 − 23 = 247 px each
    // for their text.
    const text = fitting(label, pen, (right - left) / series.length - swatch - gap)
    x -= swatch + pen.measureText(text).width + gap
    pen.fillStyle = color
    pen.fillRect(x, top - 12, 9, 9)
    pen.fillStyle = cssVar('--t1')
    pen.fillText(text, x + swatch, top - 4)
  }
}

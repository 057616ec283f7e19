// What all graphs of the workspace are made of. Positions are in CSS pixels.
import { clamp } from '../../../core/numbers'
import {
  drawFrequencyLines,
  type FrequencyAxis,
  OCTAVE_LINES,
  writeFrequencyLabels,
  xOfFrequency,
} from '../../display/frequency-axis'
import { fitCanvasToDisplay, isLaidOut, rule, type Surface } from '../../display/surface'
import { FIGURES_FACE, setFont, TEXT_FACE } from '../../display/text/faces'
import { wrapped, writeClear } from '../../display/text/lettering'
import { thinnedRuns } from '../../display/thinned-curve'
import { fontScale } from '../../shell/theme'
import { chartInk } from './ink'

export interface Graph extends Surface {
  /** Of its canvas. */
  id: string
}

/** A cleared canvas; null while it isn't displayed. */
export function setupCanvas(id: string): Graph | null {
  const canvas = document.getElementById(id)
  return canvas instanceof HTMLCanvasElement && isLaidOut(canvas)
    ? { id, ...fitCanvasToDisplay(canvas) }
    : null
}

/** Between the level labels on the left and a margin on the right. */
export const plotSpan = (width: number) => ({ left: 40, right: width - 20 })

export const frequencyAxis = (width: number, toHz = 20_000): FrequencyAxis => ({
  fromHz: 20,
  toHz,
  ...plotSpan(width),
})

/** A linear axis upwards: `max` lies at `top` and `min` at `bottom`. */
export interface Scale {
  min: number
  max: number
  top: number
  bottom: number
}

export const yOf = ({ min, max, top, bottom }: Scale, value: number) =>
  top + ((max - value) / (max - min)) * (bottom - top)

/** A value beyond the scale lies on its edge. */
export const yWithin = (scale: Scale, value: number) => yOf(scale, clamp(value, scale.min, scale.max))

export const valueAtY = ({ min, max, top, bottom }: Scale, y: number) =>
  max - ((y - top) / (bottom - top)) * (max - min)

/** What is left of a range under a zoom factor. Nothing shows more than its own range. */
export const zoomed = (range: number, factor = 1) => range / Math.max(1, factor)

/** `from`, `from + step`, … up to `to`. */
export const steps = (from: number, to: number, step: number) =>
  Array.from({ length: Math.floor((to - from) / step + 1e-9) + 1 }, (_, i) => from + i * step)

interface Lettering {
  colour?: string
  size?: number
  align?: CanvasTextAlign
  /** Figures are the default; true sets words. */
  isProse?: boolean
  /** For a text inside the plot: the lines drawn so far end before it. */
  isClear?: boolean
}

export function write({ pen }: Graph, text: string, x: number, y: number, lettering: Lettering = {}): void {
  const { colour = chartInk(0.55), size = 9, align = 'left', isProse, isClear } = lettering
  setFont(pen, size, 400, isProse ? TEXT_FACE : FIGURES_FACE)
  pen.fillStyle = colour
  pen.textAlign = align
  if (isClear) writeClear(pen, text, x, y)
  else pen.fillText(text, x, y)
}

/** Of small texts below each other. */
export const lineHeight = () => 13 * fontScale()

/** The name of a row, inside the plot and clear of the level labels. */
export function writeTitle(graph: Graph, text: string, rowTop: number): void {
  const left = plotSpan(graph.width).left + 6
  setFont(graph.pen, 9, 400, FIGURES_FACE)
  for (const [i, line] of wrapped(graph.pen, text, graph.width - left - 4).entries())
    write(graph, line, left, rowTop + 22 + i * lineHeight(), { isClear: true })
}

/** Why there is nothing to see. */
export function writeHint(graph: Graph, text: string, y: number): void {
  write(graph, text, graph.width / 2, y, {
    colour: chartInk(0.5),
    size: 12,
    align: 'center',
    isProse: true,
    isClear: true,
  })
}

export function drawOctaveLines(graph: Graph, axis: FrequencyAxis, top: number, bottom: number): void {
  drawFrequencyLines(graph, axis, { lines: OCTAVE_LINES, top, bottom, lineColour: chartInk(0.1) })
}

/** Along the lower edge, which curves reach too: so they are written after those. */
export function writeOctaveLabels(
  graph: Graph,
  axis: FrequencyAxis,
  labels: { labelY?: number; label?(hertz: number): string } = {},
): void {
  const { pen, height } = graph
  setFont(pen, 9, 400, FIGURES_FACE)
  pen.fillStyle = chartInk(0.55)
  const row = { lines: OCTAVE_LINES, labelY: height - 4, ...labels }
  writeFrequencyLabels(graph, axis, row, (text, x, y) => writeClear(pen, text, x, y))
}

/** "+6", "0", "-12.7" */
export function levelLabel(value: number): string {
  const shown = Number(value.toFixed(1))
  return shown > 0 ? `+${shown}` : `${shown}`
}

export const degreeLabel = (degrees: number) => `${levelLabel(degrees)}°`

/** The baseline of a line's label: beside the line, yet inside the canvas. */
export const labelBaseline = (graph: Graph, y: number) => clamp(y + 3, 10, graph.height - 3)

/** A line across the plot at each value that the scale holds, with its label at the left edge. */
export function drawLevelGrid(
  graph: Graph,
  { left, right }: { left: number; right: number },
  scale: Scale,
  values: readonly number[],
  label: (value: number) => string = levelLabel,
): void {
  const [lineColour, colour] = [chartInk(0.1), chartInk(0.55)]
  for (const value of values) {
    if (value < scale.min - 1e-9 || value > scale.max + 1e-9) continue
    const y = yOf(scale, value)
    graph.pen.fillStyle = lineColour
    rule(graph, left, y, right - left)
    write(graph, label(value), 2, labelBaseline(graph, y), { colour })
  }
}

export interface Stroke {
  colour: string
  width: number
  isDashed?: boolean
}

/** A line through `count` points. It is lifted over a point whose `y` is NaN. */
export function strokeLine(
  { pen }: Graph,
  count: number,
  x: (index: number) => number,
  y: (index: number) => number,
  { colour, width, isDashed }: Stroke,
): void {
  pen.strokeStyle = colour
  pen.lineWidth = width
  pen.lineJoin = 'bevel'
  pen.setLineDash(isDashed ? [3, 3] : [])
  pen.beginPath()
  const xs = new Float64Array(count).map((_, i) => x(i))
  const ys = new Float64Array(count).map((_, i) => y(i))
  for (const run of thinnedRuns(xs, ys, x => Math.floor(2 * x))) {
    pen.moveTo(xs[run[0]], ys[run[0]])
    for (const i of run) pen.lineTo(xs[i], ys[i])
  }
  pen.stroke()
  pen.setLineDash([])
}

/** The same through those of the frequencies that lie on the axis. */
export function strokeCurve(
  graph: Graph,
  axis: FrequencyAxis,
  freqs: ArrayLike<number>,
  y: (index: number) => number,
  stroke: Stroke,
): void {
  const yOnAxis = (i: number) => (freqs[i] >= axis.fromHz && freqs[i] <= axis.toHz ? y(i) : Number.NaN)
  strokeLine(graph, freqs.length, i => xOfFrequency(axis, freqs[i]), yOnAxis, stroke)
}

/** Stands in for a curve that has no data yet. */
export function strokeRestingLine(graph: Graph, y: number, colour: string): void {
  const { left, right } = plotSpan(graph.width)
  strokeLine(
    graph,
    2,
    i => (i ? right : left),
    () => y,
    { colour, width: 1, isDashed: true },
  )
}

/** A faint grid and a message, so that a graph without data doesn't look broken. */
export function drawEmptyCanvasState(graph: Graph, message: string): void {
  const { pen, width, height } = graph
  pen.fillStyle = chartInk(0.07)
  for (let i = 1; i < 10; i++) rule(graph, (i * width) / 10, 0, height, true)
  for (let i = 1; i < 6; i++) rule(graph, 0, (i * height) / 6, width)
  writeHint(graph, message, height / 2)
}

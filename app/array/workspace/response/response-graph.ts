import { clamp } from '../../../../core/numbers'
import { frequencyAtX, xOfFrequency } from '../../../display/frequency-axis'
import type { ArrayTrace } from '../../model/array-project'
import { RF } from '../../model/prediction/response-curve'

/** Levels in dB SPL at the frequencies of `RF`; −Infinity where nothing sounds. */
type Curve = readonly number[]

/** A stored trace as the plot shows it, its offset included. */
export interface DrawnTrace {
  label: string
  color: string
  curve: Curve
}

/** What the response plot shows. Lengths are CSS pixels, levels dB SPL. */
export interface ResponseGraph {
  w: number
  h: number
  /** The levels at the upper and the lower edge. */
  top: number
  bot: number
  /** The edges of the plot within its canvas. */
  L: number
  R: number
  T: number
  B: number
  coh: Curve
  pw: Curve
  visTraces: readonly DrawnTrace[]
}

const SPAN_DB = 48
export const STEP_DB = 6

/** A plot this narrow has no room for its legend beside the title, px. It gets a row, or it would hide the curve. */
const NARROW = 420
export const hasLegendRow = ({ w }: { w: number }) => w < NARROW

export function responseGraph(
  { w, h }: { w: number; h: number },
  coh: Curve,
  pw: Curve,
  visTraces: readonly DrawnTrace[],
): ResponseGraph {
  const levels = [coh, pw, ...visTraces.map(({ curve }) => curve)].flat().filter(Number.isFinite)
  const top = Math.ceil(Math.max(0, ...levels) / STEP_DB) * STEP_DB
  const T = hasLegendRow({ w }) ? 40 : 22
  return { w, h, top, bot: top - SPAN_DB, L: 40, R: w - 12, T, B: h - 22, coh, pw, visTraces }
}

/** JSON has no infinity: a point at which nothing sounded is stored as null. */
export const drawnTrace = ({ label, color, curve, offset }: ArrayTrace): DrawnTrace => ({
  label,
  color,
  curve: RF.map((_, i) => (Number.isFinite(curve[i]) ? curve[i] + offset : -Infinity)),
})

export const axisOf = ({ L, R }: ResponseGraph) => ({ fromHz: 20, toHz: 20_000, left: L, right: R })

export const xOf = (graph: ResponseGraph, frequency: number) => xOfFrequency(axisOf(graph), frequency)

export const frequencyAt = (graph: ResponseGraph, x: number) => frequencyAtX(axisOf(graph), x)

/** Levels outside the scale lie on its edge. */
export const yOf = ({ T, B, top, bot }: ResponseGraph, level: number) =>
  T + ((top - clamp(level, bot, top)) / (top - bot)) * (B - T)

/** A curve's level between its points, linear over log frequency and constant beyond its ends; NaN without points. */
export function responseAtFrequency(values: Curve | undefined, frequency: number): number {
  if (!values?.length) return Number.NaN
  const next = RF.findIndex(f => f >= frequency)
  if (next < 0) return values[RF.length - 1]
  if (next === 0 || RF[next] === frequency) return values[next]
  const [before, after] = [values[next - 1], values[next]]
  // Infinity minus infinity is no number.
  if (before === -Infinity) return before
  return before + ((after - before) * Math.log(frequency / RF[next - 1])) / Math.log(RF[next] / RF[next - 1])
}

// The geometry that the three graphs share, in the units of their drawings.
import { clamp, toTenth } from '../../../core/numbers'
import { type FrequencyAxis, frequencyAtX, xOfFrequency } from '../../display/frequency-axis'

export interface Plot extends FrequencyAxis {
  top: number
  bottom: number
  topDb: number
  bottomDb: number
}

/** The device's rate, and so that of every filter that is drawn. */
export const SIM_SAMPLE_RATE_HZ = 48_000

const PALETTE = ['#4c8dff', '#3ecf8e', '#ef5350', '#f5a623', '#a855f7', '#22d3ee', '#f472b6', '#84cc16']

/** An EQ band and a driver group of the same index have the same hue. */
export const colourAt = (index: number) => PALETTE[index % PALETTE.length]

export const yOfLevel = ({ top, bottom, topDb, bottomDb }: Plot, db: number) =>
  top + ((topDb - db) / (topDb - bottomDb)) * (bottom - top)

/** A level beyond the axis lies on its end. */
export const yWithin = (plot: Plot, db: number) => clamp(yOfLevel(plot, db), plot.top, plot.bottom)

/** For a handle, which needs a place even when the device reports 0 Hz or no number: the left edge. */
export function xOfHandle(plot: Plot, hertz: number): number {
  const x = xOfFrequency(plot, hertz)
  return Number.isFinite(x) ? x : plot.left
}

/** What a drag to this x asks for: whole hertz on the axis. */
export const draggedFrequency = (plot: Plot, x: number) =>
  Math.round(frequencyAtX(plot, clamp(x, plot.left, plot.right)))

/** What a drag to this y asks for: tenths of a dB on the axis. */
export function draggedGain({ top, bottom, topDb, bottomDb }: Plot, y: number): number {
  const db = topDb - clamp((y - top) / (bottom - top), 0, 1) * (topDb - bottomDb)
  return toTenth(db) || 0
}

/** The `points` of a polyline. A point without a place is left out. */
export function curvePoints(
  plot: Plot,
  frequencies: readonly number[],
  yAt: (hertz: number, index: number) => number,
): string {
  const points: string[] = []
  frequencies.forEach((hertz, index) => {
    const [x, y] = [xOfFrequency(plot, hertz), yAt(hertz, index)]
    if (Number.isFinite(x + y)) points.push(`${x.toFixed(2)},${y.toFixed(2)}`)
  })
  return points.join(' ')
}

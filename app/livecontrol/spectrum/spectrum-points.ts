import type { SpectrumSnapshot } from '../../../contract/spectrum-snapshot'
import { xOfFrequency } from '../../display/frequency-axis'
import { type Plot, yWithin } from '../components/plot'

/** Nothing quieter is shown or followed. */
export const FLOOR_DB = -80
const TOP_DB = -10

/** The `points` of a polyline: one for each bin in the range, silent ones on the floor. */
export function spectrumToPoints(
  { magnitudesDb, frequencyBinCount, sampleRate }: SpectrumSnapshot,
  xFor: (hertz: number) => number,
  yFor: (db: number) => number,
  freqMin = 20,
  freqMax = 20_000,
  dbFloor = FLOOR_DB,
): string {
  const points: string[] = []
  for (let bin = 1; bin < frequencyBinCount; bin++) {
    const hertz = (bin * sampleRate) / (2 * frequencyBinCount)
    if (hertz < freqMin || hertz > freqMax) continue
    points.push(`${xFor(hertz).toFixed(1)},${yFor(Math.max(dbFloor, magnitudesDb[bin])).toFixed(1)}`)
  }
  return points.join(' ')
}

/** The analyser's trace in a graph. It has a level scale of its own over the plot's height. */
export function tracePoints(plot: Plot, reading: SpectrumSnapshot): string {
  const scale = { ...plot, topDb: TOP_DB, bottomDb: FLOOR_DB }
  const [xFor, yFor] = [(hertz: number) => xOfFrequency(plot, hertz), (db: number) => yWithin(scale, db)]
  return spectrumToPoints(reading, xFor, yFor, plot.fromHz, plot.toHz)
}

// A picture of what the dynamic EQ does to a test signal. Its bells are Gaussians in octaves, not filter responses.
import type { SpectrumSnapshot } from '../../../../contract/spectrum-snapshot'
import { clamp } from '../../../../core/numbers'
import { frequenciesAlong } from '../../../display/frequency-axis'
import { curvePoints, type Plot, yWithin } from '../../components/plot'
import { FLOOR_DB } from '../../spectrum/spectrum-points'
import type { WireDynamicsBand as Band } from '../../viz/value-layouts'

export const DYNAMICS_PLOT: Plot = {
  fromHz: 16,
  toHz: 20_000,
  left: 50,
  right: 970,
  top: 20,
  bottom: 388,
  topDb: 18,
  bottomDb: -18,
}
const FREQUENCIES = frequenciesAlong(DYNAMICS_PLOT, 240)
const FILL_RATIOS = Array.from({ length: 45 }, (_, i) => 2 ** (-2.5 + (5 * i) / 44))
const KNEE_DB = 6
const LEAST_WEIGHT = 0.01

/** The bell's standard deviation, in octaves. */
const spreadOf = ({ q }: Band) => 1 / (1.4 * Math.max(0.2, q || 1))
const bell = (band: Band, hertz: number) =>
  Math.exp(-0.5 * (Math.log2(hertz / band.freqHz) / spreadOf(band)) ** 2)

export const bandResponseDb = (band: Band, hertz: number, dynamicDb: number) =>
  band.bypassed ? 0 : (band.gainDb + dynamicDb) * bell(band, hertz)

/** How loud the signal is in the band's region: the mean of the bins' power, weighted by the bell. */
export function estimateBandLevelDb(band: Band, reading: SpectrumSnapshot): number {
  const { magnitudesDb, frequencyBinCount, sampleRate } = reading
  const binHz = sampleRate / (2 * frequencyBinCount)
  // Where the bell has fallen to the least weight.
  const reach = 2 ** (spreadOf(band) * Math.sqrt(-2 * Math.log(LEAST_WEIGHT)))
  const first = Math.ceil(Math.max(DYNAMICS_PLOT.fromHz, band.freqHz / reach) / binHz)
  const last = Math.min(Math.min(DYNAMICS_PLOT.toHz, band.freqHz * reach) / binHz, frequencyBinCount - 1)
  let [power, weights] = [0, 0]
  for (let bin = first; bin <= last; bin++) {
    const weight = bell(band, bin * binHz)
    power += weight * Math.exp((magnitudesDb[bin] * Math.LN10) / 10)
    weights += weight
  }
  return power > 0 ? 10 * Math.log10(power / weights) : FLOOR_DB
}

/** From 0 to 1 over a soft knee, one half at the threshold. */
function dynamicEngagement(levelDb: number, thresholdDb: number): number {
  const t = clamp((levelDb - thresholdDb) / KNEE_DB + 0.5, 0, 1)
  return t * t * (3 - 2 * t)
}

export interface Envelope {
  levelDb: number
  engagement: number
  /** What the dynamics add to the band's gain now. */
  gainDb: number
}

export const AT_REST: Envelope = { levelDb: FLOOR_DB, engagement: 0, gainDb: 0 }

/** The envelope `stepMs` later. */
export function followed(
  envelope: Envelope,
  band: Band,
  reading: SpectrumSnapshot,
  stepMs: number,
): Envelope {
  if (band.bypassed) return AT_REST
  const rise = estimateBandLevelDb(band, reading) - envelope.levelDb
  const timeMs = Math.max(1, (rise > 0 ? band.attackMs : band.releaseMs) || 0)
  const levelDb = envelope.levelDb + rise * (1 - Math.exp(-stepMs / timeMs))
  const engagement = dynamicEngagement(levelDb, band.thresholdDb)
  return { levelDb, engagement, gainDb: band.rangeDb * engagement }
}

const pointsOf = (frequencies: readonly number[], levelAt: (hertz: number) => number) =>
  curvePoints(DYNAMICS_PLOT, frequencies, hertz => yWithin(DYNAMICS_PLOT, levelAt(hertz)))

/** The line of all bands together; without envelopes that of their static gains. */
export const responsePoints = (bands: readonly Band[], envelopes?: readonly Envelope[]) =>
  pointsOf(FREQUENCIES, hertz =>
    bands.reduce((db, band, i) => db + bandResponseDb(band, hertz, envelopes?.[i].gainDb ?? 0), 0),
  )

/** The area between a band's bell as it is now and its static one. */
export function bandReductionFillPath(band: Band, dynamicDb: number): string {
  if (band.bypassed) return ''
  const frequencies = FILL_RATIOS.map(ratio =>
    clamp(band.freqHz * ratio, DYNAMICS_PLOT.fromHz, DYNAMICS_PLOT.toHz),
  )
  const there = pointsOf(frequencies, hertz => bandResponseDb(band, hertz, dynamicDb))
  const back = pointsOf(frequencies.toReversed(), hertz => bandResponseDb(band, hertz, 0))
  return there && `M${there} ${back}Z`
}

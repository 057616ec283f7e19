import { toDegrees, toRadians } from '../../../core/geometry/angles'
import { clamp } from '../../../core/numbers'
import { magnitudeOfDb } from '../../../core/signal/decibels'
import { between, lowerNeighbour } from '../../../core/signal/interpolation'
import type { MeasurementDataset } from '../files/dataset'
import { fft, ifft, isPow2 } from './transforms'
import { wholePhase } from './whole-phase'

type Measured = Pick<MeasurementDataset, 'data'>

interface GridOptions {
  nBins?: number
  /** The highest measured frequency when absent or 0. */
  maxFreqHz?: number
}

const DEFAULT_BINS = 1024

/** nBins + 1 levels and unwrapped phases, evenly from 0 Hz to `fMax`. Beyond the measured range the edges are held. */
export function resampleToLinearGrid(
  { data }: Measured,
  { nBins = DEFAULT_BINS, maxFreqHz }: GridOptions = {},
) {
  if (data.length < 2) throw new Error('Dataset butuh minimal 2 titik untuk resampling.')
  const fMax = maxFreqHz || data[data.length - 1].frequencyHz
  const places = Array.from({ length: nBins + 1 }, (_, bin) => {
    const hertz = (bin * fMax) / nBins
    const i = lowerNeighbour(data, point => point.frequencyHz, hertz)
    const [lower, upper] = [data[i].frequencyHz, data[i + 1].frequencyHz]
    return { i, t: hertz <= lower ? 0 : clamp((hertz - lower) / (upper - lower), 0, 1) }
  })
  const onGrid = (values: number[]) => places.map(({ i, t }) => between(values[i], values[i + 1], t))
  const phases = wholePhase(data)
  return {
    magDb: onGrid(data.map(point => point.value)),
    phaseDeg: phases && onGrid(phases),
    hasPhase: phases !== null,
    fMax,
  }
}

/** The bin of the lower half that bin `k` of a real signal's spectrum mirrors. */
const mirrored = (k: number, nBins: number) => (k <= nBins ? k : 2 * nBins - k)

/**
 * The phase, in degrees, of the one causal filter with these levels whose inverse is causal too. The real cepstrum
 * is folded onto positive time; its spectrum is then ln |H| + i·φ.
 */
export function minimumPhaseFromMagnitude(magDbHalf: ArrayLike<number>, nBins: number): number[] {
  const length = 2 * nBins
  const logMagnitude = Float64Array.from(
    { length },
    (_, k) => (magDbHalf[mirrored(k, nBins)] * Math.LN10) / 20,
  )
  const cepstrum = ifft(logMagnitude, new Float64Array(length)).re
  for (let n = 1; n < nBins; n++) cepstrum[n] *= 2
  cepstrum.fill(0, nBins + 1)
  const { im } = fft(cepstrum, new Float64Array(length))
  return Array.from(im.subarray(0, nBins + 1), toDegrees)
}

/** 2 · nBins samples at twice the grid's highest frequency. Without a measured phase it takes the minimum phase. */
export function computeImpulseResponse(dataset: Measured, options: GridOptions = {}) {
  const nBins = options.nBins && isPow2(options.nBins) ? options.nBins : DEFAULT_BINS
  const { magDb, phaseDeg, hasPhase, fMax } = resampleToLinearGrid(dataset, { ...options, nBins })
  const degrees = phaseDeg ?? minimumPhaseFromMagnitude(magDb, nBins)
  const [re, im]: number[][] = [[], []]
  for (let k = 0; k < 2 * nBins; k++) {
    const bin = mirrored(k, nBins)
    const magnitude = magnitudeOfDb(magDb[bin])
    const radians = toRadians((k === bin ? 1 : -1) * degrees[bin])
    re.push(magnitude * Math.cos(radians))
    im.push(magnitude * Math.sin(radians))
  }
  const fs = 2 * fMax
  const amplitude = ifft(re, im).re
  return {
    timeMs: amplitude.map((_, i) => (1000 * i) / fs),
    amplitude,
    fs,
    usedMinimumPhase: !hasPhase,
    nBins,
  }
}

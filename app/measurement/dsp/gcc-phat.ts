import { ifftInPlace, nextPowerOfTwo } from '../../../core/signal/fft'
import { hannWindow } from '../../../core/signal/hann-window'
import { atLag, strongestLag } from './impulse-response'
import { type HeardPolarity, type Polarity, polarityAt } from './polarity'
import { emptySpectrum, windowedSpectrum } from './transform'

interface FoundDelay {
  /** Fractional; positive when y arrives after x. */
  delaySamples: number
  /** 0 … 1: how far the peak stands out. */
  confidence: number
  /** The sign of the peak. */
  polarity: Polarity
}

interface Arrival extends Omit<FoundDelay, 'polarity'> {
  polarity: HeardPolarity
}

const NOTHING = 1e-12

/**
 * Every bin counts alike, whatever its level: the peak stays sharp in a boomy room, and drowns behind a subwoofer,
 * where nearly all bins hold noise. A bin that is weaker than `faintest` times the strongest counts less.
 */
function whitenedCorrelation(
  xBlock: ArrayLike<number>,
  yBlock: ArrayLike<number>,
  faintest = 0,
): Float64Array {
  // Twice the length, or the blocks' ends would wrap around onto each other.
  const size = nextPowerOfTwo(2 * xBlock.length)
  const window = hannWindow(xBlock.length)
  const x = windowedSpectrum(xBlock, window, emptySpectrum(size))
  const { re, im } = windowedSpectrum(yBlock, window, emptySpectrum(size))
  const magnitudes = new Float64Array(size)
  let strongest = 0
  for (let k = 0; k < size; k++) {
    const crossRe = x.re[k] * re[k] + x.im[k] * im[k]
    const crossIm = x.re[k] * im[k] - x.im[k] * re[k]
    magnitudes[k] = Math.sqrt(crossRe * crossRe + crossIm * crossIm)
    strongest = Math.max(strongest, magnitudes[k])
    re[k] = crossRe
    im[k] = crossIm
  }
  const floor = Math.max(NOTHING, faintest * strongest)
  for (let k = 0; k < size; k++) {
    const magnitude = Math.max(magnitudes[k], floor)
    re[k] /= magnitude
    im[k] /= magnitude
  }
  ifftInPlace(re, im)
  return re
}

function meanSize(correlation: Float64Array, reach: number): number {
  let sum = 0
  for (let lag = -reach; lag <= reach; lag++) sum += Math.abs(atLag(correlation, lag))
  return sum / (2 * reach + 1)
}

/** What the peak at `lag` says, among lags within ±`reach` of that mean size. */
function readPeak(correlation: Float64Array, lag: number, reach: number, mean: number): FoundDelay {
  // The vertex of the parabola through the peak and its neighbours.
  const [before, peak, after] = [lag - 1, lag, lag + 1].map(at => atLag(correlation, at))
  const bend = before - 2 * peak + after
  const fraction = Math.abs(bend) > NOTHING ? (0.5 * (before - after)) / bend : 0
  return {
    delaySamples: lag + fraction,
    confidence: mean > NOTHING ? Math.min(1, Math.abs(peak) / (mean * reach * 0.1 + 1e-9)) : 0,
    polarity: peak >= 0 ? 'normal' : 'inverted',
  }
}

/** The delay of y against x by generalised cross-correlation with phase transform. Both have the same length. */
export function gccPhat(
  xBlock: ArrayLike<number>,
  yBlock: ArrayLike<number>,
  maxLagSamples: number,
): FoundDelay {
  const correlation = whitenedCorrelation(xBlock, yBlock)
  const reach = Math.min(Math.floor(maxLagSamples), correlation.length / 2 - 1)
  return readPeak(correlation, strongestLag(correlation, reach), reach, meanSize(correlation, reach))
}

/**
 * In means of the correlation. Unrelated sound reaches 6 and a full-range loudspeaker in a room as loud as itself 17;
 * in between lie single drivers, whose polarity would be a guess.
 */
const STANDS_OUT = 15
/** A steady tone fits many delays. Without this floor the flanks that the window gives it would agree on one. */
const FAINTEST = 1e-6

/** How far the search reaches in either direction, s: 50 ms and what a loudspeaker's own filters add. */
const REACH = 0.051

/**
 * Where a loudspeaker's direct sound arrives in a room, or null when nothing stands out within 50 ms of `around`
 * samples. Without these the blocks should still be some ten times as long as that.
 */
export function findArrival(
  played: Float32Array,
  heard: Float32Array,
  sampleRate: number,
  around = 0,
): Arrival | null {
  const reach = Math.round(REACH * sampleRate)
  const length = played.length - Math.abs(around)
  const correlation = whitenedCorrelation(
    played.subarray(Math.max(0, -around)).subarray(0, length),
    heard.subarray(Math.max(0, around)).subarray(0, length),
    FAINTEST,
  )
  const sizeAt = (lag: number) => Math.abs(atLag(correlation, lag))
  const strongest = strongestLag(correlation, length - 1)
  // Sound from before the search has its reflections within.
  if (strongest < -reach) return null

  // A reflection may be stronger than the direct sound, but never earlier. What whitening puts before a peak is less
  // than half as high.
  const mean = meanSize(correlation, reach)
  const least = Math.max(NOTHING, STANDS_OUT * mean, sizeAt(strongest) / 2)
  let first = -reach
  while (first <= reach && sizeAt(first) < least) first++
  if (first > reach) return null
  while (sizeAt(first + 1) > sizeAt(first)) first++
  const peak = readPeak(correlation, first, reach, mean)
  return {
    ...peak,
    delaySamples: around + peak.delaySamples,
    polarity: polarityAt(correlation, first, sampleRate),
  }
}

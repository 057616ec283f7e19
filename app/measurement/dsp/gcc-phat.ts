import { ifftInPlace, nextPowerOfTwo } from '../../../core/signal/fft'
import { hannWindow } from '../../../core/signal/hann-window'
import { atLag, strongestLag } from './impulse-response'
import { emptySpectrum, windowedSpectrum } from './transform'

export type Polarity = 'normal' | 'inverted'

interface FoundDelay {
  /** Fractional; positive when y arrives after x. */
  delaySamples: number
  /** 0 … 1: how far the peak stands out. */
  confidence: number
  polarity: Polarity
}

const NOTHING = 1e-12

/** Every bin counts alike, whatever its level: the peak stays sharp behind a subwoofer or in a boomy room. */
function whitenedCorrelation(xBlock: ArrayLike<number>, yBlock: ArrayLike<number>): Float64Array {
  // Twice the length, or the blocks' ends would wrap around onto each other.
  const size = nextPowerOfTwo(2 * xBlock.length)
  const window = hannWindow(xBlock.length)
  const x = windowedSpectrum(xBlock, window, emptySpectrum(size))
  const { re, im } = windowedSpectrum(yBlock, window, emptySpectrum(size))
  for (let k = 0; k < size; k++) {
    const crossRe = x.re[k] * re[k] + x.im[k] * im[k]
    const crossIm = x.re[k] * im[k] - x.im[k] * re[k]
    const magnitude = Math.max(Math.hypot(crossRe, crossIm), NOTHING)
    re[k] = crossRe / magnitude
    im[k] = crossIm / magnitude
  }
  ifftInPlace(re, im)
  return re
}

/** The delay of y against x by generalised cross-correlation with phase transform. Both have the same length. */
export function gccPhat(
  xBlock: ArrayLike<number>,
  yBlock: ArrayLike<number>,
  maxLagSamples: number,
): FoundDelay {
  const correlation = whitenedCorrelation(xBlock, yBlock)
  const reach = Math.min(Math.floor(maxLagSamples), correlation.length / 2 - 1)
  const lag = strongestLag(correlation, reach)

  // The vertex of the parabola through the peak and its neighbours.
  const [before, peak, after] = [lag - 1, lag, lag + 1].map(at => atLag(correlation, at))
  const bend = before - 2 * peak + after
  const fraction = Math.abs(bend) > NOTHING ? (0.5 * (before - after)) / bend : 0

  let mean = 0
  for (let at = -reach; at <= reach; at++) mean += Math.abs(atLag(correlation, at)) / (2 * reach + 1)
  return {
    delaySamples: lag + fraction,
    confidence: mean > NOTHING ? Math.min(1, Math.abs(peak) / (mean * reach * 0.1 + 1e-9)) : 0,
    polarity: peak >= 0 ? 'normal' : 'inverted',
  }
}

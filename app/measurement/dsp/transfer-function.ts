// The two-channel estimate of a transfer function: x is the reference, y what the microphone hears.

import { toDegrees } from '../../../core/geometry/angles'
import { clamp } from '../../../core/numbers'
import { magnitudeDb } from '../../../core/signal/decibels'
import { hannWindow } from '../../../core/signal/hann-window'
import { arraysOf, emptySpectrum, windowedSpectrum } from './transform'

/** The running averages, one value per bin from 0 Hz to half the sample rate. */
export interface TfState {
  fftSize: number
  nBins: number
  window: Float64Array
  Sxx: Float64Array
  Syy: Float64Array
  /** The cross spectrum conj(X)·Y. */
  SxyRe: Float64Array
  SxyIm: Float64Array
  primed: boolean
}

/** The complex response, y over x. */
interface ComplexResponse {
  hRe: Float64Array
  hIm: Float64Array
}

/** A snapshot: later updates leave it alone. */
export interface TfReading extends ComplexResponse {
  magDb: Float64Array
  phaseDeg: Float64Array
  coherence: Float64Array
}

const SMALLEST_POWER = 1e-20

/** Room for the spectra of x and y, used again by every update of that size. */
let scratch = [0, 0].map(emptySpectrum)

export function makeTfState(fftSize: number): TfState {
  const nBins = fftSize / 2 + 1
  const [Sxx, Syy, SxyRe, SxyIm] = Array.from({ length: 4 }, () => new Float64Array(nBins))
  return { fftSize, nBins, window: hannWindow(fftSize), Sxx, Syy, SxyRe, SxyIm, primed: false }
}

/** Folds a pair of blocks into the averages. `blockHopSeconds` is how much of them is new since the last pair. */
export function updateTf(
  state: TfState,
  xBlock: ArrayLike<number>,
  yBlock: ArrayLike<number>,
  tauSeconds: number,
  blockHopSeconds: number,
): void {
  const { fftSize, nBins, window = hannWindow(fftSize), Sxx, Syy, SxyRe, SxyIm } = state
  if (scratch[0].re.length !== fftSize) scratch = [fftSize, fftSize].map(emptySpectrum)
  const x = windowedSpectrum(xBlock, window, scratch[0])
  const y = windowedSpectrum(yBlock, window, scratch[1])
  const weight = state.primed && tauSeconds > 0 ? 1 - Math.exp(-blockHopSeconds / tauSeconds) : 1
  const kept = 1 - weight
  for (let k = 0; k < nBins; k++) {
    Sxx[k] = kept * Sxx[k] + weight * (x.re[k] * x.re[k] + x.im[k] * x.im[k])
    Syy[k] = kept * Syy[k] + weight * (y.re[k] * y.re[k] + y.im[k] * y.im[k])
    SxyRe[k] = kept * SxyRe[k] + weight * (x.re[k] * y.re[k] + x.im[k] * y.im[k])
    SxyIm[k] = kept * SxyIm[k] + weight * (x.re[k] * y.im[k] - x.im[k] * y.re[k])
  }
  state.primed = true
}

/** H = Sxy / Sxx, which noise at the microphone leaves unbiased. */
export const readTf = (state: TfState): TfReading => readDelayedTf(state, 0)

/** The reading as it would be had y arrived `delaySamples` later. */
export function readDelayedTf(state: TfState, delaySamples: number): TfReading {
  const { fftSize, nBins, Sxx, Syy, SxyRe, SxyIm } = state
  const [magDb, phaseDeg, coherence, hRe, hIm] = arraysOf(5, nBins)
  for (let k = 0; k < nBins; k++) {
    hRe[k] = SxyRe[k] / Math.max(Sxx[k], SMALLEST_POWER)
    hIm[k] = SxyIm[k] / Math.max(Sxx[k], SMALLEST_POWER)
  }
  if (delaySamples) delayInPlace({ hRe, hIm }, delaySamples, fftSize)
  for (let k = 0; k < nBins; k++) {
    magDb[k] = magnitudeDb(Math.sqrt(hRe[k] * hRe[k] + hIm[k] * hIm[k]))
    phaseDeg[k] = toDegrees(Math.atan2(hIm[k], hRe[k]))
    const cross = SxyRe[k] * SxyRe[k] + SxyIm[k] * SxyIm[k]
    coherence[k] = clamp(cross / Math.max(Sxx[k] * Syy[k], SMALLEST_POWER), 0, 1)
  }
  return { magDb, phaseDeg, coherence, hRe, hIm }
}

/** H · e^(−2πi·k·d/N). A negative delay takes one out; it need not be whole. */
export function delayInPlace({ hRe, hIm }: ComplexResponse, delaySamples: number, fftSize: number): void {
  for (let k = 0; k < hRe.length; k++) {
    const angle = (-2 * Math.PI * k * delaySamples) / fftSize
    const cos = Math.cos(angle)
    const sin = Math.sin(angle)
    const re = hRe[k] * cos - hIm[k] * sin
    hIm[k] = hRe[k] * sin + hIm[k] * cos
    hRe[k] = re
  }
}

import { ifftInPlace } from '../../../core/signal/fft'
import { emptySpectrum } from './transform'

/** The real response to a half spectrum. It is circular: index N − k lies k samples before time 0. */
export function impulseResponseFromH(
  hRe: ArrayLike<number>,
  hIm: ArrayLike<number>,
  fftSize: number,
): Float64Array {
  const { re, im } = emptySpectrum(fftSize)
  re.set(hRe)
  for (let k = 1; k < hRe.length - 1; k++) {
    re[fftSize - k] = hRe[k]
    im[k] = hIm[k]
    im[fftSize - k] = -hIm[k]
  }
  ifftInPlace(re, im)
  return re
}

/** The value `lag` whole samples after time 0 of a circular signal. */
export const atLag = (signal: Float64Array, lag: number) =>
  signal[((lag % signal.length) + signal.length) % signal.length]

/** The lag within ±`reach` at which a circular signal is largest in size; the earliest of equals. */
export function strongestLag(signal: Float64Array, reach: number): number {
  let strongest = -reach
  for (let lag = 1 - reach; lag <= reach; lag++) {
    if (Math.abs(atLag(signal, lag)) > Math.abs(atLag(signal, strongest))) strongest = lag
  }
  return strongest
}

import { fftInPlace, ifftInPlace } from '../../../core/signal/fft'

export interface Spectrum {
  re: Float64Array
  im: Float64Array
}

function copied(re: ArrayLike<number>, im?: ArrayLike<number>): Spectrum {
  const copy = { re: Float64Array.from(re), im: new Float64Array(re.length) }
  if (im) copy.im.set(im)
  return copy
}

/** The forward transform of a power of two of points. The inputs stay as they are. */
export function fft(re: ArrayLike<number>, im?: ArrayLike<number>): Spectrum {
  const spectrum = copied(re, im)
  fftInPlace(spectrum.re, spectrum.im)
  return spectrum
}

/** The inverse transform, scaled by 1/N. The inputs stay as they are. */
export function ifft(re: ArrayLike<number>, im: ArrayLike<number>): Spectrum {
  const signal = copied(re, im)
  ifftInPlace(signal.re, signal.im)
  return signal
}

/** The spectrum of a block's first samples under a window, padded with zeros to `size` points. */
export function windowedSpectrum(block: ArrayLike<number>, window: Float64Array, size: number): Spectrum {
  const [re, im] = [new Float64Array(size), new Float64Array(size)]
  for (let i = 0; i < window.length; i++) re[i] = block[i] * window[i]
  fftInPlace(re, im)
  return { re, im }
}

/** Hz of the first `count` bins of a transform of `fftSize` points. */
export const binFrequencies = (count: number, sampleRate: number, fftSize: number) =>
  new Float64Array(count).map((_, k) => (k * sampleRate) / fftSize)

import { fftInPlace, ifftInPlace } from '../../../core/signal/fft'

interface Spectrum {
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

export const emptySpectrum = (size: number): Spectrum => ({
  re: new Float64Array(size),
  im: new Float64Array(size),
})

/** Fills `spectrum` with that of a block's first samples under a window, padded with zeros. */
export function windowedSpectrum(
  block: ArrayLike<number>,
  window: Float64Array,
  spectrum: Spectrum,
): Spectrum {
  const { re, im } = spectrum
  for (let i = 0; i < window.length; i++) re[i] = block[i] * window[i]
  re.fill(0, window.length)
  im.fill(0)
  fftInPlace(re, im)
  return spectrum
}

/** Arrays of one length in one allocation. For what is made with every audio block, allocating is the main cost. */
export function arraysOf(count: number, length: number): Float64Array[] {
  const all = new Float64Array(count * length)
  return Array.from({ length: count }, (_, i) => all.subarray(i * length, (i + 1) * length))
}

/** Hz of the first `count` bins of a transform of `fftSize` points. */
export const binFrequencies = (count: number, sampleRate: number, fftSize: number) =>
  new Float64Array(count).map((_, k) => (k * sampleRate) / fftSize)

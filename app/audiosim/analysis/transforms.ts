// The house's FFT for callers from outside: any kind of list, and a length that is checked.
import { type FftArray, fftInPlace, ifftInPlace, nextPowerOfTwo } from '../../../core/signal/fft'

type List = number[] | FftArray

export const isPow2 = (n: number) => Number.isInteger(n) && nextPowerOfTwo(n) === n

const onAnyList =
  (transform: typeof fftInPlace) =>
  <Parts extends List>(re: Parts, im: Parts) => {
    if (!isPow2(re.length)) throw new Error(`fft(): length must be a power of 2, got ${re.length}`)
    const [real, imaginary] = [Float64Array.from(re), Float64Array.from(im)]
    transform(real, imaginary)
    for (let i = 0; i < re.length; i++) {
      re[i] = real[i]
      im[i] = imaginary[i]
    }
    return { re, im }
  }

/** In place, unscaled. */
export const fft = onAnyList(fftInPlace)
/** In place, scaled by 1/N. */
export const ifft = onAnyList(ifftInPlace)

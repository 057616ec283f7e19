/*
 * Checks the in-place transform against a sum written straight from the definition, and the
 * inverse against the input. The signals depend on length and seed alone, so they can be made anew
 * once the transform has overwritten the arrays.
 */
import { expect, test } from 'vitest'
import { fftInPlace, ifftInPlace, nextPowerOfTwo } from './fft'

const signal = (n: number, seed: number) =>
  Float64Array.from({ length: n }, (_, i) => Math.sin(seed * (i + 1) ** 2))

function plainDft(re: Float64Array, im: Float64Array) {
  const out = { re: new Float64Array(re.length), im: new Float64Array(re.length) }
  for (let k = 0; k < re.length; k++) {
    for (let i = 0; i < re.length; i++) {
      const angle = (-2 * Math.PI * k * i) / re.length
      out.re[k] += re[i] * Math.cos(angle) - im[i] * Math.sin(angle)
      out.im[k] += re[i] * Math.sin(angle) + im[i] * Math.cos(angle)
    }
  }
  return out
}

const largestGap = (a: Float64Array, b: Float64Array) =>
  Math.max(...a.map((value, i) => Math.abs(value - b[i])))

// A length of 1 returns early; 2, 8 and 512 are odd powers of two and begin with `joinPairs`; 4,
// 16 and 1024 use `joinFours` alone.
test.each([1, 2, 4, 8, 16, 512, 1024])(
  '%d points agree with a plain DFT, and the inverse gives them back',
  n => {
    const [re, im] = [signal(n, 1.7), signal(n, 0.3)]
    // Has to come before `fftInPlace`, which overwrites both arrays.
    const expected = plainDft(re, im)
    fftInPlace(re, im)
    expect(Math.max(largestGap(re, expected.re), largestGap(im, expected.im))).toBeLessThan(1e-9)
    ifftInPlace(re, im)
    expect(Math.max(largestGap(re, signal(n, 1.7)), largestGap(im, signal(n, 0.3)))).toBeLessThan(1e-12)
  },
)

test('a length that is a power of two already needs no larger transform', () => {
  expect([0, 1, 3, 4096, 4097].map(nextPowerOfTwo)).toEqual([1, 1, 4, 4096, 8192])
})

/*
 * Measures what the generators produce instead of comparing samples: power per octave for the
 * noise, cycles per second for the sweep.
 */
import { expect, test } from 'vitest'
import { fftInPlace } from './fft'
import { fillPinkNoise, fillSineSweep } from './test-signals'

test('pink noise falls 3 dB per octave: every octave holds the same power', () => {
  const length = 2 ** 19
  const [re, im] = [new Float32Array(length), new Float32Array(length)]
  let seed = 1
  fillPinkNoise(re, () => {
    seed = (seed * 48_271) % 2_147_483_647
    return seed / 2_147_483_647
  })
  fftInPlace(re, im)
  // From 94 Hz to 12 kHz at 48 kHz.
  const levels = [10, 11, 12, 13, 14, 15, 16].map(octave => {
    let power = 0
    for (let bin = 2 ** octave; bin < 2 ** (octave + 1); bin++) power += re[bin] ** 2 + im[bin] ** 2
    return 10 * Math.log10(power)
  })
  expect(Math.max(...levels) - Math.min(...levels)).toBeLessThan(0.5)
})

test('the sweep doubles its cycles with every octave', () => {
  const samples = new Float32Array(3 * 8000)
  fillSineSweep(samples, { fromHz: 100, toHz: 800, seconds: 3, sampleRate: 8000, peak: 0.5 })
  for (const second of [0, 1, 2]) {
    const part = samples.subarray(second * 8000, (second + 1) * 8000)
    // Counts upward zero crossings. The first sample has no predecessor, and `undefined < 0` is
    // false, so it never counts.
    const cycles = part.filter((sample, i) => sample >= 0 && part[i - 1] < 0).length
    // 100 to 800 Hz in 3 s is one octave a second, so the integral of the frequency gives about
    // 144, 289 and 577 cycles.
    expect(Math.abs(cycles - (100 * 2 ** second) / Math.LN2)).toBeLessThan(1.1)
  }
})

/*
 * Holds the functions that LiveMeasDSP offers, and some helpers beside it, to results that can be
 * worked out by hand. Inputs are tiny arrays or seeded noise, so the numbers repeat from run to
 * run. Several cases pin down what happens at the edges: silence, an empty band, no bins at all,
 * or sources that cancel.
 */
import { expect, test } from 'vitest'
import { delayed, noise } from './example-signals'
import { LiveMeasDSP as dsp } from './library'
import { powersOf, smoothedMagDb } from './octave-bands'
import { binFrequencies } from './transform'
import { weightedLevelsOver } from './weighted-level'

test('the transforms leave their inputs alone, and a flat response is an impulse', () => {
  const impulse = Float64Array.of(1, 0, 0, 0)
  const { re, im } = dsp.fft(impulse)
  expect([...dsp.ifft(re, im).re]).toEqual([1, 0, 0, 0])
  // Both arrays are read only after the inverse transform has run, so a transform that worked in
  // place would show here.
  expect([[...impulse], [...re]]).toEqual([
    [1, 0, 0, 0],
    [1, 1, 1, 1],
  ])
  // One sample late.
  expect([...dsp.impulseResponseFromH([1, 0, -1], [0, -1, 0], 4)].map(Math.abs)).toEqual([0, 1, 0, 0])
})

test('an estimate starts at its floors and then averages with its time constant', () => {
  const state = dsp.makeTfState(256)
  const { magDb, phaseDeg, coherence } = dsp.readTf(state)
  expect([magDb[5], phaseDeg[5], coherence[5], state.nBins]).toEqual([-180, 0, 0, 129])
  const x = noise(256)
  dsp.updateTf(state, x, x, 1, 1)
  dsp.updateTf(state, x, delayed(x, 0, 2), 1, 1)
  // The first block counts in full and gives 1. One time constant later the second weighs 1 − 1/e:
  // 0.368 · 1 + 0.632 · 2 = 1.632.
  expect(dsp.readTf(state).hRe[5]).toBeCloseTo(1.632)
  // With a time constant of 0 nothing of the past remains.
  dsp.updateTf(state, x, delayed(x, 0, -1), 0, 1)
  expect(dsp.readTf(state).hRe[5]).toBeCloseTo(-1)
})

test.each([
  [96, 1, 'normal'],
  [96, -0.1, 'inverted'],
  [-1500, 1, 'normal'],
])('a delay of %d samples at a gain of %d is found as %s', (lag, gain, polarity) => {
  const x = noise(8192)
  // The blocks are cut from the middle so that a shift of 1500 still finds noise: the last index
  // read is 6143 + 1500 = 7643, below 8192. At the ends, delayed would fill in zeros.
  const found = dsp.gccPhat(x.subarray(2048, 6144), delayed(x, lag, gain).subarray(2048, 6144), 2400)
  const unrelated = dsp.gccPhat(x.subarray(4096), noise(4096, 7), 2400)
  expect(found.delaySamples).toBeCloseTo(lag, 1)
  expect(found.polarity).toBe(polarity)
  expect(found.confidence).toBeGreaterThan(3 * unrelated.confidence)
})

test('silence has no delay to be sure of', () => {
  const silence = new Float32Array(64)
  // All lags are equally large, and the earliest wins: −10. A flat peak gets no fraction, and a
  // size of 0 counts as normal.
  expect(dsp.gccPhat(silence, silence, 10)).toEqual({ delaySamples: -10, confidence: 0, polarity: 'normal' })
})

test('the bands of each resolution', () => {
  // Limits of 0 fall back to 20 Hz and 20 kHz. The last two grids begin alike because −135/24 and
  // −270/48 are the same octave.
  const grids = [1, 3, 6, 12, 24, 48].map(n => dsp.octaveBands(n, 0, 0))
  expect(grids.map(bands => bands.length)).toEqual([10, 29, 59, 119, 239, 478])
  expect(grids.map(([{ fc }]) => fc.toFixed(2))).toEqual([
    '31.25',
    '24.80',
    '22.10',
    '20.86',
    '20.26',
    '20.26',
  ])
  // Each begins where the one before it ends: the octave of 1 kHz at 1000 / √2.
  for (const bands of grids)
    expect(bands.slice(1).map(({ fLo }) => fLo)).toEqual(bands.slice(0, -1).map(({ fHi }) => fHi))
  expect(grids[0][5]).toEqual({ fc: 1000, fLo: expect.closeTo(707.11), fHi: expect.closeTo(1414.21) })
})

test('a band sums or averages its bins; an upper edge belongs to the next, and an empty band has no level', () => {
  const bands = [
    { fc: 15, fLo: 10, fHi: 30 },
    { fc: 31, fLo: 30, fHi: 32 },
    { fc: 35, fLo: 32, fHi: 38 },
  ]
  // 30 Hz goes to the second band, which leaves two bins of power 1 in the first: their sum is
  // 3.01 dB, their mean 0 dB.
  const spectrum = [[0, 0, 10, 0], [10, 20, 30, 40], bands] as const
  const levels = (found: { db: number }[]) => found.map(({ db }) => db.toFixed(2))
  expect(levels(dsp.bandEnergyFromSpectrum(...spectrum))).toEqual(['3.01', '10.00', '-Infinity'])
  expect(levels(dsp.bandAverageFromSpectrum(...spectrum))).toEqual(['0.00', '10.00', '-Infinity'])
})

test.each([1, 3, 24, 32])('smoothed to 1/%d octave at 44.1 kHz, a flat curve stays flat', fracOct => {
  // Bins lie 10.8 Hz apart, wider than the lowest narrow bands, so some of these are empty and
  // their points must keep their own level.
  const freqs = binFrequencies(2049, 44_100, 4096)
  for (const db of smoothedMagDb(
    freqs,
    freqs.map(() => -7),
    fracOct,
  ))
    expect(db).toBeCloseTo(-7)
})

test('smoothing averages powers', () => {
  // The octave of 1 kHz holds powers of 1 and almost 0, whose mean is one half; a mean of the
  // decibels would be −100.
  expect([...smoothedMagDb([900, 1100, 4000], [0, -200, 5], 1)].map(db => db.toFixed(2))).toEqual([
    '-3.01',
    '-3.01',
    '5.00',
  ])
})

test('the prepared weighted levels are those of the plain formula', () => {
  const freqs = binFrequencies(512, 48_000, 1024)
  const magDb = noise(512).map(sample => 40 * sample - 60)
  const levels = weightedLevelsOver(freqs)(powersOf(magDb))
  for (const w of ['A', 'C', 'Z'] as const)
    expect(levels[w]).toBeCloseTo(dsp.weightedLevelDb(magDb, freqs, w), 6)
  expect(dsp.weightedLevelDb([0], [100], 'A')).toBeCloseTo(-19.1, 1)
  expect(dsp.weightedLevelDb([], [], 'Z')).toBe(-200)
})

test('time weighting averages powers', () => {
  const state = dsp.makeSplTimeWeight(1)
  expect(dsp.updateSplTimeWeight(state, 0, 0.01)).toBe(0)
  // After one time constant 1/e of the power is left, −4.343 dB; averaged decibels would have
  // fallen to about −126.
  expect(dsp.updateSplTimeWeight(state, -200, 1)).toBeCloseTo(-4.343)
})

test('two equal sources add 6 dB or cancel', () => {
  const pair = (deg: number) =>
    dsp.vectorSum([
      { db: 0, deg: 30 },
      { db: 0, deg },
    ])
  expect(pair(30).db).toBeCloseTo(6.02)
  expect(pair(120).deg).toBeCloseTo(75)
  expect(pair(210).db).toBe(-180)
})

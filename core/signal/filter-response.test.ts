/*
 * Checks single sections against levels known from theory, then filters in series, whose decibels
 * and degrees add up.
 */
import { expect, test } from 'vitest'
import { biquadResponseAt, cascadeResponseAt, type EqFilter, rbjBiquad } from './filter-response'

const RATE = 48000
const filter = (type: string, freq: number, gainDb: number, q: number) =>
  ({ type, freq, gainDb, q, bypass: false }) as EqFilter

// Corner and limit levels of the cookbook's prototypes: an octave here is far from the Nyquist frequency.
test.each([
  ['peaking', 6, 1, 1000, 6],
  ['peaking', 6, 1, 20, 0],
  ['peaking', 0, 3, 700, 0],
  ['lowshelf', -9, 0.7, 5, -9],
  ['lowshelf', -9, 0.7, 1000, -4.5],
  ['highshelf', 5, 0.7, 1000, 2.5],
  ['highshelf', 5, 0.7, 23999, 5],
  ['lowpass', 12, Math.SQRT1_2, 1000, -3.01],
  ['highpass', 12, Math.SQRT1_2, 1000, -3.01],
  ['highpass', 12, Math.SQRT1_2, 100, -40],
  ['unheard of', 12, Math.SQRT1_2, 1000, -3.01],
])('a %s at 1 kHz with %d dB and Q %f gives at %d Hz %f dB', (type, gainDb, q, freq, db) => {
  // Within 0.05 dB. A shelf has half its decibels at the corner, so −9 gives −4.5; a second-order
  // high-pass is down 40 dB a decade below its corner. The 12 dB in the pass rows must have no
  // effect.
  expect(biquadResponseAt(rbjBiquad(type, 1000, gainDb, q, RATE), freq, RATE).db).toBeCloseTo(db, 1)
})

test('filters in series add up; the phase wraps, and a bypassed filter is left out', () => {
  const allpassed = [{ ...filter('peaking', 500, 12, 1), bypass: true }]
  expect(cascadeResponseAt([], 500, RATE)).toEqual({ db: 0, deg: 0 })
  // If it were counted, this filter would add 12 dB at its centre.
  expect(cascadeResponseAt(allpassed, 500, RATE)).toEqual({ db: 0, deg: 0 })

  // 90° ahead each at the corner: three of them are 270°, read as −90°.
  const highpass = filter('highpass', 500, 0, Math.SQRT1_2)
  const three = cascadeResponseAt([highpass, highpass, highpass], 500, RATE)
  expect(three.db).toBeCloseTo(3 * -3.0103, 3)
  expect(three.deg).toBeCloseTo(-90, 6)
})

test('a perfect notch stops at −180 dB', () => {
  // At 0 Hz the numerator b0 + b1 + b2 cancels to 0, which `magnitudeDb` raises to 1e-9: 20 · −9 =
  // −180.
  expect(biquadResponseAt(rbjBiquad('highpass', 100, 0, 1, RATE), 0, RATE).db).toBe(-180)
})

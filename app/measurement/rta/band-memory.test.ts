/*
 * Checks how long peaks are held and where averaged bands come to rest, passing times in as
 * numbers so that no clock is involved.
 */
import { expect, test } from 'vitest'
import { averaged, holdPeaks, peaksFor, smoothersFor } from './band-memory'

test.each([
  [1, [-20, -20, -10, -10, -40]],
  [Number.POSITIVE_INFINITY, [-20, -20, -10, -10, -10]],
])('held for %d s, a peak stays after it was last raised and then falls at once', (hold, expected) => {
  const peaks = peaksFor(1, {})
  const frames = [
    [-20, 5000],
    [-30, 5900],
    [-10, 6000],
    [-40, 7000],
    [-40, 7001],
  ]
  // At 7000 exactly one second has passed since 6000, which still counts as held; 7001 is beyond
  // it.
  const held = frames.map(([db, nowMs]) => {
    holdPeaks(peaks, [db], nowMs, hold)
    return peaks.db[0]
  })
  expect(held).toEqual(expected)
  expect(peaksFor(2, peaks).db).toEqual([-100, -100])
})

test('a new averaging time takes effect without a restart, and an empty band rests at −100 dB', () => {
  const smoothers = smoothersFor(2)
  averaged([0, Number.NEGATIVE_INFINITY], smoothers, 0.25, 0.03)
  const [fallen, empty] = averaged([-80, Number.NEGATIVE_INFINITY], smoothersFor(2, smoothers), 1, 1)
  // One second at a time constant of 1 leaves 1/e of the energy, and 10 · log10(1/e) is −4.343 dB.
  expect(fallen).toBeCloseTo(-4.343)
  expect(empty).toBeCloseTo(-100)
})

test('in silence an empty band lies on the floor with the others', () => {
  expect(averaged([Number.NEGATIVE_INFINITY, -200], smoothersFor(2), 0.25, 0.03)).toEqual([-200, -200])
})

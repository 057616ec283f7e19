/*
 * Checks the beam of one horn at chosen frequencies, then over a range above its corner for three
 * other profiles.
 */
import { expect, test } from 'vitest'
import { HORN } from './example-groups'
import { hornDirectivity } from './horn'

test("a mouth holds its angle down to Keele's frequency and widens below it, until it plays all round", () => {
  const { refFreq, curve } = hornDirectivity(HORN)
  const at = (frequency: number) => curve.find(point => point.freq === frequency)
  // The height sets it: 25,000 / (40 × 0.15) = 4166.7 Hz, against 925.9 Hz for the width. At 1000
  // Hz the vertical angle is therefore 40 × 4.1667 = 166.7°.
  expect(refFreq).toBe(4166.7)
  expect(at(10)).toMatchObject({ coverageH: 360, coverageV: 360, DI: 0 })
  expect(at(1000)).toMatchObject({ coverageH: 90, coverageV: 166.7 })
  // Molloy's Q of 90° × 40° is 12.9.
  expect(at(20_000)).toMatchObject({ coverageH: 90, coverageV: 40, DI: 11.1 })
  curve.slice(1).forEach((point, i) => {
    expect(point.DI).toBeGreaterThanOrEqual(curve[i].DI)
    expect(Math.log2(point.freq / curve[i].freq)).toBeLessThan(1 / 3)
  })
})

test.each([
  ['conical', false],
  ['exponential', true],
  ['tractrix', true],
] as const)('%s narrows by a third over two octaves: %s', (profile, narrows) => {
  const { curve } = hornDirectivity({ ...HORN, profile })
  // Both lie above the 925.9 Hz corner, where the profile's power alone counts: 3.9811^(−1/3) =
  // 0.63.
  const [low, high] = [1000, 3981.1].map(
    frequency => curve.find(point => point.freq === frequency)?.coverageH ?? 0,
  )
  expect(narrows ? high / low < 2 / 3 : high === low).toBe(true)
})

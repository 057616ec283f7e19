import { expect, test } from 'vitest'
import { aWeightingDb, cWeightingDb, frequencyWeightingDb } from './frequency-weighting'

// IEC 61672-1, table of nominal weightings.
test.each([
  [31.5, -39.5, -3.0],
  [100, -19.1, -0.3],
  [1000, 0, 0],
  [4000, 1.0, -0.8],
  [10000, -2.5, -4.4],
])('at %d Hz A is %f dB and C is %f dB', (f, a, c) => {
  expect(Math.abs(aWeightingDb(f) - a)).toBeLessThan(0.06)
  expect(Math.abs(cWeightingDb(f) - c)).toBeLessThan(0.06)
  expect(frequencyWeightingDb('A', f)).toBe(aWeightingDb(f))
  expect(frequencyWeightingDb('C', f)).toBe(cWeightingDb(f))
  expect(frequencyWeightingDb('Z', f)).toBe(0)
})

/*
 * Holds the A and C curves to the levels of IEC 61672-1, first at five nominal frequencies and
 * then over the whole table. The lookup by letter has to give the same values as the direct
 * functions, and 0 dB for Z.
 */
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
  // The table is rounded to tenths, which alone accounts for up to 0.05 dB.
  expect(Math.abs(aWeightingDb(f) - a)).toBeLessThan(0.06)
  expect(Math.abs(cWeightingDb(f) - c)).toBeLessThan(0.06)
  expect(frequencyWeightingDb('A', f)).toBe(aWeightingDb(f))
  expect(frequencyWeightingDb('C', f)).toBe(cWeightingDb(f))
  expect(frequencyWeightingDb('Z', f)).toBe(0)
})

test('both agree with table 3 of the standard in every third of an octave from 10 Hz to 20 kHz', () => {
  const tables = {
    A: `-70.4 -63.4 -56.7 -50.5 -44.7 -39.4 -34.6 -30.2 -26.2 -22.5 -19.1 -16.1 -13.4 -10.9 -8.6 -6.6 -4.8 -3.2 -1.9
      -0.8 0 0.6 1 1.2 1.3 1.2 1 0.5 -0.1 -1.1 -2.5 -4.3 -6.6 -9.3`,
    C: `-14.3 -11.2 -8.5 -6.2 -4.4 -3 -2 -1.3 -0.8 -0.5 -0.3 -0.2 -0.1 0 0 0 0 0 0
      0 0 0 -0.1 -0.2 -0.3 -0.5 -0.8 -1.3 -2 -3 -4.4 -6.2 -8.5 -11.2`,
  }
  for (const [weighting, table] of Object.entries(tables)) {
    for (const [band, db] of table.split(/\s+/).entries()) {
      // Ten bands to a decade: band 0 is 10 Hz, band 20 is 1000 Hz and band 33 about 19,953 Hz.
      const exactHz = 10 * 10 ** (band / 10)
      expect(Math.abs(frequencyWeightingDb(weighting, exactHz) - Number(db))).toBeLessThan(0.1)
    }
  }
})

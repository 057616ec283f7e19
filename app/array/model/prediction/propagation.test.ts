/*
 * Checks the loss in air, off the axis of a beam and behind a box, at the table's rows, between
 * them and beyond its ends.
 */
import { expect, test } from 'vitest'
import { presetCatalogue } from '../loudspeakers/loudspeaker-catalogue'
import { airDb, dirDbParametric, rearLeakDb } from './propagation'

// √(125 · 250) Hz is halfway between two rows on a logarithmic axis, hence the mean of 0.0004 and
// 0.001.
test.each([
  [20, 0.0004],
  [125, 0.0004],
  [Math.sqrt(125 * 250), 0.0007],
  [1000, 0.005],
  [16000, 0.25],
  [20000, 0.25],
])('air takes at %f Hz %f dB per metre', (f, db) => {
  expect(airDb(f)).toBeCloseTo(db, 12)
})

// ISO 9613-1 at 20 °C, 70 % humidity and 101.325 kPa.
test.each([
  [125, 0.34],
  [250, 1.1],
  [500, 2.8],
  [1000, 5],
  [2000, 9],
  [4000, 22.9],
  [8000, 76.6],
])('a kilometre of air takes about what the standard says: at %d Hz %f dB', (f, db) => {
  // Taking the larger of the ratio and its inverse bounds errors both ways. The widest gap is at
  // 500 Hz: 2.8 / 2 = 1.4.
  const ratio = (1000 * airDb(f)) / db
  expect(Math.max(ratio, 1 / ratio)).toBeLessThan(1.5)
})

test.each([
  ['on axis', 0, 90, 5000, 0],
  ['at half the beamwidth', 45, 90, 1000, -6],
  ['at half the widened beamwidth', 90, 90, 500, -6],
  ['45° off the widened beam', 45, 90, 500, -1.5],
  ['behind a beam that has become all round', 180, 90, 250, 0],
  ['far off the beam', 180, 110, 2000, -30],
  ['behind an omnidirectional box', 180, 360, 2000, 0],
])('%s the beam loses', (_, angle, bw, f, db) => {
  expect(dirDbParametric(angle, bw, 1000, f)).toBeCloseTo(db, 12)
})

// At 63 Hz the leak has reached ln(63 / 40) / ln(100 / 40) = 0.496 of its 6 dB.
test.each([
  [180, 100, -6],
  [180, 5000, -6],
  [180, Math.sqrt(40 * 100), -3],
  [180, 63, -2.97],
  [135, 100, -3],
  [90, 100, 0],
  [180, 40, 0],
])('a sub leaks less at %d° and %f Hz', (angle, f, db) => {
  expect(rearLeakDb(presetCatalogue().get('sub18')!, angle, f)).toBeCloseTo(db, 2)
})

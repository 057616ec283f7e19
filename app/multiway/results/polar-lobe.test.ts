/*
 * Checks the lobe's level on axis, at its half-beamwidth and at the floor, and which curve points
 * are picked, with and without any DI above 3.
 */
import { expect, test } from 'vitest'
import { polarLobeDb, polarPicks } from './polar-lobe'

test.each([
  [0, 45, 0],
  [30, 30, -6.02],
  [90, 120, -40],
  [1, 0.5, -6.02],
])('at %d° a lobe of ±%d° is at %d dB', (angle, half, dB) => {
  expect(polarLobeDb(angle, half)).toBeCloseTo(dB, 2)
})

test.each([
  [
    [0, 1, 4, 5, 6],
    [2, 3, 4],
  ],
  [
    [0, 1, 2],
    [0, 1, 2],
  ],
  [[], []],
])('of a horn with the indices %j dB the points %j are drawn', (indices, picked) => {
  // The frequency is the index, so picks compare as indices.
  const curve = indices.map((DI, freq) => ({ freq, DI, coverageH: 90, coverageV: 40 }))
  expect(polarPicks(curve).map(({ freq }) => freq)).toEqual(picked)
})

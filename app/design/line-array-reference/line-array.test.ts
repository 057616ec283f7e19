/*
 * Holds the geometry and far-field acoustics of the cabinet line to figures that can be worked out
 * by hand.
 */
import { expect, test } from 'vitest'
import {
  arrayFactorRaw,
  beamWidthFromSeries,
  combinedGainDB,
  computeArrayGeometry,
  computeAutoSplay,
  computePolarSeries,
} from './line-array'

const rounded = (values: number[], digits: number) => values.map(value => Number(value.toFixed(digits)))
const beamOf = (n: number, aperture = 0.35) =>
  beamWidthFromSeries(computePolarSeries(computeArrayGeometry(n, 60, 0), 1000, aperture))

test('the line is centred, and each joint turns the cabinets below it', () => {
  const straight = computeArrayGeometry(4, 60, 0)
  expect(
    rounded(
      straight.map(({ y }) => y),
      9,
    ),
  ).toEqual([-0.9, -0.3, 0.3, 0.9])
  const bent = computeArrayGeometry(3, 100, [60])
  expect(
    rounded(
      bent.map(({ y }) => y),
      6,
    ),
  ).toEqual([-0.5, 0, 0.5])
  expect(
    rounded(
      bent.map(({ angle }) => angle * (180 / Math.PI)),
      6,
    ),
  ).toEqual([-40, 20, 20])
})

test.each([
  ['four cabinets from 4 m over 20 m', [4, 4, 6, 20], [3.8, 5.5, 7.7]],
  ['a throw of 1 m counts as 1 to 1.5 m, a low rig as 0.5 m high', [2, 1, 1, 1], [8.1]],
  ['one cabinet has no joint', [1, 4, 6, 20], []],
] as const)('progressive splay: %s', (_, [n, height, near, far], joints) => {
  expect(rounded(computeAutoSplay(n, height, near, far), 1)).toEqual(joints)
})

// The small 0.05 m piston never drops to −6 dB at 1 kHz, so the search runs to both ends of the
// series and yields 360°.
test.each([
  [4, 0.35, 10],
  [1, 0.35, 72],
  [1, 0.05, 360],
])('%d cabinets of %d m beam over %d° at 1 kHz', (n, aperture, beam) => {
  expect(beamOf(n, aperture)).toBe(beam)
})

test('unsplayed cabinets add up on their axis', () => {
  const line = computeArrayGeometry(4, 60, 0)
  expect(arrayFactorRaw(line, 0, 1000, 0.35)).toBeCloseTo(4)
  expect(combinedGainDB(line, 0, 0.35)).toBeCloseTo(20 * Math.log10(4))
})

/*
 * Holds the line-of-cabinets reference to worked figures through its common entry point: geometry,
 * splay, beam width and gain first, then heat colours and the level on a venue plan. Most cases
 * build a line with computeArrayGeometry and hand it to the acoustic functions, so a fault in the
 * geometry shows up in several tests.
 */
import { expect, test } from 'vitest'
import {
  arrayFactorRaw,
  beamWidthFromSeries,
  combinedGainDB,
  computeArrayGeometry,
  computeAutoSplay,
  computePolarSeries,
  pointInPolygon,
  spectrumColor,
  type VenueMap,
  venueSPLAtPixel,
} from './line-array-reference'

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
  // The list names only the first joint; the second counts as 0°. Raw angles 0, 60, 60 have a mean
  // of 40, which gives −40, 20, 20. Each step down is 100 cm × cos 60° = 0.5 m.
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
  // The factor is 4 in every band, so the mean power is 16, or about 12 dB.
  expect(combinedGainDB(line, 0, 0.35)).toBeCloseTo(20 * Math.log10(4))
})

test.each([
  [0, 'rgb(20,20,60)'],
  [0.25, 'rgb(15,105,160)'],
  [0.5, 'rgb(0,188,135)'],
  [1, 'rgb(230,40,40)'],
  [-0.1, 'rgb(230,40,40)'],
  [Number.NaN, 'rgb(230,40,40)'],
])('the heat colour at %d', (t, colour) => {
  expect(spectrumColor(t)).toBe(colour)
})

test('the venue map is loudest where the array aims, and only inside the plan', () => {
  const map = { arrayPx: { x: 0, y: 0 }, arrayRotDeg: 90, scalePxPerM: 10 } as VenueMap
  const state = {
    elements: computeArrayGeometry(4, 60, 0),
    aperture: 0.35,
    apertureH: 0.4,
    SPLfull: 130,
    mountH: 1.2,
    n: 4,
  }
  const levelAt = (x: number, y: number) => venueSPLAtPixel(x, y, state, map, 1.2)
  // 100 px at 10 px per metre is 10 m, which costs 20 dB; four cabinets in step add 12.
  expect(levelAt(-100, 0)).toBeCloseTo(130 + 20 * Math.log10(4) - 20)
  expect(levelAt(-100, 50)).toBeCloseTo(levelAt(-100, -50))
  // The two points are almost equally far away, 11.18 m and 11.1 m, so the difference comes from
  // direction rather than distance.
  expect(levelAt(-100, 50)).toBeLessThan(levelAt(-111, 0))

  // A V cut into the upper edge down to (5, 3): the point (5, 5) lies within the outer bounds yet
  // outside the plan.
  const notched = [
    { x: 0, y: 0 },
    { x: 10, y: 0 },
    { x: 10, y: 10 },
    { x: 5, y: 3 },
    { x: 0, y: 10 },
  ]
  expect([
    pointInPolygon(1, 5, notched),
    pointInPolygon(5, 5, notched),
    pointInPolygon(11, 5, notched),
  ]).toEqual([true, false, false])
})

/*
 * Checks the venue level against values worked out by hand, and the polygon test against an
 * outline with a notch.
 */
import { expect, test } from 'vitest'
import { computeArrayGeometry } from './line-array'
import { pointInPolygon, type VenueMap, venueSPLAtPixel } from './venue-level'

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
  // 100 px at 10 px per metre are 10 m, which costs 20 dB; four cabinets in phase add about 12 dB.
  expect(levelAt(-100, 0)).toBeCloseTo(130 + 20 * Math.log10(4) - 20)
  expect(levelAt(-100, 50)).toBeCloseTo(levelAt(-100, -50))
  // Both points are some 11 m away, so distance alone makes less than 0.1 dB.
  expect(levelAt(-100, 50)).toBeLessThan(levelAt(-111, 0))

  // At y = 5 the notch spans about x = 3.6 to 6.4, so (5, 5) is outside.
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

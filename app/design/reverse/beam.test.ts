/*
 * Pins the closed-form solver, the array factor and the limits of the handles, whose shared angles
 * carry over from step to step.
 */
import { expect, test } from 'vitest'
import { arrayFactor, beamHandles, beamResultFor, turnHandle } from './beam'

// At 90° the formula asks for 0.81 cabinets, rounded up to 1 and then raised to the minimum of 2.
test.each([
  [5, 14, '0.0'],
  [10, 7, '0.0'],
  [20, 4, '0.0'],
  [30, 3, '0.0'],
  [40, 2, '0.0'],
  [41, 2, '5.5'],
  [60, 2, '15.0'],
  [90, 2, '30.0'],
  [180, 2, '75.0'],
])('a beam of %d° takes %d cabinets, %s° apart', (width, N, splay) => {
  expect(beamResultFor(width)).toEqual({ beamWidth: String(width), N, splay })
})

test('the pattern is whole on axis and null where the cabinets cancel', () => {
  expect(arrayFactor(4, 0)).toBe(1)
  // Four cabinets 0.6 m apart first cancel at about 8.2°.
  const firstNull = (Math.asin(0.343 / (4 * 0.6)) * 180) / Math.PI
  expect(arrayFactor(4, firstNull)).toBeCloseTo(0, 9)
})

test('beam handles stay in front and 5° apart', () => {
  const [left, right] = beamHandles
  turnHandle(right, 250)
  expect(right.angle).toBe(90)
  turnHandle(left, 200)
  expect(left.angle).toBe(-90)
  turnHandle(left, 88)
  turnHandle(left, 120)
  expect(left.angle).toBe(85)
  turnHandle(right, 0)
  expect(right.angle).toBe(90)
})

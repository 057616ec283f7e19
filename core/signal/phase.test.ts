/*
 * Checks the wrapping of single angles and the unwrapping of whole series, half turns included.
 */
import { expect, test } from 'vitest'
import { unwrapDeg, wrapTo180 } from './phase'

test('an angle wraps into (−180, 180]', () => {
  expect([340, -180, 180, -190, 725].map(wrapTo180)).toEqual([-20, 180, 180, 170, 5])
})

test.each([
  ['170 -170 -100', '170 190 260'],
  ['0 181', '0 -179'],
  ['0 180 0', '0 180 0'],
  ['0 540 -900', '0 180 180'],
])('the phases %s unwrap to %s', (phases, unwrapped) => {
  // In the last row the step of 540 takes off one turn and that of −1440 adds four, so both read
  // 180.
  expect(unwrapDeg(phases.split(' ').map(Number)).join(' ')).toBe(unwrapped)
})

test("an analyser's mark for overflow unwraps in one step", () => {
  expect(unwrapDeg([0, 9.9e37, 10]).every(Number.isFinite)).toBe(true)
})

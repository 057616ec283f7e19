/*
 * Holds `fmt` to its rounding and its real minus sign, and `clamp` to its answer when the bounds
 * are crossed.
 */
import { expect, test } from 'vitest'
import { clamp, fmt } from './numbers'

test.each([
  [1.25, 1, '1.3'],
  [-2.5, 2, '−2.50'],
  [-0.04, 1, '−0.0'],
  [0, 1, '0.0'],
])('%f with %d decimals reads %s', (value, decimals, text) => {
  expect(fmt(value, decimals)).toBe(text)
})

test('with its bounds crossed, clamp gives the upper one', () => {
  expect([clamp(5, 0, 3), clamp(-5, 0, 3), clamp(1, 4, 2)]).toEqual([3, 0, 2])
})

/*
 * Checks which texts typedNumber reads as a number and which it refuses whole with undefined.
 */
import { expect, test } from 'vitest'
import { typedNumber } from './typed-number'

// '1.234,5' is refused because its comma becomes a second point: 1.234.5.
test.each([
  [' 3,5\n', 3.5],
  ['.25', 0.25],
  ['+4.', 4],
  ['−4', -4],
  ['–0,5', -0.5],
  ['', undefined],
  ['-', undefined],
  ['2k', undefined],
  ['1/2', undefined],
  ['3e5', undefined],
  ['1 800', undefined],
  ['1.234,5', undefined],
  ['0x10', undefined],
  ['Infinity', undefined],
])('%j is typed for %j', (text, number) => {
  expect(typedNumber(text)).toBe(number)
})

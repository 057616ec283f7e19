/*
 * Checks the colour scale: the bytes of a colour, the blend between neighbouring colours and the
 * automatic top.
 */
import { expect, test } from 'vitest'
import { BELOW_RGB, COLOR_RGB, colorForSmooth, hexToRgb, scaleTopFor } from './map-colours'

test('a colour text gives its bytes', () => {
  expect(hexToRgb('#1D3557')).toEqual([29, 53, 87])
})

// With the top at 135 and 3 dB per colour, 133.5 lies at position 0.5, the mean of the first two
// colours. From position 8 on the colour under the scale holds.
test.each([
  ['above the top', 150, COLOR_RGB[0]],
  ['at the top', 135, COLOR_RGB[0]],
  ['half-way to the second colour', 133.5, [240.5, 95, 35]],
  ['at the fourth colour', 126, COLOR_RGB[3]],
  ['at the last colour', 114, COLOR_RGB[7]],
  ['half-way under the scale', 112.5, [14.5, 86, 134.5]],
  ['24 dB under the top', 111, BELOW_RGB],
  ['silence', -Infinity, BELOW_RGB],
  ['no number', NaN, BELOW_RGB],
])('a level %s', (_, level, colour) => {
  expect(colorForSmooth(level, 135)).toEqual(colour)
})

// 118.2 / 3 = 39.4 goes up to 40 steps, so 120; a whole multiple such as 102 stays.
test.each([
  [101.2, 102],
  [102, 102],
  [118.2, 120],
  [-Infinity, 0],
])('the loudest level %d dB puts the automatic top at %d dB', (loudest, top) => {
  expect(scaleTopFor(loudest)).toBe(top)
})

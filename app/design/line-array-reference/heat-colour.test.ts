/*
 * Checks blending between colour stops: 0.25 lies midway from 0.15 to 0.35, so each channel is
 * averaged.
 */
import { expect, test } from 'vitest'
import { spectrumColor } from './heat-colour'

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

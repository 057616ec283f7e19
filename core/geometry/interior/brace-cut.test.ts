/*
 * Checks that a brace's stored depth span is shortened to its cut outline in a tilted box and left
 * alone in an untilted one.
 */
import { expect, test } from 'vitest'
import { boxDimsOf } from '../box-dims'
import { fittedBrace } from './brace-cut'

test('a brace is drawn as deep as a sloping lid leaves it, and elsewhere as it is stored', () => {
  const brace = { ny: 330 / 410, thickMm: 18, spanNzStart: 0.1, spanNzEnd: 1 }
  const monitor = { W: 560, H: 440, D: 400, T: 15, shape: 'trapezoid' }
  const fitted = fittedBrace(brace, boxDimsOf({ ...monitor, tiltDeg: 35 }))
  // The inner depth is 400 − 2 · 15 = 370 mm, so the end moves from 370 to about 236.7 mm.
  expect([fitted.spanNzStart, fitted.spanNzEnd * 370]).toEqual([
    expect.closeTo(0.1),
    expect.closeTo(236.7, 1),
  ])
  const crossed = fittedBrace(
    { ...brace, spanNzStart: 1, spanNzEnd: 0.1 },
    boxDimsOf({ ...monitor, tiltDeg: 35 }),
  )
  // A span stored back to front keeps its order.
  expect([crossed.spanNzEnd, crossed.spanNzStart]).toEqual([fitted.spanNzStart, fitted.spanNzEnd])
  // Without tilt the very same object comes back, not a copy.
  expect(fittedBrace(brace, boxDimsOf(monitor))).toBe(brace)
})

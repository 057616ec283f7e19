/*
 * Checks the arithmetic behind zooming, panning and fitting the y axis, with no canvas involved.
 */
import { expect, test } from 'vitest'
import { valueRange, visibleRange } from './chart-ranges'
import { panned, wholeRange, zoomed } from './viewport'

const about = (x0: number, x1: number) => ({ x0: expect.closeTo(x0, 9), x1: expect.closeTo(x1, 9) })

test('the view zooms about the pointer, down to a hundredth, and never leaves the data', () => {
  // The exponent is −ln 2, so the span halves to 0.5. The start is 0.2 − 0.2 · 0.5 = 0.1.
  expect(zoomed(wholeRange(), 0.2, -1000 * Math.LN2)).toEqual(about(0.1, 0.6))
  expect(zoomed(wholeRange(), 1, -1e6)).toEqual(about(0.99, 1))
  expect(zoomed({ x0: 0.8, x1: 0.9 }, 0.5, 1e6)).toEqual(wholeRange())
  expect(panned({ x0: 0.1, x1: 0.6 }, 0.1)).toEqual(about(0.05, 0.55))
  expect(panned({ x0: 0.1, x1: 0.6 }, -5)).toEqual(about(0.5, 1))
})

test('the y axis spans what is visible; a gap is no zero', () => {
  const curve = { x: [20, 200, 2000, 20_000], y: [0, 100, null, 200] }
  const axis = { logX: true, xMin: 20, xMax: 20_000 }
  // The window starts near 159 Hz, so 100 and 200 count, with 8 of headroom on each side.
  expect(valueRange([curve], visibleRange(axis, { x0: 0.3, x1: 1 }))).toEqual([92, 208])
  expect(valueRange([curve], [1000, 3000])).toEqual([-1.16, 1.16])
  expect(valueRange([curve], [200, 200])).toEqual([98.84, 101.16])
})

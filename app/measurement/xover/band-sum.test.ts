/*
 * Checks the search for a band's delay and polarity, the sum of bands and the saved copy on
 * computed traces whose right answer is known. The high-passed `top` serves as the reference
 * wherever a test needs a second band.
 */
import { expect, test } from 'vitest'
import { exampleTrace, linkwitzRiley } from '../traces/example-trace'
import { alignedCopy, bestAdjustment, NOT_ADJUSTED, sumOfBands } from './band-sum'

const top = exampleTrace({ delayMs: 45 }, linkwitzRiley('highpass'))
/**
 * Wider than the 50 to 500 Hz that the search hears, so the sum must also be flat where nothing
 * was fitted.
 */
const freqs = top.freqs.filter(hertz => hertz >= 20 && hertz <= 1000)

// 42 ms turn the phase by more than half a circle between two points of the coarser grid.
test.each([
  [48_000, 0.001],
  [44_100, 0.15],
  [96_000, 0.6],
])(
  'a subwoofer captured at %d Hz, early and inverted, is found again and then sums flat',
  (rate, tolerance) => {
    // The sub is 45 − 42.35 = 2.65 ms early, and its inversion calls for a flip.
    const sub = exampleTrace({ delayMs: 42.35, polarity: 'inverted' }, linkwitzRiley('lowpass'), rate)
    const found = bestAdjustment(top, sub)!
    expect(found).toEqual({ delayMs: 2.65, flipped: true })
    const sum = sumOfBands(
      [
        { trace: top, ...NOT_ADJUSTED },
        { trace: sub, ...found },
      ],
      freqs,
    )
    for (const point of sum) expect(Math.abs(point!.db)).toBeLessThan(tolerance)
  },
)

test('of equal candidates the first wins: normal polarity, the most negative delay', () => {
  // At 250 Hz alone, delays 4 ms apart are the same, and a flip is the same as 2 ms.
  const tone = exampleTrace({ freqs: [250] })
  expect(bestAdjustment(tone, tone)).toEqual({ delayMs: -4, flipped: false })
})

test('outside its range a band has no points', () => {
  const tweeter = exampleTrace({ freqs: [600, 800] })
  const sum = sumOfBands(
    [top, tweeter].map(trace => ({ trace, ...NOT_ADJUSTED })),
    [500, 700, 900],
  )
  // 700 Hz lies between the tweeter's two points; 500 and 900 Hz lie outside them.
  expect(sum.map(Boolean)).toEqual([false, true, false])
  expect(bestAdjustment(top, tweeter)).toBeNull()
})

test('a saved band holds its adjustment, and shares nothing with its source', () => {
  const trace = exampleTrace({ freqs: [250, 1000], delayMs: 4, kind: 'measured', savedAt: 5 })
  const copy = alignedCopy({ trace, delayMs: 1, flipped: true })
  // At 250 Hz the added 1 ms turns the phase by −90°, and the flip makes it 90°. At 1000 Hz it is
  // a full circle, so the flip alone remains: 180°, written as −180°.
  expect(copy).toMatchObject({
    label: "Top · XOVER'd",
    phaseDeg: [90, -180],
    delayMs: 5,
    polarity: 'inverted',
  })
  expect(Object.keys(copy).filter(key => /^(h..|kind|savedAt)$/.test(key))).toEqual([])
  expect(copy.magDb).not.toBe(trace.magDb)
})

/*
 * Checks the box solver from the search for a volume up to the finished answer with its verdict.
 * Most cases go through `solve`, which lays a few changes over a ported target of 50 Hz tuned to
 * 45 Hz and over the default driver. The others call the response functions directly, where a
 * limit of theirs is at stake. The expected litres and hertz belong to the default driver's data
 * and change with them.
 */
import { describe, expect, test } from 'vitest'
import { DEFAULT_DRIVER } from '../default-driver'
import { computeF3Ported, computeF3Sealed, portedResponseCurve, sealedResponseCurve } from './box-response'
import { findVbSealed } from './box-search'
import { solveBox, type Target } from './solved-box'

const driver = DEFAULT_DRIVER
const solve = (target: Partial<Target>, changes: Partial<typeof driver> = {}) =>
  solveBox({ boxType: 'ported', f3: 50, fb: 45, level: 0, ...target }, { ...driver, ...changes })

describe('the closed box', () => {
  test('reaches a target within reach to half a percent', () => {
    for (const f3 of [80, 100, 200]) {
      const reached = computeF3Sealed(findVbSealed(f3, driver), driver)
      expect(Math.abs(reached / f3 - 1)).toBeLessThan(0.006)
    }
  })

  // The result's `F3` repeats the 40 Hz asked for, not what the box reaches; only `missedAt` tells
  // of that.
  test('answers a target out of reach with the box whose F3 is lowest, not with the largest', () => {
    const { result } = solve({ boxType: 'sealed', f3: 40 })
    expect(result).toEqual({
      Vb: '36.5',
      Fb: '74.4',
      portDiam: '0.0',
      portLen: '0.0',
      Qtc: '0.707',
      F3: '40',
      boxType: 'sealed',
      alignment: 'Butterworth',
    })
    // Volumes on both sides of 36.5 L are tried, as F3 rises again in a box that is too large.
    const f3 = (Vb: number) => computeF3Sealed(Vb, driver)
    for (const Vb of [20, 30, 60, 200, 2700]) expect(f3(Vb)).toBeGreaterThanOrEqual(f3(36.5))
  })

  test('of a driver whose Q is high already may grow to 30 Vas', () => {
    expect(solve({ boxType: 'sealed', f3: 20 }, { Qts: 0.8 }).result.Vb).toBe('2700.0')
  })
})

describe('the vented box', () => {
  test('for 50 Hz tuned to 45 Hz', () => {
    expect(solve({}).result).toMatchObject({ Vb: '51.0', Fb: '45.0', portDiam: '13.0', portLen: '28.8' })
  })

  // With F3 at 50 Hz a tuning is kept from 25 to 75 Hz, both included. Below that it becomes 0.85
  // × 50 = 42.5 Hz, above it 1.1 × 50 = 55 Hz.
  test.each([
    [20, '42.5'],
    [25, '25.0'],
    [75, '75.0'],
    [80, '55.0'],
  ])('asked for a tuning of %d Hz takes %s Hz', (fb, tuned) => {
    expect(solve({ fb }).result.Fb).toBe(tuned)
  })

  test('that is up at 20 Hz already has its F3 there, and one that never comes up has it under its tuning', () => {
    expect(computeF3Ported(500, 15, { Fs: 15, Qts: 0.5, Vas: 500 })).toBe(20)
    expect(computeF3Ported(0.5, 200, driver)).toBe(140)
  })
})

// The bounds 0.68 and 0.72 themselves still count as Butterworth. Beyond them the two box types
// take opposite names for the same Q.
test.each([
  ['sealed', 0.73, 'Under-damped (QB3/C4)'],
  ['sealed', 0.7, 'Butterworth'],
  ['sealed', 0.6, 'Over-damped (Bessel)'],
  ['ported', 0.73, 'Over-damped (Bessel)'],
  ['ported', 0.72, 'Butterworth'],
  ['ported', 0.67, 'Under-damped (QB3/C4)'],
] as const)('a %s box with Q %d is called %s', (boxType, Q, alignment) => {
  // So little compliance that any box leaves the driver's own Q.
  const { result } = solve({ boxType }, { Fs: 40, Qts: Q, Vas: boxType === 'sealed' ? 1e-9 : 90 })
  expect(result.alignment).toBe(alignment)
})

test('the achieved curve peaks at the level asked for', () => {
  // The raw curve's own peak is subtracted before the level is added, so the driver's Q can't
  // shift the maximum.
  const { achieved } = solve({ level: -4.5 }, { Qts: 3 })
  expect(achieved.freqs).toHaveLength(177)
  expect(Math.max(...achieved.spls)).toBeCloseTo(-4.5, 9)
})

test('levels of the raw curves stay between −60 and +20 dB', () => {
  const vented = portedResponseCurve(5, 120, { Fs: 120, Qts: 200, Vas: 90 }).spls
  expect(Math.max(...vented)).toBeLessThanOrEqual(20)
  expect(Math.min(...sealedResponseCurve(0.01, driver).spls)).toBe(-60)
})

// Only the full length of the curve is asked for; the figures may be nonsense, but nothing may
// throw.
test.each([0, -40, 1e308])('a senseless Fs of %d still ends in an answer', Fs => {
  for (const boxType of ['sealed', 'ported'] as const) {
    expect(solve({ boxType }, { Fs, Qts: 0, Vas: 0 }).achieved.freqs).toHaveLength(177)
  }
})

// A miss is more than a tenth off: for 60 Hz the limit is 66 Hz, so 75 Hz misses, while for 70 Hz
// up to 77 Hz passes.
test.each<[Partial<Target>, number | null]>([
  [{ f3: 25, fb: 22 }, 76],
  [{ boxType: 'sealed', f3: 60 }, 75],
  [{ boxType: 'sealed', f3: 70 }, null],
  [{ f3: 50, fb: 45 }, null],
])('the box for %j misses its target at %s Hz', (target, frequency) => {
  const { missedAt } = solve(target)
  expect(missedAt && Math.round(missedAt)).toBe(frequency)
})

test('a tuning above F3 that costs far more air is told of one that does with less, and that one keeps its word', () => {
  const target = { f3: 36.2, fb: 42 }
  const { result, leaner } = solve(target)
  // F3 is rounded to a tuning of 36 Hz, and 111.3 L is less than 221.7 / 1.3 = 170.5 L.
  expect([result.Vb, leaner]).toEqual(['221.7', { tuning: 36, litres: expect.closeTo(111.3, 1) }])
  expect(solve({ ...target, fb: 36 })).toMatchObject({
    result: { Vb: '111.3' },
    missedAt: null,
    leaner: null,
  })
  // The same 111.3 L at 36 Hz would do here too, but the saving stays under the factor of 1.3.
  expect(solve({ f3: 36.2, fb: 37 }).leaner).toBeNull()
  // A smaller box tuned to 28 Hz would miss them.
  expect(solve({ f3: 28, fb: 42 }).leaner).toBeNull()
})

/*
 * Checks the suggested boxes against published figures, against a full simulation of the same box
 * and against drivers that can't reach the response. Most cases set the driver by its total Q
 * alone, with the coil inductance at 0.
 */
import { expect, test } from 'vitest'
import { consistentDriver } from '../driver'
import { exampleDesign } from '../example-design'
import { simulate } from '../simulate'
import { alignmentTarget } from './alignment'

/**
 * `Qes` is solved from 1/Qts = 1/Qms + 1/Qes with `Qms` at 5: a `Qts` of 0.35 needs 1.75 / 4.65,
 * about 0.376.
 */
const driver = (Qts: number) =>
  consistentDriver({ ...exampleDesign().driver, Le: 0, Qms: 5, Qes: (5 * Qts) / (5 - Qts) })

test.each([
  ['butterworth', Math.SQRT1_2, 1],
  ['bessel', 1 / Math.sqrt(3), 1.272],
  ['chebyshev', 1, 0.786],
] as const)('%s is the closed box with Qtc %d and its published cut-off', (alignment, totalQ, ratio) => {
  const { volume, f3, tuningFreq } = alignmentTarget(driver(0.35), alignment)
  // A closed box raises resonance and Q by √(1 + Vas/V), here with a Vas of 90 L. Butterworth
  // needs 0.7071 / 0.35 = 2.02, which gives 90 / (2.02² − 1), about 29 L.
  const raise = Math.sqrt(1 + 90 / volume)
  expect(0.35 * raise).toBeCloseTo(totalQ, 2)
  expect(f3 / (40 * raise)).toBeCloseTo(ratio, 2)
  expect(tuningFreq).toBe(0)
})

test('QB3 and C4 meet in the fourth-order Butterworth box, at losses of 7 with Qts 0.405 and Vas/V 1.061', () => {
  for (const alignment of ['qb3', 'c4'] as const) {
    const { volume, tuningFreq, f3 } = alignmentTarget(driver(0.4048), alignment)
    expect(90 / volume).toBeCloseTo(1.061, 1)
    expect(tuningFreq).toBeCloseTo(40, 0)
    expect(f3).toBeCloseTo(40, 0)
  }
})

// The last row allows a higher hump because C4 reaches a `Qts` this high only through responses
// with ripple.
test.each([
  [0.3, 'qb3', 0.2],
  [0.3, 'c4', 0.2],
  [0.5, 'c4', 0.2],
  [0.7, 'c4', 1.2],
] as const)(
  'the box for a Qts of %d in %s comes out as promised, with no hump above %d dB',
  (Qts, alignment, hump) => {
    const target = alignmentTarget(driver(Qts), alignment)
    const { metrics, spl, frequencies } = simulate(
      exampleDesign({
        driver: { Le: 0, Qms: 5, Qes: (5 * Qts) / (5 - Qts) },
        box: { volume: target.volume, tuningFreq: target.tuningFreq, alignment },
        options: { damping: 'none' },
      }),
    )
    expect(Math.abs(metrics.f3 / target.f3 - 1)).toBeLessThan(0.03)
    expect(Math.max(...spl.filter((_, i) => frequencies[i] < 200)) - 97.5).toBeLessThan(hump)
    // The simulation has to report the very target that its box was built from.
    expect(metrics.alignment).toEqual(target)
  },
)

test('a driver that reaches no such box is told so', () => {
  // A volume of 0 marks a box that can't be reached, and the note carries the limit on `Qts`,
  // rounded to two digits.
  expect(alignmentTarget(driver(0.5), 'qb3')).toMatchObject({
    volume: 0,
    note: expect.stringContaining('0.40'),
  })
  expect(alignmentTarget(driver(0.2), 'c4')).toMatchObject({
    volume: 0,
    note: expect.stringContaining('0.24 or more'),
  })
  // 0.8 is already above the 0.707 of Butterworth, and a closed box can only raise the Q.
  expect(alignmentTarget(driver(0.8), 'butterworth')).toMatchObject({ volume: 0 })
})

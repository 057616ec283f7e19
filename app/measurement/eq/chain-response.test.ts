/*
 * Checks the filter chain from its response through to the exported table and the saved trace, and
 * the settings a trace starts with. The expected curves come from sources apart from
 * `chainResponse`: analogue formulas worked out here, the plain cascade, or sums simple enough to
 * do by hand. The export is compared as text that has been parsed again, so its rounding sets the
 * tolerances.
 */
import { expect, test } from 'vitest'
import { cascadeResponseAt, type EqFilter } from '../../../core/signal/filter-response'
import { wrapBelow180 } from '../../../core/signal/phase'
import { exampleTrace, linkwitzRiley } from '../traces/example-trace'
import { chainCsv, chainResponse, equalisedCopy } from './chain-response'
import { baselineOf, firstSettings, newFilter, octaveFromQ, qFromOctave } from './settings'

const RATE = 44_100
/**
 * `A` is the square root of the amplitude gain, so A² stands for the full 7 dB and must match
 * `gainDb` in `filters`.
 */
const [A, Q] = [10 ** (7 / 40), 0.9]
const slope = Math.sqrt(A) / Q

/** The analogue prototypes, as the coefficients of s², s and 1 above and below the line. */
const PROTOTYPES: Record<EqFilter['type'], number[][]> = {
  peaking: [
    [1, A / Q, 1],
    [1, 1 / (A * Q), 1],
  ],
  lowshelf: [
    [A, A * slope, A * A],
    [A, slope, 1],
  ],
  highshelf: [
    [A * A, A * slope, A],
    [1, slope, A],
  ],
  lowpass: [
    [0, 0, 1],
    [1, 1 / Q, 1],
  ],
  highpass: [
    [1, 0, 0],
    [1, 1 / Q, 1],
  ],
}
const filters = Object.keys(PROTOTYPES).map(
  type => ({ type, freq: 3000, gainDb: 7, q: Q, bypass: false }) as EqFilter,
)

test.each(filters)('the exported $type is its analogue prototype under the bilinear transform', filter => {
  const [header, ...rows] = chainCsv([filter], RATE).split('\n')
  expect([header, rows.length]).toEqual(['freq_hz,gain_db,phase_deg', 119])
  for (const [i, row] of rows.entries()) {
    const [, db, deg] = row.split(',').map(Number)
    // Row 67 is 1000 Hz and the rows are a twelfth of an octave apart. The frequency is worked out
    // anew because the exported one is rounded. The tangents are the bilinear transform's warping,
    // and `w` is 1 at the 3000 Hz corner.
    const w = Math.tan((Math.PI * 1000 * 2 ** ((i - 67) / 12)) / RATE) / Math.tan((Math.PI * 3000) / RATE)
    // With s = i·w, s² is −w². The imaginary part comes first, as `Math.atan2` takes it.
    const [above, below] = PROTOTYPES[filter.type].map(([s2, s1, s0]) => [s1 * w, s0 - s2 * w * w] as const)
    // Two decimals may be off by 0.005 dB, and the one decimal of the phase by 0.05°.
    expect(Math.abs(db - 20 * Math.log10(Math.hypot(...above) / Math.hypot(...below)))).toBeLessThan(0.006)
    expect(
      Math.abs(wrapBelow180(deg - ((Math.atan2(...above) - Math.atan2(...below)) * 180) / Math.PI)),
    ).toBeLessThan(0.06)
  }
})

test('a chain is the plain cascade at every point, and an empty one exports zeros', () => {
  const chain = [...filters, { ...newFilter(500, -9), q: 0 }, { ...newFilter(800, 12), bypass: true }]
  const freqs = [30, 500, 2900, 18_000]
  const { db, deg } = chainResponse(chain, freqs, RATE)
  for (const [i, hertz] of freqs.entries()) {
    expect(db[i]).toBeCloseTo(cascadeResponseAt(chain, hertz, RATE).db, 6)
    expect(deg[i]).toBeCloseTo(cascadeResponseAt(chain, hertz, RATE).deg, 6)
  }
  expect(chainCsv([], RATE).split('\n')[1]).toBe('20.9,0.00,0.0')
})

test('the saved copy takes gain, delay and polarity into its curves, bypassed or not', () => {
  const trace = exampleTrace({ freqs: [250] })
  const settings = { gainDb: 2, delayMs: 1, polarity: 'inverted', bypass: false } as const
  // At its corner a low-pass of Q 1 has 0 dB and turns by −90°, as much as the delay.
  const chain: EqFilter[] = [newFilter(250, 6), { ...newFilter(250), type: 'lowpass', q: 1 }]
  // 6 dB from the peak, 0 from the low-pass and 2 overall make 8. The phase is −90° from the
  // low-pass, −90° from 1 ms at 250 Hz and 180° from the polarity. Bypass drops only the chain,
  // which leaves 2 dB and 90°.
  expect(equalisedCopy(trace, chain, settings, RATE)).toMatchObject({
    magDb: [expect.closeTo(8)],
    phaseDeg: [expect.closeTo(0)],
    delayMs: 1,
    polarity: 'inverted',
  })
  expect(equalisedCopy(trace, chain, { ...settings, bypass: true }, RATE)).toMatchObject({
    magDb: [2],
    phaseDeg: [expect.closeTo(90)],
  })
})

// A corner at 0 Hz, a gain too large for a double once it is a factor, and a corner above half the
// sample rate.
test.each([newFilter(0, 6), newFilter(1000, 1e6), newFilter(30_000, 6)])(
  'no NaN reaches a trace from %j',
  filter => {
    const { magDb, phaseDeg } = equalisedCopy(exampleTrace(), [filter], firstSettings(), RATE)
    expect([...magDb, ...phaseDeg].every(Number.isFinite)).toBe(true)
  },
)

test('the first scale is the smallest that holds the audible part of the trace', () => {
  const scaleFor = (magDb: number[]) => firstSettings({ freqs: [10, 100, 1000, 10_000], magDb }).scaleDb
  // The value at 10 Hz must not count. Around 80 dB the rest strays by 6, 13 and 80 dB, and the
  // last is more than its scale of 48 holds.
  expect(
    [
      [-90, 80, 86, 74],
      [0, 80, 93, 80],
      [0, 80, 0, 80],
    ].map(scaleFor),
  ).toEqual([6, 18, 48])
})

test('a subwoofer stands at 0 dB by its peak, any other trace by its point at 30 %', () => {
  const baseline = (type: 'lowpass' | 'highpass', gainDb: number) => {
    const { freqs, magDb } = exampleTrace({}, linkwitzRiley(type))
    return baselineOf(
      freqs,
      magDb.map(db => db + gainDb),
    )
  }
  expect([baseline('lowpass', 7), baseline('highpass', 7)]).toEqual([7, 7].map(db => expect.closeTo(db, 1)))
  const freqs = [10, 100, 1000, 10_000]
  // A peak 24 dB above the other audible points does not yet make a subwoofer, 24.1 dB does. The
  // 99 dB at 10 Hz is passed over.
  expect([24, 24.1].map(db => baselineOf(freqs, [99, 0, db, 0]))).toEqual([0, 24.1])
})

test('bandwidth and Q', () => {
  expect([qFromOctave(1), qFromOctave(1 / 3), octaveFromQ(1.4)].map(value => value.toFixed(4))).toEqual([
    '1.4142',
    '4.3185',
    '1.0098',
  ])
})

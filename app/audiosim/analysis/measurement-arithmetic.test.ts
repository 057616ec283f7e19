/*
 * Checks the transforms, impulse response, transfer function and smoothing against results known
 * in advance: small sums done by hand, filters whose response is known, and a slow scan of every
 * smoothing window. Most inputs are written as text through `points`, where a missing third number
 * means a point without a phase.
 */
import { describe, expect, test } from 'vitest'
import { biquadResponseAt } from '../../../core/signal/filter-response'
import { wrapTo180 } from '../../../core/signal/phase'
import { points, roomSweep, smoothByScanning } from './example-measurements'
import { computeImpulseResponse, resampleToLinearGrid } from './impulse-response'
import { smoothFractionalOctave } from './smoothing'
import { computeTransferFunction } from './transfer-function'
import { fft, ifft } from './transforms'

/**
 * Transforms leave rounding errors, so lists are compared entry by entry, to within half a unit of
 * the last digit asked for.
 */
const near = (values: number[], digits = 9) => values.map(value => expect.closeTo(value, digits))

test('the transforms work in place on plain lists, and check the length', () => {
  const [re, im] = [
    [1, 2, 3, 4],
    [0, 0, 0, 0],
  ]
  // The steps build on each other: `fft` overwrites `re` and `im`, and the `ifft` below starts
  // from that spectrum. The first bin is the plain sum, 10, as the forward transform is unscaled.
  expect(fft(re, im).re).toBe(re)
  expect([re, im]).toEqual([near([10, -2, -2, -2]), near([0, 2, 0, -2])])
  expect(ifft(re, im).re).toEqual(near([1, 2, 3, 4]))
  expect(fft([5], [1])).toEqual({ re: [5], im: [1] })
  expect(() => fft([], [])).toThrow('fft(): length must be a power of 2, got 0')
  expect(() => ifft([1, 2, 3], [0, 0, 0])).toThrow('fft(): length must be a power of 2, got 3')
})

describe('the impulse response', () => {
  // 1025 points up to 24 kHz, spaced like the default grid of 1024 bins, so resampling hardly
  // alters them. The first sits just above 0 Hz, and the grid holds its value down to 0.
  const measured = (at: (hertz: number) => [value: number, phaseDeg: number | null]) => ({
    data: Array.from({ length: 1025 }, (_, bin) => {
      const frequencyHz = Math.max(1e-6, (bin * 24_000) / 1024)
      const [value, phaseDeg] = at(frequencyHz)
      return { frequencyHz, value, phaseDeg }
    }),
  })

  test('rests on a grid that holds the edges', () => {
    const data = points('100 80 170, 200 86 -170')
    // The bins lie at 0, 50, 100, 150 and 200 Hz. The phase -170 is unwrapped to 190, so 150 Hz
    // gets 180 and not 0.
    expect(resampleToLinearGrid({ data }, { nBins: 4 })).toEqual({
      magDb: [80, 80, 80, 83, 86],
      phaseDeg: [170, 170, 170, 180, 190],
      hasPhase: true,
      fMax: 200,
    })
    expect(resampleToLinearGrid({ data }, { nBins: 4, maxFreqHz: 400 }).magDb).toEqual([80, 80, 86, 86, 86])
    expect(() => computeImpulseResponse({ data: points('100 80') })).toThrow('minimal 2 titik')
  })

  test("of a minimum-phase filter's magnitude is its coefficients, also when some points have a phase", () => {
    // Both zeros have magnitude 0.5, inside the unit circle, which makes the filter minimum-phase;
    // with no feedback its impulse response is just b0, b1 and b2.
    const filter = { b0: 1, b1: -0.6, b2: 0.25, a1: 0, a2: 0 }
    const dataset = measured(hertz => [biquadResponseAt(filter, hertz, 48_000).db, hertz > 100 ? 45 : null])
    // 1000 is no power of 2, so the default of 1024 bins is used, giving 2048 samples: three
    // coefficients and 2045 zeros. The 45 degrees must have no effect, because points up to 100 Hz
    // lack a phase.
    const response = computeImpulseResponse(dataset, { nBins: 1000 })
    expect(response).toMatchObject({ usedMinimumPhase: true, fs: 48_000, nBins: 1024 })
    expect(response.amplitude).toEqual(near([1, -0.6, 0.25, ...Array(2045).fill(0)], 6))
  })

  test('of a pure delay is one impulse at its time', () => {
    // A delay of 2.5 ms turns the phase by -0.9 degrees per hertz, about 21 per bin, little enough
    // to unwrap. At 48 kHz it falls exactly on sample 120, so the strict comparison with 2.5 finds
    // it.
    const { amplitude, timeMs } = computeImpulseResponse(
      measured(hertz => [0, wrapTo180(-0.36 * hertz * 2.5)]),
    )
    expect(amplitude).toEqual(
      near(
        timeMs.map(ms => (ms === 2.5 ? 1 : 0)),
        6,
      ),
    )
  })
})

test("the transfer function holds B's edges, takes its phase the short way, and leaves gaps point by point", () => {
  const A = { type: 'spl', data: points('50 1 -170, 150 1 -10, 175 1, 200 1 0, 500 1 0') }
  const B = { type: 'spl', data: points('100 10 179, 200 20 -179, 300 30, 400 40 7') }
  // At 50 Hz, 179 + 170 = 349 becomes -11. At 150 Hz B has passed through 180, and 180 + 10 = 190
  // becomes -170, the form nearest -11. At 200 Hz B is read between 200 and 300 Hz, where the
  // upper phase is missing, hence null.
  expect(computeTransferFunction(A, B).map(Object.values)).toEqual([
    [50, 9, -11],
    [150, 14, -170],
    [175, 16.5, null],
    [200, 19, null],
    [500, 39, 7],
  ])
  expect(() => computeTransferFunction(A, { ...B, type: 'impedance' })).toThrow('(A="spl", B="impedance").')
})

test.each([
  ['of opposite polarity ripples about 180', '100 0 178, 200 0 -178, 300 0 179', [178, 182, 179]],
  [
    'that arrives later falls, and wraps',
    '100 0 -100, 200 0 160, 300 0 60, 400 0 -40',
    [-100, -200, 60, -40],
  ],
])('the phase against a loudspeaker %s', (_, phases, expected) => {
  const data = points(phases)
  const A = { type: 'spl', data: data.map(point => ({ ...point, phaseDeg: 0 })) }
  // A has phase 0 throughout, so the differences are B's own phases. In the second case 60 would
  // continue from -200 as -300, which is beyond ±270, so it is wrapped back to 60.
  expect(computeTransferFunction(A, { type: 'spl', data }).map(({ phaseDeg }) => phaseDeg)).toEqual(expected)
})

describe('smoothing', () => {
  test.each([3, 24])('at 1/%i octave agrees with a scan of every window', fraction => {
    const rows = roomSweep(4000)
    const scanned = smoothByScanning(rows, fraction)
    const errors = smoothFractionalOctave(rows, fraction).flatMap(({ value, phaseDeg }, i) => [
      Math.abs(value - scanned[i].value),
      Math.abs(phaseDeg! - scanned[i].phaseDeg!),
    ])
    expect(Math.max(...errors)).toBeLessThan(1e-6)
  })

  test('averages a phase across its wrap, and drops one that has a gap', () => {
    expect(smoothFractionalOctave(points('1000 0 179, 1001 0 -179'), 3)[0].phaseDeg).toBeCloseTo(180, 1)
    expect(smoothFractionalOctave(points('100 1 5, 200 2'), 3)).toMatchObject([
      { phaseDeg: null },
      { phaseDeg: null },
    ])
  })

  test('keeps a wild value within its own windows', () => {
    // At 1/3 octave a window reaches 1/6 octave each way, from 100 to about 112 Hz, so 115 is just
    // outside. Had the huge value been added to a running sum and subtracted again, the 80s would
    // be lost to rounding.
    const values = smoothFractionalOctave(points('100 9.9e37, 115 80, 116 80, 1000 70'), 3).map(
      row => row.value,
    )
    expect(values.slice(1)).toEqual(near([80, 80, 70]))
  })

  test.each([undefined, 0, 48])('with the fraction %s returns the list itself', fraction => {
    const rows = points('100 1')
    // `toBe` asks for the same list, not a copy, so a caller that changes the result changes its
    // input.
    expect(smoothFractionalOctave(rows, fraction)).toBe(rows)
  })
})

/*
 * Holds comparison and calibration to hand-worked numbers, using one simulation of three
 * frequencies. `measured` turns short text into a measurement with an accepted reference, and its
 * second argument overrides fields, so a case shows just what it changes. The refusal table runs
 * the same input through both `compareSpl` and `calibrateMeasurement`, which must agree on the
 * reason.
 */
import { expect, test } from 'vitest'
import { calibrateMeasurement } from './calibration'
import { compareMeasurement, compareSpl } from './comparison'
import { points } from './example-measurements'

/**
 * From 125 to 200 Hz the phase goes from -170 to 175, 345 degrees apart, which counts as a wrap;
 * from 80 to 125 Hz it is flat.
 */
const sim = {
  frequencies: [80, 125, 200],
  spl: [90, 96, 96],
  phase: [-170, -170, 175],
  impedance: [6, 8, 10],
}
/**
 * The blanks and capitals are deliberate input: the axis is trimmed and lowercased before it is
 * checked.
 */
const reference = { axis: ' On-Axis ', distanceM: 1, excitation: '1W' }
const measured = (written: string, other = {}) => ({
  type: 'spl',
  data: points(written),
  reference,
  ...other,
})

test('levels are compared on a logarithmic axis, phases only where the simulation has no wrap', () => {
  // 100 Hz lies halfway between 80 and 125 on a logarithmic axis, so the simulated level is 93 and
  // the delta -2. Its phase delta is 170 + 170 = 340, wrapped to -20.
  const result = compareSpl(sim, measured('200 99 10, 10 1, 100 91 170, 80 91, 25000 2 3'))
  expect(result).toMatchObject({ status: 'comparable', reason: null, referenceVerified: true })
  expect(result.points).toMatchObject([
    { frequencyHz: 80, deltaDb: 1, simPhaseDeg: null, measPhaseDeg: null },
    { simValue: expect.closeTo(93), simPhaseDeg: -170, phaseDeltaDeg: -20 },
    { deltaDb: 3, simPhaseDeg: null, measPhaseDeg: 10, phaseDeltaDeg: null },
  ])
  expect(result.excludedPoints).toEqual([
    { frequencyHz: 10, value: 1, phaseDeg: null, reason: 'out_of_range_below' },
    { frequencyHz: 25_000, value: 2, phaseDeg: 3, reason: 'out_of_range_above' },
  ])
  // The absolute errors are 1, 2 and 3: their mean is 2 and their RMS √(14/3) ≈ 2.16. Excluded
  // points are counted but add no error.
  expect(result.metrics).toEqual({
    pointCount: 3,
    excludedCount: 2,
    meanAbsoluteErrorDb: expect.closeTo(2),
    rmsErrorDb: expect.closeTo(2.16),
    maxAbsoluteErrorDb: 3,
  })
})

test('an impedance is compared whatever its reference', () => {
  expect(
    compareMeasurement(sim, measured('125 7 30', { type: 'impedance', reference: { distanceM: 2 } })),
  ).toMatchObject({
    status: 'comparable',
    phaseComparable: false,
    points: [{ deltaOhm: -1, measPhaseDeg: 30 }],
    metrics: { rmsErrorOhm: 1 },
  })
})

test('a measurement beside the simulated range lists its points', () => {
  // The reference is checked before the range, so it still counts as verified here.
  expect(compareSpl(sim, measured('10 1'))).toMatchObject({
    status: 'no_comparison',
    reason: 'no_points_in_range',
    referenceVerified: true,
    excludedPoints: [{ value: 1 }],
    metrics: null,
  })
})

const taken = (otherwise: object) => measured('100 90', { reference: { ...reference, ...otherwise } })

// The second row fails on both sides and shows that the type is checked first. A numeric axis 0 is
// off axis and a distance '1' a mismatch, because neither is converted.
test.each([
  ['type_mismatch', 'no_comparison', sim, null],
  ['type_mismatch', 'no_comparison', null, measured('100 6', { type: 'impedance' })],
  ['invalid_simulation_result', 'no_comparison', { frequencies: [100] }, measured('100 90')],
  ['empty_measurement', 'no_comparison', sim, { type: 'spl', data: [] }],
  ['missing_axis', 'incompatible', sim, measured('100 90', { reference: undefined })],
  ['off_axis', 'incompatible', sim, taken({ axis: 0 })],
  ['missing_distance', 'incompatible', sim, taken({ distanceM: null })],
  ['distance_mismatch', 'incompatible', sim, taken({ distanceM: '1' })],
  ['missing_excitation', 'incompatible', sim, taken({ excitation: '' })],
  ['excitation_mismatch', 'incompatible', sim, taken({ excitation: '2.83V' })],
])('comparison and calibration both refuse with %s', (reason, status, simulation, measurement) => {
  expect(compareSpl(simulation, measurement)).toEqual({
    status,
    type: 'spl',
    reason,
    referenceVerified: false,
    points: [],
    excludedPoints: [],
    metrics: null,
  })
  expect(calibrateMeasurement(simulation, measurement, 1)).toEqual({
    status: 'refused',
    reason,
    measurementId: null,
    offsetDb: null,
    data: [],
  })
})

test('calibration adds a finite offset to a sorted copy', () => {
  // 1000 Hz lies above the simulated range and is calibrated all the same.
  const measurement = measured('1000 100 5, 100 90', { id: 'meas-2' })
  expect(calibrateMeasurement(sim, measurement, 3.5)).toEqual({
    status: 'calibrated',
    reason: null,
    measurementId: 'meas-2',
    offsetDb: 3.5,
    data: [
      { frequencyHz: 100, rawValue: 90, calibratedValue: 93.5, phaseDeg: null },
      { frequencyHz: 1000, rawValue: 100, calibratedValue: 103.5, phaseDeg: 5 },
    ],
  })
  expect(measurement.data).toEqual(points('1000 100 5, 100 90'))
  // The blank axis would be refused too, so this also fixes that a bad offset is reported first.
  for (const offset of ['3', Number.NaN, undefined]) {
    expect(calibrateMeasurement(sim, taken({ axis: '' }), offset).reason).toBe('invalid_offset')
  }
})

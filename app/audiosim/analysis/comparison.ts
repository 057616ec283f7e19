// How far a measurement lies from the simulation. Unusable input gets a status and a reason, never an error.
import { mean } from '../../../core/numbers'
import { between, lowerNeighbour } from '../../../core/signal/interpolation'
import { wrapTo180 } from '../../../core/signal/phase'
import type { MeasuredPoint, MeasurementType } from '../files/dataset'
import { comparableInput, type Measurement, type Simulation } from './comparable-input'
import { splReferenceReason } from './reference-gate'

/** Share `t` of the way from simulated frequency `i` to the next, on a logarithmic axis. */
type Bracket = { outOfRange: false; i: number; t: number }
/**
 * `i` and `t` exist only when `outOfRange` is false, so a caller has to test that flag first.
 */
type FrequencyBracket = Bracket | { outOfRange: true; reason: 'below' | 'above' }

/**
 * Expects ascending frequencies. For [80, 125, 200] and a target of 100 it gives i = 0 and t =
 * 0.5. Both ends belong to the range.
 */
export function findBracket(freqs: readonly number[], target: number): FrequencyBracket {
  // An empty list counts as below, so the lines after this one can rely on a first and a last
  // entry.
  if (freqs.length === 0 || target < freqs[0]) return { outOfRange: true, reason: 'below' }
  if (target > freqs[freqs.length - 1]) return { outOfRange: true, reason: 'above' }
  const i = lowerNeighbour(freqs, hertz => hertz, target)
  const [lower, upper] = neighboursAt(freqs, i).map(Math.log10)
  // Equal neighbours, as in a list of one frequency, would make this 0 / 0; t = 0 takes the lower
  // value instead.
  return { outOfRange: false, i, t: upper === lower ? 0 : (Math.log10(target) - lower) / (upper - lower) }
}

/**
 * At the last index the entry serves as its own upper neighbour, so nothing is read past the end.
 */
const neighboursAt = (curve: readonly number[], i: number) =>
  [curve[i], curve[Math.min(i + 1, curve.length - 1)]] as const

/** null across a wrap, where a value between the two would be invented. */
function phaseAt(phases: unknown, { i, t }: Bracket): number | null {
  if (!Array.isArray(phases)) return null
  const [from, to] = neighboursAt(phases, i)
  // Phases of -170 and 175 differ by 345 and give null. An entry missing from a short phase list
  // makes the difference NaN, which fails the test and gives null as well.
  return Math.abs(to - from) <= 180 ? between(from, to, t) : null
}

/**
 * 'comparable' goes with a null reason and at least one match. `excludedPoints` can be filled
 * without any match, but both lists are empty when the input or the reference was refused.
 */
interface Matching {
  status: 'comparable' | 'incompatible' | 'no_comparison'
  reason: string | null
  matches: (MeasuredPoint & { bracket: Bracket; simValue: number; delta: number })[]
  excludedPoints: (MeasuredPoint & { reason: string })[]
}

/** Every measured point beside the simulated value at its frequency. Nothing is extrapolated. */
function match(type: MeasurementType, sim: Simulation, measurement: Measurement): Matching {
  const lists: Pick<Matching, 'matches' | 'excludedPoints'> = { matches: [], excludedPoints: [] }
  // The input is checked before the reference, so an empty measurement is reported as such even if
  // its reference is unusable too.
  const input = comparableInput(type, sim, measurement)
  if (input.reason) return { status: 'no_comparison', reason: input.reason, ...lists }
  // An impedance depends on neither distance, axis nor drive level.
  const reason = type === 'spl' && splReferenceReason(measurement?.reference)
  // `reason` is false for an impedance and null for an accepted reference; both pass.
  if (reason) return { status: 'incompatible', reason, ...lists }

  for (const point of input.measured) {
    const bracket = findBracket(input.frequencies, point.frequencyHz)
    if (bracket.outOfRange) lists.excludedPoints.push({ ...point, reason: `out_of_range_${bracket.reason}` })
    else {
      // The curve is read with the index and share found on the frequencies, so the two lists must
      // run in parallel. With levels 90 and 96 and t = 0.5 the simulated value is 93; a measured
      // 91 then gives a delta of -2, negative where the measurement lies lower.
      const simValue = between(...neighboursAt(input.curve, bracket.i), bracket.t)
      lists.matches.push({ ...point, bracket, simValue, delta: point.value - simValue })
    }
  }
  // The excluded points go along, so the caller can still show what was measured outside the
  // range.
  if (lists.matches.length === 0) return { status: 'no_comparison', reason: 'no_points_in_range', ...lists }
  return { status: 'comparable', reason: null, ...lists }
}

type Metrics<Unit extends string> = Record<
  'pointCount' | 'excludedCount' | `${'meanAbsolute' | 'rms' | 'maxAbsolute'}Error${Unit}`,
  number
>

/**
 * Without matches there is no error to average, and the `reduce` below, which has no initial
 * value, would throw on an empty list. The unit becomes part of the key, as in `rmsErrorDb`; the
 * cast is needed because TypeScript doesn't keep such computed keys apart.
 */
function metricsOf<Unit extends 'Db' | 'Ohm'>({ matches, excludedPoints }: Matching, unit: Unit) {
  if (matches.length === 0) return null
  const errors = matches.map(({ delta }) => Math.abs(delta))
  return {
    pointCount: matches.length,
    excludedCount: excludedPoints.length,
    [`meanAbsoluteError${unit}`]: mean(errors),
    [`rmsError${unit}`]: Math.sqrt(mean(errors.map(error => error * error))),
    [`maxAbsoluteError${unit}`]: errors.reduce((most, error) => Math.max(most, error)),
  } as Metrics<Unit>
}

export function compareSpl(sim: Simulation, measurement: Measurement) {
  const matching = match('spl', sim, measurement)
  const { status, reason, matches, excludedPoints } = matching
  const points = matches.map(({ frequencyHz, simValue, value, delta, phaseDeg, bracket }) => {
    // The simulated phase is looked up only for a point that has a phase itself. It can still be
    // null across a wrap, and then the measured phase is reported without a delta.
    const simPhaseDeg = phaseDeg === null ? null : phaseAt(sim?.phase, bracket)
    return {
      frequencyHz,
      simValue,
      measValue: value,
      deltaDb: delta,
      simPhaseDeg,
      measPhaseDeg: phaseDeg,
      phaseDeltaDeg: phaseDeg === null || simPhaseDeg === null ? null : wrapTo180(phaseDeg - simPhaseDeg),
    }
  })
  // `referenceVerified` is true for the two outcomes that `match` can reach only after the
  // reference has passed. Any new outcome behind that check has to be added here.
  return {
    status,
    type: 'spl' as const,
    reason,
    referenceVerified: status === 'comparable' || reason === 'no_points_in_range',
    points,
    excludedPoints,
    metrics: metricsOf(matching, 'Db'),
  }
}

export function compareImpedance(sim: Simulation, measurement: Measurement) {
  const matching = match('impedance', sim, measurement)
  const { status, reason, matches, excludedPoints } = matching
  const points = matches.map(({ frequencyHz, simValue, value, delta, phaseDeg }) => ({
    frequencyHz,
    simValue,
    measValue: value,
    deltaOhm: delta,
    measPhaseDeg: phaseDeg,
  }))
  return {
    status,
    type: 'impedance' as const,
    reason,
    // The simulation has no phase of the impedance.
    phaseComparable: false,
    points,
    excludedPoints,
    metrics: metricsOf(matching, 'Ohm'),
  }
}

/**
 * Anything but an impedance goes to `compareSpl`, including null and unknown types, which come
 * back with the reason 'type_mismatch'.
 */
export const compareMeasurement = (sim: Simulation, measurement: Measurement) =>
  measurement?.type === 'impedance' ? compareImpedance(sim, measurement) : compareSpl(sim, measurement)

/*
 * Shifts a measured level curve by a given offset, once the measurement passes three checks in
 * turn: comparable with the simulation, a finite offset, an accepted level reference. The first
 * that fails gives the reason of the refusal.
 */
import { comparableInput, type Measurement, type Simulation } from './comparable-input'
import { splReferenceReason } from './reference-gate'

/**
 * A refusal carries a reason, a null offset and no data; a calibrated result has a null reason.
 */
interface CalibrationResult {
  status: 'calibrated' | 'refused'
  reason: string | null
  measurementId: string | null
  offsetDb: number | null
  data: { frequencyHz: number; rawValue: number; calibratedValue: number; phaseDeg: number | null }[]
}

/** A new record with the caller's offset added to every level. What can't be compared is not calibrated either. */
export function calibrateMeasurement(
  sim: Simulation,
  measurement: Measurement,
  offsetDb: unknown,
): CalibrationResult {
  const measurementId = measurement?.id ?? null
  const refused = (reason: string): CalibrationResult => ({
    status: 'refused',
    reason,
    measurementId,
    offsetDb: null,
    data: [],
  })
  const input = comparableInput('spl', sim, measurement)
  if (input.reason) return refused(input.reason)
  // A numeric string such as "3" is refused too, since adding it would join texts.
  if (typeof offsetDb !== 'number' || !Number.isFinite(offsetDb)) return refused('invalid_offset')
  const reason = splReferenceReason(measurement?.reference)
  if (reason) return refused(reason)

  // A raw 84.5 with an offset of 3 gives 87.5; the phase passes through unchanged.
  const data = input.measured.map(({ frequencyHz, value, phaseDeg }) => ({
    frequencyHz,
    rawValue: value,
    calibratedValue: value + offsetDb,
    phaseDeg,
  }))
  return { status: 'calibrated', reason: null, measurementId, offsetDb, data }
}

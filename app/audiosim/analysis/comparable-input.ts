import type { SimResult } from '../../../contract/simulation'
import { type MeasuredPoint, type MeasurementType, pointsOf } from '../files/dataset'

/** Both may come from anywhere, so nothing in them is taken for granted. */
export type Simulation =
  Partial<Pick<SimResult, 'frequencies' | 'phase' | MeasurementType>> | null | undefined
export type Measurement =
  { id?: string | null; type?: unknown; data?: unknown; reference?: unknown } | null | undefined

type ComparableInput =
  | { reason: 'type_mismatch' | 'invalid_simulation_result' | 'empty_measurement' }
  | { reason: null; frequencies: number[]; curve: number[]; measured: MeasuredPoint[] }

/** The simulated curve and the measured points of one type, ascending; or the first reason why there are none. */
export function comparableInput(
  type: MeasurementType,
  sim: Simulation,
  measurement: Measurement,
): ComparableInput {
  if (measurement?.type !== type) return { reason: 'type_mismatch' }
  const [frequencies, curve] = [sim?.frequencies, sim?.[type]]
  if (!Array.isArray(frequencies) || !Array.isArray(curve) || frequencies.length === 0) {
    return { reason: 'invalid_simulation_result' }
  }
  const measured = pointsOf(measurement.data)
  return measured.length > 0
    ? { reason: null, frequencies, curve, measured }
    : { reason: 'empty_measurement' }
}

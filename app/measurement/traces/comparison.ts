// The Array's predictions beside what was measured.
import { mean } from '../../../core/numbers'
import type { ArrayTrace } from '../../array/model/array-project'
import { isAudible, nearestInPitch } from '../dsp/frequency-search'
import { AXES, type MeasTrace } from './trace'

export type RegistryRow = ArrayTrace | MeasTrace

/** Newest first; rows without a time come last. */
export const getTraceRegistry = (
  predictions: readonly ArrayTrace[],
  traces: readonly MeasTrace[],
): RegistryRow[] => [...predictions, ...traces].sort((a, b) => (b.savedAt ?? 0) - (a.savedAt ?? 0))

/**
 * Measured minus predicted, dB: the plain mean over the audible measured points. NaN when there is none.
 * A capture is relative to REF and a prediction is in dB SPL, so the mean holds the unknown gain between the two.
 */
export function meanDifferenceDb(
  prediction: Pick<ArrayTrace, 'freqs' | 'curve'>,
  { freqs, magDb }: Pick<MeasTrace, 'freqs' | 'magDb'>,
): number {
  const differences = freqs.flatMap((hertz, i) => {
    const predicted = prediction.curve[nearestInPitch(prediction.freqs, hertz)]
    // Where nothing sounds a prediction has no level. Stored, that is a null, which would count as 0 dB.
    return isAudible(hertz) && Number.isFinite(predicted) ? magDb[i] - predicted : []
  })
  return mean(differences)
}

/** The measured position as a point; null until all three coordinates are typed. */
export function typedPoint({ micPosM }: Pick<MeasTrace, 'micPosM'>): number[] | null {
  const point = AXES.flatMap(axis => micPosM?.[axis] ?? [])
  return point.length === AXES.length ? point : null
}

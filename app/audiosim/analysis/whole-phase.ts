import { unwrapDeg } from '../../../core/signal/phase'
import type { MeasuredPoint } from '../files/dataset'

/** The unwrapped phases of the points; null when a single one lacks its phase, since no turn can be counted across a gap. */
export function wholePhase(points: readonly MeasuredPoint[]): number[] | null {
  const phases = points.map(point => point.phaseDeg)
  return phases.every(phase => typeof phase === 'number') ? unwrapDeg(phases) : null
}

import { between, lowerNeighbour } from '../../../core/signal/interpolation'
import { turnsAgainst, wrapTo180 } from '../../../core/signal/phase'
import type { MeasuredPoint } from '../files/dataset'

interface Measured {
  type: string
  data: readonly MeasuredPoint[]
}

interface TransferPoint {
  frequencyHz: number
  /** Ohms between two impedances. */
  magnitudeDb: number
  /** Within ±270; null where either side has no phase. */
  phaseDeg: number | null
}

/** Straight in hertz between the neighbours, the phase the short way round. Beyond the ends the end point holds. */
function pointAt(points: readonly MeasuredPoint[], frequencyHz: number): MeasuredPoint {
  const [first, last] = [points[0], points[points.length - 1]]
  if (frequencyHz <= first.frequencyHz) return first
  if (frequencyHz >= last.frequencyHz) return last
  const i = lowerNeighbour(points, point => point.frequencyHz, frequencyHz)
  const [lower, upper] = [points[i], points[i + 1]]
  const t = (frequencyHz - lower.frequencyHz) / (upper.frequencyHz - lower.frequencyHz)
  const [from, to] = [lower.phaseDeg, upper.phaseDeg]
  return {
    frequencyHz,
    value: between(lower.value, upper.value, t),
    phaseDeg: from == null || to == null ? null : between(from, to + turnsAgainst(to - from), t),
  }
}

/**
 * The same angle, near the one before it as long as that keeps it within ±270. Between two loudspeakers of opposite
 * polarity the phase ripples about 180, and wrapped there it would jump at every ripple.
 */
function wrappedNear(before: number, degrees: number): number {
  const near = before + wrapTo180(degrees - before)
  return Math.abs(near) <= 270 ? near : wrapTo180(near)
}

/** B / A at A's frequencies. */
export function computeTransferFunction(A: Measured, B: Measured): TransferPoint[] {
  if (A.type !== B.type) {
    throw new Error(`Transfer Function butuh dua dataset tipe sama (A="${A.type}", B="${B.type}").`)
  }
  let phase = 0
  return A.data.map(a => {
    const b = pointAt(B.data, a.frequencyHz)
    const difference = a.phaseDeg == null || b.phaseDeg == null ? null : b.phaseDeg - a.phaseDeg
    if (difference !== null) phase = wrappedNear(phase, difference)
    return {
      frequencyHz: a.frequencyHz,
      magnitudeDb: b.value - a.value,
      phaseDeg: difference === null ? null : phase,
    }
  })
}

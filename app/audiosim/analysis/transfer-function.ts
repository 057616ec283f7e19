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
  /** The short way round; null where either side has no phase. */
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

/** B / A at A's frequencies. */
export function computeTransferFunction(A: Measured, B: Measured): TransferPoint[] {
  if (A.type !== B.type) {
    throw new Error(`Transfer Function butuh dua dataset tipe sama (A="${A.type}", B="${B.type}").`)
  }
  return A.data.map(a => {
    const b = pointAt(B.data, a.frequencyHz)
    return {
      frequencyHz: a.frequencyHz,
      magnitudeDb: b.value - a.value,
      phaseDeg: a.phaseDeg == null || b.phaseDeg == null ? null : wrapTo180(b.phaseDeg - a.phaseDeg),
    }
  })
}

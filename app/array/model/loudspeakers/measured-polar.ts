import { FULL_CIRCLE, type PolarTable, polarKey, relativeToAxis } from './polar-table'

/** One measured level in dB, of which only the distance from on axis counts. */
export interface PolarPoint {
  /** Degrees off axis; both sides fold together. */
  angleDeg: number
  splDb: number
  /** Hz. Either every point has one, or none: then the levels hold at all frequencies. */
  freqHz?: number
}

/** The ends of the audible range: a level at both holds everywhere between them. */
const ALL_FREQUENCIES = [20, 20000]

/**
 * A table from single points, or null when they make none. Points that lack a number are left out; where two meet,
 * the later one holds.
 */
export function polarFromPoints(data: unknown): PolarTable | null {
  const points: Partial<PolarPoint>[] = Array.isArray(data) ? data.filter(Boolean) : []
  const isIndependent = points.every(({ freqHz }) => freqHz == null)
  if (!isIndependent && points.some(({ freqHz }) => freqHz == null)) return null

  const measured = points.flatMap(({ angleDeg, splDb, freqHz }) => {
    const [angle, db] = [Math.abs(Number(angleDeg ?? Number.NaN)), Number(splDb ?? Number.NaN)]
    const freqs = isIndependent ? ALL_FREQUENCIES : [Number(freqHz)]
    return freqs.map(freq => ({ freq, angle, db }))
  })
  const usable = measured.filter(
    ({ freq, angle, db }) => freq > 0 && Number.isFinite(freq + angle) && Number.isFinite(db),
  )
  if (!usable.length || usable.some(({ angle }) => angle > FULL_CIRCLE)) return null
  return relativeToAxis({
    freqs: ascending(usable.map(({ freq }) => freq)),
    angles: ascending(usable.map(({ angle }) => angle)),
    grid: new Map(usable.map(({ freq, angle, db }) => [polarKey(freq, angle), db])),
  })
}

/** Each value once. */
const ascending = (values: number[]) => [...new Set(values)].sort((a, b) => a - b)

/** Whether a table's levels hold at all frequencies. */
export const isFrequencyIndependent = ({ freqs }: PolarTable) =>
  freqs.length === 2 && freqs.every((freq, i) => freq === ALL_FREQUENCIES[i])

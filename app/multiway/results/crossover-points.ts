import type { DriverGroup } from '../../../contract/driver-group'
import { storedNumber } from '../../../core/numbers'

/** One crossover frequency in Hz, with every corner of a group that lies on it. */
export interface CrossoverPoint {
  freq: number
  refs: { idx: number; field: 'crossoverLow' | 'crossoverHigh' }[]
}

/** Corners that round to the same hertz are one point, so that two neighbours hand over at one line. */
export function crossoverPoints(groups: readonly DriverGroup[]): CrossoverPoint[] {
  const points = new Map<number, CrossoverPoint>()
  groups.forEach((group, idx) => {
    for (const field of ['crossoverLow', 'crossoverHigh'] as const) {
      const freq = storedNumber(group[field])
      if (freq <= 0) continue
      const point = points.get(Math.round(freq)) ?? { freq, refs: [] }
      point.refs.push({ idx, field })
      points.set(Math.round(freq), point)
    }
  })
  return [...points.values()]
}

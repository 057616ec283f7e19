import type { Pressure } from '../loudspeaker'
import { FREQUENCIES, levels } from '../results/curves'
import type { Band } from './band'
import { scaled, sum } from './pressure'

/** dB by which a narrow resonance may lift a level that still counts as the highest. */
const UNHEARD = 0.1

/**
 * Looks for the highest level of these bands together, in a range of Hz. What a narrow resonance of a box adds is no
 * level that the system plays at, so the places that it lifts don't count.
 */
export function highestLevelFinder(bands: readonly Band[], pressures: readonly Pressure[]) {
  const curve = levels(sum(pressures))
  const calmed = levels(sum(pressures.map((pressure, i) => scaled(pressure, bands[i].calming))))
  return (from = 0, to = Number.POSITIVE_INFINITY): { level: number; frequency: number } => {
    let [level, frequency] = [Number.NEGATIVE_INFINITY, 0]
    curve.forEach((here, i) => {
      const isInRange = FREQUENCIES[i] >= from && FREQUENCIES[i] <= to
      if (isInRange && here > level && here - calmed[i] <= UNHEARD) {
        level = here
        frequency = FREQUENCIES[i]
      }
    })
    return { level, frequency }
  }
}

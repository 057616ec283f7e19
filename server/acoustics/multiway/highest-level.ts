import type { Pressure } from '../loudspeaker'
import { FREQUENCIES, levels } from '../results/curves'
import type { Band } from './band'
import { scaled, sum } from './pressure'

/** dB by which a narrow resonance may lift a level that still counts as the highest. */
const UNHEARD = 0.1

/**
 * The highest level of these bands together. What a narrow resonance of a box adds is no level that the system plays
 * at, so the places that it lifts don't count.
 */
export function highestLevel(
  bands: readonly Band[],
  pressures: readonly Pressure[],
): { level: number; frequency: number } {
  const curve = levels(sum(pressures))
  const calmed = levels(sum(pressures.map((pressure, i) => scaled(pressure, bands[i].calming))))
  let [level, frequency] = [Number.NEGATIVE_INFINITY, 0]
  curve.forEach((here, i) => {
    if (here > level && here - calmed[i] <= UNHEARD) {
      level = here
      frequency = FREQUENCIES[i]
    }
  })
  return { level, frequency }
}

/*
 * Reduces an impedance curve to its lowest point, with a warning in Indonesian when that lies
 * below the safe load.
 */
import type { ImpedanceSummary } from '../../contract/multiway-result'
import { LOWEST_SAFE_LOAD } from '../limits'
import { rounded } from '../numbers'

/** The first lowest point of an impedance curve (Ω over Hz); null without a curve. */
export function impedanceSummary(
  frequencies: ArrayLike<number>,
  impedance: readonly number[],
): ImpedanceSummary | null {
  if (impedance.length === 0) return null
  const lowest = Math.min(...impedance)
  // Both lists must run in parallel: the index found in one is read from the other.
  const frequency = Math.round(frequencies[impedance.indexOf(lowest)])
  // The warning goes by the unrounded value: 2.996 Ω reads as 3 and still warns.
  return {
    minZ_ohm: rounded(lowest, 2),
    minZ_atFreqHz: frequency,
    warning:
      lowest < LOWEST_SAFE_LOAD
        ? `Impedansi minimum adalah ${lowest.toFixed(2)}Ω pada ${frequency}Hz — di bawah batas aman umum ${LOWEST_SAFE_LOAD}Ω. Pastikan amplifier sanggup menangani beban serendah ini.`
        : null,
  }
}

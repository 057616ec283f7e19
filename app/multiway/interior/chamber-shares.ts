import type { DriverGroup } from '../../../contract/driver-group'
import { mean, rounded, storedSize, sum } from '../../../core/numbers'

/**
 * Litres for each group of one chamber, in the ratio of their present volumes. A group without one takes an equal part.
 * They add up to the chamber's hundredths, so that sharing it again changes nothing.
 */
export function chamberShares(litres: number, groups: readonly DriverGroup[]): number[] {
  const present = groups.map(({ volume }) => storedSize(volume, 0))
  const typed = present.filter(volume => volume > 0)
  const parts = present.map(volume => volume || (typed.length ? mean(typed) : 1))
  const whole = sum(parts)
  let [counted, given] = [0, 0]
  return parts.map(part => {
    const before = given
    counted += part
    given = rounded((litres * counted) / whole, 2)
    return rounded(given - before, 2)
  })
}

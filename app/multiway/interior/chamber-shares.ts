import type { DriverGroup } from '../../../contract/driver-group'
import { HIGHEST_WOOFER_FS } from '../../../core/limits'
import { mean, rounded, storedNumber, storedSize, sum } from '../../../core/numbers'

/** A tweeter is closed at its back, so the chamber that it stands in isn't its air. */
export const takesShare = ({ driver }: DriverGroup) => !(storedNumber(driver?.Fs) > HIGHEST_WOOFER_FS)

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

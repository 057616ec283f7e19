import type { DriverGroup } from '../../../contract/driver-group'
import { storedNumber, sumOf } from '../../../core/numbers'

export const driverCount = (group: DriverGroup): number => storedNumber(group.quantity) || 1

/** What all drivers of the unmuted groups can take together, W. */
export const ratedPower = (groups: readonly DriverGroup[]): number =>
  sumOf(
    groups.filter(group => !group.mute),
    group => storedNumber(group.driver?.Pe) * driverCount(group),
  )

/** All cones together, g. */
export const movingMass = (groups: readonly DriverGroup[]): number =>
  sumOf(groups, group => storedNumber(group.driver?.Mms) * driverCount(group))

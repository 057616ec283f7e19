import type { DriverGroup } from '../../../contract/driver-group'
import { storedNumber } from '../../../core/numbers'

export const driverCount = (group: DriverGroup): number => storedNumber(group.quantity) || 1

/** What all drivers of the unmuted groups can take together, W. */
export const ratedPower = (groups: readonly DriverGroup[]): number =>
  groups
    .filter(group => !group.mute)
    .reduce((sum, group) => sum + storedNumber(group.driver?.Pe) * driverCount(group), 0)

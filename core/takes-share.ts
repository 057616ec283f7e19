import type { DriverGroup } from '../contract/driver-group'
import { HIGHEST_WOOFER_FS } from './limits'
import { storedNumber } from './numbers'

/** A tweeter is closed at its back, so the chamber that it stands in isn't its air. */
export const takesShare = ({ driver }: { driver: Pick<DriverGroup['driver'], 'Fs'> }) =>
  !(storedNumber(driver?.Fs) > HIGHEST_WOOFER_FS)

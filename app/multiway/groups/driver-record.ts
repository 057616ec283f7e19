import { GROUP_DRIVER_FIELDS } from '../../../contract/driver-figures'
import type { GroupDriver } from '../../../contract/driver-group'
import { PRESETS } from '../../design/driver-presets'

/** A new driver record, without whatever else the given one holds. A missing figure stays missing. */
export const driverFigures = (driver: GroupDriver): GroupDriver =>
  Object.fromEntries(
    GROUP_DRIVER_FIELDS.filter(field => driver[field] !== undefined).map(field => [field, driver[field]]),
  ) as unknown as GroupDriver

/** The catalogue's key for exactly these figures. A close match may be another driver, so there is no tolerance. */
export function detectDriverPresetMatch(driver: GroupDriver | null | undefined): string | null {
  const matches = (key: string) => GROUP_DRIVER_FIELDS.every(field => PRESETS[key][field] === driver?.[field])
  return Object.keys(PRESETS).find(matches) ?? null
}

import type { GroupDriver } from '../../../contract/driver-group'
import { PRESETS } from '../../design/driver-presets'

/** The figures of a group's driver in the order of its record, each with its unit. */
export const DRIVER_UNITS = {
  Fs: 'Hz',
  Qts: '',
  Qes: '',
  Qms: '',
  Vas: 'L',
  Re: 'Ω',
  Le: 'mH',
  Bl: 'Tm',
  Mms: 'g',
  Xmax: 'mm',
  Pe: 'W',
  Sd: 'cm²',
  SPL1W: 'dB',
}

export const GROUP_DRIVER_FIELDS = Object.keys(DRIVER_UNITS) as (keyof typeof DRIVER_UNITS)[]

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

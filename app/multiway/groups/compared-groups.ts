import type { DriverGroup } from '../../../contract/driver-group'
import { wholeCount } from '../../../core/numbers'

/** What a record may leave out, as it then counts. */
const UNSAID = { lateralOffset: 0, portShape: 'round', portDiamCm: 7, portCount: 1 }

/**
 * The groups as text, to compare two lists. An edit that was taken back leaves more in a record than was there before:
 * a default written out, the row of several drivers, the preset that was looked up.
 */
export const textOfGroups = (groups: DriverGroup[]): string => JSON.stringify(groups.map(inFull))

function inFull({ driverModelName, array, facing, ...group }: DriverGroup) {
  const said = Object.entries(group).filter(([, value]) => value !== null && value !== false)
  return {
    ...UNSAID,
    ...Object.fromEntries(said),
    facing: facing === 'front' ? 0 : facing,
    array: wholeCount(group.quantity) > 1 ? array : null,
  }
}

import { isMultiWayActive } from '../../design/form-values'
import { markerBox } from '../../design/network/segment-places'
import { publish } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { driverGroups } from '../groups/driver-groups'
import { ensureGroupArrayUnits, ensureGroupPortUnits, groupHasRealUnitPositions } from './array-units'
import { baseLateralNx, defaultLateralNx, type GroupLayoutEntry, layOutGroups } from './group-layout'

/** The groups in the cabinet that the form describes now. While their mode is off, none of their drivers is in it. */
export const groupLayoutPositions = (): GroupLayoutEntry[] =>
  isMultiWayActive() ? layOutGroups(driverGroups, markerBox(g)) : []

const published = publish({
  groupLayoutPositions,
  baseLateralNx,
  defaultLateralNx,
  ensureGroupArrayUnits,
  groupHasRealUnitPositions,
  ensureGroupPortUnits,
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

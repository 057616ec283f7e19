import { markerBox } from '../../design/network/segment-places'
import { publish } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { driverGroups } from '../groups/driver-groups'
import { ensureGroupArrayUnits, ensureGroupPortUnits, groupHasRealUnitPositions } from './array-units'
import { baseLateralNx, defaultLateralNx, type GroupLayoutEntry, layOutGroups } from './group-layout'

/** The design's groups in the cabinet that the form describes now. */
export const groupLayoutPositions = (): GroupLayoutEntry[] => layOutGroups(driverGroups, markerBox(g))

const published = publish({
  groupLayoutPositions,
  baseLateralNx,
  defaultLateralNx,
  ensureGroupArrayUnits,
  groupHasRealUnitPositions,
  ensureGroupPortUnits,
})
type Published = typeof published
declare module '../../shell/page' {
  interface Page extends Published {}
}

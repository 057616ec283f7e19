import type { ArrayUnit, DriverGroup } from '../../../contract/driver-group'
import type { Place } from '../../../core/geometry/interior/element-place'
import type { MarkerBox } from '../../design/network/segment-places'
import { GROUP_ORIGIN, type GroupLayoutEntry } from './group-layout'
import { type Fitting, portBase, segmentBase } from './marker-places'
import { offsetsBetween } from './offsets'

// Each of these writes the offsets into a group that put one of its markers at `to`, measured from the base that
// the layout itself uses.

function nudge(group: DriverGroup, fitting: Fitting, offsets: ArrayUnit): void {
  group[`${fitting}LateralOffset`] = offsets.lateralOffset
  group[`${fitting}VerticalOffset`] = offsets.verticalOffset
  group[`${fitting}AcousticOffset`] = offsets.acousticOffset
}

export function moveGroup({ grp, nx }: GroupLayoutEntry, to: Place, box: MarkerBox): void {
  const { lateralOffset, ...offsets } = offsetsBetween(GROUP_ORIGIN, { ...to, nz: Math.max(0, to.nz) }, box)
  Object.assign(grp, offsets)
  // A drag up, down or back leaves the place across to whom it belonged.
  if (to.nx !== nx) Object.assign(grp, { lateralOffset, isCentred: to.nx === GROUP_ORIGIN.nx })
}

export function moveUnit(entry: GroupLayoutEntry, to: Place, box: MarkerBox, unitIndex: number): void {
  const units = entry.grp.array?.units
  if (units?.[unitIndex]) units[unitIndex] = offsetsBetween(entry, to, box)
}

export function movePort(entry: GroupLayoutEntry, to: Place, box: MarkerBox, portUnitIndex = -1): void {
  const offsets = offsetsBetween(portBase(entry), to, box)
  const unit = entry.grp.portUnits?.[portUnitIndex]
  if (unit) Object.assign(unit, offsets)
  else nudge(entry.grp, 'port', offsets)
}

/** The whole chain moves with the one segment. */
export function moveChain(entry: GroupLayoutEntry, to: Place, box: MarkerBox, segmentIndex: number): void {
  nudge(entry.grp, 'duct', offsetsBetween(segmentBase(entry.grp, entry, segmentIndex, box), to, box))
}

export function moveHorn(entry: GroupLayoutEntry, to: Place, box: MarkerBox): void {
  nudge(entry.grp, 'horn', offsetsBetween(entry, to, box))
}

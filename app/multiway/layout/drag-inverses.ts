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

/** A place that the pointer hasn't left comes back from a sheet with an error of this share at most. */
const ROUNDING = 1e-9

/** Along an axis on which the marker hasn't moved, the offset stays: a marker stops at the walls, an offset doesn't. */
function movedOffsets(base: Place, from: Place, to: Place, box: MarkerBox): Partial<ArrayUnit> {
  const hasMoved = (axis: keyof Place) => Math.abs(to[axis] - from[axis]) > ROUNDING
  const { lateralOffset, verticalOffset, acousticOffset } = offsetsBetween(base, to, box)
  return {
    ...(hasMoved('nx') && { lateralOffset }),
    ...(hasMoved('ny') && { verticalOffset }),
    ...(hasMoved('nz') && { acousticOffset }),
  }
}

export function moveGroup(entry: GroupLayoutEntry, to: Place, box: MarkerBox): void {
  const offsets = movedOffsets(GROUP_ORIGIN, entry, { ...to, nz: Math.max(0, to.nz) }, box)
  Object.assign(entry.grp, offsets)
  if ('lateralOffset' in offsets) entry.grp.isCentred = to.nx === GROUP_ORIGIN.nx
}

export function moveUnit(entry: GroupLayoutEntry, to: Place, box: MarkerBox, unitIndex: number): void {
  const [units, from] = [entry.grp.array?.units, entry.units?.[unitIndex]]
  if (units && from) units[unitIndex] = { ...units[unitIndex], ...movedOffsets(entry, from, to, box) }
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

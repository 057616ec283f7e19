/*
 * Turns the drag of a marker into new offsets on the group behind it. Each published function
 * picks a move and hands it to `drag`, which looks up the group's present layout entry, lets the
 * move write into the group and then marks the results stale. No marker element is changed here.
 */
import type { Place } from '../../../core/geometry/interior/element-place'
import { type MarkerBox, markerBox } from '../../design/network/segment-places'
import { publish } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { driverGroups } from '../groups/driver-groups'
import { moveChain, moveGroup, moveHorn, movePort, moveUnit } from '../layout/drag-inverses'
import type { GroupLayoutEntry } from '../layout/group-layout'
import { groupLayoutPositions } from '../layout/present-layout'
import { markMultiwayResultsStale } from '../simulation'

type Move = (entry: GroupLayoutEntry, to: Place, box: MarkerBox, member: number) => void

/** A drag moves the group; the marker follows from it before the pointer's event is over. */
function drag(move: Move, index: number, to: Place, member = -1): void {
  // An index without a layout entry changes nothing, and the results don't become stale.
  const entry = groupLayoutPositions()[index]
  if (!entry) return
  move(entry, to, markerBox(g), member)
  markMultiwayResultsStale()
}

function applyGroupDragPosition(index: number, nx: number, ny: number, nz: number): void {
  drag(moveGroup, index, { nx, ny, nz })
}

function applyGroupDriverUnitDragPosition(
  index: number,
  unit: number,
  nx: number,
  ny: number,
  nz: number,
): void {
  // `moveUnit` would ignore a missing unit by itself, but `drag` would still mark the results
  // stale.
  if (driverGroups[index]?.array?.units?.[unit]) drag(moveUnit, index, { nx, ny, nz }, unit)
}

function applyGroupPortDragPosition(index: number, nx: number, ny: number, nz: number, unit?: number): void {
  // Without a unit the default of -1 applies, which matches no port unit, so `movePort` shifts the
  // offsets of the group's port as a whole.
  drag(movePort, index, { nx, ny, nz }, unit)
}

function applyGroupDuctDragPosition(
  index: number,
  segment: number,
  nx: number,
  ny: number,
  nz: number,
): void {
  drag(moveChain, index, { nx, ny, nz }, segment)
}

function applyGroupHornDragPosition(index: number, nx: number, ny: number, nz: number): void {
  drag(moveHorn, index, { nx, ny, nz })
}

const published = publish({
  applyGroupDragPosition,
  applyGroupDriverUnitDragPosition,
  applyGroupPortDragPosition,
  applyGroupDuctDragPosition,
  applyGroupHornDragPosition,
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

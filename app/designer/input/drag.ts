/*
 * Turns a pointer move on a sheet into an edit of whatever the press took hold of. The press
 * leaves its grab in the state of its view; dragTo reads it there, writes the new shape into the
 * element at once through applyEdit, and leaves the 3-D rebuild and the simulation to the timers
 * of the hand-off. An element that belongs to a group then reports its new place to the page's
 * handler for that kind of group.
 */
import { type DesignElement, ET } from '../../../contract/design-element'
import type { Point } from '../../../core/geometry/outline'
import { clamp } from '../../../core/numbers'
import { page, publish } from '../../shell/page'
import type { Sheet, View } from '../../symbols/sheet/mapping'
import { DS } from '../design-state'
import { bodyDragged, cornerDragged, holeDragged, snapped, spanHandleDragged } from '../edits/drag-steps'
import { applyEdit } from '../edits/edit'
import { schedSimWithElements, schedUpdate3D } from '../hand-off'
import { vState } from '../sheets/views'

/**
 * A press fills one of the four slots and NO_GRAB empties them, so one that isn't null means that
 * the hand still holds something.
 */
export function isGrabbing(view: View): boolean {
  const { dragging, resizingHandle, resizingCorner, resizingHole } = vState[view]
  return Boolean(dragging ?? resizingHandle ?? resizingCorner ?? resizingHole)
}

/** Writes one move into the record at once. All that is dear waits until the hand rests. */
export function dragTo(sheet: Sheet, pos: Point): void {
  const state = vState[sheet.view]
  const { dragging, start, grip, resizingHandle: span, resizingCorner: corner, resizingHole: hole } = state
  // The grip is the offset between the press and the point it took hold of. Without it the part
  // would jump to the pointer: pressed at x 105 on a handle at 100, the grip is 5, and a move to
  // 125 puts the handle at 120.
  const held = { x: pos.x - grip.x, y: pos.y - grip.y }
  if (hole) applyEdit(hole.el, holeDragged(hole.el, hole.handle, held))
  else if (corner) applyEdit(corner.el, cornerDragged(corner.el, corner.handle, held))
  else if (span) applyEdit(span.el, spanHandleDragged(span.el, span.handle, sheet, held))
  else if (dragging && applyEdit(dragging, bodyDragged(dragging, sheet, held, DS.snapMm, start)))
    moveInGroup(dragging)
  // Asked for on every move, even one whose edit was refused. Each call starts the wait anew, so
  // the cabinet is rebuilt when the hand pauses.
  schedUpdate3D()
  // Where a hole lies changes no volume.
  if (!hole) schedSimWithElements()
}

/** A driver group stays the source of its markers: it stores the move and puts them where its layout allows. */
function moveInGroup({
  type,
  groupIndex,
  unitIndex,
  portUnitIndex,
  segIndex,
  nx,
  ny,
  nz,
}: DesignElement): void {
  // Tested by type and not by truth, so that group 0 counts as a group.
  if (typeof groupIndex !== 'number') return
  if (type === ET.GROUP_DRIVER) {
    if (typeof unitIndex === 'number')
      page.applyGroupDriverUnitDragPosition?.(groupIndex, unitIndex, nx, ny, nz)
    else page.applyGroupDragPosition?.(groupIndex, nx, ny, nz)
  }
  if (type === ET.GROUP_PORT) page.applyGroupPortDragPosition?.(groupIndex, nx, ny, nz, portUnitIndex)
  // A duct marker without a segment index counts as segment 0.
  if (type === ET.GROUP_DUCT) page.applyGroupDuctDragPosition?.(groupIndex, segIndex ?? 0, nx, ny, nz)
  if (type === ET.GROUP_HORN) page.applyGroupHornDragPosition?.(groupIndex, nx, ny, nz)
}

const published = publish({
  clamp,
  snapNorm: (share: number, boxDimMm = 0) => snapped(share, boxDimMm, DS.snapMm),
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

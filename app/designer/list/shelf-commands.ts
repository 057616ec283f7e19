/*
 * Changes the shape, angle and role of shelves. Most commands hand an edit function to
 * `editShelf`, which finds the shelf, lets the function work out an `Edit`, writes it and commits
 * only if something was written. Entries in millimetres come through `editShelfByMm`, which reads
 * the number first; the hole commands use the same two helpers. `setVShelfAngle` stands apart, as
 * it writes the record and refreshes the views itself.
 */
import type { BoxDims } from '../../../contract/box-dims'
import { type DesignElement, ET } from '../../../contract/design-element'
import { isTransverse } from '../../../core/geometry/interior/panel-record'
import { turnedPoint } from '../../../core/geometry/interior/shelf-in-plan'
import { boxDims } from '../../design/box-dims'
import { typedNumber } from '../../shell/input/typed-number'
import { page, publish } from '../../shell/page'
import { elementById } from '../design-state'
import { applyEdit, type Edit } from '../edits/edit'
import {
  type CornerKey,
  extendedToWalls,
  syncVShelfNyFromCorners,
  withCorner,
  withCornersToggled,
  withFullSpan,
  withPlanFreeToggled,
  withSpanEnd,
} from '../edits/shelf-shape'
import { shareOf } from '../edits/span'
import { syncToSimulation } from '../hand-off'
import { commitChange, redrawAllViews } from '../sheets/repaint'

/**
 * The gate for all shelf commands: an id of another kind of element gives undefined, just as an
 * unknown id does.
 */
export function shelfById(id: number): DesignElement | undefined {
  const element = elementById(id)
  return element?.type === ET.V_SHELF ? element : undefined
}

/** Writes what `edit` makes of a shelf and hands it on. Another element, or no edit, changes and refreshes nothing. */
export function editShelf(
  id: number,
  edit: (shelf: DesignElement, bd: BoxDims) => Edit | undefined,
): boolean {
  const shelf = shelfById(id)
  // `edit` runs only when there is a shelf, and may return undefined to refuse. The result of
  // `applyEdit` then decides whether anything is committed.
  const isEdited = shelf !== undefined && applyEdit(shelf, edit(shelf, boxDims()))
  if (isEdited) commitChange()
  return isEdited
}

/** The same with the millimetres that a field holds. */
export function editShelfByMm(
  id: number,
  text: string | number,
  edit: (shelf: DesignElement, mm: number, bd: BoxDims) => Edit | undefined,
): void {
  // Fields hand in text and other callers may pass a number, so both are read as text. What can't
  // be read changes nothing.
  const mm = typedNumber(String(text))
  if (mm !== undefined) editShelf(id, (shelf, bd) => edit(shelf, mm, bd))
}

export function setVShelfSpanMm(id: number, field: string, mmValue: string | number): void {
  editShelfByMm(id, mmValue, (shelf, mm, bd) => withSpanEnd(shelf, field, mm, bd))
}

export function setVShelfCornerHeightMm(id: number, cornerKey: CornerKey, mmValue: string | number): void {
  editShelfByMm(id, mmValue, (shelf, mm, bd) => {
    // Corners are stored as shares of the inner height, not in millimetres. Without a share there
    // is no edit, and the shelf stays as it was.
    const ny = shareOf(mm, 'y', bd)
    return ny === undefined ? undefined : withCorner(shelf, cornerKey, { ny })
  })
}

export function toggleVShelfCorners(id: number): void {
  editShelf(id, withCornersToggled)
}

export function setVShelfAngle(id: number, value: string | number): void {
  const shelf = shelfById(id)
  // A transverse shelf is made with angle 0 and can't be turned, here or by free plan points.
  if (!shelf || isTransverse(shelf)) return
  // An entry that isn't a number sets the shelf straight, whereas the millimetre fields ignore
  // one.
  shelf.angleDeg = typedNumber(String(value)) ?? 0
  redrawAllViews()
  syncToSimulation()
}

export function toggleVShelfPlanFree(id: number): void {
  editShelf(id, (shelf, bd) => (isTransverse(shelf) ? undefined : withPlanFreeToggled(shelf, bd)))
}

// These two decide whether the driver groups' cards can offer a volume from the geometry.
export function makeVShelfFullSpan(id: number): void {
  if (editShelf(id, withFullSpan)) page.renderDriverGroups?.()
}

export function toggleShelfRole(id: number): void {
  // Any role but 'acoustic_divider', a missing one included, turns into a divider; a divider turns
  // structural.
  const toggled = ({ role }: Edit): Edit => ({
    role: role === 'acoustic_divider' ? 'structural' : 'acoustic_divider',
  })
  if (editShelf(id, toggled)) page.renderDriverGroups?.()
}

const published = publish({
  setVShelfSpanMm,
  setVShelfCornerHeightMm,
  toggleVShelfCorners,
  setVShelfAngle,
  toggleVShelfPlanFree,
  makeVShelfFullSpan,
  toggleShelfRole,
  // Writes to the given record without committing, so the refresh is left to the caller.
  extendLateralVShelfToWalls: (shelf: DesignElement, bd: BoxDims) =>
    applyEdit(shelf, extendedToWalls(shelf, bd)),
  syncVShelfNyFromCorners,
  // Takes loose coordinates and gathers the first two into the point that `turnedPoint` expects.
  rotPointMm: (x: number, y: number, lx: number, ly: number, angleRad: number) =>
    turnedPoint({ x, y }, lx, ly, angleRad),
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

/*
 * Carries out what the chips of the element list ask for: isolating, renaming, deleting, and
 * setting a chamber, a hardware kind or a thickness. Most commands take an id, look up the record
 * in the shared `DS` and change it in place; an id that finds nothing suitable usually ends the
 * command early. What touches only the selection, a label or a hardware kind ends in `showChange`,
 * while a deletion, a chamber or a thickness ends in `commitChange`. The commands are also
 * published on the page, for callers that don't import them.
 */
import { type DesignElement, ET } from '../../../contract/design-element'
import { clamp } from '../../../core/numbers'
import { tr } from '../../shell/i18n/tr'
import { typedNumber } from '../../shell/input/typed-number'
import { page, publish } from '../../shell/page'
import { toast } from '../../shell/page-helpers'
import { DS, elementById, selectedElement } from '../design-state'
import { hardwareLabel } from '../new-element'
import { commitChange, showChange } from '../sheets/repaint'

/** A project may bring an element without a label. */
export const labelOf = ({ label, type }: DesignElement) => label ?? type

/** How notices name an element. */
export const nameOf = (element: DesignElement) => `"${labelOf(element)}" (#${element.id})`

/** A cabinet needs its driver, and markers belong to those who make them. */
export const canBeDeleted = ({ type, groupMarker }: DesignElement) => type !== ET.DRIVER && !groupMarker

export const hasChamber = ({ type }: DesignElement) => type === ET.DRIVER || type === ET.PORT

export function toggleIsolateElement(id: number): void {
  if (!elementById(id)) return
  // `delete` tells whether the id was in the set, so this one line toggles: from {3}, a call with
  // 3 leaves {} and a call with 5 leaves {3, 5}.
  if (!DS.isolateIds.delete(id)) DS.isolateIds.add(id)
  // The element becomes the selected one even when it has just left the isolated ones.
  DS.selected = id
  showChange()
}

export function clearIsolateElement(): void {
  DS.isolateIds.clear()
  showChange()
}

/** Not a marker: its label is how its driver group is found. */
export function renameElement(id: number): void {
  const element = elementById(id)
  if (!element || element.groupMarker) return
  // Taken before the label changes, because the notice at the end gives both names.
  const formerName = nameOf(element)
  // A cancelled prompt gives undefined here and ends in silence. Blanks alone are trimmed to ''
  // and bring the notice that a name is required.
  const label = prompt(`Nama baru untuk ${formerName}:`, labelOf(element))?.trim()
  if (label === '') toast(tr('des_name_required'))
  if (!label) return
  element.label = label
  showChange()
  toast(`✓ ${formerName} diganti nama jadi "${label}"`)
}

export function deleteElementById(id: number): void {
  const element = elementById(id)
  // Only the driver is refused here. Markers are held back earlier, by `canBeDeleted`, which the
  // chip and `deleteSelected` ask first.
  if (element?.type === ET.DRIVER) return
  if (element?.mwAutoDivider && element.mwAutoDividerKey) {
    // Or the driver groups would put it back.
    page.__dismissedAutoDividers ??= new Set()
    page.__dismissedAutoDividers.add(element.mwAutoDividerKey)
  }
  DS.elements = DS.elements.filter(other => other.id !== id)
  // Neither the selection nor the isolated set may keep the id of an element that is gone.
  if (DS.selected === id) DS.selected = null
  DS.isolateIds.delete(id)
  commitChange()
}

export function deleteSelected(): void {
  const element = selectedElement()
  if (element && canBeDeleted(element)) deleteElementById(element.id)
}

/** An empty value leaves the driver or port without a chamber. */
export function setElementChamberId(id: number, value: string): void {
  const element = elementById(id)
  if (!element || !hasChamber(element)) return
  if (value) element.chamberId = value
  else delete element.chamberId
  commitChange()
}

export function setHardwareKind(id: number, kind: string): void {
  const element = elementById(id)
  if (element?.type !== ET.HARDWARE) return
  // Kind and label change together, so a name given by hand is replaced: 'rigging' brings the
  // label 'Rigging'.
  Object.assign(element, { kind, label: hardwareLabel(kind) })
  showChange()
}

/** Asks for an element's thickness. */
export function openElementEditor(element: DesignElement): void {
  const answer = prompt(`Edit thickness (mm) for ${labelOf(element)}:`, String(element.thickMm || 18))
  const mm = typedNumber(answer ?? '')
  if (mm === undefined) return
  // Keeps the thickness within 6 to 50 mm, so an entry of 80 is stored as 50.
  element.thickMm = clamp(mm, 6, 50)
  commitChange()
}

const published = publish({
  toggleIsolateElement,
  clearIsolateElement,
  renameElement,
  deleteElementById,
  deleteSelected,
  setElementChamberId,
  setHardwareKind,
  openElementEditor,
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

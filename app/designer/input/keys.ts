/*
 * Lets the keyboard remove the selected element, and move or lengthen a selected V_SHELF. Both
 * listeners sit on the document, so each asks areKeysOurs before it stops the browser's default.
 * An arrow becomes a step in millimetres and goes through stepSelectedShelf, which applies the
 * edit to the record, redraws the sheets and schedules the 3-D rebuild and the simulation.
 */
import { type DesignElement, ET } from '../../../contract/design-element'
import { boxDims } from '../../design/box-dims'
import { isDialogOpen } from '../../shell/dialogs/open-dialog'
import { publish } from '../../shell/page'
import { DS, selectedElement } from '../design-state'
import { applyEdit, type Edit } from '../edits/edit'
import { lengthened, nudged } from '../edits/shelf-shape'
import { schedSimWithElements, schedUpdate3D } from '../hand-off'
import { deleteSelected } from '../list/element-commands'
import { redrawAllViews } from '../sheets/repaint'
import { canBeDrawn, presentSheet } from '../sheets/views'

/** A control keeps its own keys. Under a dialog or in another view a part would vanish unseen, and there is no undo. */
function areKeysOurs(): boolean {
  const focused = document.activeElement
  const isControl =
    focused instanceof HTMLElement &&
    (focused.matches('input, textarea, select') || focused.isContentEditable)
  return !isControl && !isDialogOpen() && document.querySelector('#view-designer.active') !== null
}

function onDeleteKey(event: KeyboardEvent): void {
  // With nothing selected the key keeps its default, as it does wherever the designer has no claim
  // to it.
  if (!['Delete', 'Backspace'].includes(event.key) || !areKeysOurs() || DS.selected === null) return
  event.preventDefault()
  deleteSelected()
}

/** Across and toward the back, as the plan shows them. */
const ARROWS = new Map([
  ['ArrowLeft', [-1, 0]],
  ['ArrowRight', [1, 0]],
  ['ArrowUp', [0, -1]],
  ['ArrowDown', [0, 1]],
])

function onArrowKey(event: KeyboardEvent): void {
  const arrow = ARROWS.get(event.key)
  if (!arrow || !areKeysOurs() || selectedElement()?.type !== ET.V_SHELF) return
  event.preventDefault()
  // One grid step, or 1 mm with the grid off, and five times that with Shift: on a 10 mm grid,
  // Shift and ArrowRight give 50 across. ArrowUp gives -10 for back, which Alt turns into 0 -
  // (-10) = 10 mm of added length.
  const [across, back] = arrow.map(sign => sign * (DS.snapMm || 1) * (event.shiftKey ? 5 : 1))
  // A nudge is told in shares of the box, so the millimetres are divided by its size: 10 mm across
  // with an iW of 400 is a dnx of 0.025.
  const { iW, iD } = boxDims()
  // With Alt, right and up lengthen.
  if (event.altKey) resizeSelectedVShelf(across - back)
  else nudgeSelectedVShelf(across / iW, back / iD)
}

/**
 * Does nothing when the selected element is of another type, the plan can't be drawn, or applyEdit
 * refuses the step. The type is tested here too, because the page can call the nudge and the
 * resize without a key press.
 */
function stepSelectedShelf(step: (shelf: DesignElement) => Edit | undefined): void {
  const shelf = selectedElement()
  if (shelf?.type !== ET.V_SHELF || !canBeDrawn(presentSheet('plan')) || !applyEdit(shelf, step(shelf)))
    return
  // The sheets show each step at once, while every repeat of a held key puts the rebuild and the
  // simulation off again.
  redrawAllViews()
  schedUpdate3D()
  schedSimWithElements()
}

const nudgeSelectedVShelf = (dnx: number, dnz: number): void =>
  stepSelectedShelf(shelf => nudged(shelf, dnx, dnz))

/**
 * A negative length shortens: Alt with ArrowLeft on a 10 mm grid passes -10.
 */
const resizeSelectedVShelf = (deltaMm: number): void =>
  stepSelectedShelf(shelf => lengthened(shelf, deltaMm, boxDims()))

// The same listener is only ever added once, however often these run.
export const setupDesignerDeleteKey = (): void => document.addEventListener('keydown', onDeleteKey)
export const setupDesignerNudgeKeys = (): void => document.addEventListener('keydown', onArrowKey)

const published = publish({
  setupDesignerDeleteKey,
  setupDesignerNudgeKeys,
  nudgeSelectedVShelf,
  resizeSelectedVShelf,
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

/*
 * Collects the corners of a free H_BRACE from presses on the plan and makes one element of them.
 * The mode and the corners live in vState.plan, and setDrawing changes both together. While the
 * mode is on, presses arrive at addOutlineCorner; a press near the first corner or a double-click
 * finishes the outline, and Escape drops it.
 */
import { ET } from '../../../contract/design-element'
import type { Point } from '../../../core/geometry/outline'
import { clamp } from '../../../core/numbers'
import { tr } from '../../shell/i18n/tr'
import { publish } from '../../shell/page'
import { type Sheet, toNorm, type View } from '../../symbols/sheet/mapping'
import { addSelected, createElement } from '../design-state'
import { freeBraceFields } from '../edits/free-brace'
import { distance, onPlanSheet } from '../sheets/hit-test'
import { commitChange, redrawAllViews } from '../sheets/repaint'
import { setCursor, VIEW_NAMES, vState } from '../sheets/views'
import { showDesignerHint } from './hint'

// A brace of any shape, drawn corner by corner on the plan.

/** A press this near to the first corner closes the outline, canvas px. */
const CLOSING_REACH = 10

export const isDrawingOutline = (view: View) => view === 'plan' && vState.plan.polyDrawActive

function setDrawing(isOn: boolean): void {
  // Starting and stopping both put a new array in place, so no corner is carried into the next
  // outline. The old array isn't emptied, and a caller that still holds it keeps its corners.
  Object.assign(vState.plan, { polyDrawActive: isOn, polyDrawPoints: [] })
  setCursor('plan', isOn ? 'crosshair' : 'default')
  const button = document.getElementById('hBracePolyBtn')
  if (!button) return
  button.classList.toggle('btn-accent', isOn)
  button.textContent = isOn ? '⬡ Klik titik... (Esc batal)' : '⬡ H-Brace Bebas'
}

function toggleHBracePolyDraw(): void {
  if (vState.plan.polyDrawActive) cancelHBracePolyDraw()
  else {
    setDrawing(true)
    showDesignerHint(tr('des_hbrace_hint'))
  }
}

/**
 * The corners drawn so far are still on the sheet, so it has to be redrawn.
 */
function cancelHBracePolyDraw(): void {
  setDrawing(false)
  redrawAllViews()
}

export function addOutlineCorner(plan: Sheet, pos: Point): void {
  const corners = vState.plan.polyDrawPoints
  // Below three corners a press near the first one just adds another. The first corner is stored
  // as a share of the box and goes back to canvas px before it is measured: with three corners
  // set, a press 6 px away closes the outline, and one 10 px away adds a fourth.
  if (corners.length >= 3 && distance(pos, onPlanSheet(plan, corners[0])) < CLOSING_REACH)
    finishHBracePolyDraw()
  else {
    const { nx, nz } = toNorm(plan, pos)
    // A corner pressed outside the box is put on its edge: an nx of -0.1 is stored as 0.
    corners.push({ nx: clamp(nx, 0, 1), nz: clamp(nz, 0, 1) })
    redrawAllViews()
  }
}

export function finishHBracePolyDraw(): void {
  const corners = vState.plan.polyDrawPoints
  // Fewer than three corners enclose no area, so finishing too early counts as cancelling and
  // leaves no element behind.
  if (corners.length < 3) cancelHBracePolyDraw()
  else {
    // The outline's fields are spread last, so they win over those that createElement has set.
    addSelected({ ...createElement(ET.H_BRACE), ...freeBraceFields(corners) })
    setDrawing(false)
    commitChange()
  }
}

// Listens on the document, since a canvas doesn't normally hold the focus.
document.addEventListener('keydown', ({ key }) => {
  if (key === 'Escape' && vState.plan.polyDrawActive) cancelHBracePolyDraw()
})

/** Another project takes no part that was on its way into the former one. */
function stopPlacing(): void {
  for (const view of VIEW_NAMES) {
    vState[view].addMode = null
    setCursor(view, 'default')
  }
  setDrawing(false)
}

const published = publish({
  toggleHBracePolyDraw,
  cancelHBracePolyDraw,
  finishHBracePolyDraw,
  stopPlacing,
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

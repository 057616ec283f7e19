import { ET } from '../../../contract/design-element'
import { anchorOf } from '../../../core/geometry/interior/panel-record'
import type { Point } from '../../../core/geometry/outline'
import { isPortBuilt } from '../../design/present-design'
import { hasLeft, type Pointer } from '../../display/pointer'
import { page, publish } from '../../shell/page'
import { type Sheet, toNorm, type View } from '../../symbols/sheet/mapping'
import { acousticDivider, addSelected, createElement, DS } from '../design-state'
import { gripOn } from '../edits/drag-steps'
import { syncToSimulation, update3DNow } from '../hand-off'
import { openElementEditor } from '../list/element-commands'
import { updateElementPanel } from '../list/element-list'
import { chamberAt, chamberSplit } from '../sheets/chamber-split'
import { redrawAllViews, schedDragRedraw, showChange } from '../sheets/repaint'
import { canBeDrawn, canvasOf, NO_GRAB, presentSheet, setCursor, vState } from '../sheets/views'
import { dragTo, isGrabbing } from './drag'
import { addOutlineCorner, finishHBracePolyDraw, isDrawingOutline } from './outline-drawing'
import { addPort } from './toolbar'
import { findHitElement, getCanvasPos, handleUnder } from './under-pointer'

// What a press, a move and a release mean on a sheet, whether they come from a mouse or from a finger.

/** Notes where the pointer is on a sheet; nothing on one that takes no edit. */
function locate(view: View, point: Pointer): { sheet: Sheet; pos: Point } | undefined {
  const [canvas, sheet] = [canvasOf(view), presentSheet(view)]
  const pos = canvas && getCanvasPos(canvas, point)
  // A hidden canvas has no size to measure against.
  if (!pos || !Number.isFinite(pos.x + pos.y) || !canBeDrawn(sheet)) return undefined
  Object.assign(vState[view], { mx: pos.x, my: pos.y })
  return { sheet, pos }
}

/** Whether a press would take hold of something, rather than place an element or let go of one. */
export function canGrab(view: View, point: Pointer): boolean {
  const at = locate(view, point)
  if (!at || isDrawingOutline(view) || vState[view].addMode) return false
  return Boolean(handleUnder(view, at.pos) ?? findHitElement(view, at.pos))
}

/** Where the pointer went down, until it drags: the designer has no undo. */
let restingAt: Pointer | undefined

export function onViewDown(view: View, point: Pointer): void {
  const at = locate(view, point)
  if (!at) return
  const state = Object.assign(vState[view], NO_GRAB)
  restingAt = { clientX: point.clientX, clientY: point.clientY }

  if (isDrawingOutline(view)) addOutlineCorner(at.sheet, at.pos)
  // The box may have lost its port since the tool was chosen.
  else if (state.addMode === ET.PORT && !isPortBuilt()) addPort()
  else if (state.addMode) {
    placeElement(view, state.addMode, at.pos)
    state.addMode = null
    setCursor(view, 'default')
    redrawAllViews()
    syncToSimulation()
  } else grab(at.sheet, at.pos)
}

/** The selected element's handles go before every body; empty space picks a chamber. */
function grab(sheet: Sheet, pos: Point): void {
  const { view } = sheet
  const handle = handleUnder(view, pos)
  if (handle) {
    Object.assign(vState[view], handle.grab)
    setCursor(view, handle.cursor)
    return
  }
  const element = findHitElement(view, pos)
  const split = element ? undefined : chamberSplit(sheet, acousticDivider())
  const chamber = split ? chamberAt(split, pos) : null
  if (element) {
    const [start, grip] = [anchorOf(element), gripOn(element, sheet, pos)]
    Object.assign(vState[view], { dragging: element, start, grip })
  }
  DS.selected = element?.id ?? null
  DS.selectedChamberId = chamber === DS.selectedChamberId ? null : chamber
  if (element) setCursor(view, 'grabbing')
  showChange()
}

/** The front sheet tells no depth. Ports are cut into the baffle and terminal cups into the back. */
const DEPTH_FROM_FRONT = new Map<string, number>([
  [ET.PORT, 0],
  [ET.TERMINAL, 1],
])

/** Exactly where the press is: neither on the grid nor held inside the cavity. */
function placeElement(view: View, type: string, pos: Point): void {
  const sheet = presentSheet(view)
  if (!canBeDrawn(sheet)) return
  const { nx, ny, nz } = toNorm(sheet, pos)
  const depth = view === 'front' ? DEPTH_FROM_FRONT.get(type) : undefined
  addSelected(createElement(type, nx, ny, depth ?? nz))
  updateElementPanel()
}

export function onViewMove(view: View, point: Pointer): void {
  const at = locate(view, point)
  if (!at) return
  schedDragRedraw()
  if (restingAt && hasLeft(restingAt, point)) restingAt = undefined

  if (vState[view].addMode) redrawAllViews()
  else if (!isGrabbing(view)) {
    setCursor(
      view,
      handleUnder(view, at.pos)?.cursor ?? (findHitElement(view, at.pos) ? 'grab' : 'crosshair'),
    )
  } else if (!restingAt) dragTo(at.sheet, at.pos)
}

/** The simulation that the drag has asked for is left to come by itself. */
export function onViewUp(view: View): void {
  const wasGrabbing = isGrabbing(view)
  const { dragging, resizingHole } = vState[view]
  Object.assign(vState[view], NO_GRAB)
  setCursor(view, 'crosshair')
  if (!wasGrabbing) return
  update3DNow()
  redrawAllViews()
  if (dragging?.type === ET.GROUP_DRIVER) page.renderDriverGroups?.()
  if (resizingHole) updateElementPanel()
}

export function onViewDblClick(view: View, point: Pointer): void {
  const at = locate(view, point)
  if (!at) return
  const element = findHitElement(view, at.pos)
  if (isDrawingOutline(view)) finishHBracePolyDraw()
  else if (element) openElementEditor(element)
}

const published = publish({ onViewDown, onViewMove, onViewUp, onViewDblClick, placeElement })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

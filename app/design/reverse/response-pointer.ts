/*
 * Lets the user drag the target handles on the response canvas by mouse or finger. A press stores
 * the nearest handle in `editor.dragging` and how it was caught in `hold`. While one is dragged, a
 * move turns the held point into hertz and decibels, moves the handle and runs the solver;
 * otherwise it only sets the cursor and redraws. The release ends the drag.
 */
import { fingerDrag } from '../../display/drag'
import { type Hold, nearest, type Pointer, pointOn, takeHold } from '../../display/pointer'
import { runInverseSolver } from './inverse-solver'
import { drawReverseCurve } from './response-drawing'
import { editor, placeOf, pxToFreq, pyToDb } from './response-editor'
import { HANDLES, moveHandle } from './target-handles'

const canvas = () => document.getElementById('revCanvas')

function setCursor(cursor: 'grab' | 'grabbing' | 'crosshair'): void {
  const element = canvas()
  if (element) element.style.cursor = cursor
}

function handleNear(reach: number) {
  const { surface, pointer } = editor
  return surface && nearest(HANDLES, handle => placeOf(handle, surface), pointer, reach)
}

function follow(pointer: Pointer): void {
  const element = canvas()
  if (element && editor.surface) editor.pointer = pointOn(element, editor.surface, pointer)
}

/** Of the handle that is dragged. */
let hold: Hold | undefined

export function revMouseDown(pointer: Pointer): void {
  const [element, { surface }] = [canvas(), editor]
  // Another button opens a menu, which swallows the release: the handle would hang on the pointer.
  if (pointer.button || !element || !surface) return
  // `handleNear` measures from `editor.pointer`, so this has to come first.
  follow(pointer)
  editor.dragging = handleNear(20)
  if (!editor.dragging) return
  // Not cleared on release: it is read only during a drag, and a press that catches a handle
  // replaces it.
  hold = takeHold(placeOf(editor.dragging, surface), pointer, now => pointOn(element, surface, now))
  setCursor('grabbing')
}

export function revMouseMove(pointer: Pointer): void {
  const { dragging, surface } = editor
  if (!surface) return
  follow(pointer)
  if (dragging) {
    const to = hold?.(pointer)
    if (!to) return
    moveHandle(dragging, pxToFreq(to.x, surface), pyToDb(to.y, surface))
    runInverseSolver()
  } else {
    // A press reaches 20, further than this cursor promises.
    setCursor(handleNear(12) ? 'grab' : 'crosshair')
    drawReverseCurve()
  }
}

export function revMouseUp(): void {
  editor.dragging = null
  setCursor('crosshair')
  drawReverseCurve()
}

export const {
  start: revTouchStart,
  move: revTouchMove,
  end: revTouchEnd,
} = fingerDrag(press => {
  revMouseDown(press)
  // `revMouseDown` returns nothing, so whether it caught a handle is read from the editor.
  return editor.dragging ? { move: revMouseMove, end: revMouseUp } : undefined
})

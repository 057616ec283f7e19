import { nearest, type Pointer, pointOn } from '../../display/pointer'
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

export function revMouseDown(pointer: Pointer): void {
  // Another button opens a menu, which swallows the release: the handle would hang on the pointer.
  if (pointer.button) return
  follow(pointer)
  editor.dragging = handleNear(20)
  if (editor.dragging) setCursor('grabbing')
}

export function revMouseMove(pointer: Pointer): void {
  const { dragging, surface } = editor
  if (!surface) return
  follow(pointer)
  if (dragging) {
    moveHandle(dragging, pxToFreq(editor.pointer.x, surface), pyToDb(editor.pointer.y, surface))
    runInverseSolver()
  } else {
    setCursor(handleNear(12) ? 'grab' : 'crosshair')
    drawReverseCurve()
  }
}

export function revMouseUp(): void {
  editor.dragging = null
  setCursor('crosshair')
  drawReverseCurve()
}

/** A finger on the canvas drags; it doesn't scroll the page. */
export function revTouchStart(event: TouchEvent): void {
  event.preventDefault()
  revMouseDown(event.touches[0])
}

export function revTouchMove(event: TouchEvent): void {
  event.preventDefault()
  revMouseMove(event.touches[0])
}

export const revTouchEnd = (): void => revMouseUp()

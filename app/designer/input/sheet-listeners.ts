/*
 * Wires a sheet's canvas to the gesture handlers. A press that finds something to grab goes
 * through onDrag until it is let go; other presses, hovering and double-clicks come from the plain
 * mouse events. Both paths ask isGrabbing or canGrab, so that one press or move isn't handled
 * twice.
 */
import { onDrag } from '../../display/drag'
import { publish } from '../../shell/page'
import type { View } from '../../symbols/sheet/mapping'
import { schedDragRedraw } from '../sheets/repaint'
import { canvasOf, vState } from '../sheets/views'
import { isGrabbing } from './drag'
import { canGrab, onViewDblClick, onViewDown, onViewMove, onViewUp } from './gestures'

/**
 * Keeps a second call for the same canvas from adding a second set of listeners. Being weak, it
 * doesn't hold on to a canvas that the page has dropped.
 */
const wired = new WeakSet<HTMLCanvasElement>()

export function setupViewInteraction(view: View): void {
  const canvas = canvasOf(view)
  if (!canvas || wired.has(canvas)) return
  wired.add(canvas)
  onDrag(canvas, press => {
    // With nothing to grab, the press is left to the mousedown listener below, which may place an
    // element, add a corner or pick a chamber.
    if (!canGrab(view, press)) return undefined
    onViewDown(view, press)
    return { move: pointer => onViewMove(view, pointer), end: () => onViewUp(view) }
  })
  canvas.addEventListener('mousedown', event => {
    // Or a double-click would select the text around the sheet.
    event.preventDefault()
    if (!isGrabbing(view)) onViewDown(view, event)
  })
  canvas.addEventListener('mousemove', event => isGrabbing(view) || onViewMove(view, event))
  canvas.addEventListener('mouseenter', () => {
    vState[view].hovering = true
  })
  canvas.addEventListener('mouseleave', () => {
    vState[view].hovering = false
    // No further move comes from a pointer that has left, so the redraw is asked for here.
    schedDragRedraw()
  })
  canvas.addEventListener('dblclick', event => onViewDblClick(view, event))
}

const published = publish({ setupViewInteraction })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

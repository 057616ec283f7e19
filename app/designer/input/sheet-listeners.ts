import { publish } from '../../shell/page'
import type { View } from '../../symbols/sheet/mapping'
import { schedDragRedraw } from '../sheets/repaint'
import { canvasOf, vState } from '../sheets/views'
import { isGrabbing } from './drag'
import { onViewDblClick, onViewDown, onViewMove, onViewUp } from './gestures'

const wired = new WeakSet<HTMLCanvasElement>()

export function setupViewInteraction(view: View): void {
  const canvas = canvasOf(view)
  if (!canvas || wired.has(canvas)) return
  wired.add(canvas)
  listenToMouse(view, canvas)
  listenToFingers(view, canvas)
}

function listenToMouse(view: View, canvas: HTMLCanvasElement): void {
  /** Holds the window's listeners while the mouse has grabbed something: a drag goes on outside the canvas. */
  let following: AbortController | undefined

  const release = () => {
    following?.abort()
    following = undefined
    onViewUp(view)
  }
  /** A menu or a dialog may swallow the release. The next real move then comes without a button. */
  const follow = (event: MouseEvent) =>
    event.isTrusted && !event.buttons ? release() : onViewMove(view, event)

  canvas.addEventListener('mousedown', event => {
    // Or a drag, and a double-click, would select the text around the sheet.
    event.preventDefault()
    onViewDown(view, event)
    if (following || !isGrabbing(view)) return
    following = new AbortController()
    const { signal } = following
    window.addEventListener('mousemove', follow, { signal })
    window.addEventListener('mouseup', release, { signal })
    window.addEventListener('blur', release, { signal })
  })
  canvas.addEventListener('mousemove', event => following ?? onViewMove(view, event))
  canvas.addEventListener('mouseenter', () => {
    vState[view].hovering = true
  })
  canvas.addEventListener('mouseleave', () => {
    vState[view].hovering = false
    schedDragRedraw()
  })
  canvas.addEventListener('dblclick', event => onViewDblClick(view, event))
}

/** Only the first finger counts: a second one neither presses anew nor lets go. */
function listenToFingers(view: View, canvas: HTMLCanvasElement): void {
  let finger: number | undefined
  const ours = ({ touches }: TouchEvent) =>
    [...(touches ?? [])].find(({ identifier }) => identifier === finger)

  const press = (event: TouchEvent) => {
    event.preventDefault()
    if (event.touches.length !== 1) return
    finger = event.touches[0].identifier
    onViewDown(view, event.touches[0])
  }
  const move = (event: TouchEvent) => {
    event.preventDefault()
    const touch = ours(event)
    if (touch) onViewMove(view, touch)
  }
  canvas.addEventListener('touchstart', press, { passive: false })
  canvas.addEventListener('touchmove', move, { passive: false })
  canvas.addEventListener('touchend', event => ours(event) ?? onViewUp(view))
  canvas.addEventListener('touchcancel', () => onViewUp(view))
}

const published = publish({ setupViewInteraction })
type Published = typeof published
declare module '../../shell/page' {
  interface Page extends Published {}
}

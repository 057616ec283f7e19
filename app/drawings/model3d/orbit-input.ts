import type { Pointer } from '../../display/pointer'
import { type Orbit, turn, zoom } from './orbit'

/**
 * Lets mouse, finger and wheel move an orbit. None of them keeps the page from scrolling. A press whose default
 * another listener has prevented is that listener's.
 */
export function steer(canvas: HTMLCanvasElement, orbit: Orbit, moved: () => void): void {
  let last: Pointer | undefined

  function dragTo(pointer: Pointer | undefined, steepest?: number): void {
    if (!last || !pointer) return
    turn(orbit, pointer.clientX - last.clientX, pointer.clientY - last.clientY, steepest)
    last = pointer
    moved()
  }
  const hold = (pointer?: Pointer) => {
    last = pointer
  }
  function onWheel({ deltaY }: WheelEvent): void {
    zoom(orbit, deltaY)
    moved()
  }

  const passive = { passive: true }
  canvas.addEventListener('mousedown', event => hold(event.defaultPrevented ? undefined : event))
  canvas.addEventListener('mousemove', event => dragTo(event))
  for (const end of ['mouseup', 'mouseleave']) canvas.addEventListener(end, () => hold())
  // The first of the fingers that are down steers.
  for (const change of ['touchstart', 'touchend', 'touchcancel'] as const)
    canvas.addEventListener(change, event => hold(event.touches[0]), passive)
  canvas.addEventListener('touchmove', event => dragTo(event.touches[0], Infinity), passive)
  canvas.addEventListener('wheel', onWheel, passive)
}

import type { Pointer } from './pointer'

/** What follows a pointer from its press on a thing until the release. */
export interface Drag<Kind = Pointer> {
  move(pointer: Kind): void
  end?(): void
}

/** Takes hold of what is under a pointer, if anything is. */
type Grab<Kind> = (press: Kind) => Drag<Kind> | undefined

/** What is being typed belongs to what was selected until now, and a field that kept the focus would keep the keys. */
function leaveField(): void {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
}

/** Lets the mouse, and a finger that has rested, drag the things in an area. */
export function onDrag(area: GlobalEventHandlers, grab: Grab<Pointer>): void {
  onMouseDrag(area, press => (press.button === 0 ? grab(press) : undefined))
  const finger = fingerDrag(grab)
  area.addEventListener('touchstart', finger.start, { passive: true })
  area.addEventListener('touchmove', finger.move, { passive: false })
  area.addEventListener('touchend', finger.end)
  area.addEventListener('touchcancel', finger.end)
}

/** A drag goes on outside the area. */
export function onMouseDrag(area: GlobalEventHandlers, grab: Grab<MouseEvent>): void {
  let isHeld = false
  area.addEventListener('mousedown', press => {
    if (isHeld) return
    if (press.button === 0) leaveField()
    const drag = grab(press)
    if (!drag) return
    // Or it would select the text around the area.
    press.preventDefault()
    isHeld = true
    const listeners = new AbortController()
    const { signal } = listeners
    const end = () => {
      listeners.abort()
      isHeld = false
      drag.end?.()
    }
    /** A menu or a dialog may swallow the release. The next real move then comes without a button. */
    const move = (event: MouseEvent) => (event.isTrusted && !event.buttons ? end() : drag.move(event))
    window.addEventListener('mousemove', move, { signal })
    window.addEventListener('mouseup', end, { signal })
    window.addEventListener('blur', end, { signal })
  })
}

/** So long a finger rests on a thing before it drags, ms. */
const REST = 250
/** So far a resting finger trembles, px. */
const TREMBLE = 10

/**
 * Listeners for an area that a finger may scroll over: it drags a thing there only after it has rested on it. Of a tap
 * the browser makes a click of the mouse. A second finger neither presses anew nor lets go.
 */
export function fingerDrag(grab: Grab<Touch>) {
  let resting: { finger: Touch; timer: ReturnType<typeof setTimeout> } | undefined
  let held: { finger: Touch; drag: Drag<Touch> } | undefined
  const heldIn = ({ touches }: TouchEvent) =>
    [...touches].find(({ identifier }) => identifier === held?.finger.identifier)

  function stopWaiting(): void {
    clearTimeout(resting?.timer)
    resting = undefined
  }

  function take(finger: Touch): void {
    resting = undefined
    leaveField()
    const drag = grab(finger)
    held = drag && { finger, drag }
  }

  return {
    start({ touches }: TouchEvent): void {
      stopWaiting()
      // Two fingers are for the browser.
      if (held || touches.length > 1) return
      const [finger] = touches
      resting = { finger, timer: setTimeout(take, REST, finger) }
    },
    move(event: TouchEvent): void {
      if (resting) {
        const [{ clientX, clientY }, { finger }] = [event.touches[0], resting]
        if (Math.hypot(clientX - finger.clientX, clientY - finger.clientY) > TREMBLE) stopWaiting()
      }
      // The finger has caught a page that was gliding, and moves that.
      if (!held || !event.cancelable) return
      event.preventDefault()
      const finger = heldIn(event)
      if (finger) held.drag.move(finger)
    },
    end(event: TouchEvent): void {
      stopWaiting()
      if (!held || heldIn(event)) return
      // Or the browser would click where the finger let go.
      if (event.cancelable) event.preventDefault()
      const { drag } = held
      held = undefined
      drag.end?.()
    },
  }
}

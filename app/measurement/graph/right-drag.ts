import { onMouseDrag } from '../../display/drag'
import { hasLeft } from '../../display/pointer'

/** What a drag does as the pointer moves, by its way from where it was pressed, and when it ends. */
interface Drag {
  move(way: { right: number; up: number; isFine: boolean }): void
  end?(): void
}

/** Since the latest press on a graph. A drag may end on another one. */
let hasMoved = false

/** The menu's event comes with the press, where a drag may follow; in Windows it comes with the release. */
export function onRightClick(element: HTMLElement, act: (event: MouseEvent) => void): void {
  element.addEventListener('contextmenu', event => {
    const release = () => {
      if (!hasMoved) act(event)
    }
    if (event.buttons & 2) window.addEventListener('mouseup', release, { once: true })
    else release()
  })
}

/** Drags with the right button that begin on an element, which loses its context menu to them. Shift is fine. */
export function onRightDrag(element: HTMLElement | null, begin: () => Drag | undefined): void {
  if (!element) return
  element.addEventListener('contextmenu', event => event.preventDefault())
  onMouseDrag(element, press => {
    hasMoved = false
    const drag = press.button === 2 ? begin() : undefined
    if (!drag) return undefined
    return {
      move(now) {
        hasMoved ||= hasLeft(press, now)
        const [right, up] = [now.clientX - press.clientX, press.clientY - now.clientY]
        if (hasMoved) drag.move({ right, up, isFine: now.shiftKey })
      },
      end: drag.end,
    }
  })
}

import { onMouseDrag } from '../../display/drag'
import { hasLeft } from '../../display/pointer'

/** What a drag does as the pointer moves, by its way from where it was pressed, and when it ends. */
interface Drag {
  move(way: { right: number; up: number; isFine: boolean }): void
  end?(): void
}

/** Drags with the right button that begin on an element, which loses its context menu to them. Shift is fine. */
export function onRightDrag(element: HTMLElement | null, begin: () => Drag | undefined): void {
  if (!element) return
  element.addEventListener('contextmenu', event => event.preventDefault())
  onMouseDrag(element, press => {
    const drag = press.button === 2 ? begin() : undefined
    if (!drag) return undefined
    let hasMoved = false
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

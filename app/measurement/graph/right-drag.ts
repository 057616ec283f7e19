import { onMouseDrag } from '../../display/drag'
import { hasLeft } from '../../display/pointer'

/** What a drag does as the pointer moves, by its way from where it was pressed, and when it ends. */
interface Drag {
  move(way: { right: number; up: number; isFine: boolean }): void
  end?(): void
}

/** Since the latest press. A drag may end on another graph than it began on. */
let hasMoved = false

/** Drags with the right button that begin on an element, which loses its context menu to them. Shift is fine. */
export function onRightDrag(element: HTMLElement | null, begin: () => Drag | undefined): void {
  if (!element) return
  const withoutMenu = (event: MouseEvent) => {
    event.preventDefault()
    // In Windows the menu comes with the release, where a drag is no click on what it ends on.
    if (hasMoved) event.stopImmediatePropagation()
  }
  element.addEventListener('contextmenu', withoutMenu, { capture: true })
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

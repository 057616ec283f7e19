/** What a drag does as the pointer moves, by its way from where it was pressed, and when it ends. */
interface Drag {
  move(way: { right: number; up: number; isFine: boolean }): void
  end?(): void
}

/** Drags with the right button that begin on an element, which loses its context menu to them. Shift is fine. */
export function onRightDrag(element: HTMLElement | null, begin: () => Drag | undefined): void {
  element?.addEventListener('contextmenu', event => event.preventDefault())
  element?.addEventListener('mousedown', press => {
    const drag = press.button === 2 ? begin() : undefined
    if (!drag) return
    press.preventDefault()
    const listeners = new AbortController()
    const { signal } = listeners
    const move = ({ clientX, clientY, shiftKey }: MouseEvent) =>
      drag.move({ right: clientX - press.clientX, up: press.clientY - clientY, isFine: shiftKey })
    const end = () => {
      listeners.abort()
      drag.end?.()
    }
    window.addEventListener('mousemove', move, { signal })
    window.addEventListener('mouseup', end, { signal })
    window.addEventListener('blur', end, { signal })
  })
}

/** So much of a floating window must stay on the screen to take hold of its head, px. */
const HEAD_REACH = 40

/** A window over the page, at most `widest` × `highest` px, that opens in the middle and moves by its head. */
export interface FloatingWindow {
  element: HTMLElement
  widest: number
  highest: number
}

export function openFloating({ element, widest, highest }: FloatingWindow): void {
  const width = Math.min(widest, innerWidth - 32)
  const height = Math.min(highest, innerHeight - 32)
  Object.assign(element.style, {
    width: `${width}px`,
    height: `${height}px`,
    left: `${Math.max(8, (innerWidth - width) / 2)}px`,
    top: `${Math.max(8, (innerHeight - height) / 2)}px`,
  })
  element.hidden = false
}

/** The window never leaves the screen on the left or at the top, where its head is. */
export function moveByHead(floating: FloatingWindow, head: HTMLElement): void {
  const { element } = floating
  head.addEventListener('pointerdown', press => {
    if (press.button || (press.target as Element).closest('button')) return
    press.preventDefault()
    head.setPointerCapture(press.pointerId)
    const { left, top } = element.getBoundingClientRect()
    head.onpointermove = move => {
      element.style.left = `${Math.max(0, move.clientX - press.clientX + left)}px`
      element.style.top = `${Math.max(0, move.clientY - press.clientY + top)}px`
    }
    head.onlostpointercapture = () => {
      head.onpointermove = null
    }
  })
  // A browser window that has become too small would leave the head, and with it the way back, out of reach.
  window.addEventListener('resize', () => {
    if (element.hidden) return
    const { left, top, width } = element.getBoundingClientRect()
    const isInReach =
      width <= innerWidth && left <= innerWidth - HEAD_REACH && top <= innerHeight - HEAD_REACH
    if (!isInReach) openFloating(floating)
  })
}

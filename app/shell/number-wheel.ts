/**
 * Over the focused number field, a browser takes the wheel as steps of its value. Below `root` it scrolls instead:
 * for fields that reach a device, where a step that nobody noticed would be heard.
 */
export function scrollPastNumbers(root: HTMLElement | null): void {
  const holdValue = ({ target }: WheelEvent) => {
    if (!(target instanceof HTMLInputElement) || target.type !== 'number' || target.readOnly) return
    // Cancelling the event would stop the page as well.
    target.readOnly = true
    setTimeout(() => target.removeAttribute('readonly'))
  }
  root?.addEventListener('wheel', holdValue, { passive: true })
}

/**
 * How a slider moves, the same in the whole window: along with a finger, to a tap, with the mouse and by the arrow keys.
 *
 * A browser sets a slider as soon as a finger comes down on it, before anyone knows whether that scrolls the page.
 * Until it has slid or tapped, the slider keeps its value, and nobody hears of another one.
 */

/** A finger that has moved less may still tap, px. */
const TAP_PX = 10

const isSlider = (target: unknown): target is HTMLInputElement =>
  target instanceof HTMLInputElement && target.type === 'range'

function onTouchStart({ target: slider, targetTouches: [press, second] }: TouchEvent): void {
  if (!isSlider(slider) || second) return
  let stored = slider.value
  /** Where the browser would have put it. */
  let tapped = stored
  let isPassing = false
  const finger = new AbortController()

  const holdBack = (event: Event) => {
    if (event.target !== slider || !event.isTrusted) return
    event.stopImmediatePropagation()
    if (slider.value !== stored) tapped = slider.value
    slider.value = stored
  }
  const move = ({ targetTouches: [{ clientX, clientY }] }: TouchEvent) => {
    const [across, down] = [Math.abs(clientX - press.clientX), Math.abs(clientY - press.clientY)]
    if (isPassing || Math.hypot(across, down) < TAP_PX) return
    if (across > down) finger.abort()
    else isPassing = true
  }
  const lift = ({ type }: TouchEvent) => {
    // The browser reports its own change right after this.
    setTimeout(() => finger.abort())
    if (isPassing || type === 'touchcancel' || tapped === stored) return
    stored = slider.value = tapped
    for (const report of ['input', 'change']) slider.dispatchEvent(new Event(report, { bubbles: true }))
  }
  const options = { signal: finger.signal, passive: true }
  for (const report of ['input', 'change'])
    window.addEventListener(report, holdBack, { ...options, capture: true })
  slider.addEventListener('touchmove', move, options)
  slider.addEventListener('touchend', lift, options)
  slider.addEventListener('touchcancel', lift, options)
}

/** They are meant for the page, by someone who used the slider last. */
const PAGE_KEYS = ['End', 'Home', 'PageDown', 'PageUp']

function onKeyDown(event: KeyboardEvent): void {
  if (isSlider(event.target) && PAGE_KEYS.includes(event.key)) event.preventDefault()
}

document.addEventListener('touchstart', onTouchStart, { capture: true, passive: true })
document.addEventListener('keydown', onKeyDown, true)

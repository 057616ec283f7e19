// While the user measures, the window's header folds away on a downward gesture, and the graphs get its height.
// Outside the measurement these gestures leave it alone: there the phone build folds it by a timer of its own.
import { isDialogOpen } from '../../shell/dialogs/open-dialog'
import { foldTopBar, isTopBarFolded, measureTopBar, topBar } from '../../shell/frame/top-bar'

/** Scroll positions, px: above the first the header always shows, beyond the second it may fold. */
const TOP_ZONE = 36
const HIDE_DEPTH = 72
/** The least movement that counts, px. */
const SCROLL_STEP = 5
const WHEEL_STEP = 24
const SWIPE_STEP = 22
/** A fold moves the scroll position by itself, which for so long mustn't reverse it, ms. */
const SETTLE_MS = 320
/** Turns of the wheel further apart don't add up, ms. */
const WHEEL_RESET_MS = 180

const passive = { passive: true }
let transitionUntil = 0

const isMeasuring = () => document.body.matches('.array-view-active.array-mode-meas')

const mayFold = () => isMeasuring() && !document.querySelector('.menu[open]') && !isDialogOpen()

function setArrayHeaderHidden(folded: boolean): void {
  if (folded === isTopBarFolded()) return
  foldTopBar(folded)
  transitionUntil = performance.now() + SETTLE_MS
}

function scrollPosition(): number {
  const view = document.querySelector('.view.active')
  const scrollsItself =
    view && /auto|scroll/.test(getComputedStyle(view).overflowY) && view.scrollHeight > view.clientHeight + 2
  return scrollsItself ? view.scrollTop : window.scrollY
}

let lastPosition = 0

function checkScroll(): void {
  const position = scrollPosition()
  const moved = position - lastPosition
  lastPosition = position
  if (!mayFold() || position < TOP_ZONE) setArrayHeaderHidden(false)
  else if (performance.now() < transitionUntil) return
  else if (moved > SCROLL_STEP && position > HIDE_DEPTH) setArrayHeaderHidden(true)
  else if (moved < -SCROLL_STEP) setArrayHeaderHidden(false)
}

function followScrolling(): void {
  // The platform tells of scrolling once a frame.
  for (const scroller of [window, ...document.querySelectorAll('.view')]) {
    scroller.addEventListener('scroll', () => isMeasuring() && checkScroll(), passive)
  }
}

/** For windows in which nothing scrolls. */
function followWheel(): void {
  let turned = 0
  let lastTurnAt = 0
  const onWheel = ({ deltaX, deltaY, timeStamp, defaultPrevented }: WheelEvent) => {
    // A wheel that turns a filter's Q must not move the graph from under the pointer.
    if (defaultPrevented || Math.abs(deltaY) < Math.abs(deltaX) || !mayFold()) return
    turned = deltaY + (timeStamp - lastTurnAt > WHEEL_RESET_MS ? 0 : turned)
    lastTurnAt = timeStamp
    if (Math.abs(turned) <= WHEEL_STEP) return
    setArrayHeaderHidden(turned > 0)
    turned = 0
  }
  document.addEventListener('wheel', onWheel, passive)
}

function followSwipes(): void {
  let from: number | undefined
  const onStart = ({ touches }: TouchEvent) => {
    from = touches[0]?.clientY
  }
  const onMove = ({ touches: [{ clientY }], defaultPrevented }: TouchEvent) => {
    // Nor must a pinch.
    if (from === undefined || defaultPrevented || Math.abs(from - clientY) < SWIPE_STEP || !mayFold()) return
    setArrayHeaderHidden(clientY < from)
    from = clientY
  }
  document.addEventListener('touchstart', onStart, passive)
  document.addEventListener('touchmove', onMove, passive)
}

function unfoldOnLeaving(): void {
  let wasMeasuring = false
  const onClassChange = () => {
    if (wasMeasuring && !isMeasuring()) setArrayHeaderHidden(false)
    wasMeasuring = isMeasuring()
    if (wasMeasuring) lastPosition = scrollPosition()
    requestAnimationFrame(measureTopBar)
  }
  new MutationObserver(onClassChange).observe(document.body, { attributeFilter: ['class'] })
}

/** The measured height limits the bar in every view. A bar at its limit doesn't grow, so its contents are watched. */
function keepMeasured(bar: HTMLElement): void {
  const sizes = new ResizeObserver(() => requestAnimationFrame(measureTopBar))
  for (const element of [bar, ...bar.children]) sizes.observe(element)
  bar.addEventListener('transitionend', ({ target }) => target === bar && measureTopBar())
  window.addEventListener('resize', measureTopBar, passive)
}

export function initArrayHeaderAutoHide(): void {
  if (!topBar) return
  keepMeasured(topBar)
  followScrolling()
  followWheel()
  followSwipes()
  unfoldOnLeaving()
}

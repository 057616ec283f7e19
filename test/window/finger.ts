import type { Page } from 'playwright-core'
import type { Point } from '../../core/geometry/outline'

/** A real finger on the screen: the browser scrolls by it, or leaves it to the page. */
export async function fingerOn(window: Page) {
  const screen = await window.context().newCDPSession(window)
  const put = (type: 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel', ...touchPoints: Point[]) =>
    screen.send('Input.dispatchTouchEvent', { type, touchPoints })
  return {
    put,
    /** @param rest how long the finger stays where it comes down, ms */
    async swipe({ x, y }: Point, right: number, down: number, rest = 0): Promise<void> {
      const pressed = put('touchStart', { x, y })
      if (rest) await pressed.then(() => window.waitForTimeout(rest))
      // All at once: a busy machine's pauses between them would be a rest.
      const steps = Array.from({ length: 6 }, (_, i) => (i + 1) / 6)
      await Promise.all([
        pressed,
        ...steps.map(share => put('touchMove', { x: x + right * share, y: y + down * share })),
      ])
      // One that doesn't stop before it lifts flings the page, and the next finger only catches that.
      await window.waitForTimeout(60)
      await put('touchEnd')
    },
  }
}

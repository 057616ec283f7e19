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
      await put('touchStart', { x, y })
      if (rest) await window.waitForTimeout(rest)
      for (let step = 1; step <= 6; step++)
        await put('touchMove', { x: x + (right * step) / 6, y: y + (down * step) / 6 })
      // One that doesn't stop before it lifts flings the page, and the next finger only catches that.
      await window.waitForTimeout(60)
      await put('touchEnd')
    },
  }
}

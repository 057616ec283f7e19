import type { Page } from 'playwright-core'
import type { Point } from '../../core/geometry/outline'
import { framesPass, timePasses } from './open-window'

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
      if (rest) await pressed.then(() => timePasses(window, rest))
      const moveOn = (share: number) => put('touchMove', { x: x + right * share, y: y + down * share })
      // All at once: a busy machine's pauses between them would be a rest.
      await Promise.all([pressed, ...[0.2, 0.4, 0.6, 0.8].map(moveOn)])
      // Or it flings the page, and the next finger only catches that. The browser sees a pause with the move after it.
      await window.waitForTimeout(60)
      await moveOn(1)
      await put('touchEnd')
      // The page learns with its next frame how far it was scrolled.
      await framesPass(window)
    },
  }
}

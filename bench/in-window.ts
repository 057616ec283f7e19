import { chromium } from 'playwright-core'
import { startWorkstation } from '../test/window/workstation'

/** The real window with its designer booted, for what spends its time in the page. */
export async function openMeasuredWindow(deviceScaleFactor = 1) {
  const { address, browserAddress, stop } = await startWorkstation()
  const browser = await chromium.connect(browserAddress)
  const window = await browser.newPage({ viewport: { width: 1440, height: 900 }, deviceScaleFactor })
  await window.addInitScript(() => localStorage.setItem('caveatDismissed_portGeometry', '1'))
  await window.goto(address)
  await window.waitForFunction(() => Reflect.get(globalThis, 'DS')?.elements.length > 1)

  /** Prints the median and the middle 80 % of 41 rounds of `work`, a statement of the page's that may use the round's number `i`. */
  async function measureInWindow(name: string, work: string): Promise<void> {
    const times = await window.evaluate<number[]>(`(async () => {
    const times = []
    for (let i = 0; i < 41; i++) {
      await new Promise(requestAnimationFrame)
      const start = performance.now()
      ${work}
      times.push(performance.now() - start)
    }
    return times.sort((a, b) => a - b)
  })()`)
    const [low, median, high] = [4, 20, 36].map(at => times[at].toFixed(1))
    console.log(`${name.padEnd(64)} ${median} ms  (${low} to ${high})`)
  }

  return { window, measureInWindow, stop }
}

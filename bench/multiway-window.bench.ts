import { chromium } from 'playwright-core'
import { startWorkstation } from '../test/window/workstation'

// In the real window, because most of the time goes into the page and the charts.

const FOUR_GROUPS = `
  switchView('simulation')
  tickMultiWay(true)
  toggleMultiWayMode()
  addDriverGroup()
  addDriverGroup()
  updateDriverGroupField(0, 'quantity', 2, true)
  updateDriverGroupField(1, 'acousticOffset', 200, true)
  toggleGroupNetwork(1, true)
  toggleGroupHorn(2, true)
  simulateMultiway()`

const { address, browserAddress, stop } = await startWorkstation()
const browser = await chromium.connect(browserAddress)
const window = await browser.newPage({ viewport: { width: 1440, height: 900 } })
await window.addInitScript(() => localStorage.setItem('caveatDismissed_portGeometry', '1'))
await window.goto(address)
await window.waitForFunction(() => Reflect.get(globalThis, 'DS')?.elements.length > 1)
await window.evaluate(FOUR_GROUPS)

/** Prints the median of 41 rounds of `work`, a statement of the page's that may use the round's number `i`. */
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
  console.log(`${name.padEnd(64)} ${times[20].toFixed(1)} ms`)
}

await measureInWindow(
  'from the reply to redrawn results, four groups (under 100 ms)',
  'renderMultiwayResults(multiwayData); syncDesignerForMultiWay(); Array3D.refreshQuorselModel()',
)
await window.evaluate("switchView('designer')")
await measureInWindow(
  'one step of a marker drag, four groups (under 4 ms)',
  'applyGroupDragPosition(1, 0.2 + i / 100, 0.4, 0.3)',
)
await stop()

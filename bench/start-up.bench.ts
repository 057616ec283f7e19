/*
 * Opens the app again and again in a real browser and prints how long each of two builds takes to
 * start. `WATCH` is installed in the profile, so it runs in every new page before the page's own
 * scripts and leaves a promise of three moments in `moments`. `openOnce` waits for that promise
 * and adds the computing time, and the loop at the end turns the rounds into a median and a range
 * for each figure.
 */
import { type BrowserContext, chromium } from 'playwright-core'
import { startWorkstation } from '../test/window/workstation'

/**
 * An odd number has a true middle: `7 >> 1` is 3, the fourth of seven sorted times.
 */
const ROUNDS = 7

/** Notes, in ms since the page was asked for, when the window first answers and when the venue shows its map. */
const WATCH = `
  localStorage.setItem('caveatDismissed_portGeometry', '1')
  const when = isMet => new Promise(resolve => {
    const watcher = new MutationObserver(() => {
      if (!isMet()) return
      watcher.disconnect()
      resolve(performance.now())
    })
    watcher.observe(document, { subtree: true, childList: true, attributeFilter: ['class', 'style'] })
  })
  const painted = () => new Promise(done => requestAnimationFrame(() => setTimeout(() => done(performance.now()))))
  const progress = () => document.getElementById('a3d-busy')?.textContent
  const usable = when(() => document.body && !document.documentElement.classList.contains('qz-boot')).then(painted)
  const computed = when(progress).then(() => when(() => !progress()))
  const venue = when(() => document.querySelector('#a3d-vp > canvas')?.style.width)
  globalThis.moments = Promise.all([usable, computed, Promise.all([computed, venue]).then(painted)])`

/**
 * The order has to match the array that `openOnce` returns, because the rounds are read by index.
 */
const FIGURES = [
  'usable (under 1000 ms)',
  'first map computed',
  'first map shown in the venue',
  'computing time of the page until then',
]

async function openOnce(profile: BrowserContext, url: string): Promise<number[]> {
  const window = await profile.newPage()
  const tools = await profile.newCDPSession(window)
  // The thread's own clock stands still while a busy machine serves others.
  await tools.send('Performance.enable', { timeDomain: 'threadTicks' })
  await window.goto(url, { waitUntil: 'domcontentloaded' })
  // `evaluate` waits for the promise, so this returns only when the last of the three moments has
  // come. The first map counts as computed when its progress text has appeared and gone again; an
  // empty text alone would also fit the time before the work began.
  const moments = await window.evaluate<number[]>('moments')
  const { metrics } = await tools.send('Performance.getMetrics')
  await window.close()
  // The browser reports `TaskDuration` in seconds.
  return [...moments, 1000 * metrics.find(({ name }) => name === 'TaskDuration')!.value]
}

const { address, browserAddress, stop } = await startWorkstation()
const browser = await chromium.connect(browserAddress)
for (const [build, query] of Object.entries({ desk: '', phone: '?quorsel=zade-array' })) {
  // A context of its own gives each build its own caches and storage, so neither profits from the
  // other's opening.
  const profile = await browser.newContext({ viewport: { width: 1440, height: 900 } })
  await profile.addInitScript(WATCH)
  // The first opening fills the caches.
  await openOnce(profile, address + query)
  const rounds: number[][] = []
  // One page at a time: pages opened together would compete for the processor.
  while (rounds.length < ROUNDS) rounds.push(await openOnce(profile, address + query))
  for (const [i, figure] of FIGURES.entries()) {
    const times = rounds.map(round => Math.round(round[i])).sort((a, b) => a - b)
    console.log(
      `${`${build}: ${figure}`.padEnd(64)} ${times[ROUNDS >> 1]} ms  (${times[0]} to ${times.at(-1)})`,
    )
  }
  await profile.close()
}
await stop()

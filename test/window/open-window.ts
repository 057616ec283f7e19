import { type BrowserContextOptions, chromium, type Page, type Request } from 'playwright-core'
import { afterAll, expect, inject } from 'vitest'

const browser = await chromium.connect(inject('browser'))
afterAll(() => browser.close())

interface WindowOptions extends BrowserContextOptions {
  /** Of another design server than the shared one. */
  address?: string
  /** Query of the address, such as "?quorsel=zade-array". */
  query?: string
  /** Runs in the page before anything else. */
  before?: () => void
}

/**
 * Opens the workstation in a browser profile of its own and waits until its start-up is over. Whatever the page
 * writes to the console as an error fails the test when the window is closed with `close`.
 *
 * A window takes seconds of computing time to open, so tests that leave it as they found it share one per file.
 */
export async function openWindow({
  address = inject('address'),
  query = '',
  before,
  ...options
}: WindowOptions = {}) {
  const context = await browser.newContext({ viewport: { width: 1440, height: 900 }, ...options })
  const window: Page = await context.newPage()
  const errors: string[] = []
  window.on('pageerror', error => errors.push(String(error)))
  window.on('console', message => message.type() === 'error' && errors.push(message.text()))
  const underWay = new Set<Request>()
  window.on('request', request => underWay.add(request))
  window.on('requestfinished', request => underWay.delete(request))
  window.on('requestfailed', request => underWay.delete(request))
  // The notice that comes with the first simulation would lie over the controls.
  await window.addInitScript(() => localStorage.setItem('caveatDismissed_portGeometry', '1'))
  if (before) await window.addInitScript(before)
  await window.goto(address + query)
  await hasStarted(window)
  await hasSettled(window)
  const close = async () => {
    await context.close()
    expect(errors).toEqual([])
  }
  /**
   * Takes out the errors that a test has provoked. Call it when their cause is gone from the window: it waits for the
   * last answers, and a new request would bring further ones.
   */
  const forgive = async (expected: RegExp) => {
    for (const request of underWay) await (await request.response())?.finished()
    errors.splice(0, errors.length, ...errors.filter(error => !expected.test(error)))
  }
  return { window, errors, underWay, forgive, close }
}

/** Also after a reload. */
export const hasStarted = (window: Page) =>
  window.waitForFunction(() => !document.documentElement.classList.contains('qz-boot'))

/**
 * The designer's boot simulates once more, with its brace, and would overtake a test's own request. A phone has none.
 * The driver's chip is no sign of that boot: the first result brings it.
 */
export const hasSettled = (window: Page) =>
  window.waitForFunction(
    () =>
      !('DS' in globalThis) ||
      (Reflect.get(globalThis, 'CHAMBER_MODEL') &&
        !document.getElementById('statusPill')?.textContent.includes('Simulating')),
  )

/** Presses what asks before it takes work away, and answers: a press that asks nothing fails the test. */
export const answered = (window: Page, answer: 'accept' | 'dismiss', press: () => Promise<unknown>) =>
  Promise.all([window.waitForEvent('dialog').then(question => question[answer]()), press()])

/** The 3-D view comes after everything else. Its first frame gives the canvas its size. */
export const venueShows = (window: Page) =>
  window.waitForFunction(() => document.querySelector<HTMLElement>('#a3d-vp > canvas')?.style.width)

/** Sizes, the camera and all that is drawn once a frame follow with the next one. A busy browser may take a second for it. */
export const framesPass = (window: Page, count = 2) =>
  window.evaluate(`(async () => {
    for (let i = 0; i < ${count}; i++) await new Promise(requestAnimationFrame)
  })()`)

/** By the page's own clock: a shorter timer that it has set before is over then, however busy it is. */
export const timePasses = (window: Page, ms: number) =>
  window.evaluate(`new Promise(passed => setTimeout(passed, ${ms}))`)

/** Edits less than 400 ms apart are one undo step. */
export const undoStepEnds = (window: Page) => timePasses(window, 400)

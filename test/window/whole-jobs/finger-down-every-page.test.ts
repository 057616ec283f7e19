// With the controller connected, since whatever a slip changes there is heard by an audience.
import { afterAll, expect, test } from 'vitest'
import { WRITE } from '../../stand-in/controller'
import { fingerOn } from '../finger'
import { openWindow } from '../open-window'
import { startWithController } from '../with-controller'

const { device, address, stop } = await startWithController()
const { window, close } = await openWindow({
  address,
  viewport: { width: 390, height: 844 },
  hasTouch: true,
})
// The controller's server stops even if closing the window fails.
afterAll(() => close().finally(stop))
const { swipe } = await fingerOn(window)

/** All that is set: the design, the venue, the target, and what every field shows. */
const settings = () =>
  window.evaluate<unknown[]>(`[
    ...[DS.elements, driverGroups, Array3D.getRawProject(), HANDLES].map(record => JSON.stringify(record)),
    ...Array.from(document.querySelectorAll('input, select'), field => [field.id, field.name, field.value, field.checked].join()),
  ]`)

const VIEWS = [
  'designer',
  'simulation',
  'internal',
  'drawings',
  'audio',
  'array',
  'reverse',
  'livecontrol',
  'ai',
]

test('a finger that scrolls changes nothing, wherever it comes down', async () => {
  await window.evaluate("switchView('livecontrol'); vizLiveConnect()")
  // The knobs appear after the connection is made. Without this wait the live view could be
  // searched before they exist, and they would go untested.
  await window.locator('.dyn-knobs input').first().waitFor()
  let scrolls = 0
  // The rail is no view of its own but the left panel of the simulation, which has to be opened on
  // a narrow screen.
  for (const view of [...VIEWS, 'rail']) {
    await window.evaluate(
      view === 'rail'
        ? "switchView('simulation'); togglePanel('left')"
        : `switchView('${view}'); if ('${view}' === 'reverse') initReverseDesigner()`,
    )
    const area = window.locator(view === 'rail' ? '#leftPanel' : '.view.active')
    // Taken after the view has opened, so that whatever opening it changes isn't blamed on the
    // finger.
    const before = await settings()
    const drawings = await area.locator('canvas:visible').all()
    const handles = await area.locator(':is(input[type=range], .lc-hit, [draggable=true]):visible').all()
    // They stand in rows of a kind.
    const everyThird = handles.filter((_, i) => i % 3 === 0)
    for (const thing of [...drawings, ...everyThird]) {
      await thing.evaluate(element => element.scrollIntoView({ block: 'center' }))
      const { x, y, width, height } = (await thing.boundingBox())!
      // A drawing is touched at three places, since what can be dragged may lie anywhere on it. A
      // handle is touched off its middle, where a slider that stands halfway would give away a
      // jump to the finger.
      for (const share of drawings.includes(thing) ? [0.25, 0.5, 0.75] : [0.7]) {
        await swipe({ x: x + share * width, y: y + height / 2 }, 4, -90)
        scrolls++
      }
    }
    expect(await settings(), view).toEqual(before)
  }
  // Guards against selectors that find nothing: with no swipe at all, the comparisons above would
  // still hold.
  expect(scrolls).toBeGreaterThan(50)
  // Asks the device itself, because a value that was sent and then set back would leave no trace
  // in the page's settings.
  expect(device.heard.filter(({ type }) => type === WRITE)).toEqual([])
})

/*
 * Plays finger movements and keys on the volume slider of a touch window and checks its value, the
 * events heard and how far the panel scrolled. `at70` sets the same start each time, runs one
 * gesture and reports the outcome, so its calls don't depend on each other.
 */
import { afterAll, expect, test } from 'vitest'
import { fingerOn } from '../finger'
import { openWindow } from '../open-window'

const { window, close } = await openWindow({ viewport: { width: 390, height: 844 }, hasTouch: true })
afterAll(close)
const { swipe } = await fingerOn(window)

// The workstation's own listeners would take the value from the same events.
const slider = window.locator('#boxVolume')
await slider.evaluate((field: HTMLInputElement) => {
  const heard: string[] = []
  Reflect.set(globalThis, 'heard', heard)
  for (const type of ['input', 'change'])
    field.addEventListener(type, () => heard.push(`${type} ${field.value}`))
})
await window.evaluate("switchView('simulation'); togglePanel('left')")

/** Does something at 0.7 of the slider's width, which stands at 60 of 3 to 600. */
async function at70(act: (point: { x: number; y: number }) => Promise<void>) {
  await slider.evaluate((field: HTMLInputElement) => {
    field.value = '60'
    field.scrollIntoView({ block: 'center' })
  })
  // Setting the value and scrolling it into view must not count, so both records start here, just
  // before the gesture.
  await window.evaluate('heard.length = 0; from = leftPanel.scrollTop')
  const { x, y, width, height } = (await slider.boundingBox())!
  await act({ x: x + 0.7 * width, y: y + height / 2 })
  const [value, heard, scrolled] = await window.evaluate<[string, string[], number]>(
    '[boxVolume.value, heard, leftPanel.scrollTop - from]',
  )
  return { value: Number(value), heard, scrolled }
}

test('a finger that scrolls past a slider leaves it alone; one that slides or taps sets it', async () => {
  for (const rest of [0, 600]) {
    const passed = await at70(point => swipe(point, 20, -200, rest))
    expect(passed).toMatchObject({ value: 60, heard: [] })
    expect(passed.scrolled).toBeGreaterThan(100)
  }
  const tapped = await at70(point => swipe(point, 1, 2))
  // Seven tenths of the way from 3 to 600 would be 421. The thumb's middle can't reach the ends of
  // the track, which makes it slightly more; the check allows 5 either way.
  expect(tapped.value).toBeCloseTo(428, -1)
  expect(tapped.heard).toEqual([`input ${tapped.value}`, `change ${tapped.value}`])

  const slid = await at70(point => swipe(point, -100, 30))
  expect(slid).toMatchObject({ scrolled: 0 })
  expect(slid.value).toBeLessThan(300)
  expect(slid.heard.filter(report => report.startsWith('change'))).toEqual([`change ${slid.value}`])
})

test('of the keys only the arrows step a slider', async () => {
  const pressed = await at70(async () => {
    await slider.focus()
    for (const key of ['End', 'PageUp', 'ArrowRight', 'Home', 'PageDown']) await window.keyboard.press(key)
  })
  // Only ArrowRight acts, by one step of 0.5; End or Home would have sent it to 600 or 3.
  expect(pressed).toMatchObject({ value: 60.5, heard: ['input 60.5', 'change 60.5'] })
})

/*
 * Checks how the page looks after a change of theme, text size or window width, and that a canvas
 * is drawn again when it has to be. The tests share one window and run in order, so settings carry
 * over: the large text chosen in the second test is the starting point of the third.
 */
import { afterAll, expect, test } from 'vitest'
import { hasSettled, hasStarted, openWindow } from '../open-window'

const { window, close } = await openWindow()
afterAll(close)

test('the theme button recolours the page and the charts that exist, and is remembered', async () => {
  // A stub in place of a chart: just the options, and an `update` that records its mode. Its y
  // axis has no grid, which shows that a missing grid is passed over and not created.
  await window.evaluate(`Object.defineProperty(globalThis, 'mwChart', { value: {
    options: { scales: { x: { grid: {} }, y: {} } },
    update(mode) { this.updated = mode },
  } })`)
  const surface = () => window.evaluate('getComputedStyle(document.body).backgroundColor')
  expect(await surface()).toBe('rgb(11, 14, 21)')
  await window.locator('#themeToggleBtn').click()
  expect(await surface()).toBe('rgb(244, 246, 250)')
  // `'none'` is the Chart.js update mode without animation.
  expect(await window.evaluate('[mwChart.options.scales, mwChart.updated, chartGridColor()]')).toEqual([
    { x: { grid: { color: 'rgba(10,14,22,0.14)' } }, y: {} },
    'none',
    'rgba(10,14,22,0.14)',
  ])
  expect(await window.evaluate("localStorage.getItem('quorsel_theme')")).toBe('light')
})

test('the text size scales the glyphs, not the layout, and outlives a reload', async () => {
  // The header's width stands for the layout: it has to stay the same while the font scale goes to
  // 1.18.
  const header = () => window.locator('.topbar').evaluate(bar => bar.getBoundingClientRect().width)
  const width = await header()
  await window.evaluate('openSettings()')
  await window.locator('#settingsFontSizeGroup [data-font-size="lg"]').click()
  await window.locator('#settingsModal .modal-close').click()
  expect(await window.evaluate('fontScale()')).toBe(1.18)
  expect(await header()).toBe(width)
  await window.reload()
  await hasStarted(window)
  expect(await window.evaluate('fontScale()')).toBe(1.18)
  expect(await window.locator('#settingsFontSizeGroup .btn-accent').textContent()).toBe('Large')
})

test('the drawing behind the settings takes a new text size at once', async () => {
  const section = () => window.evaluate<string>('internalCanvas.toDataURL()')
  // A drawing still on its way would change the picture too, and the poll below would pass without
  // the new text size.
  await hasSettled(window)
  // The timer ends after the view's own refresh, whose timer is older.
  await window.evaluate("switchView('internal'); openSettings(); new Promise(done => setTimeout(done, 80))")
  const large = await section()
  await window.locator('#settingsFontSizeGroup [data-font-size="sm"]').click()
  await expect.poll(async () => (await section()) === large).toBe(false)
  await window.evaluate('closeSettings()')
})

test('a drawing that a new start of the display driver has emptied is drawn anew', async () => {
  const section = () => window.evaluate<string>('internalCanvas.toDataURL()')
  const drawn = await section()
  // `reset()` empties the bitmap but sends no event. The `contextrestored` sent by hand below is
  // what asks the page to draw again, and the result must equal the earlier picture exactly.
  await window.evaluate("internalCanvas.getContext('2d').reset()")
  expect(await section()).not.toBe(drawn)
  await window.evaluate("internalCanvas.dispatchEvent(new Event('contextrestored'))")
  await expect.poll(section).toBe(drawn)
})

test('the status and the notices show their text as text', async () => {
  // In one go: the first simulation after the reload writes a status of its own, whenever it is answered.
  const shown = await window.evaluate(`{
    setStatus('Error: <b>5</b>', '#ff5252');
    [statusPill.textContent, getComputedStyle(statusPill).borderColor]
  }`)
  // The tags have to appear as characters. The colour #ff5252 is 255, 82, 82, and the border takes
  // it at an opacity of 0.35.
  expect(shown).toEqual(['● Error: <b>5</b>', 'rgba(255, 82, 82, 0.35)'])
  await window.evaluate("toast('✓ <i>done</i>')")
  const notice = window.locator('#toast.show')
  expect(await notice.textContent()).toBe('✓ <i>done</i>')
  // The selector includes `.show`, so "detached" is reached as soon as the class is gone, even if
  // the element stays.
  await notice.waitFor({ state: 'detached' })
})

test('on a phone with large text every view fits the width, and the header holds its buttons', async () => {
  await window.setViewportSize({ width: 390, height: 844 })
  await window.evaluate("document.documentElement.dataset.fontSize = 'lg'")
  // Two overflows in pixels: the page beyond the window's width, and the header's content beyond
  // its own height.
  const overflow = () =>
    window.evaluate(() => {
      const bar = document.querySelector('.topbar')!
      return [document.documentElement.scrollWidth - innerWidth, bar.scrollHeight - bar.clientHeight]
    })
  const views = await window
    .locator('.nav-btn')
    .evaluateAll(buttons => buttons.map(({ dataset }) => dataset.view))
  // Without this count, a selector that finds no buttons would let the loop pass without checking
  // a view.
  expect(views).toHaveLength(9)
  for (const view of views) {
    await window.evaluate(`switchView('${view}')`)
    await expect.poll(overflow, { message: view, timeout: 10_000 }).toEqual([0, 0])
  }
})

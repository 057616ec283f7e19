/*
 * Floats two charts one after the other and checks that the canvas itself moves into the floating
 * window and later back into its card. The cards are made for this test inside an open view, so
 * that their visibility can be read, and a stub of `resizeMultiwayChart` notes each refit.
 */
import { expect, test } from 'vitest'
import { openWindow } from '../open-window'

test('a chart floats with its own canvas and returns to its place in its card', async () => {
  const { window, close } = await openWindow({ viewport: { width: 1000, height: 700 } })
  await window.evaluate(`
    switchView('internal')
    document.getElementById('view-internal').insertAdjacentHTML('afterbegin', \`
      <div id="cardA"><canvas id="chartA"></canvas><p id="afterA"></p></div>
      <div id="cardB"><canvas id="chartB"></canvas><p id="afterB"></p></div>\`)
    globalThis.refitted = []
    globalThis.resizeMultiwayChart = id => refitted.push(id)`)
  const floating = window.locator('#floatChartWin')
  const body = window.locator('#floatChartBody')

  await window.evaluate("popOutChart('chartA', 'Chart A', 'cardA')")
  expect(await window.locator('#floatChartTitle').textContent()).toBe('Chart A')
  expect(await body.locator('#chartA').count()).toBe(1)
  expect(await window.locator('#cardA').isVisible()).toBe(false)
  // The window stands in the middle: (1000 − 820) / 2 = 90 and (700 − 430) / 2 = 135.
  expect(await floating.boundingBox()).toEqual({ x: 90, y: 135, width: 820, height: 430 })

  await window.evaluate("popOutChart('chartB', 'Chart B', 'cardB')")
  // Floating chart B sends chart A home, to its place before its old neighbour and not to the end
  // of the card.
  expect(await window.locator('#cardA > #chartA + #afterA').count()).toBe(1)
  expect(await window.locator('#cardA').isVisible()).toBe(true)
  expect(await window.evaluate('floatChartOrigin.canvasId')).toBe('chartB')

  await window.mouse.move(200, 150)
  await window.mouse.down()
  // The pointer goes 500 to the left and 130 up. From 90 the x would be −410 and stops at 0, while
  // y follows to 135 − 130 = 5.
  await window.mouse.move(-300, 20, { steps: 3 })
  await window.mouse.up()
  expect(await floating.boundingBox()).toMatchObject({ x: 0, y: 5 })

  // With its old neighbour gone, the canvas has nothing to go before and must end up last in its
  // card.
  await window.evaluate("document.getElementById('afterB').remove()")
  await floating.getByRole('button').click()
  expect(await window.locator('#cardB > #chartB:last-child').count()).toBe(1)
  expect(await floating.isVisible()).toBe(false)
  expect(await window.evaluate('floatChartOrigin')).toBeNull()
  // Each chart is refitted twice, once when it floats and once when it is back. A's return comes
  // before B's first refit.
  await expect.poll(() => window.evaluate('refitted')).toEqual(['chartA', 'chartA', 'chartB', 'chartB'])
  await close()
})

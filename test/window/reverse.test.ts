/*
 * Tests the reverse view with real mouse input: a dragged target must change the proposed box, and
 * a shared chart must find its way back to its card. Both tests use one window, opened before they
 * run and closed after the last, so the second starts from the state the first leaves. Results are
 * read from the page's text, its globals and the canvas's pixels.
 */
import { afterAll, expect, test } from 'vitest'
import { openWindow } from './open-window'

const { window, close } = await openWindow()
afterAll(close)

const text = (id: string) => window.locator(`#${id}`).textContent()
const openReverse = () => window.evaluate("switchView('reverse'); initReverseDesigner()")
/**
 * The whole image as a string, so two pictures are equal only if their pixels are.
 */
const picture = () => window.evaluate<string>("document.getElementById('revCanvas').toDataURL()")

/** Where a target handle is in the window, px. */
const handle = (index: number) =>
  window.evaluate<{ x: number; y: number }>(`(() => {
    const { left, top, width, height } = document.getElementById('revCanvas').getBoundingClientRect()
    const { fx, db } = HANDLES[${index}]
    return { x: left + (width * Math.log10(fx / 20)) / 3, y: top + (height * (12 - db)) / 52 }
  })()`)

test('dragging a handle solves and redraws at every step; the box goes into the design', async () => {
  await window.evaluate('runSimulation()')
  await openReverse()
  const simulated = await window.evaluate<number>('simData.metrics.f3')
  expect(await text('rev_F3')).toBe(`${simulated.toFixed(0)} Hz`)

  // Pressing 25 px beside the handle must not take hold of it, so this drag leaves F3 as it was.
  const { x, y } = await handle(0)
  await window.mouse.move(x + 25, y)
  await window.mouse.down()
  await window.mouse.move(x + 60, y)
  await window.mouse.up()
  expect(await text('rev_F3')).toBe(`${simulated.toFixed(0)} Hz`)

  await window.mouse.move(x, y)
  await window.mouse.down()
  // The picture before the first move counts as well: with the two steps, three different ones are
  // needed below.
  const seen = [await picture()]
  const volumes: number[] = []
  for (const step of [20, 40]) {
    await window.mouse.move(x + step, y + 30)
    seen.push(await picture())
    volumes.push(Number.parseFloat((await text('rev_Vb')) ?? ''))
  }
  await window.mouse.up()
  expect(new Set(seen).size).toBe(3)
  // Dragging to the right asks for a higher frequency, which a smaller box gives.
  expect(volumes[1]).toBeLessThan(volumes[0])
  // The pointer also went 30 px down, yet the level is still -3 dB: this handle moves only
  // sideways.
  expect(await window.evaluate('HANDLES[0].db')).toBe(-3)

  // Another look at the view keeps the target; another project starts it anew.
  const dragged = await text('rev_F3')
  await openReverse()
  expect(await text('rev_F3')).toBe(dragged)
  await window.evaluate('resetReverseBaseline()')
  await openReverse()
  expect(await text('rev_F3')).toBe(`${simulated.toFixed(0)} Hz`)

  await window.getByRole('button', { name: 'Sealed Tight (60 Hz)' }).click()
  expect(await text('toast')).toBe('Preset loaded: sealed tight')
  expect(await text('rev_Vb')).toBe('36.5 L')
  expect(await window.evaluate('[HANDLES[1].fx, HANDLES[1].db]')).toEqual([74, -3])
  // Records how many simulations had been called for whenever the chamber volumes are refreshed.
  await window.evaluate(
    'globalThis.order = []; globalThis.refreshChamberVolumeState = () => order.push(__simCallSeq)',
  )
  const calls = await window.evaluate('__simCallSeq')
  await window.getByRole('button', { name: 'Apply to Designer & Run' }).click()
  expect(await window.evaluate("[g('boxType'), g('boxVolume'), g('tuningFreq')]")).toEqual([
    'sealed',
    '36.5',
    '74.5',
  ])
  expect(await text('volLabel')).toBe('36.5')
  // The count is still that from before the press, so the volumes were refreshed before the new
  // simulation was called for.
  expect(await window.evaluate('order[0]')).toBe(calls)
  expect(await window.locator('#view-simulation').isVisible()).toBe(true)
  // The result arrives after the view has changed, hence the poll.
  await expect.poll(() => window.evaluate('simData.metrics.boxType')).toBe('sealed')
})

test('the multi-way chart comes back from this view, and from the floating window over either place', async () => {
  await window.evaluate(`
    document.getElementById('view-simulation').insertAdjacentHTML('beforeend',
      '<div id="chartCard"><canvas id="cMultiwaySPL"></canvas><p id="afterChart"></p></div>')
    globalThis.isMultiWayActive = () => multiWay
    globalThis.popOut = () => popOutChart('cMultiwaySPL', 'Chart', 'chartCard')`)
  const open = (multiWay: boolean) => window.evaluate(`multiWay = ${multiWay}; initReverseDesigner()`)
  const home = () => window.evaluate("document.getElementById('cMultiwaySPL').parentElement.id")
  // Counts 1 only if the chart is directly in its card and right before the paragraph, so its
  // place among its siblings is checked too.
  const isBack = () => window.locator('#chartCard > #cMultiwaySPL + #afterChart').count()

  await open(true)
  expect(await home()).toBe('revMwChartHost')
  // The chart is already in the view now. This second opening must not take the view for its home,
  // or the next step would not bring it back to the card.
  await open(true)
  await open(false)
  expect(await isBack()).toBe(1)

  // Popped out of its card: the view leaves it there and says so.
  await window.evaluate('popOut()')
  await open(true)
  expect(await home()).toBe('floatChartBody')
  expect(await text('revMwChartHost')).toContain('pop-out')
  await window.evaluate('closeFloatChart()')
  expect(await isBack()).toBe(1)

  // Popped out of this view, whose card is hidden once the mode is off.
  await open(true)
  await window.evaluate('popOut()')
  // Switching the mode off must fetch the chart out of the floating window and close that window,
  // without a call of `closeFloatChart`.
  await open(false)
  expect(await isBack()).toBe(1)
  expect(await window.locator('#floatChartWin').isVisible()).toBe(false)
})

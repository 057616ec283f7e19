/*
 * Checks the simulation of a single driver from the form to the read-outs and charts, in one
 * window shared by all tests of the file. A listener collects the body of each simulation request,
 * and the tests compare these with what was typed and with what the page then shows. The list is
 * emptied before each test, and a test that counts requests after an earlier edit empties it once
 * more. Edits stay in the form, so a later test starts from the box and driver that the former
 * ones left.
 */
import type { Route } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import type { SimulateRequest } from '../../../contract/simulation'
import { openWindow } from '../open-window'

const { window, close } = await openWindow()
afterAll(close)

const requests: SimulateRequest[] = []
window.on('request', request => {
  if (request.url().endsWith('/api/simulate')) requests.push(request.postDataJSON())
})

const text = (id: string) => window.locator(`#${id}`).textContent()
const status = (expected: string) =>
  expect.poll(() => text('statusPill'), { timeout: 10_000 }).toContain(`● ${expected}`)
/** Waits until the edits of this test have been simulated. */
async function simulated() {
  // The status still reads Ready between an edit and its request, so waiting for the status alone
  // could end too early. A request must have been seen first, which needs the list to be empty
  // before the edits.
  await expect.poll(() => requests.length, { timeout: 10_000 }).toBeGreaterThan(0)
  // On a slow machine an early edit has its result while the last one still waits for its request.
  await expect.poll(() => window.evaluate('simTimer')).toBeUndefined()
  // Checked last, since the answer comes after the request has gone out and the timer has ended.
  await status('Ready')
}

beforeAll(async () => {
  // The page simulates on its own when it opens. The tests need that first result and its charts
  // before they change anything.
  await vi.waitUntil(() => window.evaluate('Boolean(simData && charts.power)'), { timeout: 30_000 })
  // Without the default brace the simulated volume is the typed one.
  await window.evaluate("DS.elements.pop(); refreshChamberVolumeState(); switchView('simulation')")
})
beforeEach(() => {
  // Emptied in place, because the listener pushes into this same array.
  requests.length = 0
})

test('typing asks for one simulation, and every read-out follows it', async () => {
  await window.locator('#boxType').selectOption('sealed')
  await simulated()
  // Drops the request made by choosing the box, so that the count below belongs to the typing
  // alone.
  requests.length = 0
  // Three keystrokes at once: a busy machine would type slower than the simulation waits.
  await window.locator('#wallThick').evaluate((field: HTMLInputElement) => {
    // The field passes through an empty value and 2 on its way to 22. Neither may be simulated:
    // one request with 22 is expected.
    for (const value of ['', '2', '22']) {
      field.value = value
      field.dispatchEvent(new Event('input'))
    }
  })
  await simulated()
  expect(requests).toHaveLength(1)
  expect(requests[0]).toMatchObject({ box: { type: 'sealed', volume: 60 }, options: { wallThick: 22 } })
  expect(requests[0].driver).toMatchObject({ Mms: 0.085, Sd: 0.053 })
  // Fs·√(Vas/V + 1) of the form's defaults
  expect(await text('mFb')).toBe('Fc: 63 Hz')
  expect(await text('mlType')).toBe('Sealed')
  expect(await text('mPort')).toBe('Sealed')
  expect(await window.locator('#portSection').isVisible()).toBe(false)
  expect(await window.locator('#portGeometryBanner').isVisible()).toBe(false)
  expect(await text('panelResTable')).toContain('Top/Bottom')
})

test('a preset fills the form and simulates; the empty choice changes nothing', async () => {
  const preset = window.locator('#driverPreset')
  expect(await preset.locator('option').count()).toBe(17)
  // A size is typed first so that the check after the preset means something: this preset has no
  // basket size and must clear the former one, not leave it standing.
  const basket = window.locator('#basketIn')
  await basket.fill('15')
  await preset.selectOption('jbl_2206h')
  expect(await basket.inputValue()).toBe('')
  expect(await text('toast')).toBe('✓ Driver loaded: JBL 2206H')
  expect(await window.locator('#Cms').inputValue()).toBe('0.08')
  await simulated()
  await preset.selectOption('')
  // A request that should not come cannot be polled for, so a fixed pause gives it time to show
  // up.
  await window.waitForTimeout(600)
  expect(requests).toHaveLength(1)
  expect(requests[0].driver).toMatchObject({ Fs: 55, SPL_1W: 99 })
})

test('rows follow the shapes of box and port', async () => {
  const rows = ['wedgeTiltRow', 'taperWidthRow', 'noseLengthRow', 'noseWidthRow']
  const shown = async () => {
    const visible = await Promise.all(rows.map(id => window.locator(`#${id}`).isVisible()))
    // Filtering the list of ids gives the answer in the order of that list, whatever the layout of
    // the page.
    return rows.filter((_, i) => visible[i])
  }
  expect(await shown()).toEqual([])
  // The first test chose a sealed box, which hides the port section, and fill waits until its
  // field is visible.
  await window.locator('#boxType').selectOption('ported')
  await window.locator('#boxShape').selectOption('pentagon')
  expect(await shown()).toEqual(['wedgeTiltRow', 'noseLengthRow', 'noseWidthRow'])
  await window.locator('#boxShape').selectOption('tapered')
  expect(await shown()).toEqual(['taperWidthRow'])

  await window.locator('#slotPortW').fill('2.5')
  expect(await text('portDiamRowLabel')).toBe('Port Height (slot)')
  await window.locator('#slotPortW').fill('')
  expect(await text('portDiamRowLabel')).toBe('Port Diameter')
  await window.locator('#boxShape').selectOption('rectangular')
  expect(await shown()).toEqual([])
  // Waits for the edits to be simulated, so that no late request of theirs falls into the next
  // test, which holds back whatever arrives.
  await simulated()
})

test('the newest simulation counts, whatever arrives last', async () => {
  const held: Route[] = []
  await window.route('**/api/simulate', route => {
    held.push(route)
  })
  for (const tuning of [50, 60]) {
    // With void the evaluation returns at once. Awaiting the promise would block here, since its
    // request stays unanswered until the test lets it go.
    await window.evaluate(`document.getElementById('tuningFreq').value = ${tuning}; void runSimulation()`)
  }
  // Requests are held in the order they were made: held[0] has the tuning of 50 Hz and held[1]
  // that of 60 Hz.
  await expect.poll(() => held.length).toBe(2)
  // The overtaken request is answered with a failure. If the page took it for the current one, the
  // status would leave Simulating and show an error.
  await held[0].fulfill({ json: { success: false, error: 'overtaken' } })
  await window.waitForTimeout(100)
  await status('Simulating…')
  await held[1].continue()
  await status('Ready')
  expect(await text('mFb')).toBe('Fb: 60 Hz')
  // Without this, the simulations of the later tests would be held back too and never finish.
  await window.unroute('**/api/simulate')
})

test('a value that cannot be simulated is named, and the last result stays with the mark of a former one', async () => {
  const figures = () => Promise.all(['mF3', 'mlVol', 'panelFr0'].map(text))
  const before = await figures()
  await window.locator('#Fs').fill('0')
  await status('Error: Fs')
  // The numbers of the last good result stay, each with a mark added. The weight has none, since
  // it does not wait for a simulation.
  expect(await figures()).toEqual(before.map(figure => `${figure} ⏳`))
  expect(await text('mlWeight')).not.toContain('⏳')
  await window.locator('#Fs').fill('40')
  await status('Ready')
  // The template joins the three figures into one string, so a single check covers them all.
  expect(`${await figures()}`).not.toContain('⏳')
})

/**
 * Reduces each chart to the labels and lengths of its curves. That is enough to tell which curves
 * there are and whether they hold points, without comparing the points themselves.
 */
const SERIES = `Object.fromEntries(Object.entries(charts).map(([key, chart]) =>
  [key, chart.data.datasets.map(({ label, data }) => [label, data.length])]))`

test('the charts hold one curve per driver group in multi-way mode, and come back from it', async () => {
  const points = await window.evaluate<number>('simData.frequencies.length')
  const single = await window.evaluate(SERIES)
  // Group delay is empty because its chart is not shown at first; a chart gets its points once its
  // box is checked.
  expect(single).toMatchObject({
    spl: [
      [undefined, points],
      ['Panel Res', 3],
    ],
    gd: [[undefined, 0]],
  })

  // The two bands borrow the single driver's curve, so no multi-way simulation is needed. Only LF
  // has a driver group, so its power curve is labelled with 600 W and that of HF falls back to 1
  // W.
  await window.evaluate(`
    mwEnabled.checked = true
    const { frequencies, spl } = simData
    multiwayData = { frequencies, bands: [{ label: 'LF', spl }, { label: 'HF', spl }] }
    driverGroups = [{ label: 'LF', driver: { Pe: 600 } }]
    refreshCharts()`)
  expect(await window.evaluate(SERIES)).toMatchObject({
    spl: [
      ['LF', points],
      ['HF', points],
    ],
    phase: [
      ['LF', 0],
      ['HF', 0],
    ],
    power: [
      ['LF (600W)', points],
      ['HF (1W)', points],
    ],
  })
  expect(await window.evaluate('charts.spl.legend.options.display')).toBe(true)

  await window.evaluate('mwEnabled.checked = false; refreshCharts()')
  // Compared with toEqual against all charts, so a band left behind in any of them would fail.
  expect(await window.evaluate(SERIES)).toEqual(single)
  expect(
    await window.evaluate('[charts.spl, charts.power].map(chart => chart.legend.options.display)'),
  ).toEqual([false, true])
})

test('check boxes choose the charts, and hidden charts can still be copied as images', async () => {
  const card = (id: string) => window.locator('.card', { has: window.locator(`#${id}`) })
  expect(await card('cGD').isVisible()).toBe(false)
  await window.locator('#showGD').check()
  expect(await card('cGD').isVisible()).toBe(true)
  expect(await window.evaluate('charts.gd.data.datasets[0].data.length')).toBeGreaterThan(300)
  await window.locator('#showSPL').uncheck()
  expect(await card('cSPL').isVisible()).toBe(false)

  // Leaving the simulation view hides its charts, and they are then refreshed while hidden. Their
  // canvases must still be painted at a usable size.
  await window.evaluate("switchView('designer')")
  await window.evaluate("document.getElementById('Pe').value = 1; refreshCharts()")
  // Each pixel has four bytes, of which the one at index 3 is its opacity. More than 500 nearly
  // opaque pixels count as a painted chart.
  const coloured = `['cSPL', 'cPhase', 'cImp', 'cPower'].map(id => {
    const canvas = document.getElementById(id)
    const { data } = canvas.getContext('2d').getImageData(0, 0, canvas.width, canvas.height)
    return data.filter((value, i) => i % 4 === 3 && value > 200).length > 500
  })`
  expect(await window.evaluate(coloured)).toEqual([true, true, true, true])
})

import { text as textOf } from 'node:stream/consumers'
import { afterAll, expect, test } from 'vitest'
import { exampleTrace, linkwitzRiley } from '../../../app/measurement/traces/example-trace'
import type { MeasTrace } from '../../../app/measurement/traces/trace'
import type { EqFilter } from '../../../core/signal/filter-response'
import { answered, openWindow } from '../open-window'
import { measuring } from './measuring'
import { installStandInHost } from './stand-in-hosts'

const { window, close } = await openWindow({ query: '?host=desktop', before: installStandInHost })
afterAll(close)
const { ask, text, openTab, pointAt, textsOn } = measuring(window)
const button = (name: string) => window.locator('#meas-root').getByRole('button', { name, exact: true })
const rowsOf = async (id: string) =>
  (await window.locator(`#${id} tr`).allInnerTexts()).map(row => row.replace(/\s+/g, ' ').trim())

/**
 * Setting the input returns before the page has read the file, so this waits until the number of
 * traces has grown. Content without a single valid trace would therefore time out.
 */
async function importTraces(content: string): Promise<void> {
  const before = await ask<number>('Meas.traces.length')
  await window.setInputFiles('#meas-traceFile', {
    name: 't.json',
    mimeType: 'application/json',
    buffer: Buffer.from(content),
  })
  await expect.poll(() => ask<number>('Meas.traces.length')).toBeGreaterThan(before)
}

async function downloadBy(name: string) {
  // The wait for the download has to be registered before the click, or a quick download could be
  // missed.
  const [download] = await Promise.all([window.waitForEvent('download'), button(name).click()])
  return { name: download.suggestedFilename(), content: await textOf(await download.createReadStream()) }
}

async function enter(selector: string, value: string): Promise<void> {
  await window.locator(selector).fill(value)
  await window.locator(selector).press('Enter')
}

test('a capture is a copy, and comes back from its file with the same numbers', async () => {
  await window.locator('#a3d-respSide').getByText('Simpan Trace').click()
  await window.click('#a3d-modeMeas')
  await button('+ Capture trace').click()
  // The tab with the status line isn't open.
  expect(await text('toast')).toContain('Belum ada data TF')
  await openTab('tf')
  expect(await text('meas-tf-status')).toContain('Belum ada data TF')
  await ask("measRefreshInputs().then(() => measSelectRefDevice('mac:X1'))")
  // Each poll runs the search again and then reads its result, since the comma operator returns
  // its last operand. With one digit of precision the delay may be off by less than 0.05 ms.
  await expect.poll(() => ask('measFindDelay(), Meas.mics[0].delayMs')).toBeCloseTo(1, 1)
  await button('+ Capture trace').click()
  expect(await text('meas-tf-status')).toBe('Mic 1 · Trace 1 tersimpan · delay 1.00 ms')
  // Changes the microphone's delay after the capture. The trace must go on showing 1.00ms, which
  // it would not if it referred to the live setting.
  await ask('Meas.tfSetDelay(7)')
  expect(await text('meas-tf-traceList')).toContain('1.00ms · normal · 0.35m')

  const file = await downloadBy('⬇ Export Trace')
  expect(file.name).toBe('quorsel_traces.json')
  await importTraces(file.content)
  const [captured, read] = JSON.parse(await ask('JSON.stringify(Meas.traces)')) as MeasTrace[]
  expect(read).toEqual({ ...captured, id: 2 })
  // The comparison above would also hold if both traces had lost their numbers, so the length is
  // checked as well.
  expect(captured.hIm).toHaveLength(2049)
})

test('clearing asks first; the DATA tab suggests delays and compares with the prediction', async () => {
  const clear = () => button('Hapus semua').click()
  await answered(window, 'dismiss', clear)
  expect(await ask('Meas.traces.length')).toBe(2)
  await answered(window, 'accept', clear)
  const top = exampleTrace({ label: '<b>Top</b> L', delayMs: 12, distanceM: 4 }, linkwitzRiley('highpass'))
  const sub = exampleTrace({ label: 'Sub', delayMs: 9.5, polarity: 'inverted' }, linkwitzRiley('lowpass'))
  // The string between the two traces must be skipped without spoiling the import or using up an
  // id: the tests below rely on 3 for the top and 4 for the subwoofer.
  await importTraces(JSON.stringify([top, 'nonsense', sub]))
  await openTab('align')
  await window.fill('#meas-align-temp', '20')
  // At 20°C sound travels about 343 m/s, so 12 ms is 4.12 m and 9.5 ms is 3.26 m. The subwoofer
  // arrives 12 − 9.5 = 2.5 ms before the reference and needs that much delay; with the reference
  // swapped, the sign turns round.
  expect(await rowsOf('meas-align-rows')).toEqual([
    '<b>Top</b> L 12.00 ms 4.12 m Normal ACUAN',
    'Sub 9.50 ms 3.26 m TERBALIK +2.50 ms',
  ])
  await window.getByTitle('Jadikan acuan (referensi)').nth(1).click()
  expect((await rowsOf('meas-align-rows'))[0]).toContain('-2.50 ms')

  await window.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await window.selectOption('#meas-align-micpos', 'Posisi 3')
  await button('Salin ringkasan').click()
  await expect
    .poll(() => ask('navigator.clipboard.readText()'))
    .toMatch(/^Alignment — posisi mic: Posisi 3, suhu 20°C.*\nya\tACUAN\tSub\t9\.50ms/s)
})

test('a comparison tells what its figure holds, and goes when its position or its traces do', async () => {
  const compare = async () => {
    await button('Hitung Selisih').click()
    return text('meas-traceCompare-result')
  }
  const chosen = () => window.inputValue('#meas-traceCompare-meas')
  await button('Impor ke TF').click()
  await window.selectOption('#meas-traceCompare-meas', '4')
  expect(await compare()).toMatch(/-\d+\.\d dB\s+Angka ini memuat beda skala.*\s+⚠ Posisi mic belum diisi/)
  // The import is the newest, so it stands first, and the subwoofer third.
  for (const [axis, metres] of Object.entries({ x: '2', y: '1.2', z: '8' })) {
    await enter(`#meas-traceRegistry-rows [placeholder=${axis}] >> nth=2`, metres)
    // After each coordinate the old figure must be gone while the chosen trace stays, because the
    // figure was worked out for the former position.
    expect([await chosen(), await text('meas-traceCompare-result')]).toEqual(['4', ''])
  }
  expect(await compare()).toContain('berbeda 2.00m')

  await window.selectOption('#meas-traceCompare-meas', '5')
  expect(await text('meas-traceCompare-result')).toBe('')
  // Trace 5 is the prediction itself, so both the level difference and the distance between the
  // positions must be zero.
  expect(await compare()).toMatch(/Prediksi\): \+0\.0 dB\s+✓ Posisi mic sesuai prediksi \(selisih 0\.00m\)/)
  await ask('Meas.removeTrace(5)')
  expect(await text('meas-traceCompare-result')).toBe('')
})

test('X-OVER finds the subwoofer, and its rows follow the traces', async () => {
  await openTab('xover')
  for (const name of ['Sub', 'Top']) await window.locator('#meas-xover-checks').getByLabel(name).check()
  await button('Cari alignment').click()
  // The subwoofer was taken as the reference without being chosen. The top has 12 ms against 9.5
  // ms, hence −2.50 ms, and the two polarities differ, hence the flip.
  expect(await text('meas-xover-status')).toBe('<b>Top</b> L: -2.50ms (balik polaritas)')
  // The other way round, the former band's delay must not stay in the sum unseen.
  await window.selectOption('#meas-xover-reference', '3')
  await button('Cari alignment').click()
  expect(await text('meas-xover-status')).toBe('Sub: 2.50ms (balik polaritas)')
  expect(await ask('[Meas.xoverDelayMs[3], Meas.xoverPolarityFlip[3]]')).toEqual([0, false])
  // One step takes 2.50 to 2.60 ms, so that the 2.50 after Auto can only come from a new search.
  await window.getByTitle('Tambah 0,1 ms').click()
  expect(await window.getByLabel('Delay band dalam milidetik').inputValue()).toBe('2.60')
  await button('Auto').click()
  expect(await text('meas-xover-status')).toBe('Sub: 2.50 ms · polaritas dibalik (50–500 Hz)')
  await button('Simpan ke trace').click()
  // The alignment is worked into the new trace: 9.5 + 2.5 = 12 ms, and the inverted polarity,
  // flipped once more, is normal.
  expect(await ask('Meas.traces.at(-1)')).toMatchObject({
    label: "Sub · XOVER'd",
    delayMs: 12,
    polarity: 'normal',
  })

  await enter('#meas-tf-traceList input[type=text] >> nth=1', 'Sub R')
  expect(await text('meas-xover-bands')).toContain('Band · Sub R')
  // With the subwoofer gone a single checked trace is left, so there is nothing to align: the
  // bands and the status empty and the reference can't be chosen.
  await ask('Meas.removeTrace(4)')
  expect([
    await text('meas-xover-bands'),
    await text('meas-xover-status'),
    await window.isDisabled('#meas-xover-reference'),
  ]).toEqual(['', '', true])

  await ask('Meas.importPredictedTrace(Array3D.getTraces()[0].id)')
  await window.locator('#meas-xover-checks').getByLabel('prediksi').check()
  await button('Cari alignment').click()
  // The prediction has no phase in the searched range, and the status has to say so for that band
  // instead of giving a delay.
  expect(await text('meas-xover-status')).toMatch(/ · prediksi: tidak ada data fase pada rentang 50–500 Hz$/)
  await ask('Meas.removeTrace(Meas.traces.at(-1).id)')
  expect(await text('meas-xover-status')).toBe('')
})

test('X-OVER leaves all as they are when a horn is among them, which plays above what it hears', async () => {
  // The horn's corner of 1600 Hz lies more than one and a half octaves above 500 Hz, the top of
  // the searched range, so the horn has hardly any level there.
  const [woofer, horn] = [linkwitzRiley('lowpass', 1600), linkwitzRiley('highpass', 1600)]
  const traces = [exampleTrace({ label: 'Woofer' }, woofer), exampleTrace({ label: 'Horn' }, horn)]
  await importTraces(JSON.stringify(traces))
  const [wooferId, hornId] = await ask<number[]>('Meas.traces.slice(-2).map(({ id }) => id)')
  for (const { label } of traces) await window.locator('#meas-xover-checks').getByLabel(label).check()
  // A delay other than zero is set first, so that settings left alone can be told from settings
  // that were reset.
  await ask(`Meas.xoverSetReference(${wooferId}), Meas.xoverSetDelay(${hornId}, 1.5)`)
  const settings = () => ask('JSON.stringify([Meas.xoverDelayMs, Meas.xoverPolarityFlip])')
  const before = await settings()
  for (const press of [button('Cari alignment'), button('Auto').last()]) {
    await press.click()
    expect([await text('meas-xover-status'), await settings()]).toEqual([
      'Woofer dan Horn tidak bertemu pada rentang 50–500 Hz. Tidak ada yang diubah.',
      before,
    ])
  }
  for (const id of [wooferId, hornId]) await ask(`Meas.removeTrace(${id})`)
})

async function dragWithRightButton([x, y]: [number, number], right: number, up: number): Promise<void> {
  await window.mouse.move(x, y)
  await window.mouse.down({ button: 'right' })
  // Screen coordinates grow downwards, so a positive `up` is subtracted.
  await window.mouse.move(x + right, y - up)
  await window.mouse.up({ button: 'right' })
}

test('the crosshair reads the graph under the mouse, and a drag with the right button zooms it', async () => {
  // The reading need not be exactly the 1030 Hz pointed at; anything shown as 1.00k to 1.09k is
  // accepted.
  const hertz = expect.stringMatching(/^1\.0\dk Hz$/)
  const reads = (graph: string, ...lines: unknown[]) =>
    expect.poll(() => textsOn(`meas-${graph}`)).toEqual(expect.arrayContaining([hertz, ...lines]))
  await openTab('tf')
  await button('Find delay').click()
  await window.mouse.move(...(await pointAt('meas-tf-canvas', 1030)))
  await reads('tf-canvas', 'Mag -6.0 dB', 'Phase komp. 0°', 'Coh 1.00')
  // ±42 dB / e^1.2, with a line every 6 dB.
  await dragWithRightButton(await pointAt('meas-tf-canvas', 1030), 0, 100)
  await expect
    .poll(() => textsOn('meas-tf-canvas'))
    .toEqual(expect.arrayContaining(['-12.7', '-6.7', '-0.7', '+5.3']))
  await window.keyboard.down('Shift')
  await dragWithRightButton(await pointAt('meas-tf-irCanvas', 200), 100, 0)
  await window.keyboard.up('Shift')
  await expect.poll(() => text('meas-tf-irZoomLabel')).toBe('Rentang ±13 ms')

  await openTab('eq')
  // The mouse is over the phase graph, yet the graphs before and after equalising must show the
  // reading too, and drop it once the mouse leaves.
  await window.mouse.move(...(await pointAt('meas-eq-canvasPhase', 1030)))
  for (const graph of ['Before', 'After'])
    await reads(`eq-canvas${graph}`, expect.stringMatching(/^-?0\.0 dB$/))
  await window.mouse.move(0, 0)
  await expect.poll(() => textsOn('meas-eq-canvasAfter')).not.toContainEqual(hertz)
})

/**
 * Filters are kept by trace id, and 3 is the top, the trace that the equaliser has selected in
 * these tests.
 */
const chain = () => ask<EqFilter[]>('Meas.eqFilters[3]')

/** Where a frequency and a level lie in the window, on a graph that shows ±`range` dB. */
async function placeOf(hertz: number, db: number, range: number): Promise<[number, number]> {
  const { x, y, width, height } = (await window.locator('#meas-eq-canvasBefore').boundingBox())!
  // The plot has margins of 40 pixels on the left and 20 on the right, and spans the three decades
  // from 20 Hz to 20 kHz, so 200 Hz lies a third of the way across. Zero dB is at half height and
  // +range at the top edge: 6 dB at ±18 is a third of the upper half above the middle.
  return [x + 40 + ((width - 60) * Math.log10(hertz / 20)) / 3, y + (height / 2) * (1 - db / range)]
}

test('markers are made, dragged, widened and removed at the scale that is drawn', async () => {
  await openTab('eq')
  await window.selectOption('#meas-eq-scaleSel', '18')
  // The graph gets its height when it is laid out; measuring its box earlier would give wrong
  // places for the mouse.
  await expect.poll(() => ask("document.getElementById('meas-eq-canvasBefore').style.height")).not.toBe('')
  const [x, y] = await placeOf(100, -10, 18)
  await window.mouse.move(x, y)
  await window.mouse.down({ button: 'right' })
  await window.mouse.move(x, y - 60)
  await window.mouse.up({ button: 'right' })
  // 60 pixels shrink the scale from ±18 to about ±8.76 dB. A marker placed by the selected scale
  // instead of the drawn one would get about 12.3 dB where 6 is meant.
  const range = 18 / Math.exp(60 * 0.012)

  await window.mouse.dblclick(...(await placeOf(1000, 6, range)))
  expect(await chain()).toMatchObject([
    { freq: expect.closeTo(1000, -1.3), gainDb: expect.closeTo(6, 0.5), q: 1.4 },
  ])
  // The mouse is still on the new marker after the double-click, so pressing here takes hold of
  // it.
  await window.mouse.down()
  await window.mouse.move(...(await placeOf(200, -3, range)))
  await window.mouse.up()
  await window.mouse.wheel(0, 100)
  await expect
    .poll(chain)
    .toMatchObject([
      { freq: expect.closeTo(200, -1), gainDb: expect.closeTo(-3, 0.5), q: expect.closeTo(1.3) },
    ])
  // The wheel also folds the header, but over a marker it must change only the filter's width.
  expect(await window.locator('.topbar.auto-hidden').count()).toBe(0)

  const [clientX, clientY] = await placeOf(200, -3, range)
  // The first drag starts on the marker and the second ends on it. Neither counts as a right
  // click, which would remove the filter.
  await dragWithRightButton([clientX, clientY], 60, 0)
  await dragWithRightButton([clientX - 60, clientY], 60, 0)
  // In Windows the menu's event comes with the release.
  await window
    .locator('#meas-eq-canvasBefore')
    .evaluate((graph, at) => graph.dispatchEvent(new MouseEvent('contextmenu', at)), { clientX, clientY })
  expect(await chain()).toHaveLength(1)

  const bypass = window.locator('#meas-eq-processing').getByLabel('Bypass')
  // The same click must leave the marker while the bypass is on and remove it once the bypass is
  // off.
  for (const [isBypassed, left] of [
    [true, 1],
    [false, 0],
  ] as const) {
    await bypass.setChecked(isBypassed)
    await window.mouse.click(...(await placeOf(200, -3, range)), { button: 'right' })
    expect(await chain()).toHaveLength(left)
  }
})

test('a file may bring a trace of any length, with any name', async () => {
  // Spreading an array of this length into call arguments, as in Math.max(...freqs), can overflow
  // the stack. The label, at 100,000 characters, tests the drawing of names in the same way.
  const freqs = Array.from({ length: 150_000 }, (_, i) => 20 + i / 10)
  const curve = freqs.map(() => 0)
  // New traces go at the end, so the former count is the index of the imported one.
  const count = await ask<number>('Meas.traces.length')
  await importTraces(JSON.stringify([{ freqs, magDb: curve, phaseDeg: curve, label: 'Long'.repeat(25_000) }]))
  await ask(`Meas.toggleTfOverlay(Meas.traces[${count}].id, true)`)
  await openTab('tf')
  await expect.poll(() => textsOn('meas-tf-canvas')).toContainEqual(expect.stringMatching(/^Long/))
  await openTab('eq')
  await window.selectOption('#meas-eq-traceSel', { index: count })
  await expect.poll(() => textsOn('meas-eq-canvasAfter')).toContainEqual(expect.stringMatching('1k'))
  await ask(`Meas.removeTrace(Meas.traces[${count}].id)`)
})

test('any name is a preset, a broken one loads nothing, and the export has the name of the trace', async () => {
  await ask(`localStorage.quorsel_eq_presets = '{"broken":[{"type":"peaking"}]}'`)
  await button('+ Filter').click()
  await enter('#meas-eq-filterTable input[type=number] >> nth=1', '-6')
  // The handler must be in place before the click, because the prompt appears during it. On a
  // plain object, assigning to `__proto__` would change the prototype and store no preset of that
  // name.
  window.once('dialog', dialog => dialog.accept('__proto__'))
  await button('Simpan preset').click()
  expect(await window.inputValue('#meas-eq-presetSel')).toBe('__proto__')
  await button('Reset semua').click()
  await window.selectOption('#meas-eq-presetSel', 'broken')
  // An ordinary lookup would find `constructor` on Object.prototype, although no such preset was
  // saved. Neither this nor the incomplete filter of the broken preset may reach the chain.
  await ask("Meas.measEqLoadPreset('constructor')")
  expect(await chain()).toEqual([])
  await window.selectOption('#meas-eq-presetSel', '__proto__')
  const csv = await downloadBy('Export CSV')
  expect(csv.name).toMatch(/_L_eq\.csv$/)
  expect(csv.content).toContain('\n1000.0,-6.00,0.0\n')
})

test("a shared output moves the venue's prediction, and the trace's own values come back", async () => {
  const predicted = () => ask<number>('Array3D.predictAtFreqs(0, 1.2, 8, [1000], false)')
  const own = await chain()
  await enter('#meas-eq-globalGain', '1.5')
  const before = await predicted()
  const { outputs } = await ask<{ outputs: { outputId: string }[] }>(
    'QuorselSystemSync.importArrayDesign(Array3D.getRawProject())',
  )
  for (const { outputId } of outputs) {
    await window.selectOption('#meas-eq-outputSel', outputId)
    // An output has a gain of its own, so the trace's 1.5 must not show through when the output is
    // selected.
    expect(await window.inputValue('#meas-eq-globalGain')).toBe('0')
    await ask("Meas.measEqLoadPreset('__proto__')")
  }
  // All outputs get the same −6 dB at 1000 Hz, so the way they add up stays the same and the sum
  // falls by exactly 6 dB.
  expect(await predicted()).toBeCloseTo(before - 6)

  // The store notifies while a field is being typed in.
  const { outputId } = outputs.at(-1)!
  // The field holds an unfinished 25 when the update arrives. If the table were rebuilt then, the
  // focus would be lost and the 0 would not complete 250, while the polarity still has to follow
  // the update.
  await window.locator('#meas-eq-filterTable input[type=number]').first().fill('25')
  await ask(`QuorselSystemSync.updateOutput('${outputId}', { polarityInverted: true })`)
  await window.keyboard.type('0\n')
  expect(await ask(`QuorselSystemSync.getOutput('${outputId}').processing.eq[0].freq`)).toBe(250)
  expect(await window.inputValue('#meas-eq-globalPolarity')).toBe('inverted')

  // An empty design takes the outputs away, and the equaliser must fall back to the filters and
  // gain that trace 3 had before.
  await ask('QuorselSystemSync.importArrayDesign({})')
  expect([await chain(), await window.inputValue('#meas-eq-globalGain')]).toEqual([own, '1.5'])
})

test("a calibrated tone colours its card at the rule's level, not before", async () => {
  const stored = () => ask<string | null>("localStorage.getItem('quorsel-live-spl-alarms-v1')")
  // A 1 kHz sine of amplitude 0.1 has an RMS level of −23.01 dB. At that frequency A-weighting
  // changes nothing, so an offset of level + 23.01 makes the card show just that level.
  await ask('host.signal = (_, frame, rate) => 0.1 * Math.sin(2000 * Math.PI * frame / rate)')
  await openTab('rta')
  await ask("Meas.openSettings('alarm')")
  // Opening the settings must not store anything; the rules are written on the first change.
  expect([await text('meas-alarm-calNotice'), await stored()]).toEqual([
    expect.stringMatching(/^Mic 1 belum dikalibrasi/),
    null,
  ])
  await enter('#meas-alarm-rows [aria-label=Batas] >> nth=0', '99')
  expect(JSON.parse((await stored())!)).toMatchObject({
    standard: 'konser',
    rules: [{ limitDb: 99 }, {}, {}],
  })
  await window.locator('#meas-alarm-rows select').first().selectOption('LAfast')
  // A changed limit kept the standard's name, but a rule that measures something else no longer
  // belongs to it.
  expect(await window.inputValue('#meas-alarm-standard')).toBe('')
  await ask('Meas.closeSettings()')

  const card = () =>
    ask(
      "['value', 'card'].map(part => document.getElementById('meas-splc-' + part + '-B-0')).map((element, i) => i ? element.dataset.alarm : element.textContent)",
    )
  // Each threshold is approached from both sides: with the limit at 99 dB the warning starts
  // between 96.9 and 97.1, and the limit state between 98.9 and 99.1.
  for (const [level, state] of [
    ['96.9', ''],
    ['97.1', 'warn'],
    ['98.9', 'warn'],
    ['99.1', 'limit'],
  ]) {
    await ask(`Meas.setMicCalOffset(1, ${level} + 23.01)`)
    await expect.poll(card).toEqual([level, state])
  }
})

test('two fingers zoom a graph; the header folds by wheel and swipe, and only while measuring', async () => {
  const touch = (type: string, ...heights: number[]) =>
    ask(`(target => target.dispatchEvent(new TouchEvent('${type}', {
      bubbles: true, cancelable: true,
      touches: ${JSON.stringify(heights)}.map((clientY, identifier) => new Touch({ identifier, target, clientY })),
    })))(document.getElementById('meas-rta-canvas-A'))`)
  const isFolded = () => window.locator('.topbar.auto-hidden').count()
  const graphHeight = () => ask<number>("document.getElementById('meas-rta-canvas-A').clientHeight")
  await touch('touchstart', 300, 400)
  // The fingers move from 100 to 200 pixels apart, which doubles the zoom of graph A. Graph B
  // keeps its own zoom, and the header must not take the pinch for a swipe.
  await touch('touchmove', 250, 450)
  await touch('touchend')
  expect([await ask('Meas.rtaYZoom'), await isFolded()]).toEqual([{ A: 2, B: 1 }, 0])

  const unfoldedHeight = await graphHeight()
  await window.mouse.move(500, 400)
  await window.mouse.wheel(0, 100)
  await expect.poll(graphHeight).toBeGreaterThan(unfoldedHeight + 30)
  await touch('touchstart', 300)
  // The wheel has folded the header. Moving the finger down by 22 pixels unfolds it, and moving
  // back up folds it again within the same touch.
  await touch('touchmove', 322)
  expect(await isFolded()).toBe(0)
  await touch('touchmove', 300)
  expect(await isFolded()).toBe(1)
  await ask("switchView('simulation')")
  // Another 100 pixels upwards would fold the header while measuring, but in the simulation view
  // they must do nothing.
  await touch('touchmove', 200)
  expect(await isFolded()).toBe(0)
})

test('the header is as tall as its contents after a fold, in a narrower window and with larger text', async () => {
  const missingHeight = () =>
    ask(`(bar => {
      const unlimited = Object.assign(bar.cloneNode(true), { className: 'topbar' })
      bar.after(unlimited)
      const missing = unlimited.offsetHeight - bar.offsetHeight
      unlimited.remove()
      return missing
    })(document.querySelector('.topbar'))`)
  await ask("switchView('array')")
  await window.mouse.wheel(0, 100)
  await expect.poll(() => ask("document.querySelector('.topbar').clientHeight")).toBe(0)
  // The changes add up: the header is unfolded first, then wraps in the narrower window, then
  // grows with the text. A height remembered from an earlier step would be too small in a later
  // one.
  for (const change of [
    () => window.mouse.wheel(0, -100),
    () => window.setViewportSize({ width: 800, height: 900 }),
    () => ask("document.documentElement.style.setProperty('--font-scale', 1.5)"),
  ]) {
    await change()
    await expect.poll(missingHeight).toBe(0)
  }
})

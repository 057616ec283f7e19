/*
 * Drives the measurement modal of one real window, opened once when the module loads, through file
 * import, chart gestures, chart modes and project loading. The tests share that window and run in
 * order: the first leaves the datasets meas-1 and meas-2, which the two after it draw and select,
 * and the last replaces them by loading a project. Results are read from the page's text, from the
 * serialized project state, from canvas pictures, and from the strings that the magnitude chart
 * draws.
 */
import { afterAll, expect, test } from 'vitest'
import { openWindow } from '../open-window'

const { window, close } = await openWindow({ hasTouch: true })
afterAll(close)
await window.evaluate('switchView("audio"); openMeasurementsModal()')

const [form, magnitude, phase, message] = [
  'measImportForm',
  'measChartMag',
  'measChartPhase',
  'measChartError',
].map(id => window.locator(`#${id}`))
const pick = (kind: 'Csv' | 'Frd', name: string, text: string) =>
  window.setInputFiles(`#measurement${kind}Input`, {
    name,
    mimeType: 'text/plain',
    buffer: Buffer.from(text),
  })
const save = () => form.getByRole('button', { name: 'Simpan' }).click()
/**
 * Waiting for attachment, not visibility, lets the check pass even if the notice is in the page
 * but not shown.
 */
const noticeSays = (text: string) =>
  window.locator('#toast', { hasText: text }).waitFor({ state: 'attached' })
const listed = () => window.locator('#measurementList .grow').allTextContents()
const mode = (name: string) => window.locator('#measChartControls').getByRole('button', { name }).click()
const pictures = () =>
  window.evaluate<string[]>('[measChartMag, measChartPhase].map(canvas => canvas.toDataURL())')

/** What the charts write while `act` runs. */
async function writtenDuring(act: () => Promise<unknown>): Promise<string[]> {
  // A canvas returns the same context on each call, so this own property hides the prototype's
  // method from then on. It still draws through the prototype, which keeps pictures comparable,
  // and the list starts empty on each use.
  await window.evaluate(`{
    globalThis.written = []
    measChartMag.getContext('2d').fillText = function (...args) {
      written.push(args[0])
      CanvasRenderingContext2D.prototype.fillText.apply(this, args)
    }
  }`)
  await act()
  return window.evaluate('written')
}

test('a file waits for its reference, through failed imports, and goes into the project', async () => {
  const text = '20 80 10\r\n200 95 -170\r\n2000 90\r\n5000 88 40\r\n20000 70 0'
  // The byte order mark must not reach the parser or the stored raw text, while the CRLF line ends
  // must be kept. The 2000 Hz row has no phase and still counts among the five points.
  await pick('Frd', '<i>woofer.FRD', `\uFEFF${text}`)
  await window.fill('#measRefAxis', ' <u>0 ')
  // Zero is a real distance: it must be listed as 0m and stored as 0, not taken for an empty
  // field.
  await window.fill('#measRefDistance', '0')
  // The header counts as row 1, so the bad value is at row 2. This failure and the next must leave
  // the woofer waiting in the form, because the save after them has to store it.
  await pick('Csv', 'bad.csv', 'frequency,spl\n20,x')
  await noticeSays('✗ Gagal import measurement: Invalid spl value at row 2')
  // One byte over the limit of 2 × 1024 × 1024, which is why the message still rounds the size to
  // 2.00MB.
  await pick('Frd', 'huge.frd', ' '.repeat(2 * 1024 * 1024 + 1))
  await noticeSays('✗ Gagal import .frd/.txt: File terlalu besar (2.00MB) — batas import adalah 2MB')
  await save()
  await pick('Csv', 'z.csv', 'frequency,impedance\n40,30')
  await save()

  expect(await form.isHidden()).toBe(true)
  // Text content would lose the <i> and <u> if the names had been inserted as markup, so finding
  // them here shows that they were escaped.
  expect(await listed()).toEqual(['<i>woofer — SPL · 5 titik · <u>0 · 0m', 'z — IMPEDANCE · 1 titik'])
  expect(await window.evaluate('serializeProjectState().measurements.datasets[0]')).toMatchObject({
    id: 'meas-1',
    reference: { distanceM: 0, axis: '<u>0', excitation: null },
    designId: await window.evaluate('__projectId'),
    metadata: { sourceFilename: '<i>woofer.FRD', rawText: text },
  })
  await window.click('#measurementsModal .modal-close')
})

test('wheel, mouse and finger move both charts; a double-click brings them back', async () => {
  await phase.hover()
  let before = await pictures()
  const whole = before
  // Compares with the pictures after the previous gesture, then makes the new ones the baseline,
  // so each gesture must change both charts by itself.
  const bothChange = async () => {
    await expect.poll(async () => (await pictures()).every((picture, i) => picture !== before[i])).toBe(true)
    before = await pictures()
  }
  await window.mouse.wheel(0, -900)
  await bothChange()

  const { x, y } = (await magnitude.boundingBox())!
  await window.mouse.move(x + 300, y + 50)
  await window.mouse.down()
  await window.mouse.move(x + 400, y - 50)
  await window.mouse.up()
  await bothChange()

  const screen = await window.context().newCDPSession(window)
  await screen.send('Input.dispatchTouchEvent', {
    type: 'touchStart',
    touchPoints: [{ x: x + 400, y: y + 50 }],
  })
  await screen.send('Input.dispatchTouchEvent', {
    type: 'touchMove',
    touchPoints: [{ x: x + 100, y: y + 50 }],
  })
  await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await bothChange()

  const written = await writtenDuring(() => magnitude.dblclick())
  // The ends of the full frequency axis are written again after the reset. The phase chart isn't
  // spied on, so its picture is compared with the first one instead.
  expect(written).toEqual(expect.arrayContaining(['20', '20k']))
  expect((await pictures())[1]).toBe(whole[1])
})

test('each mode says what it lacks, and a refusal leaves the chart', async () => {
  await window.selectOption('#measSmoothing', '3')
  expect(await phase.isHidden()).toBe(true)
  const before = await pictures()
  await mode('Transfer Function')
  expect(await message.textContent()).toMatch(/^⚠ Transfer Function butuh dua dataset tipe sama/)
  expect(await pictures()).toEqual(before)
  // Smoothing was 3 before the mode was chosen; it goes back to 0 even though the mode refuses to
  // draw.
  expect(await window.inputValue('#measSmoothing')).toBe('0')

  const written = await writtenDuring(() => window.selectOption('#measDatasetA', 'meas-2'))
  expect(written).toEqual(expect.arrayContaining(['Ω', 'z / z', '-1.2', '1.2']))
  expect(await message.textContent()).toMatch(/^ℹ Salah satu\/kedua dataset/)

  await mode('Impulse Response')
  expect(await message.textContent()).toMatch(/asumsi minimum-phase/)
  await window.selectOption('#measDataset', 'meas-2')
  expect(await message.textContent()).toBe('⚠ Dataset butuh minimal 2 titik untuk resampling.')
})

test("a project's incomplete datasets are listed, saved as they came and deleted, and draw nothing", async () => {
  const datasets = [{ id: 'meas-7' }, { type: 'spl', label: 'Empty', data: [], reference: { axis: {} } }]
  const file = JSON.stringify({ fields: {}, measurements: { datasets } })
  // The second stringify turns the file's JSON into a string literal that can stand inside the
  // evaluated code.
  await window.evaluate(`applyLoadedProject(new Blob([${JSON.stringify(file)}]))`)
  for (const name of ['Transfer Function', 'Magnitude/Phase']) await mode(name)
  await magnitude.dblclick()
  const pixels =
    'measChartMag.getContext("2d").getImageData(0, 0, measChartMag.width, measChartMag.height).data'
  // Looks at each red, green, blue and alpha byte; a single drawn pixel would leave one above
  // zero.
  expect(await window.evaluate(`${pixels}.some(Boolean)`)).toBe(false)
  expect(await window.evaluate('serializeProjectState().measurements.datasets')).toEqual(datasets)
  // Numbering goes on from the highest loaded id, 7, and the dataset without an id must not
  // disturb it.
  expect(await window.evaluate('MeasurementsAPI.nextMeasId()')).toBe('meas-8')

  await window.evaluate('openMeasurementsModal()')
  expect(await listed()).toEqual(['meas-7 — ? · 0 titik', 'Empty — SPL · 0 titik'])
  // Deleting from the end keeps the index of the remaining row valid. Row 1 has no id, so it must
  // be deletable without one.
  for (const row of [1, 0]) await window.getByTitle('Hapus measurement ini').nth(row).click()
  expect(await window.textContent('#measurementList')).toBe('Belum ada measurement diimpor.')
  expect(await window.textContent('#measChartControls')).toBe('Import measurement dulu untuk melihat grafik.')
})

/*
 * Checks the card with the frequency response at the selected microphone: saved traces, the plot
 * under the pointer, the alignment of delays and the notch fix. Curves come with the maps, so most
 * steps first wait until these are computed. The tests share one window and run in order; the last
 * one deletes the microphones and closes the window itself, so a new test belongs before it.
 */
import { expect, test } from 'vitest'
import { openWindow } from '../open-window'

const { window, close } = await openWindow()
const ask = <Answer>(expression: string): Promise<Answer> => window.evaluate(expression)
const panel = window.locator('#a3d-respSide')
/** Waits until the maps show the newest edit. */
const mapsAreReady = () =>
  window.waitForFunction(
    () => document.querySelector('#a3d-legend span') && !document.getElementById('a3d-busy')?.textContent,
  )
/**
 * Before the first save there is no entry, and the empty string gives `toContain` something to
 * search while it is polled.
 */
const stored = () => ask<string>("localStorage['quorsel.array3d.project'] ?? ''")

test('traces are kept with the project, and a finished map leaves what is being typed beside them', async () => {
  await mapsAreReady()
  const save = panel.getByText('Simpan Trace')
  await save.click()
  await save.click()
  const [first, second] = await ask<Record<string, unknown>[]>('Array3D.getTraces()')
  expect(first).toMatchObject({ micName: 'Depan', pt: [0, 1.2, 8], color: '#ff6b6b', offset: 0 })
  expect(first.label).toMatch(/^Depan — \d\d\.\d\d\.\d\d$/)
  expect(second.color).toBe('#4dabf7')

  const offset = panel.getByLabel('Offset').first()
  // Filled in but not yet finished with Enter. The edit that follows makes the panel take in a new
  // map, which must not replace the half-typed offset.
  await offset.fill('-4.5')
  await ask("Array3D.setSpeaker({ name: 'Array kiri', gainDb: -3 })")
  await mapsAreReady()
  await expect.poll(() => panel.textContent()).toContain('+3.0 dB')
  expect(await offset.inputValue()).toBe('-4.5')
  await offset.press('Enter')
  await panel.getByTitle('Tampil/sembunyi').nth(1).click()
  const shown = 'Array3D.getTraces().map(trace => [trace.offset, trace.visible])'
  expect(await ask(shown)).toEqual([
    [-4.5, true],
    [0, false],
  ])
  await panel.getByTitle('Hapus').first().click()
  await panel.getByText('Trace tersimpan (1)').waitFor()
  await expect.poll(stored).toContain(`"traces":[{"id":${second.id}`)
})

test('the plot stays as it is while the pointer reads it', async () => {
  await mapsAreReady()
  // The plot and the readout are separate canvases, in this order, and are compared pixel by pixel
  // through their data URLs.
  const pictures = () =>
    ask<string[]>("[...document.querySelectorAll('.a3d-plot canvas')].map(canvas => canvas.toDataURL())")
  const [plot, nothing] = await pictures()
  await window.hover('#a3d-resp', { position: { x: 200, y: 100 } })
  const [samePlot, readout] = await pictures()
  // Compared as a boolean, so that a failure doesn't print two whole pictures.
  expect(samePlot === plot).toBe(true)
  expect(readout === nothing).toBe(false)
  // Moves the pointer off the plot, which has to clear the readout again.
  await window.hover('#a3d-autoFixBtn')
  expect((await pictures())[1] === nothing).toBe(true)
})

test('aligned delays show in the inspector at once and are one undo step', async () => {
  const delay = () => window.getByLabel('Delay (ms)', { exact: true }).inputValue()
  await window.getByRole('option', { name: 'Front fill kiri' }).click()
  expect(await delay()).toBe('0')
  await panel.getByText('Selaraskan delay').click()
  expect(Number(await delay())).toBeGreaterThan(10)
  await mapsAreReady()
  const arrivals = await panel.locator('td').filter({ hasText: / ms$/ }).allTextContents()
  // Once the delays are aligned, all arrival times in the table read the same, so the set has one
  // member.
  expect(new Set(arrivals).size).toBe(1)
  await window.click('#a3d-undoBtn')
  // A single undo sets all six delays back to 0.
  expect(await ask('Array3D.getRawProject().spk.map(speaker => speaker.delay)')).toEqual([0, 0, 0, 0, 0, 0])
})

test('the notch fix reports what it changed, and says so when it has nothing to work on', async () => {
  const splays = 'Array3D.getRawProject().spk[0].splays'
  const before = await ask(splays)
  await window.click('#a3d-autoFixBtn')
  await panel.getByText(/^Notch terdalam: .* Splay diubah di: Array kiri, Array kanan\.$/).waitFor()
  expect(await ask(splays)).not.toEqual(before)

  const refusals: string[] = []
  // Registered only now. Without a listener Playwright dismisses dialogs by itself; with one, the
  // listener has to answer.
  window.on('dialog', dialog => {
    refusals.push(dialog.message())
    dialog.accept()
  })
  // With no microphone left, the card is empty and the fix has no point to work on.
  await ask("for (const name of ['Depan', 'Tengah', 'Belakang']) Array3D.deleteMic({ name })")
  expect(await panel.textContent()).toBe('')
  await window.click('#a3d-autoFixBtn')
  await expect
    .poll(() => refusals)
    .toEqual(['Pilih mikrofon dulu untuk menentukan titik yang mau diperbaiki.'])
  await close()
})

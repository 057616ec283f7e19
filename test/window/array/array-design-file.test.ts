/*
 * Drives the array planner in a browser window and checks the files that go out of it and come
 * back: whole designs and polar tables in CSV. The tests share one window and one list of dialog
 * messages, so each starts from the venue that the one before has left. A test presses a button
 * through `exported` to get the downloaded text, changes the venue, and hands a file back through
 * `pick`, which returns the first dialog it leads to. The dialog listener answers by the value of
 * `agrees` at that moment.
 */
import { text } from 'node:stream/consumers'
import { afterAll, expect, test } from 'vitest'
import { openWindow } from '../open-window'

const { window, close } = await openWindow()
afterAll(close)

const ask = <Answer>(expression: string): Promise<Answer> => window.evaluate(expression)

/** What the window's message boxes said, and whether questions are agreed to. */
const messages: string[] = []
/**
 * Read anew for each dialog, so a test sets it before the step that asks and sets it back for the
 * tests after it.
 */
let agrees = true
// With a listener registered, Playwright leaves the answer to it. A dialog that is neither
// accepted nor dismissed would hold up the page.
window.on('dialog', async dialog => {
  messages.push(dialog.message())
  await (agrees ? dialog.accept() : dialog.dismiss())
})

async function exported(press = () => ask("document.getElementById('a3d-exportQsd').click()")) {
  // The wait starts before the press; the other way round, a quick download could be over before
  // it is listened for.
  const [file] = await Promise.all([window.waitForEvent('download'), press()])
  return { name: file.suggestedFilename(), text: await text(await file.createReadStream()) }
}

/** Picks a file, filled up with blanks to `size` bytes, and returns the message that answers. */
async function pick(pickerId: string, name: string, text: string, size = 0): Promise<string> {
  // Emptied first, so that the poll below can't end on a message from an earlier step.
  messages.length = 0
  await window.evaluate(
    ([pickerId, name, text, size]) => {
      const picker = document.getElementById(pickerId) as HTMLInputElement
      // Counted in UTF-8 bytes, not characters: a “★” takes three. JSON allows blanks at its end,
      // so a padded design still parses. The lower bound of 0 matters because `repeat` throws on a
      // negative count.
      const blanks = ' '.repeat(Math.max(0, size - new Blob([text]).size))
      const picked = new DataTransfer()
      picked.items.add(new File([text, blanks], name))
      // Setting `files` from a script fires no event, hence the `change` that is dispatched next.
      picker.files = picked.files
      picker.dispatchEvent(new Event('change'))
    },
    [pickerId, name, text, size] as const,
  )
  await expect.poll(() => messages.length, { timeout: 10_000 }).toBeGreaterThan(0)
  return messages[0]
}

/**
 * The outer parentheses make this an object literal; bare braces would be read as a block. Two
 * snapshots are compared whole, so a value added here is covered by both tests that use it.
 */
const everything = `({
  project: Array3D.getRawProject(),
  bar: ['band', 'mode', 'weighting', 'res', 'scaleMode', 'scaleFixedVal'].map(id => document.getElementById('a3d-' + id).value),
  view: document.querySelector('#a3d-viewToggle [aria-pressed=true]').dataset.v,
  processing: QuorselSystemSync.getOutputForSpeaker(3).processing,
})`

test('a design comes back whole: project, polars, processing, map bar and view', async () => {
  await ask(
    `Array3D.importPolar({ speakerName: 'Array kiri', axis: 'vertical', csv: 'angle,1000\\n0,0\\n9,-30' })`,
  )
  await ask(`Array3D.setCoverage({ band: 'subbb', mode: 'power' })`)
  const eq = [{ type: 'peaking', freq: 1000, gainDb: -3, q: 1, bypass: false }]
  // Hands the present project in again together with a profile for speaker 3, whose processing the
  // snapshot reads.
  const process = (profile: object) =>
    ask(`QuorselSystemSync.importArrayDesign(Array3D.getRawProject(), { 3: ${JSON.stringify(profile)} })`)
  await process({ delayMs: 7, gainDb: -2, eq })
  await window.locator('#a3d-scaleFixedVal').fill('120')
  await window.locator('#a3d-weighting').selectOption('C')
  await window.locator('#a3d-viewToggle [data-v=side]').click()
  const { name, text } = await exported()
  expect(name).toBe('Desain-Array-3D.qsd')
  const before = await ask<{ project: object }>(everything)
  expect(before).toMatchObject({ processing: { delayMs: 7, gainDb: -2, eq } })

  // Processing, speakers, map and view are made to differ from the file, so that the equality
  // below can't come from values nobody touched.
  await process({})
  await ask(`Array3D.deleteSpeaker('Sub kiri')`)
  await ask(`Array3D.setCoverage({ freqHz: 63, mode: 'coherent' })`)
  await window.locator('#a3d-viewToggle [data-v=top]').click()
  expect(await pick('a3d-qsdFile', 'Aula.qsd', text)).toBe(
    'Muat “Aula.qsd” dan ganti desain Array 3D yang sedang aktif?',
  )
  // The question comes before the design is replaced, so the count is polled: 5 after the
  // deletion, 6 once the file is in.
  await expect.poll(() => ask('Array3D.getState().speakers.length')).toBe(6)
  const projectName = 'Desain Array 3D'
  expect(await ask(everything)).toEqual({ ...before, project: { ...before.project, projectName } })

  // The whole load is one undo step, which leads back to the five speakers.
  expect(await ask('Array3D.undo()')).toBe(true)
  expect(await ask('Array3D.getState().speakers.length')).toBe(5)
})

test('a file that can not be opened, or is declined, changes nothing', async () => {
  const before = await ask(everything)
  const { text } = await exported()
  const open = (text: string, size?: number) => pick('a3d-qsdFile', 'x.qsd', text, size)
  const failed = 'File .qsd tidak dapat dimuat: '
  // Without a version in the file, the message has “tidak diketahui” in its place.
  expect(await open('{"format": "quorsel-array-design"}')).toBe(
    `${failed}Versi format tidak diketahui belum didukung.`,
  )
  expect(await open('{')).toContain(failed)
  // 26,214,400 bytes, and the bound is inclusive: that size gets as far as the question, one byte
  // more is refused.
  const most = 25 * 1024 * 1024
  expect(await open(text, most + 1)).toBe(`${failed}Ukuran file terlalu besar (maksimum 25 MB).`)
  agrees = false
  expect(await open(text, most)).toBe('Muat “x.qsd” dan ganti desain Array 3D yang sedang aktif?')
  agrees = true
  expect(await ask(everything)).toEqual(before)
})

test('while the browser has no room for the venue, a notice says so and hands out its file', async () => {
  const notice = window.locator('#a3d-notStored')
  // Makes each write to the browser's storage fail, then edits the room so that there is something
  // to store. `makeRoom` goes on `globalThis` because the block's constants are out of reach for
  // the later call that puts `setItem` back.
  await ask(`{
    const { setItem } = Storage.prototype
    globalThis.makeRoom = () => void (Storage.prototype.setItem = setItem)
    Storage.prototype.setItem = () => { throw new Error('full') }
    Array3D.setRoom({ h: 11 })
  }`)
  await notice.waitFor()
  // The height of 11 shows that the file holds the very edit that could not be stored.
  const { text } = await exported(() => notice.getByRole('button').click())
  expect(JSON.parse(text).project.room.h).toBe(11)
  await ask('makeRoom(); Array3D.setRoom({ h: 12 })')
  await notice.waitFor({ state: 'hidden' })
})

test('names from a file are text, and its own models can be heard', async () => {
  const design = JSON.parse((await exported()).text)
  const name = '<img src=x onerror=alert(1)>'
  design.projectName = '★'
  design.project.spk = [{ id: '1', name, model: '__proto__', x: 0, y: '2', z: 0 }]
  // Inserted as text, since assigning to `__proto__` on an object would set its prototype and
  // `JSON.stringify` would leave the entry out. `$&` repeats the matched text, so the new model
  // comes first in the braces.
  const text = JSON.stringify(design).replace(
    '"modelDefinitions":{',
    '$&"__proto__":{"spl":150,"name":"Baru"},',
  )
  await pick('a3d-qsdFile', 'x.qsd', text)
  await expect
    .poll(() => ask('Array3D.getState().speakers'))
    .toMatchObject([{ name, modelLabel: 'Baru', y: 2 }])
  // The point is 10 m in front of the box, which takes 20 dB off a level given for 1 m: 150 − 20 =
  // 130.
  expect(await ask('Array3D.predictAt(0, 2, 10)')).toBeGreaterThan(125)
  expect((await exported()).name).toBe('quorsel-array.qsd')
  // The one message is the question before loading. Had the name been taken as markup, its `alert`
  // would have been a second one.
  expect(messages).toHaveLength(1)
})

test('a polar table is measured for the selected speaker', async () => {
  await ask(`Array3D.addSpeaker({ model: 'pt12' })`)
  await ask(`document.getElementById('a3d-csvAxis').value = 'V'`)
  const table = 'angle,63,125\n0,0,0\n-30,-3,-6'
  expect(await pick('a3d-csvFile', 'polar.csv', table)).toBe(
    'Polar vertikal berhasil diimpor untuk "Titik 12″ 90×40" (2 sudut × 2 frekuensi).',
  )
  // The test before left a single speaker, so the added one has index 1.
  expect(await ask('Array3D.getState().speakers[1]')).toMatchObject({ hasPolarH: false, hasPolarV: true })
  expect(await pick('a3d-csvFile', 'polar.csv', 'angle')).toContain('Gagal membaca CSV: ')
  await ask(`Array3D.deleteSpeaker('Titik 12″ 90×40')`)
  expect(await pick('a3d-csvFile', 'polar.csv', table)).toBe('Pilih speaker dulu sebelum impor polar CSV.')
})

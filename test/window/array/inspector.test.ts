/*
 * Edits the example venue through the inspector panel and checks the stored project, the fields
 * and the focus against each other. A test selects an item in the venue list, which fills the
 * panel, and then finds its controls by their labels. Much of it concerns the time between the
 * first key and the end of an entry: the project follows while one types, but the panel is brought
 * in line only when the field is left or Enter is pressed. After each test every edit is undone,
 * so the tests share a window without building on each other.
 */
import { afterAll, afterEach, beforeEach, expect, test } from 'vitest'
import type { ArrayProject, ArraySpeaker } from '../../../app/array/model/array-project'
import { openWindow, undoStepEnds } from '../open-window'

const { window, close } = await openWindow()
afterAll(close)

const panel = window.locator('#a3d-insp')
/**
 * Without `exact`, Playwright also accepts a label that merely contains the text, in upper or
 * lower case.
 */
const field = (label: string) => panel.getByLabel(label, { exact: true })
const button = (name: string) => panel.getByRole('button', { name, exact: true })
const project = () => window.evaluate<ArrayProject>('Array3D.getRawProject()')
const speaker = async (i = 0): Promise<ArraySpeaker> => (await project()).spk[i]
/**
 * Matches a part of the name and takes the first hit, so `A <b>1` is enough to find `A <b>1</b>`.
 */
const select = (name: string) => window.locator('#a3d-venueNav .a3d-item', { hasText: name }).first().click()
const focused = (label: string) => field(label).evaluate(element => element === document.activeElement)
const settle = () => undoStepEnds(window)

/**
 * Sends single keys, where `fill` would set the text in one go. On the way to “10” the panel has
 * to cope with a “1”, and several tests depend on that.
 */
async function type(label: string, text: string): Promise<void> {
  await field(label).click()
  await window.keyboard.press('ControlOrMeta+A')
  await window.keyboard.type(text, { delay: 20 })
}

beforeEach(() => select('Array kiri'))
afterEach(async () => {
  await settle()
  // `undo` answers false once nothing is left to undo, which ends the loop. The wait before it
  // closes the step that is still open.
  while (await window.evaluate('Array3D.undo()'));
})

/** With an angle of its own, an array isn't aimed anew. */
const aimByHand = () => field('Splay 1↔2 (°)').first().fill('1.5')

test('a cabinet count that is typed digit by digit keeps the splays, and the next field gets the focus', async () => {
  await aimByHand()
  const { splays } = await speaker()
  await type('Jumlah kabinet', '10')
  // Ten cabinets have nine joints, and all nine angles are the old ones, although the “1” in
  // between stood for an array without a joint.
  expect(await speaker()).toMatchObject({ n: 10, splays: splays?.slice(0, 9) })
  expect(await focused('Jumlah kabinet')).toBe(true)
  // The eleven rows stay while the count is being typed. Only leaving the field reduces them to
  // nine, and the focus still lands on the first joint.
  expect(await panel.locator('.a3d-splay').count()).toBe(11)
  await window.keyboard.press('Tab')
  expect(await panel.locator('.a3d-splay').count()).toBe(9)
  expect(await window.evaluate('document.activeElement.textContent.trim()')).toBe('1↔2')

  await type('Jumlah kabinet', '30')
  // The field keeps what was typed, and Enter then shows the bound of 24.
  expect(await field('Jumlah kabinet').inputValue()).toBe('30')
  await window.keyboard.press('Enter')
  expect(await field('Jumlah kabinet').inputValue()).toBe('24')
  const last = splays?.[8]
  // 24 cabinets have 23 joints. From index 8 on that makes 15, and the added ones repeat the last
  // angle that was known.
  expect((await speaker()).splays?.slice(8)).toEqual(Array(15).fill(last))
})

test('an array that is aimed at the audience stays so while its height and count are typed', async () => {
  await type('Y tinggi', '14')
  await type('Jumlah kabinet', '10')
  await window.keyboard.press('Enter')
  const { tilt, splays } = await speaker()
  expect(await field('Sudut kabinet teratas (°)').inputValue()).toBe(String(tilt))
  // The array was aimed anew with each change of height or count, so aiming it by the button must
  // change nothing.
  await button('Splay otomatis ke area penonton').click()
  expect(await speaker()).toMatchObject({ n: 10, y: 14, tilt, splays })
})

test('a button that moves when a count is finished still gets its click', async () => {
  await aimByHand()
  await type('Jumlah kabinet', '3')
  const before = await speaker()
  // The press takes the focus from the count, which finishes it: the list shrinks from 11 rows to
  // 2 and the button moves up before the mouse is released. The changed splays prove that the
  // click arrived all the same.
  await button('Splay otomatis ke area penonton').click()
  await expect.poll(() => panel.locator('.a3d-splay').count()).toBe(2)
  expect((await speaker()).splays).not.toEqual(before.splays)
})

test('a number out of range is stored at its bound, which the field shows when the entry is finished', async () => {
  await select('Ruangan')
  await type('Lebar (m)', '500')
  expect(await field('Lebar (m)').inputValue()).toBe('500')
  await field('Tinggi (m)').click()
  expect(await field('Lebar (m)').inputValue()).toBe('200')
  expect((await project()).room.w).toBe(200)
  // Neither a lone minus nor an empty field is a number, so the stored width stays at 200.
  await type('Lebar (m)', '-')
  await window.keyboard.press('Backspace')
  expect((await project()).room.w).toBe(200)
  // Going to another item and back fills the panel from the project, which replaces the empty
  // field.
  await select('Array kiri')
  await select('Ruangan')
  expect(await field('Lebar (m)').inputValue()).toBe('200')
})

test('the wheel does nothing over a number field, whether it is being edited or not', async () => {
  const tilt = field('Sudut kabinet teratas (°)')
  const before = await tilt.inputValue()
  await tilt.click()
  await window.mouse.wheel(0, 70)
  await field('X kiri-kanan').click()
  await tilt.hover()
  await window.mouse.wheel(0, 50)
  await panel.locator('h3').hover()
  await window.mouse.wheel(0, 30)
  // Exactly the 30 of the last turn, over the heading. Had the 70 over the focused field or the 50
  // over the unfocused one scrolled the panel, the sum would be higher.
  await expect.poll(() => panel.evaluate(element => element.scrollTop)).toBe(30)
  expect(await tilt.inputValue()).toBe(before)
})

test('slider, figure and text of the splays show the same; a text leaves the joints that it does not name', async () => {
  const { splays = [] } = await speaker()
  await button('▸ Edit sebagai teks (koma)').click()
  const text = panel.getByRole('textbox', { name: 'Splay antar kabinet (°)' })
  await text.fill('1; 2,12 ')
  await text.press('Enter')
  // Semicolon and comma both separate, and 12 is cut to the largest splay of 10. The text names
  // three joints, so the angles from the fourth on remain.
  const typed = [1, 2, 10, ...splays.slice(3)]
  expect((await speaker()).splays).toEqual(typed)
  expect(await text.inputValue()).toBe(typed.join(', '))
  const second = panel.locator('.a3d-splay').nth(1)
  expect(await second.locator('input[type=range]').inputValue()).toBe('2')

  // One key press moves the slider by a step of 0.1, from 2 to 2.1, and the number beside it
  // follows.
  await second.locator('input[type=range]').press('ArrowRight')
  expect(await second.locator('input[type=number]').inputValue()).toBe('2.1')
  await second.locator('input[type=number]').fill('12')
  await second.locator('input[type=number]').press('Enter')
  expect(await second.locator('input[type=number]').inputValue()).toBe('10')
  expect(await text.inputValue()).toMatch(/^1, 10, 10, /)
})

test('a joint selects the cabinet below it; trims and mutes are kept for cabinets that are away', async () => {
  await panel.getByTitle('Sorot & pilih kabinet 3').click()
  await panel.getByTitle('Sorot & pilih kabinet 5').click({ modifiers: ['Shift'] })
  // Cabinet 3 to cabinet 5 with Shift is a range of three.
  expect(await panel.locator('.a3d-splay.active').allTextContents()).toHaveLength(3)
  await button('▸ Per-kabinet (12 kabinet)').click()
  expect(await panel.locator('[data-cabinet-select][aria-pressed=true]').count()).toBe(3)

  const last = panel.locator('.a3d-trims > .a3d-cabinet').last()
  await last.getByRole('spinbutton').fill('-3')
  await last.getByRole('checkbox').check()
  // The line break is typed as Enter and finishes the count. Cabinets 9 to 12 are gone until the
  // next line brings them back.
  await type('Jumlah kabinet', '8\n')
  await type('Jumlah kabinet', '12\n')
  expect(await last.getByRole('spinbutton').inputValue()).toBe('-3')
  // Eleven cabinets without a mute, then the twelfth with the one that was ticked before it went
  // away.
  expect(await speaker()).toMatchObject({ n: 12, elementMuted: Array(11).fill(null).concat(true) })
})

test('a box that becomes a flown array is aimed at the audience', async () => {
  await select('Front fill kiri')
  expect(await panel.getByRole('button', { name: 'Susunan array' }).count()).toBe(0)
  await field('Model speaker').selectOption('la10')
  // The flown model brings eight cabinets, hence seven joints.
  await expect.poll(() => panel.locator('.a3d-splay').count()).toBe(7)
  expect((await speaker(4)).splays).toHaveLength(7)
  await field('Model speaker').selectOption('sub18')
  // Its own: that of the former model was only looked at.
  expect(await field('Rear-leak @100Hz (dB)').inputValue()).toBe('6')
  expect(await panel.locator('.a3d-splay').count()).toBe(0)
})

test('names are text and leave the panel as it is', async () => {
  await type('Nama speaker', 'A <b>1</b>')
  expect(await focused('Nama speaker')).toBe(true)
  expect(await window.locator('#a3d-spkList').textContent()).toContain('A <b>1</b>')

  await window.evaluate("document.getElementById('a3d-addZone').click()")
  await type('Nama zona', '<i>')
  await button('#51cf66').click()
  await select('A <b>1')
  await field('Zona').selectOption({ label: '<i>' })
  await select('<i>')
  expect(await panel.textContent()).toContain('1 speaker di zona ini: A <b>1</b>')

  await button('Hapus zona').click()
  // Deleting the zone keeps its speaker, whose `zoneId` becomes null.
  expect(await project()).toMatchObject({ zones: [], spk: [{ zoneId: null }, {}, {}, {}, {}, {}] })
  await select('A <b>1')
  await type('Nama speaker', 'Array kiri')
})

test('a speaker that is put into a muted zone falls silent on the map', async () => {
  await window.evaluate("document.getElementById('a3d-addZone').click()")
  // The zone is muted while it is still empty, so the later drop can come only from the speaker
  // that moves in.
  await window.getByTitle(/^Mute zona/).click()
  // The left array hangs at x = −8, so this point lies straight in front of it, where it has the
  // greatest share of the level.
  const heard = () => window.evaluate<number>('Array3D.predictAt(-8, 1.2, 20)')
  const isIdle = async () => (await window.locator('#a3d-busy').textContent()) === ''
  await expect.poll(isIdle, { timeout: 20_000 }).toBe(true)
  const before = await heard()
  await select('Array kiri')
  await field('Zona').selectOption({ index: 1 })
  await expect.poll(heard, { timeout: 10_000 }).toBeLessThan(before - 3)
})

test('what the shared DSP profile changes stands in the processing at once, and only that', async () => {
  // Adds a group of subs, so that the loop below covers both a single speaker and a group.
  await window.evaluate(
    'Array3D.addSubGroup(2); QuorselSystemSync.importArrayDesign(Array3D.getRawProject())',
  )
  const process = (profile: object) =>
    window.evaluate(
      `for (const { outputId } of QuorselSystemSync.getState().outputs) QuorselSystemSync.updateOutput(outputId, ${JSON.stringify(profile)})`,
    )
  const note = panel.locator('.acc-block', { hasText: 'Pemrosesan' }).locator('.note:visible')
  const peak = { type: 'peaking', freq: 100, gainDb: 3, q: 1, bypass: false }
  // Three filters, of which one counts: a gain of 0 dB changes nothing, and the third is bypassed.
  // The note therefore says “1 filter EQ”.
  const eq = [peak, { ...peak, gainDb: 0 }, { ...peak, bypass: true }]
  for (const name of ['Array kiri', 'Sub Array 1']) {
    await select(name)
    expect(await note.count()).toBe(0)
    await process({ mute: true, gainDb: -6, delayMs: 12.5, polarityInverted: true, eq })
    expect(await note.innerText()).toBe(
      `Profil DSP bersama "${name}" (Live Control) menambahkan: mute, gain -6.0 dB, delay +12.50 ms, balik polaritas, 1 filter EQ.`,
    )
    // Back to neutral values, so that the next round again begins without a note.
    await process({ mute: false, gainDb: 0, delayMs: 0, polarityInverted: false, eq: [] })
  }
  expect(await note.count()).toBe(0)
})

test('a mirrored copy becomes the selection; deleting it can be undone', async () => {
  await button('Duplikat cermin').click()
  expect(await field('Nama speaker').inputValue()).toBe('Array kiri (cermin)')
  const original = await speaker()
  // Mirrored at the middle of the room: x from −8 to 8 and the azimuth from 4 to −4. Apart from id
  // and name, all else has to be equal.
  expect(await speaker(6)).toEqual({
    ...original,
    id: expect.any(Number),
    name: expect.any(String),
    x: 8,
    az: -4,
  })
  // Ends the step of the copy. Otherwise the undo below could take back copy and deletion
  // together.
  await settle()
  await button('Hapus speaker').click()
  expect(await panel.locator('h3').textContent()).toBe('Area penonton')
  expect((await project()).spk).toHaveLength(6)
  await window.evaluate('Array3D.undo()')
  expect((await project()).spk).toHaveLength(7)
})

test('walls, areas and microphones are edited', async () => {
  await window.evaluate("document.getElementById('a3d-addWall').click()")
  await type('Putar sumbu-Y (°)', '30')
  await button('Duplikat cermin').click()
  expect(await field('Putar sumbu-Y (°)').inputValue()).toBe('-30')
  await button('Hapus objek').click()

  await window.evaluate("document.getElementById('a3d-addArea').click()")
  await button('Dimensi & lantai').click()
  expect(await field('Lebar (m)').isVisible()).toBe(false)
  // A section that was folded for one area stays folded when another area is selected.
  await select('Area penonton (lantai)')
  expect(await field('Lebar (m)').isVisible()).toBe(false)
  await button('Dimensi & lantai').click()
  expect(await field('Lebar (m)').isVisible()).toBe(true)

  // With a slope, the height of the floor depends on the distance from the front row, here 3 m: at
  // 9.5 m there are 6.5 m of slope.
  await type('Kemiringan lantai (°)', '18')
  await select('Depan')
  await type('Z jarak', '9.5')
  await window.keyboard.press('Enter')
  // At the ears of the row that it was moved to: 1.2 m + 6.5 m · tan 18°.
  expect((await project()).mic[0]).toMatchObject({ y: 3.31, z: 9.5 })
  expect(await field('Y tinggi').inputValue()).toBe('3.31')
  // A height that was typed stays, also where the first digit of "10" alone would raise the floor above it.
  await type('Y tinggi', '2.2')
  await select('Area penonton (lantai)')
  // On the way to “10” the front row is at 1 m for a moment. The floor under the microphone would
  // then be 8.5 m · tan 18° = 2.76 m high, above the 2.2 m that was typed.
  await type('Jarak baris depan (m)', '10')
  expect((await project()).mic[0].y).toBe(2.2)
  await select('Depan')
  await button('Hapus mikrofon').click()
  // With the front microphone gone, the next one is displayed.
  expect(await window.locator('#a3d-micList').textContent()).toMatch(/Tengah\s*ditampilkan/)
})

test('who leaves a number has finished it, and a button that disappears with its press can be undone', async () => {
  const undo = () => window.click('#a3d-undoBtn')
  const { id } = await speaker()
  await type('Gain (dB)', '-6')
  // Leaving the gain field ends its undo step, so gain and polarity are taken back one by one
  // although no pause lies between them.
  await field('Balik polaritas').click()
  // The button vanishes with the panel of the speaker it deletes, yet the deletion has to be a
  // step of its own: the first undo brings back speaker, gain and polarity together.
  await button('Hapus speaker').click()
  expect((await speaker()).id).not.toBe(id)
  await undo()
  expect(await speaker()).toMatchObject({ id, gain: -6, pol: true })
  await undo()
  expect(await speaker()).toMatchObject({ id, gain: -6, pol: false })
  await undo()
  expect(await speaker()).toMatchObject({ id, gain: 0, pol: false })
})

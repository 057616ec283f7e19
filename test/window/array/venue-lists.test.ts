/*
 * Works the lists of speakers, microphones and zones by mouse, keyboard and finger, and compares
 * what the rows show with the raw project. Two windows stay open for the whole run: a desktop one,
 * which starts each test from the example project, and a touch phone, which is not reset and
 * serves the last test alone. Where a test undoes something, it first lets the undo step before it
 * end, so that only the edit in question is taken back.
 */
import { afterAll, beforeEach, expect, test } from 'vitest'
import type { ArrayProject } from '../../../app/array/model/array-project'
import { fingerOn } from '../finger'
import { openWindow, undoStepEnds } from '../open-window'

const { window, close } = await openWindow({ viewport: { width: 1000, height: 700 } })
const phone = await openWindow({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })
afterAll(close)
afterAll(phone.close)

type Window = typeof window

const project = (page = window) => page.evaluate<ArrayProject>('Array3D.getRawProject()')
const speakers = async (page?: Window) =>
  Object.fromEntries((await project(page)).spk.map(speaker => [speaker.name, speaker]))
/**
 * Quotes make the text match exactly, so a name that holds tags is met letter by letter. The inner
 * locator must come from the same page as the outer one, hence the page parameter.
 */
const item = (name: string, page = window) =>
  page.locator('.a3d-item', { has: page.locator(`.a3d-name >> text="${name}"`) })
const tick = (name: string) => window.locator('.a3d-spkRow', { has: item(name) }).locator('input')
const zone = (name: string, page = window) => page.locator('.a3d-zone', { has: item(name, page) })
const undo = () => window.locator('#a3d-undoBtn').click()
const settled = () => undoStepEnds(window)
const addZone = (page = window) => page.locator('#a3d-addZone').click()

/** Each test begins with the example project, over an audience that is mapped in no time. */
beforeEach(async () => {
  // Has to listen before the click asks for confirmation: without a listener the dialog would be
  // dismissed at once.
  window.once('dialog', dialog => dialog.accept())
  await window.evaluate(
    "document.getElementById('a3d-newProj').click(); Array3D.setAudience({ w: 6, z1: 9 })",
  )
  await settled()
})

test('a double click renames, a click and Enter select', async () => {
  await item('Sub kiri').locator('.a3d-name').dblclick()
  const field = window.locator('#a3d-venueNav input.a3d-name')
  expect(await field.inputValue()).toBe('Sub kiri')
  // While it is being renamed, the row holds a field instead of the text, so it is not found by
  // its name.
  expect(await item('Sub kiri').count()).toBe(0)
  // Typing replaces the whole name, and an edit made elsewhere meanwhile takes nothing away.
  await window.keyboard.type('  <b>Sub')
  await window.evaluate("Array3D.setSpeaker({ name: 'Sub kanan', muted: true })")
  await settled()
  await window.keyboard.type('</b> A ')
  await window.keyboard.press('Enter')
  // Blanks at both ends are dropped, and the tags show as plain text. The id is still 3: it is the
  // same speaker under another name.
  await item('<b>Sub</b> A').waitFor()
  expect((await speakers())['<b>Sub</b> A'].id).toBe(3)
  await undo()
  await item('Sub kiri').waitFor()

  // Escape drops what was typed, and a name of nothing but blanks is refused; either way the old
  // name comes back.
  for (const [typed, key] of [
    ['Lain', 'Escape'],
    ['   ', 'Enter'],
  ]) {
    await item('Depan').locator('.a3d-name').dblclick()
    await window.keyboard.type(typed)
    await window.keyboard.press(key)
    await item('Depan').waitFor()
  }
  await item('Depan').press('Tab')
  await window.keyboard.press('Enter')
  expect(await item('Tengah').getAttribute('aria-selected')).toBe('true')
  expect(await item('Tengah').textContent()).toContain('ditampilkan')
})

test('a speaker is dragged into a zone, folded or not, and out again', async () => {
  await addZone()
  await item('Array kiri').dragTo(zone('Zona 1'))
  await window.locator('[title="Tutup zona"]').click()
  await item('Array kanan').dragTo(zone('Zona 1'))
  expect(await item('Zona 1').textContent()).toContain('2 speaker')
  expect(await item('Array kanan').isVisible()).toBe(false)
  const { id } = (await project()).zones[0]
  expect(await speakers()).toMatchObject({ 'Array kiri': { zoneId: id }, 'Array kanan': { zoneId: id } })

  await window.locator('[title="Buka zona"]').click()
  await item('Array kiri').dragTo(window.getByText('Tanpa zona'))
  expect((await speakers())['Array kiri']).not.toHaveProperty('zoneId')
  expect(await window.locator('.a3d-zone-dropActive, .a3d-dragged').count()).toBe(0)
})

test("a muted zone is silent and leaves its speakers' own mutes alone", async () => {
  await addZone()
  for (const name of Object.keys(await speakers())) await item(name).dragTo(zone('Zona 1'))
  // Ends the step of the drags, so that the undo below takes back the mute alone.
  await settled()
  const level = () => window.evaluate<number | null>('Array3D.predictAt(0, 1.2, 20)')
  expect(await level()).toBeGreaterThan(90)
  await zone('Zona 1').locator('button.a3d-swatch').click()
  // Silence is a level of minus infinity, the logarithm of no sound pressure at all. The speakers'
  // own mute flags stay false, so nothing about them has to be restored when the zone plays again.
  expect(await level()).toBe(Number.NEGATIVE_INFINITY)
  expect((await project()).spk.some(({ mute }) => mute)).toBe(false)
  expect(await item('Zona 1').getAttribute('aria-selected')).toBe('true')
  await undo()
  expect(await level()).toBeGreaterThan(90)
})

test('ticked speakers are shifted and muted together, and an undo leaves them ticked', async () => {
  await window.evaluate(`
    Array3D.setSpeaker({ name: 'Sub kiri', gainDb: -3.25, delayMs: 4 })
    Array3D.setSpeaker({ name: 'Array kiri', delayMs: 1.5 })
    Array3D.addSubGroup(2)
    Array3D.setElementDelay({ name: 'Sub Array 1', elementIndex: 0, delayMs: 3 })
    Array3D.setElementDelay({ name: 'Sub Array 1', elementIndex: 1, delayMs: 7 })`)
  await settled()
  const gang = window.locator('.a3d-gang')
  await tick('Sub kiri').check()
  expect(await gang.count()).toBe(0)
  await tick('Array kiri').check()
  await tick('Sub Array 1').check()
  expect(await gang.textContent()).toContain('🔗 Gang: 3 speaker dipilih')

  const gain = window.locator('#a3d-gangGain')
  await gain.click()
  // A wheel turned over the focused number field must not change it, or scrolling past would shift
  // the gain.
  await window.mouse.wheel(0, 100)
  expect(await gain.inputValue()).toBe('0')
  await gain.fill('1.5')
  await window.locator('#a3d-gangDelay').fill('-2')
  await window.locator('#a3d-gangApply').click()
  // The second click finds nothing left to apply: −3.25 + 1.5 = −1.75 dB, where two shifts would
  // give −0.25. Of the −2 ms only −1.5 are taken, because Array kiri reaches 0 there; 4 becomes
  // 2.5, and the cabinets go from 3 and 7 to 1.5 and 5.5.
  await window.locator('#a3d-gangApply').click()
  expect(await speakers()).toMatchObject({
    // Nothing plays before 0 ms, so all stop where the first of them gets there.
    'Sub kiri': { gain: -1.75, delay: 2.5 },
    'Array kiri': { gain: 1.5, delay: 0 },
    'Sub Array 1': { gain: 1.5, delay: 0, elementDelayMs: [1.5, 5.5] },
  })
  await settled()
  await window.locator('#a3d-gangMuteOn').click()
  expect((await project()).spk.filter(({ mute }) => mute)).toHaveLength(3)
  await undo()
  expect((await speakers())['Sub kiri']).toMatchObject({ gain: -1.75, delay: 2.5, mute: false })
  expect(await gang.textContent()).toContain('🔗 Gang: 3 speaker dipilih')
})

test('a finger drags a speaker into a zone, scrolls, and selects with its next tap', async () => {
  const page = phone.window
  await addZone(page)
  await addZone(page)
  const { put, swipe } = await fingerOn(page)
  const middle = async (name: string) => {
    const { x, y, width, height } = (await item(name, page).boundingBox())!
    return { x: x + width / 2, y: y + height / 2 }
  }
  await item('Array kiri', page).scrollIntoViewIfNeeded()
  const chip = page.locator('.a3d-dragChip')

  const from = await middle('Array kiri')
  // A finger that moves off at once scrolls the list, so the speaker stays without a zone. Held
  // still until the chip shows, as below, it picks the speaker up.
  await swipe(from, 0, (await middle('Zona 2')).y - from.y)
  expect((await speakers(page))['Array kiri'].zoneId).toBeUndefined()

  await item('Array kiri', page).scrollIntoViewIfNeeded()
  await put('touchStart', await middle('Array kiri'))
  await chip.waitFor()
  await put('touchMove', await middle('Zona 2'))
  expect(await chip.textContent()).toBe('Array kiri')
  expect(await page.locator('.a3d-zone-dropActive').count()).toBe(1)
  await put('touchEnd')
  expect(await chip.count()).toBe(0)
  const { zones } = await project(page)
  expect((await speakers(page))['Array kiri'].zoneId).toBe(zones[1].id)

  // The drag must not swallow the next tap, which selects as usual.
  await item('Sub kiri', page).tap()
  expect(await item('Sub kiri', page).getAttribute('aria-selected')).toBe('true')
})

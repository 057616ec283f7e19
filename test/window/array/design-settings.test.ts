/*
 * Works through the design settings dialog as a user would: adding speakers and objects, starting
 * a new project, aiming arrays, taking over the simulated cabinet. The tests share a window, but
 * the hook before each one presses “new project”, so that they all begin with the same example.
 * Results are read from the raw project rather than the screen where possible, and dialogs are
 * collected in `messages` and answered by `agrees`. The last test closes the dialog to check the
 * map bar and the height of the board.
 */
import { afterAll, beforeEach, expect, test } from 'vitest'
import type { ArrayProject } from '../../../app/array/model/array-project'
import { openWindow, undoStepEnds } from '../open-window'

const { window, close } = await openWindow({ viewport: { width: 1440, height: 700 } })
afterAll(close)

const ask = <Answer>(expression: string): Promise<Answer> => window.evaluate(expression)
const project = () => ask<ArrayProject>('Array3D.getRawProject()')
const press = (id: string) => window.locator(`#${id}`).click()
const heading = () => window.locator('#a3d-insp h3').first().textContent()

const messages: string[] = []
let agrees = true
window.on('dialog', async dialog => {
  messages.push(dialog.message())
  await (agrees ? dialog.accept() : dialog.dismiss())
})

/** Each test begins with the example project and open design settings. */
beforeEach(async () => {
  // The dialog may still be open from the test before, and its opener is pressed only if it isn't.
  if (!(await window.locator('#a3d-toolbarModal').isVisible())) await press('a3d-toolbarOpen')
  // Set before the press, because a new project is asked for and a refusal would leave the old one
  // in place.
  agrees = true
  await press('a3d-newProj')
  // Lets the step of the new project end, so that a test's first edit doesn't become part of it.
  await undoStepEnds(window)
  // Comes last, since the question about the new project has just been added to the list.
  // `messages[0]` is then the test's own.
  messages.length = 0
})

test('speakers are added by model and by role, into the selected zone', async () => {
  await window.locator('#a3d-addModel').selectOption('pt12')
  await press('a3d-addSpk')
  await press('a3d-addSpk')
  // Clicked from within the page, which works even where another element lies over the button;
  // Playwright's own click would wait for it to be uncovered.
  await ask("document.getElementById('a3d-addZone').click()")
  await window.locator('#a3d-addRole').selectOption('main')
  await press('a3d-addArrayBtn')
  await window.locator('#a3d-addRole').selectOption('subarray')
  await press('a3d-addArrayBtn')
  const { spk, zones } = await project()
  // Behind the six speakers of the example. The match also checks the length: two boxes, one main
  // array and four subs make seven, and the empty objects only hold a place.
  expect(spk.slice(6)).toMatchObject([
    { name: 'Titik 12″ 90×40', x: 0, y: 2, z: 0 },
    { name: 'Titik 12″ 90×40' },
    { name: 'Main array 1', n: 8, zoneId: zones[0].id },
    // By now the main array is selected, no longer the zone.
    { name: 'Sub array 1 #1', x: -1.8 },
    ...[{}, {}, { name: 'Sub array 1 #4', x: 1.8 }],
  ])
  // Eight cabinets have seven joints between them.
  expect(spk[8].splays).toHaveLength(7)
  expect(spk[9].zoneId).toBeUndefined()
  expect(await window.locator('.a3d-spkRow [aria-selected=true]').textContent()).toContain('Sub array 1 #4')
})

test('microphones, walls and balconies appear selected', async () => {
  await press('a3d-addMic')
  expect(await heading()).toBe('Mikrofon')
  await press('a3d-addWall')
  expect(await heading()).toBe('Dinding / Objek')
  await press('a3d-addArea')
  expect(await heading()).toBe('Area penonton tambahan')
  const { mic, walls, areas } = await project()
  expect(mic[3]).toMatchObject({ name: 'Mikrofon 4', x: 0, y: 1.85, z: 21.5 })
  // The wall is as high as the room, 14 m, and `y` is its middle: 7.
  expect(walls).toMatchObject([{ name: 'Dinding 1', y: 7, z: 21.5, w: 4, h: 14, d: 0.3, ry: 0 }])
  expect(areas).toMatchObject([{ name: 'Balkon 1', w: 20.8, z0: 24, z1: 38, elev: 4, thickness: 0.6 }])
  await expect.poll(() => ask("localStorage['quorsel.array3d.project']")).toContain('Balkon 1')
})

test('a new project is asked for, and undone with everything that was there', async () => {
  await press('a3d-addMic')
  // Ticks a speaker, so that the new project also has a multiple selection to clear.
  await ask("document.querySelector('.a3d-spkRow input').click()")
  agrees = false
  await press('a3d-newProj')
  expect((await project()).mic).toHaveLength(4)
  agrees = true
  await press('a3d-newProj')
  expect((await project()).mic).toHaveLength(3)
  expect(await window.locator('.a3d-spkRow input:checked').count()).toBe(0)
  await ask('Array3D.undo()')
  expect((await project()).mic).toHaveLength(4)
  // One question was declined and one accepted; the undo asks nothing.
  expect(messages).toHaveLength(2)
})

test('all arrays are aimed anew as one edit; without any, a message says so', async () => {
  // Spoils the aim of the left array only. The right one is its mirror image and still aimed, so
  // it tells what the left has to get back to.
  await ask("Array3D.setSpeaker({ name: 'Array kiri', tiltDeg: 30, splaysDeg: Array(11).fill(0) })")
  const aimed = (await project()).spk[1]
  await press('a3d-autoSplayAllBtn')
  expect((await project()).spk[0]).toMatchObject({ tilt: aimed.tilt, splays: aimed.splays })
  await ask("Array3D.deleteSpeaker('Array kiri'); Array3D.deleteSpeaker('Array kanan')")
  await press('a3d-autoSplayAllBtn')
  expect(messages).toEqual(['Tidak ada speaker bertipe array di project ini.'])
})

test('the cabinet that is being designed becomes a model', async () => {
  await expect.poll(() => ask('Boolean(simData)'), { timeout: 20_000 }).toBe(true)
  await press('a3d-refreshQuorselBtn')
  const name = await window.locator('#a3d-addModel option[value=quorsel]').textContent()
  expect(name).toMatch(/^Quorsel \(project aktif/)
  // Either wording will do, for a cabinet taken over the first time or again.
  expect(messages[0]).toMatch(/^Preset kabinet (dimuat|diperbarui): /)
  expect(messages[0]).toContain(`: ${name} — sekarang ada di dropdown Model.`)
})

test('the map follows its bar, and the board follows the window', async () => {
  await window.locator('#a3d-toolbarModal .modal-close').click()
  const caption = () => window.locator('#a3d-legend').getAttribute('title')
  await window.locator('#a3d-band').selectOption('63')
  await window.locator('#a3d-weighting').selectOption('A')
  await expect.poll(caption, { timeout: 20_000 }).toContain('dBA SPL · 63 Hz')

  const board = window.locator('#a3d-board')
  const { y } = (await board.boundingBox())!
  // Gives the window `space` pixels from the top of the board downwards and returns the height
  // that the board then takes.
  const heightIn = async (space: number) => {
    await window.setViewportSize({ width: 1440, height: y + space })
    await window.waitForFunction(height => innerHeight === height, y + space)
    // `requestAnimationFrame` gets the promise's resolver as its callback, so this waits for the
    // next frame, by which time the resize has been handled.
    await ask('new Promise(requestAnimationFrame)')
    return board.evaluate(element => element.style.height)
  }
  // The board leaves 16 px free: 600 − 16 = 584 and 220 − 16 = 204. At 210 that would be 194, but
  // 204 is the least it takes.
  expect(await heightIn(600)).toBe('584px')
  expect(await heightIn(220)).toBe('204px')
  expect(await heightIn(210)).toBe('204px')
  // However low, the view scrolls rather than take the map away.
  expect((await window.locator('#a3d-vp').boundingBox())!.height).toBeGreaterThan(180)
})

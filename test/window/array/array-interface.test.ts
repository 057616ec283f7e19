/*
 * Calls the scripting interface `Array3D` in one shared window and checks what it answers, from
 * the untouched example project to a cabinet that has to outlast a reload. The order of the tests
 * matters: the first needs a project without edits, and the last counts the cabinet that the one
 * before has placed. Maps are computed in the background, so a test that reads a scale waits for
 * the busy text to become empty or polls the value itself.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { openWindow } from '../open-window'

const { window, close } = await openWindow()
afterAll(close)

const ask = <Answer>(expression: string): Promise<Answer> => window.evaluate(expression)
const busy = () => window.locator('#a3d-busy').textContent()
/** Waits until the maps show the newest edit. */
const mapsAreReady = () => expect.poll(busy, { timeout: 20_000 }).toBe('')

beforeAll(async () => {
  // The scale has no top above 0 dB until a first map is there.
  const isMapped = () => ask<boolean>('Array3D.getState().coverageScaleTopDb > 0')
  await vi.waitUntil(isMapped, { timeout: 30_000, interval: 100 })
})

test('every member of the interface answers before anything was edited', async () => {
  await mapsAreReady()
  expect(await ask('Array3D.canUndo()')).toBe(false)
  expect(await ask('Array3D.undo()')).toBe(false)
  expect(await ask('Array3D.getTraces()')).toEqual([])
  expect(await ask('Array3D.debugMeshHeatmap()')).toBeNull()
  const drawn = 'Array3D.debugSpeakerMeshes().filter(mesh => mesh.userDataKind === "spk").length'
  // Counts cabinets, not speakers: the project has six speakers, and the array on the left alone
  // is made of 12 cabinets.
  expect(await ask(drawn)).toBe(28)
  expect(await ask('[Array3D.isMultiSelTouchMode(), Array3D.debugCoarsePointer()]')).toEqual([false, false])
  expect(await ask('Array3D.getAudioSimSources().length')).toBe(28)
  expect(await ask('Array3D.getState()')).toMatchObject({
    room: { w: 32, l: 46, h: 14, stage: 8 },
    coverageScaleTopDb: 135,
    lastComputedBand: '1000',
    lastComputedMode: 'coh',
  })
})

test('a speaker that is added sounds, is stored and can be undone; a DSP profile sounds in the maps', async () => {
  // The assignment sets the select and passes the same value on. With an automatic scale, its top
  // tells whether the maps became louder or quieter.
  await ask("setArrayScaleMode(document.getElementById('a3d-scaleMode').value = 'auto')")
  await mapsAreReady()
  const before = await ask<number>('Array3D.getState().coverageScaleTopDb')
  const here = 'Array3D.predictAt(0, 1.2, 20)'
  const quiet = await ask<number>(here)
  const added = await ask("Array3D.addSpeaker({ model: 'la10', name: 'Delay', z: 15, gainDb: 20 })")
  // The call gives no cabinet count and no height, so 8 and 9 are filled in by the planner.
  expect(added).toMatchObject({ name: 'Delay', elementCount: 8, y: 9, z: 15 })
  expect(await ask(here)).toBeGreaterThan(quiet + 6)
  await mapsAreReady()
  expect(await ask('Array3D.getState().coverageScaleTopDb')).toBeGreaterThan(before)
  await expect.poll(() => ask("localStorage['quorsel.array3d.project']")).toContain('"name":"Delay"')

  expect(await ask('Array3D.undo()')).toBe(true)
  expect(await ask('Array3D.getRawProject().spk.length')).toBe(6)
  await mapsAreReady()
  expect(await ask('Array3D.getState().coverageScaleTopDb')).toBe(before)

  // The maps follow what Live Control sets, too. Their scale has steps of 3 dB.
  await ask(`{
    const project = Array3D.getRawProject()
    const quieter = project.spk.map(({ id }) => [id, { gainDb: -21 }])
    QuorselSystemSync.importArrayDesign(project, Object.fromEntries(quieter))
  }`)
  // 21 dB is seven whole steps, so the top moves by exactly that much with no rounding in between.
  await expect.poll(() => ask('Array3D.getState().coverageScaleTopDb')).toBe(before - 21)
  await ask('QuorselSystemSync.importArrayDesign({})')
})

// The rows run in order in one window, and the last keeps the band that the third has set. 90 Hz
// goes to 125 although 63 is fewer hertz away: as ratios, 125/90 = 1.39 is closer than 90/63 =
// 1.43. A given band wins over a frequency, and an unknown mode becomes `coh`.
test.each([
  ['{ freqHz: 90 }', { band: '125', mode: 'coh' }],
  ['{ freqHz: 1000, band: "bb", mode: "power" }', { band: 'bb', mode: 'pow' }],
  ['{ freqHz: -5, band: "31.5", mode: "x" }', { band: '30', mode: 'coh' }],
  ['{}', { band: '30', mode: 'coh' }],
])('setCoverage(%s)', async (options, expected) => {
  expect(await ask(`Array3D.setCoverage(${options})`)).toEqual(expected)
})

test('a simulated cabinet can be placed in the venue', async () => {
  // The model is made from the simulated cabinet, so the simulation has to have answered first.
  await expect.poll(() => ask('Boolean(simData)'), { timeout: 20_000 }).toBe(true)
  const cabinet = await ask<{ modelLabel: string }>(
    "Array3D.addSpeaker({ model: 'quorsel', elementCount: 2 })",
  )
  expect(cabinet.modelLabel).toMatch(/^Quorsel \(project aktif, \d+dB\)$/)
})

test('after a reload that cabinet is drawn at once; where it was not stored, when its simulation has answered', async () => {
  const drawn = () => ask<number>('Array3D.debugSpeakerMeshes().filter(mesh => mesh.userDataKind).length')
  const all = await drawn()
  // Keeps the promise's resolver, so that the test decides when the simulation may answer.
  let answer = () => {}
  const held = new Promise<void>(resolve => {
    answer = resolve
  })
  // Holds each simulation request back. What is drawn after the reload can then come only from
  // what was stored.
  await window.route('**/api/simulate', route => held.then(() => route.continue()))
  await window.reload()
  await expect.poll(drawn, { timeout: 30_000 }).toBe(all)
  // Takes the cabinet out of the stored project but leaves the speaker that uses it.
  await ask(`{
    const { cabinet, ...venue } = JSON.parse(localStorage['quorsel.array3d.project'])
    localStorage['quorsel.array3d.project'] = JSON.stringify(venue)
  }`)
  await window.reload()
  // The placed speaker has two cabinets, and just those two are absent until the held request goes
  // through.
  await expect.poll(drawn, { timeout: 30_000 }).toBe(all - 2)
  answer()
  await expect.poll(drawn, { timeout: 20_000 }).toBe(all)
})

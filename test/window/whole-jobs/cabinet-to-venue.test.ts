/*
 * Follows a cabinet from its design into the venue, its map and its sound, and then checks how
 * long the venue holds on to it. Both tests share one window: the second goes on with the cabinet
 * that the first has hung, so their order matters and it can't run alone. The fields of the
 * simulation view change the driver groups, their result feeds the venue's speaker model, and the
 * tests read the effect as predicted levels at fixed places.
 */
import { afterAll, expect, test } from 'vitest'
import { hasSettled, hasStarted, openWindow } from '../open-window'
import { userOf } from './user'

const { window, close } = await openWindow()
afterAll(close)
const { read, soon, sees, press, show, drag, groupCard } = userOf(window)

const MODEL = 'Array3D.getState().speakers[0].modelLabel'
const MAP_TOP = 'Array3D.getState().coverageScaleTopDb'
/**
 * The place is the same in each call, so a difference between two levels comes from the cabinet
 * and not from where one listens.
 */
const levelAt = (hertz: number) => read<number>(`Array3D.predictAtFreqs(-8, 1.2, 15, [${hertz}], false)`)

async function dragCrossover(from: number, to: number): Promise<void> {
  await window.check('#mwXoDragToggle')
  const chart = window.locator('#cMultiwaySPL')
  // The mouse works in places of the visible window, so the chart has to be scrolled into it
  // before its box is measured.
  await chart.scrollIntoViewIfNeeded()
  const { x, y, height } = (await chart.boundingBox())!
  // The chart gives a pixel counted from the edge of its canvas, so the canvas's own place is
  // added.
  const placeOf = async (hertz: number) => ({
    x: x + (await read<number>(`mwChart.scales.x.getPixelForValue(${hertz})`)),
    y: y + height / 2,
  })
  await drag(await placeOf(from), await placeOf(to))
}

test('a two-way cabinet with a horn is hung in the venue, followed by its map, and heard', async () => {
  await show('simulation')
  await window.check('#mwEnabled')
  await groupCard(1)
    .getByLabel(/^Driver/)
    .selectOption('bc_de250_est')
  await groupCard(1).getByLabel(/^Box/).selectOption('sealed')
  await groupCard(1).getByLabel('XO High').fill('')
  await groupCard(1).getByLabel('Horn/Waveguide').check()
  await soon('__mwResultStatus').toBe('current')
  await dragCrossover(500, 1400)
  // One drag moves both sides of the crossover. A precision of −2 allows 50 Hz either way, since a
  // pixel of the chart rarely falls on 1400 Hz exactly.
  await soon('[driverGroups[0].crossoverHigh, driverGroups[1].crossoverLow, __mwResultStatus]').toEqual([
    expect.closeTo(1400, -2),
    expect.closeTo(1400, -2),
    'current',
  ])

  await show('array')
  const ofCatalogue = await levelAt(8000)
  await window.locator('#a3d-insp').getByLabel('Model speaker').selectOption('quorsel')
  const most = await read<number>('multiwayData.metrics.balancedMaxSPL_dB')
  await soon(MODEL).toBe(`Quorsel (project aktif, ${most.toFixed(0)}dB)`)
  // The two differ by at least half a decibel, so the venue no longer uses the catalogue's
  // speaker.
  expect(await levelAt(8000)).not.toBeCloseTo(ofCatalogue, 0)

  // With this array alone, a tenth of the horn's power takes 10 dB from the treble and leaves the bass.
  await read('for (const { name } of Array3D.getState().speakers.slice(1)) Array3D.deleteSpeaker(name)')
  await window.selectOption('#a3d-band', '8000')
  await window.selectOption('#a3d-scaleMode', 'auto')
  // The legend names the new band and the busy sign empties before the scale is read. Otherwise
  // the top could be that of the map before.
  await expect.poll(() => window.getAttribute('#a3d-legend', 'title')).toContain('8 kHz')
  await sees('#a3d-busy').toBe('')
  const loudest = await read<number>(MAP_TOP)
  const [bass, treble] = [await levelAt(100), await levelAt(8000)]
  await show('simulation')
  const power = groupCard(1).getByLabel('Pe (W)')
  // A tenth of the power is 10 · log10(0.1) = −10 dB.
  await power.fill(String(Number(await power.inputValue()) / 10))
  await power.blur()
  await expect.poll(() => levelAt(8000)).toBeCloseTo(treble - 10, 0)
  expect(await levelAt(100)).toBeCloseTo(bass, 0)
  await show('array')
  // The map's scale moves in steps of 3 dB.
  await soon(MAP_TOP).toBeOneOf([loudest - 9, loudest - 12])

  await show('audio')
  await window.selectOption('#audioSimSource', 'array')
  // Notes each delay node as it is made, so this has to come before the noise starts. The closing
  // 0 gives `read` a plain value to bring back.
  await read(`{
    const { createDelay } = AudioContext.prototype
    globalThis.branches = []
    AudioContext.prototype.createDelay = function (...most) {
      branches.push(createDelay.apply(this, most))
      return branches.at(-1)
    }
  }; 0`)
  await press('Pink Noise')
  await sees('#toast').toContain('Playing pink noise')
  await soon('getAudioSimSpectrum()?.playing').toBe(true)
  const cabinets = await read<number[]>('Array3D.getAudioSimSources().map(({ delayMs }) => delayMs)')
  expect(cabinets).toHaveLength(12)
  // A delay node counts in seconds and the venue in milliseconds. The order counts too: the
  // branches have to follow the list of cabinets.
  await soon('branches.map(({ delayTime }) => 1000 * delayTime.value)').toEqual(
    cabinets.map(ms => expect.closeTo(ms)),
  )
  await press('⏹ Stop All')
})

test('the venue keeps that cabinet over a reload and a language, until another one is designed or opened', async () => {
  // One frequency lies below the crossover near 1400 Hz and one above it, so a change in either
  // group is noticed.
  const seats = () =>
    read<number[]>('[500, 8000].map(hertz => Array3D.predictAtFreqs(-14, 1.2, 6, [hertz], false))')
  const before = await seats()
  await window.reload()
  await hasStarted(window)
  await hasSettled(window)
  await read('toggleLanguage()')
  await expect.poll(() => window.textContent('#statusPill')).toContain('Ready')
  // Compared without tolerance: after the reload the same cabinet has to give the same numbers.
  expect(await seats()).toEqual(before)
  // Taking up the stored venue doesn't count as a change that could be undone.
  expect(await read('Array3D.canUndo()')).toBe(false)

  await show('simulation')
  await window.fill('#Fs', '55')
  // An undo step in the venue is the sign that the newly designed cabinet has arrived there, so
  // the levels are read after it.
  await soon('Array3D.canUndo()').toBe(true)
  const designed = await seats()
  expect(designed).not.toEqual(before)

  // The present project is opened as a file with one field changed. The braces keep `project` from
  // staying behind as a global of the page.
  await read(`{
    const project = serializeProjectState()
    project.fields.Fs = '70'
    applyLoadedProject(new File([JSON.stringify(project)], 'other.json'))
  }`)
  expect(await window.textContent('#toast')).toMatch(/other\.json — the cabinets in the venue changed too/)
  expect(await seats()).not.toEqual(designed)
  // Undo goes back from the newest change: first to the designed cabinet, then to the one from
  // before the reload.
  for (const former of [designed, before]) {
    await read('Array3D.undo()')
    expect(await seats()).toEqual(former)
  }
})

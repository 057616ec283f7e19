/*
 * Builds a divided cabinet with clicks, then checks that simulation, cut lists, DXF and PDF all
 * tell of the same wood, and that saving and opening bring it back. A second test opens a project
 * in an older form from disk. They share one window. Within the first test each step builds on the
 * one before, since the numbers of the elements follow from the order in which they are placed.
 */
import { readFile } from 'node:fs/promises'
import { extractText, getDocumentProxy } from 'unpdf'
import { afterAll, expect, test } from 'vitest'
import { showDesigner } from '../cabinet/designer-sheets'
import { hasStarted, openWindow } from '../open-window'
import { outlineSizes, watchLettering } from './exported-files'
import { userOf, WHOLE_JOB_MS, withoutFilePickers } from './user'

const { window, close } = await openWindow({ before: withoutFilePickers })
afterAll(close)
const { read, soon, press, show, drag, download, fileMenu, openProject } = userOf(window)

const chip = (id: number) => window.locator(`.el-chip[data-id="${id}"]`)
/** Name and size of each panel in a table. */
const panelsIn = async (table: string) =>
  (await window.locator(`${table} tbody tr`).allTextContents()).flatMap(row => {
    // Reads a row such as "3 Top RECT 350 × 400" as "Top 350 × 400". Either the shape or a count
    // of 1 may stand before the size, so one pattern serves both tables. Rows that don't fit are
    // dropped.
    const [, name, size] = /^\s*\d+\s*(.+?)\s*(?:RECT|1)\s+(\d+ × \d+)/.exec(row) ?? []
    return name ? `${name} ${size}` : []
  })
/**
 * Which element is selected is left out, so that a mere click makes no difference between two
 * designs.
 */
const everyFigure = () =>
  read(`[simData, CHAMBER_MODEL, DS.elements.map(({ selected, ...element }) => element),
    ...['aside:has(#cutListBody)', '#bomPreview', '#bomFull', '#bomCostSummary']
      .map(selector => document.querySelector(selector).textContent)]`)

test(
  'a divided cabinet is simulated as its chamber, cut from one set of panels, and opens as it was saved',
  async () => {
    const { at } = await showDesigner(window)
    async function placeShelf(nx: number): Promise<void> {
      await press('┃ V-Shelf')
      const { x, y } = await at('plan', nx, 0.5, 0.5)
      await window.mouse.click(x, y)
    }
    await window.selectOption('#driverPreset', 'bc_12ps76')
    await window.fill('#boxW', '560')
    await window.fill('#boxVolume', '100')
    await placeShelf(0.1)
    await chip(4).getByText('Structural').click()
    // A level brace would run through the divider; an upright one stays in its chamber.
    await soon('CHAMBER_MODEL.error').toBe('BRACE_CROSSES_DIVIDER')
    await chip(3).getByText('✕').click()
    await placeShelf(0.9)
    // Both elements go into the wide chamber on the far side of the divider, which is the one
    // simulated below.
    for (const id of [1, 2]) await chip(id).locator('select').selectOption('chamber-b')
    await window.locator('#chamberTypeList select').last().selectOption('ported')

    /** The typed litres by the chamber's share of the free width, less the brace's wood. */
    const litresBeside = (dividerMm: number, brace: number) =>
      (100 * (524 - dividerMm - 9)) / (524 - 18) - brace
    await soon('CHAMBER_MODEL.valid').toBe(true)
    const brace = await read<number>('CHAMBER_MODEL.chambers[1].displacement')
    // The click lands on a whole pixel, so the divider's true place is read back instead of taking
    // 0.1 for granted.
    const placed = await read<number>('DS.elements[2].nx')
    // The width of 560 mm less two walls of 18 mm leaves 524 mm inside.
    await soon('simData.metrics.boxVolume').toBeCloseTo(litresBeside(524 * placed, brace), 0)
    // A smaller box gives less at the tuning.
    const AT_TUNING = 'simData.spl[simData.frequencies.findIndex(hertz => hertz >= 42)]'
    const bass = await read<number>(AT_TUNING)
    await drag(await at('plan', placed, 0.5, 0.5), await at('plan', 110 / 524, 0.5, 0.5))
    // With the divider's middle at 110 mm, 524 − 110 − 9 = 405 mm of the 506 mm remain, so about
    // 80 of the 100 litres, less the brace.
    await soon('simData.metrics.boxVolume').toBeCloseTo(litresBeside(110, brace), 0)
    expect(await read(AT_TUNING)).toBeLessThan(bass)

    const shell = await panelsIn('#cutListBody')
    expect(shell).toHaveLength(6)
    const shellDxf = String(await download(() => press('⬇ Shell Cut-List DXF')))
    // The table writes the size with a × and the DXF file with the letter x.
    for (const panel of shell) expect(shellDxf).toContain(`${panel.replace('×', 'x')} mm`)
    const innerDxf = String(await download(() => press('⬇ Sekat Cut-List DXF')))
    // Number 3, the level brace, was removed and must not be cut.
    expect(innerDxf.match(/(V-Shelf|H-Brace) #\d/g)).toEqual(['V-Shelf #4', 'V-Shelf #5'])
    // The drag also missed the divider's middle in depth by a pixel or so.
    expect(outlineSizes(innerDxf)).toEqual([
      [364, 564],
      [364, 564],
    ])
    await show('drawings')
    await expect
      .poll(() => panelsIn('#bomFull'))
      .toEqual([...shell, 'Internal Divider 564 × 364', 'V-Shelf 564 × 364'])
    // Has to begin before the export, because lettering that is already on a canvas can't be read
    // back from its pixels.
    const textsInPictures = await watchLettering(window)
    const pdf = await download(() => press('Export PDF'))
    const [sheet, ...otherPictures] = await textsInPictures(pdf)
    expect(otherPictures).toHaveLength(6)
    expect(sheet.match(/V-Shelf x=\d+mm/g)).toEqual(['V-Shelf x=110mm', 'V-Shelf x=470mm'])
    // Lines that hold nothing but a measure are the outer sizes: width, height and depth.
    expect(sheet.match(/^\d+ mm$/gm)).toEqual(['560 mm', '600 mm', '400 mm'])
    const { text } = await extractText(await getDocumentProxy(new Uint8Array(pdf), { verbosity: 0 }), {
      mergePages: true,
    })
    expect(text).toContain('W560 × H600 × D400 mm')
    expect(text).toContain(`F3: ${await read('simData.metrics.f3')}Hz`)

    const figures = await everyFigure()
    const saved = await download(() => fileMenu('file_save'))
    await window.reload()
    await hasStarted(window)
    await show('drawings')
    // The panel of another cabinet shows that the design has really gone, so the figures after
    // opening can't be leftovers.
    await expect.poll(() => panelsIn('#bomFull')).toContain('Top 350 × 400')
    await openProject(saved)
    await expect.poll(everyFigure).toEqual(figures)
  },
  WHOLE_JOB_MS,
)

test('a project from before the interior designer opens with its design and its figures', async () => {
  const file = await readFile(new URL('former-project.json', import.meta.url))
  await openProject(file)
  // What the version that saved it showed.
  await soon('simData.metrics').toMatchObject({ boxVolume: 60, f3: 111.4, f10: 39.3, maxSPL: 123.8 })
  await show('designer')
  // These two parts may be written differently today. All the rest of the old file has to come
  // back with the same values, while new fields may join it.
  const { meta, designerElements, ...design } = JSON.parse(String(file))
  expect(JSON.parse(String(await download(() => fileMenu('file_save'))))).toMatchObject(design)
})

/*
 * Drives a cabinet designer's multi-way mode in one real browser window that all the tests share.
 * A test acts through the cards, views and mouse or evaluates strings against the page's own
 * globals, waits for the simulation to settle, then reads state and texts back the same way. The
 * project saved before the first test is the common baseline: it is reopened and the mode switched
 * on ahead of each test, so the tests start alike. Replies of the server can be held back to put
 * them in a chosen order. Globals that a test plants on the page outlive the reopening, so spies
 * have to be deleted by the test that set them.
 */
import type { Route } from 'playwright-core'
import { afterAll, beforeEach, expect, test } from 'vitest'
import { sheetOf, toCanvas } from '../../../app/symbols/sheet/mapping'
import type { BoxDims } from '../../../contract/box-dims'
import type { Place } from '../../../core/geometry/interior/element-place'
import { fingerOn } from '../finger'
import { openWindow } from '../open-window'

const { window, forgive, close } = await openWindow({ hasTouch: true })
afterAll(close)

const SIMULATE = '**/api/simulate-multiway'
/**
 * The string runs in the page, not here, so names such as `driverGroups` are the page's. `T` is
 * only asserted; nothing checks what comes back. A promise as the last value is awaited.
 */
const read = <T>(expression: string) => window.evaluate<T>(expression)
const until = (expression: string) => expect.poll(() => read(expression), { timeout: 20_000 })
const text = (id: string) => window.locator(`#${id}`).textContent()
const card = (index: number) => window.locator('.mw-group-card').nth(index)
/**
 * A `current` status alone does not pass: both timer variables must be empty too, so that the
 * assertions after it don't race with work that is still scheduled.
 */
const isCurrent = () => until('__mwResultStatus === "current" && !_mwSimTimer && !simTimer').toBe(true)
/**
 * `file` is already JSON text. Stringifying it once more turns it into a string literal, with its
 * quotes escaped, that can stand inside the expression.
 */
const open = (file: string) => read(`applyLoadedProject(new Blob([${JSON.stringify(file)}]))`)
const save = () => read<string>('JSON.stringify(serializeProjectState())')
const showView = (name: string) => read(`switchView('${name}')`)
/** The combined chart fills this home, and no rail is still sliding beside it. */
const fits = (home: string) =>
  until(`!document.getAnimations().some(animation => animation instanceof CSSTransition) &&
    !!cMultiwaySPL.closest('#${home}') && Math.abs(mwChart.width - cMultiwaySPL.parentElement.clientWidth) < 2`).toBe(
    true,
  )

/** Holds the replies to `url` back until each is let through. */
async function holdBack(url: string) {
  // The handler neither continues nor fulfils a route, so the request hangs until a test calls
  // `held[n].continue()`. The index is the order in which the requests arrived.
  const held: Route[] = []
  await window.route(url, route => void held.push(route))
  // `count` is the exact total since holding began, not the number of new requests. One request
  // too many makes the poll time out as well.
  return { held, asked: (count: number) => expect.poll(() => held.length, { timeout: 20_000 }).toBe(count) }
}

await window.waitForFunction(() => Reflect.get(globalThis, 'DS').elements.length === 3)
/**
 * Taken once, after the three starting elements exist and before any test has changed something.
 */
const singleDriver = await save()

// Routes go first, or a handler left by the previous test would hold the request that this set-up
// waits for. The project must be opened before the box is checked, because the groups begin from
// what the form holds at that moment.
beforeEach(async () => {
  await window.unrouteAll()
  await open(singleDriver)
  await showView('simulation')
  await window.locator('#mwEnabled').check()
  await isCurrent()
  await fits('mwCombinedCard')
})

test('the mode starts with two groups, and everyone shows their result', async () => {
  // The upper corner of one group is the lower corner of the next, here 500 Hz. `null` means that
  // the group has no corner on that side.
  expect(await read('driverGroups.map(g => [g.label, g.crossoverLow, g.crossoverHigh])')).toEqual([
    ['LF', null, 500],
    ['MF', 500, 5000],
  ])
  expect(await read('driverGroups.map(({ id }) => id)')).toEqual(['grp-1', 'grp-2'])
  // Also by an id that `map` would pass along.
  expect(await read("['HF'].map(newDriverGroup)[0].id")).toBe('grp-3')
  expect(await window.locator('#acc-driver').isVisible()).toBe(false)
  expect(await text('mwLeftSummaryBody')).toContain('Fs 40Hz · 60L · 42Hz')
  // Both groups ask for 60 L and 0.2 L of port, hence 120.0 and 0.4. The walls are 18 mm, so the
  // room inside is 314 × 564 × 364 mm, which is 64.46 L and is shown as 64.5.
  expect(await text('mwVolumeFit')).toMatch(
    /\(120\.0L \+ port 0\.4L\) LEBIH BESAR.*\(64\.5L, dari 350×600×400mm/,
  )
  expect(await text('mlType')).toBe('Multi-Way (2 bands)')
  for (const place of ['dspRec', 'dspGroups']) expect(await text(place)).toContain('MF: Amp 300W')
  expect(await text('bomPreview')).not.toContain('H-Brace')
  // The single cabinet's brace is not taken over into the mode, so the parts list has none and the
  // toast has to say so.
  expect(await text('toast')).toMatch(/^⚠ Brace dari mode single-driver tidak ikut/)
  expect(await text('panelResTable')).toContain('MF')
  // Only the level chart has a combined curve; the impedance chart holds one curve for each group.
  expect(await read('[mwChart, charts.imp].map(chart => chart.data.datasets.map(set => set.label))')).toEqual(
    [
      ['Combined', 'LF', 'MF'],
      ['LF', 'MF'],
    ],
  )
  // The axis spans 70 dB and ends on a multiple of 5, with at least 5 dB but less than 10 above
  // the peak. A peak of 98.2 would give a top of 105 and a bottom of 35.
  const { peak, min, max } = await read<Record<string, number>>(
    '({ peak: Math.max(...multiwayData.combinedSPL), min: mwChart.scales.y.min, max: mwChart.scales.y.max })',
  )
  expect([max - min, max % 5, max - peak >= 5 && max - peak < 10]).toEqual([70, 0, true])

  // A tweeter's card still says 60 L, which it doesn't take.
  await card(1).getByLabel('Driver').selectOption('bc_de250_est')
  // Only the first group's 60 L and its single port are left in the sum, although the second
  // card's volume was not edited.
  expect(await text('mwVolumeFit')).toContain('(60.0L + port 0.2L) muat')
})

test('litres of the shell that nobody typed are told, where somebody can type them and a woofer hears them', async () => {
  await read('removeDriverGroup(1)')
  // Depth 700 leaves 664 mm inside: 314 × 564 × 664 mm is 117.6 L. Less 60 L and 0.2 L of port,
  // 57.4 L remain.
  await window.locator('#boxD').fill('700')
  await until('mwVolumeFit.textContent').toContain('(117.6L net internal). Sisa 57.4L: ')
  // The text is rebuilt and read within one evaluation, so no simulation has to finish in between.
  const fitAfter = (edit: string) =>
    read<string>(`${edit}; syncDesignerForMultiWay(); mwVolumeFit.textContent`)
  // The pattern is anchored at both ends: the sentence must stop after the net volume, with no
  // remainder behind it.
  const silent = expect.stringMatching(/^✓ .* net internal\)\.$/)
  // The four edits run in this order on the same group, and each first takes back the one before:
  // the volume returns to 60 before the duct comes, the chain goes before the divider comes, and
  // the divider goes before Fs rises. In this way each case is silent for its own reason.
  expect([
    await fitAfter("updateDriverGroupField(0, 'volume', '94', true)"),
    await fitAfter(
      "updateDriverGroupField(0, 'volume', '60', true); driverGroups[0].internal = { segments: [newGroupSegment('duct')] }",
    ),
    await fitAfter(
      "driverGroups[0].internal = null; DS.elements.push(createElement('v_shelf', 0.5, 0.5, 0.5, { role: 'acoustic_divider' }))",
    ),
    await fitAfter(
      "DS.elements = DS.elements.filter(element => element.type !== 'v_shelf'); updateDriverGroupField(0, 'driver.Fs', '800', true)",
    ),
  ]).toEqual(Array(4).fill(silent))
  // With Fs back at 40 the remainder returns, which shows that the last silence came from the
  // frequency and not from something left over.
  expect(await fitAfter("updateDriverGroupField(0, 'driver.Fs', '40', true)")).toContain('Sisa')
})

test("until something is entered in the cards, each visit begins with the form's woofer", async () => {
  const mode = window.locator('#mwEnabled')
  // Leaves the mode, fills in the single-driver form, enters again and returns the first group,
  // with `Sd` lifted out of its driver so that one flat object can be matched.
  const revisit = async (fields: object) => {
    await mode.uncheck()
    // Setting `value` from script fires no event, so the preset has to be loaded by hand. Entries
    // run in the order they are written: `driverPreset` comes first, and the values after it are
    // not overwritten by the preset.
    await read(`Object.entries(${JSON.stringify(fields)}).forEach(([id, value]) => {
      document.getElementById(id).value = value
      if (id === 'driverPreset') loadPreset()
    })`)
    await mode.check()
    return read<Record<string, unknown>>('({ ...driverGroups[0], Sd: driverGroups[0].driver.Sd })')
  }
  const startBox = { boxType: 'ported', volume: 60, tuningFreq: 42 }
  const typed = { boxVolume: 115, tuningFreq: 38, portDiam: 12, portCount: 2 }
  // The form's slot width of 32 arrives in the group as 320 mm. The count of 2 was typed in the
  // row before.
  const slot = { portShape: 'slot', slotPortWMm: 320, slotPortHMm: 120, portCount: 2 }
  const woofer = { driverModelName: 'bc_15sw115', Sd: 855 }
  // The rows build on each other, because the form is not reset between them. The volume of 115
  // typed in the first row returns in the sealed one, whereas a bandpass form gives the starting
  // box of 60 L at 42 Hz. With `sb_tw29r` chosen, the group starts with an `Sd` of 530 and that
  // same box, although the form still says sealed.
  for (const [fields, group] of [
    [
      { driverPreset: 'bc_15sw115', ...typed },
      { ...woofer, volume: 115, tuningFreq: 38, portDiamCm: 12 },
    ],
    [
      { slotPortW: 32, basketIn: 15.5 },
      { ...slot, basketIn: 15.5 },
    ],
    [{ boxType: 'bandpass' }, { ...woofer, ...startBox }],
    [{ boxType: 'sealed' }, { ...woofer, boxType: 'sealed', volume: 115 }],
    [{ driverPreset: 'sb_tw29r' }, { Sd: 530, ...startBox }],
    [{ driverPreset: 'bc_12ps76' }, { driverModelName: 'bc_12ps76' }],
  ]) {
    // The second argument names the row in a failure, as all rows share this one assertion.
    expect(await revisit(fields), JSON.stringify(fields)).toMatchObject(group)
  }

  // Opened on another day, they are still as the mode began.
  const untouched = await save()
  await revisit({ driverPreset: 'bc_15sw115' })
  await mode.uncheck()
  // Groups that nobody edited are not written to the file once the mode is off, so the next visit
  // can start from the form again.
  expect(JSON.parse(await save()).multiWay.groups).toEqual([])
  // This file was saved with the mode on and does contain groups. They still have to give way to
  // the form, so being untouched must survive the file.
  await open(untouched)
  expect(await revisit({ driverPreset: 'bc_15sw115' })).toMatchObject(woofer)

  // One edit in either card is enough to keep both groups. Tab makes the field commit its value;
  // after that, choosing another woofer in the form changes nothing here.
  await card(1).getByLabel('Qty').fill('2')
  await window.keyboard.press('Tab')
  expect(await revisit({ driverPreset: 'bc_12ps76' })).toMatchObject(woofer)
  await mode.uncheck()
  expect(JSON.parse(await save()).multiWay.groups).toHaveLength(2)
})

test('a card writes into its group without losing the focus, and shows what its choices bring', async () => {
  // The tags must come back as plain characters. If the label were inserted as markup,
  // `textContent` would lose them.
  await card(0).getByLabel('Label', { exact: true }).fill('<i>Sub</i>')
  await card(0).getByLabel('XO High(Hz)').fill('')
  await window.keyboard.press('Tab')
  // Tab moves from the corner's field to the filter beside it. If committing the value rebuilt the
  // card, the focused field would be gone from the document.
  expect(
    await card(0)
      .getByLabel('Filter')
      .evaluate(field => field === document.activeElement),
  ).toBe(true)
  expect(await read('[driverGroups[0].label, driverGroups[0].crossoverHigh]')).toEqual(['<i>Sub</i>', null])
  expect(await text('mwLeftSummaryBody')).toContain('<i>Sub</i>')

  // A basket size belongs to the driver it was typed for, so choosing a preset has to empty it.
  await card(1).getByLabel('Basket(in)').fill('8')
  await window.keyboard.press('Tab')
  await card(1).getByLabel('Driver').selectOption('bc_12ps76')
  expect(await card(1).getByLabel('Basket(in)').inputValue()).toBe('')
  expect(await card(1).getByLabel('Fs (Hz)').inputValue()).toBe(await read('String(PRESETS.bc_12ps76.Fs)'))
  // Plain objects inherit `constructor`, so a lookup that did not exclude inherited names would
  // find something here instead of refusing.
  await expect(read("loadGroupDriverPreset(1, 'constructor')")).rejects.toThrow('Preset tidak dikenal')
  await card(1).getByLabel('Horn/Waveguide').check()
  await card(1).getByLabel('Internal Network').check()
  // With a chain in the group, the box's tuning can't be edited and the port count is no longer
  // offered.
  expect(await card(1).getByLabel('Fb(Hz)').isDisabled()).toBe(true)
  expect(await card(1).getByLabel('Jumlah').count()).toBe(0)
  // An emptied angle becomes 0, where an emptied crossover became `null`. Changing Re by hand also
  // cuts the link to the preset, so the model name is dropped.
  await card(1).getByLabel('Turn(°)').fill('')
  await card(1).getByLabel('Re (Ω)').fill('6')
  await window.keyboard.press('Tab')
  expect(
    await read('[driverGroups[1].driverModelName, driverGroups[1].internal.segments[0].turnAngle]'),
  ).toEqual([null, 0])
  await isCurrent()
  expect(await text('mwHornBom')).toContain('300×150 mm')
  expect(await window.locator('#mwPolarCard').isVisible()).toBe(true)

  // The wait for the download is started before the click, since an event that fires earlier would
  // be missed.
  const [file] = await Promise.all([window.waitForEvent('download'), card(1).getByText('⬇ DXF').click()])
  expect(file.suggestedFilename()).toBe('quorsel_MF_panels.dxf')
})

test('what was entered for a horn and a chain waits unticked, counts nowhere, and comes back', async () => {
  const switches = ['Horn/Waveguide', 'Internal Network']
  const tick = async (on: boolean) => {
    for (const name of switches) await card(1).getByLabel(name).setChecked(on)
  }
  // Compared as text, so a single key left behind by ticking and unticking, even one holding
  // `null`, would show.
  const plain = await read('JSON.stringify(driverGroups)')
  await tick(true)
  await tick(false)
  expect(await read('JSON.stringify(driverGroups)')).toBe(plain)

  await tick(true)
  await card(1).getByText('+ Chamber').click()
  await card(1).getByLabel('L(mm)').fill('777')
  await card(1).getByLabel('Mouth W(mm)').fill('420')
  await window.keyboard.press('Tab')
  const parts = '[driverGroups[1].horn, driverGroups[1].internal]'
  const entered = await read(parts)
  await tick(false)
  // The payload has `null` for the horn and falls back to a ported box, while the groups
  // themselves go on holding what was entered.
  expect(await read('groupToApiPayload(driverGroups[1])')).toMatchObject({
    horn: null,
    box: { type: 'ported' },
  })
  expect(await read('groupToApiPayload(driverGroups[1]).box.internal')).toBeUndefined()
  expect(await read('DS.elements.filter(e => /duct|horn/.test(e.type)).length')).toBe(0)
  await isCurrent()
  expect(await text('mwHornBom')).toBe('')

  // Saved while both switches are off, so the file has to carry the waiting parts too, not just
  // the active ones.
  expect(await open(await save())).toBe(true)
  await tick(true)
  expect(await read(parts)).toEqual(entered)
})

test("each row holds its own group's figures, also of two groups with one name", async () => {
  // Both groups are now called LF. Figures looked up by label would show one group's values twice.
  // The last argument is false for the label alone, which has to stay text.
  await read(`[
    ['label', 'LF'], ['driver.Fs', '55'], ['volume', '30'], ['tuningFreq', '60'],
  ].forEach(([field, value]) => updateDriverGroupField(1, field, value, field !== 'label'))`)
  // Different mouth widths make the two otherwise similar horn rows distinguishable.
  for (const [place, mouth] of [300, 420].entries()) {
    await card(place).getByLabel('Horn/Waveguide').check()
    await read(`updateHornField(${place}, 'mouthWidth', '${mouth}', true)`)
  }
  await isCurrent()
  expect(await window.locator('#mwLeftSummaryBody dd').allInnerTexts()).toEqual([
    'Fs 40Hz · 60L · 42Hz',
    'Fs 55Hz · 30L · 60Hz',
  ])
  expect(await window.locator('#mwHornBom [data-head=Mulut]').allInnerTexts()).toEqual([
    expect.stringContaining('300×'),
    expect.stringContaining('420×'),
  ])
})

test('the shell renews weight and cut lists, and only the newest list is shown', async () => {
  // The first cut list must be on show before replies are held back, so that exactly the two
  // requests made below are counted. Its 314 mm is the width of 350 less two walls of 18, and a
  // width of 500 gives 464.
  await read('toggleGroupNetwork(0, true)')
  await expect.poll(() => text('mwPanelTable0')).toContain('314 mm')
  // 1.8 L in the duct, and 60 L with a port in the other group.
  expect(await text('mwVolumeFit')).toContain('(61.8L + port 0.2L) muat')
  const weight = await text('mlWeight')
  const { held, asked } = await holdBack('**/api/cad/network-panels')
  // `void` keeps the evaluation from waiting for the promise, whose reply is held back; without it
  // this line would never return. The promise is kept on the page to be awaited later.
  await read('void (globalThis.older = refreshGroupNetworkPanels(0))')
  await window.locator('#boxW').fill('500')
  await asked(2)
  // The newer request is answered first, so the older reply arrives when a better list is already
  // on show.
  await held[1].continue()
  await expect.poll(() => text('mwPanelTable0')).toContain('464 mm')
  await held[0].continue()
  // Waits until the older refresh has dealt with its reply. Checking straight after `continue`
  // could pass simply because nothing had arrived yet.
  await read('older')
  expect(await text('mwPanelTable0')).toContain('464 mm')
  expect(await text('mlWeight')).not.toBe(weight)
})

test('the section and the bracing row follow the shell, although no single driver is simulated', async () => {
  const section = () => read<string>('internalCanvas.toDataURL()')
  await isCurrent()
  // The timer ends after the view's own refresh, whose timer is older.
  await read("switchView('internal'); new Promise(done => setTimeout(done, 80))")
  // The image itself serves as the record, so any change to the section's pixels counts.
  const before = await section()
  await window.locator('#bracingType').selectOption('double')
  await window.locator('#boxD').fill('450')
  await isCurrent()
  expect(await text('mlBrace')).toBe('Double H-Brace')
  // A new multi-way project gets the single driver's result while that of its groups is due.
  await read('markMultiwayResultsStale(); updateMetricsPanel()')
  expect(await text('mlBrace')).toBe('Double H-Brace')
  // Compared outside `expect`, so a failure prints a boolean instead of two whole images.
  expect((await section()) === before).toBe(false)
  await window.locator('#bracingType').selectOption('single')
  await window.locator('#boxD').fill('400')
  await showView('simulation')
  await isCurrent()
})

test('a reply counts only for the groups and the project that it was asked for', async () => {
  const { held, asked } = await holdBack(SIMULATE)
  // The first request leaves before the volume changes. The three edits that follow in the same
  // evaluation are gathered into a single request, which is why two are expected and the second
  // carries 50.
  await read(`globalThis.overtaken = simulateMultiway()
    for (const litres of [30, 40, 50]) updateDriverGroupField(0, 'volume', litres, true)`)
  await asked(2)
  expect(held[1].request().postDataJSON().groups[0].box.volume).toBe(50)
  await held[0].continue()
  // An overtaken call resolves to `null` rather than failing, and the display goes on waiting for
  // the newer result.
  expect(await read('overtaken')).toBeNull()
  expect(await text('mF3')).toContain('⏳')
  expect(await window.locator('#mwStaleNote').isVisible()).toBe(true)

  // Two requests for the same groups: the later is answered first, and both count.
  await read('void (globalThis.twin = simulateMultiway())')
  // Nothing was edited since the second request, so the third asks for the same groups.
  await asked(3)
  await held[2].continue()
  // A handle keeps the page's own object. A serialised copy could never be identical to
  // `multiwayData`, and the check below would pass at once.
  const accepted = await window.evaluateHandle('twin')
  await held[1].continue()
  // The result is replaced by another object once the slower reply arrives, so that reply was
  // accepted too and not dropped for being older.
  await expect
    .poll(() => accepted.evaluate(twin => twin !== Reflect.get(globalThis, 'multiwayData')))
    .toBe(true)
  expect([await text('mwStatus'), await read('__mwResultStatus')]).toEqual(['', 'current'])

  // The counter is put to 0 so that the request starts from there. If the reset merely went back
  // to 0, this request would still match and its reply would bring the old project's result back.
  await read('__mwGeneration = 0; globalThis.former = simulateMultiway(); resetMultiwaySimState()')
  await asked(4)
  await held[3].continue()
  expect(await read('former')).toBeNull()
  expect(await read('[multiwayData, mwChart, mwSummary.textContent]')).toEqual([null, null, ''])
})

test('a crossover line is dragged across a new result, and its chart has three homes', async () => {
  // Playwright calls a function that an expression evaluates to. `void` hides the spy from it, or
  // the list would begin with a stray entry.
  await read(
    'globalThis.pushed = []; void (globalThis.__liveControlSyncGroupCrossover = i => pushed.push(i))',
  )
  await window.locator('#mwXoDragToggle').check()
  const canvas = window.locator('#cMultiwaySPL')
  // The chart gives the position within its canvas, and the canvas's box adds where that lies in
  // the window. The scale is asked anew on each move, because a new result may have altered the
  // chart.
  const moveTo = async (hertz: number) => {
    const { x, y, height } = (await canvas.boundingBox())!
    await window.mouse.move(
      x + (await read<number>(`mwChart.scales.x.getPixelForValue(${hertz})`)),
      y + height / 2,
    )
  }
  // Mouse positions count from the visible window's corner, so the canvas has to be in view before
  // its box is measured.
  await canvas.scrollIntoViewIfNeeded()
  await moveTo(500)
  await window.mouse.down()
  // Moving from 500 to 505 Hz is so short that it counts as a click and leaves the corner where it
  // was.
  await moveTo(505)
  await window.mouse.up()
  expect(await read('driverGroups[0].crossoverHigh')).toBe(500)
  await window.mouse.down()
  await moveTo(300)
  // The button is still down while the new result is drawn. The second half of the drag must go on
  // with the redrawn chart.
  await isCurrent()
  await moveTo(800)
  await window.mouse.up()
  const corner = await read<number>('driverGroups[0].crossoverHigh')
  // The pointer moves in pixels, so the corner only comes close to 800 Hz. The neighbour's lower
  // corner must equal it exactly, as both describe one line.
  expect(Math.abs(corner - 800)).toBeLessThan(12)
  expect(await card(1).getByLabel('XO Low(Hz)').inputValue()).toBe(String(corner))
  // By the drag alone, not by the click before it.
  expect(await read('delete globalThis.__liveControlSyncGroupCrossover; pushed')).toEqual([0, 1])

  await window.locator('#mwXoDragToggle').uncheck()
  await window.locator('#mwCombinedCard').getByText('Pop out').click()
  await fits('floatChartBody')
  await read('closeFloatChart()')
  await showView('reverse')
  await fits('revMwChartHost')
  // The corner is edited in the other view's list, then looked up in the card to show that both
  // edit the same group.
  await window.locator('#revCrossoverList').getByLabel('XO High').first().fill('650')
  await window.keyboard.press('Tab')
  await isCurrent()
  await fits('revMwChartHost')
  await showView('simulation')
  await fits('mwCombinedCard')
  expect(await card(0).getByLabel('XO High(Hz)').inputValue()).toBe('650')
  expect(await window.locator('#mwXoDragToggle').isChecked()).toBe(false)
})

test('a finger drags a crossover line, but one that scrolls the view leaves it and the device alone', async () => {
  await read(`globalThis.pushed = []; globalThis.__liveControlSyncGroupCrossover = i => pushed.push(i)
    __mwDragXoEnabled = true`)
  const { swipe } = await fingerOn(window)
  // Starts on the first group's upper corner at half the chart's height and returns the second
  // group's lower corner, which has to follow it, with all that was pushed so far.
  async function swipeLine(right: number, down: number) {
    await read("cMultiwaySPL.scrollIntoView({ block: 'center' })")
    const { x, y, height } = (await window.locator('#cMultiwaySPL').boundingBox())!
    // Looked up anew for each swipe, because the one before may have moved the line.
    const line = x + (await read<number>('mwChart.scales.x.getPixelForValue(driverGroups[0].crossoverHigh)'))
    await swipe({ x: line, y: y + height / 2 }, right, down)
    await until('__mwXoDragState').toBeNull()
    await isCurrent()
    return read<[number, number[]]>('[driverGroups[1].crossoverLow, pushed]')
  }
  const [corner, pushed] = await swipeLine(60, 0)
  expect([corner > 800, pushed]).toEqual([true, [0, 1]])
  // Going 90 px up and only 24 across is taken as scrolling. The list still has its two entries
  // from the first swipe, so nothing more was pushed.
  expect(await swipeLine(24, -90)).toEqual([corner, [0, 1]])
  await read('delete globalThis.__liveControlSyncGroupCrossover')
})

test('the Reverse view follows a project that is opened while it is shown', async () => {
  const multiWay = await save()
  await showView('reverse')
  await window.locator('#revMwChartHost canvas').waitFor()
  await open(singleDriver)
  expect(await window.locator('#revCanvas').isVisible()).toBe(true)
  expect(await window.locator('#revCrossoverList input').count()).toBe(0)
  await open(multiWay)
  expect(await window.locator('#revMwChartHost canvas').isVisible()).toBe(true)
  // Two groups with a lower and an upper corner each make four fields.
  expect(await window.locator('#revCrossoverList input').count()).toBe(4)
})

test('every kind of marker follows the mouse and moves its group', async () => {
  // Provides each kind that is looked for below: two units in the second group, which keeps its
  // port, and a horn and a duct in the first.
  await read(
    `updateDriverGroupField(1, 'quantity', 2, true); toggleGroupHorn(0, true); toggleGroupNetwork(0, true)`,
  )
  await showView('designer')
  // A canvas that has no size yet would put the pointer in the wrong place.
  await until('designFrontCanvas.width > 100').toBe(true)
  // The key is the page-side test that finds the element; the value is the group's field that
  // dragging it must change.
  const markers = {
    "e.type === 'group_driver' && e.groupIndex === 0": 'driverGroups[0].verticalOffset',
    'e.unitIndex === 1': 'driverGroups[1].array.units[1].verticalOffset',
    "e.type === 'group_port'": 'driverGroups[1].portVerticalOffset',
    "e.type === 'group_duct'": 'driverGroups[0].ductVerticalOffset',
    "e.type === 'group_horn'": 'driverGroups[0].hornVerticalOffset',
  }
  const sheet = window.locator('#designFrontCanvas')
  await sheet.scrollIntoViewIfNeeded()
  // Turns a place in the box, given as fractions, into a point on the screen. The app's own
  // mapping yields canvas pixels, which are then scaled to the size shown: with a canvas 800 wide
  // shown at 400, x = 200 lies 100 from its left edge.
  const onScreen = async (place: string): Promise<[number, number]> => {
    const shown = (await sheet.boundingBox())!
    const [width, height, box, { nx, ny }] = await read<[number, number, BoxDims, Place]>(
      `[designFrontCanvas.width, designFrontCanvas.height, boxDims(), ${place}]`,
    )
    const { x, y } = toCanvas(sheetOf('front', width, height, box), { nx, ny, nz: 0 })
    return [shown.x + (x * shown.width) / width, shown.y + (y * shown.height) / height]
  }
  for (const [i, [which, offset]] of Object.entries(markers).entries()) {
    // Each marker gets a height of its own, from 0.15 for the first to 0.75 for the fifth.
    const ny = 0.15 + 0.15 * i
    // Isolated, because they lie on top of each other.
    await read(`globalThis.marker = DS.elements.find(e => ${which}); DS.isolateIds = new Set([marker.id])`)
    await window.mouse.move(...(await onScreen('marker')))
    await window.mouse.down()
    await window.mouse.move(...(await onScreen(`{ nx: 0.3, ny: ${ny} }`)), { steps: 3 })
    await window.mouse.up()
    expect(await read(offset), which).not.toBe(0)
    // The very same object must still be in the list, so a drag moves the element and does not put
    // a new one in its place. The positions may differ by less than 0.05.
    expect(await read('[DS.elements.includes(marker), marker.nx, marker.ny]'), which).toEqual([
      true,
      expect.closeTo(0.3, 1),
      expect.closeTo(ny, 1),
    ])
  }
})

test('saving and opening keeps the dividers, and leaving gives the single cabinet back', async () => {
  // Makes the automatic divider an acoustic one, 24 mm thick. It is a fragment because it has to
  // be applied again after groups are added.
  const airtight =
    "Object.assign(DS.elements.find(e => e.mwAutoDivider), { role: 'acoustic_divider', thickMm: 24 })"
  // Setting the second group 200 back is what brings the automatic divider into the design.
  await read(`updateDriverGroupField(1, 'acousticOffset', 200, true)
    ${airtight}`)
  const divider = await read('DS.elements.find(e => e.mwAutoDivider)')
  const multiWay = await save()
  // The other project is opened in between, so the divider can only come from the file and not
  // from what is still on the page.
  await open(singleDriver)
  await open(multiWay)
  expect(await read('DS.elements.filter(e => e.type === "v_shelf")')).toEqual([divider])

  // The divider stands a quarter deep, so the front chamber is the small one.
  await window.getByText('Terapkan Semua Geometri').click()
  const [front, back] = await read<number[]>('driverGroups.map(group => group.volume)')
  // The chambers together fill the inner box less the divider: 314 × 564 × 340 mm, about 60.2 L.
  expect(front + back).toBeCloseTo((314 * 564 * (364 - 24)) / 1e6, 1)
  expect(await card(0).locator('.mw-geometry').textContent()).toContain(`Geometri: ${front}L`)
  expect(front).toBeLessThan(back)

  // A third of 30 L beside the second, and a tweeter: the two share the chamber, and a second press changes nothing.
  const volumes = 'driverGroups.map(group => group.volume)'
  // All three rear groups are set back by 200. The rear chamber is then split in proportion to the
  // woofers' litres: if it held 45 L, 45 against 30 would give 27 and 18. The tweeter keeps its
  // 0.5 L.
  await read(`addDriverGroup(); addDriverGroup(); loadGroupDriverPreset(3, 'bc_de250_est'); ['30', '0.5'].forEach((litres, i) => {
    updateDriverGroupField(2 + i, 'acousticOffset', 200, true)
    updateDriverGroupField(2 + i, 'volume', litres, true)
  })
  // Between two other groups for a moment, it was made anew.
  ${airtight}
  showGeometryOffers()`)
  // The first press applies the third card's offer alone and the second applies them all. The
  // expectations are the same, so the split must not be divided again from its own outcome.
  for (const press of [card(2).getByText('Pakai'), window.getByText('Terapkan Semua Geometri')]) {
    await press.click()
    const [, second, third, tweeter] = await read<number[]>(volumes)
    expect([second + third, third / second, tweeter]).toEqual([
      expect.closeTo(back, 2),
      expect.closeTo(30 / back, 3),
      0.5,
    ])
    expect(await card(2).locator('.mw-geometry').textContent()).toContain(`Geometri: ${third}L`)
  }
  expect(await card(3).getByText('Pakai').count()).toBe(0)
  // The higher index goes first; removing group 2 before it would shift the last one down.
  await read('removeDriverGroup(3); removeDriverGroup(2)')
  await card(1).getByText('Pakai').click()
  expect(await read(volumes)).toEqual([front, back])

  // Twice the inner width, and no card is rebuilt: the offer must not hold the former litres.
  await window.locator('#boxW').fill('664')
  await isCurrent()
  await card(0).getByText('Pakai').click()
  expect(await read('driverGroups[0].volume')).toBeCloseTo(2 * front, 1)

  await read('deleteElementById(DS.elements.find(e => e.mwAutoDivider).id)')
  await expect.poll(() => window.getByText('Geometri: ').count()).toBe(0)
  // A deleted divider stays deleted: opening the file must not make it again just because the
  // offset is still there.
  await open(await save())
  expect(await read('DS.elements.some(e => e.mwAutoDivider)')).toBe(false)

  await window.locator('#mwEnabled').uncheck()
  await expect.poll(() => text('dspGroups')).toBe('')
  expect(JSON.parse(await save()).designerElements).toEqual(JSON.parse(singleDriver).designerElements)
  await expect.poll(() => text('mlType')).toBe('Ported')
})

test('before a wall, a floor between two cones parts their litres, and a brace below both takes none', async () => {
  // A positive offset lies lower. The wall at 0.8 of the depth closes off the back, the floor at
  // 0.6 parts the cones, and the one at 0.1 has both cones above it.
  await read(`[150, -150].forEach((down, i) => updateDriverGroupField(i, 'verticalOffset', down, true))
    DS.elements.push(
      createElement('v_shelf', 0.5, 0.5, 0.8, { axis: 'transverse', role: 'acoustic_divider' }),
      createElement('h_brace', 0.5, 0.6),
      createElement('h_brace', 0.5, 0.1),
    )`)
  await window.getByText('Terapkan Semua Geometri').click()
  // Half a panel, 9 mm, is taken off at the wall and at the parting floor. That gives 314 × 282.2
  // × 329.4 mm, about 29.2 L, below, and 314 × 282.2 × 216.6 mm, about 19.2 L, above. Nothing is
  // taken off for the lowest brace.
  const litres = (height: number) => expect.closeTo((314 * (0.8 * 364 - 9) * height) / 1e6, 0)
  expect(await read('driverGroups.map(group => group.volume)')).toEqual([
    litres(0.6 * 564 - 9),
    litres(0.4 * 564 - 9),
  ])
})

test('two woofers above and below the room of a midrange have the air about it', async () => {
  // The room reaches from 0.4 to 0.7 of the height and 0.4 of the depth, closed by a wall behind
  // and a floor above and below. Their spans end where they meet, so the air around the room stays
  // connected.
  await read(`updateDriverGroupField(0, 'quantity', 2, true)
    driverGroups[0].array = { units: [200, -200].map(verticalOffset => ({ verticalOffset })) }
    const span = { spanNzStart: 0, spanNzEnd: 0.4 }
    DS.elements.push(
      createElement('v_shelf', 0.5, 0.5, 0.4,
        { axis: 'transverse', role: 'acoustic_divider', spanNyStart: 0.4, spanNyEnd: 0.7 }),
      createElement('h_brace', 0.5, 0.4, 0.2, span),
      createElement('h_brace', 0.5, 0.7, 0.2, span),
    )`)
  await window.getByText('Terapkan Semua Geometri').click()
  const litres = (height: number, depth: number) => (314 * height * depth) / 1e6
  // The woofers lose the room with its panels, 187.2 × 154.6 mm across the full 314, so 64.5 less
  // 9.1 leaves about 55.4 L. The midrange gets just the inside, 151.2 × 136.6 mm, about 6.5 L. The
  // panels' own volume belongs to neither.
  expect(await read('driverGroups.map(group => group.volume)')).toEqual([
    expect.closeTo(litres(564, 364) - litres(0.3 * 564 + 18, 0.4 * 364 + 9), 0),
    expect.closeTo(litres(0.3 * 564 - 18, 0.4 * 364 - 9), 0),
  ])
})

test("leaving the mode puts its braces and dividers aside for this project's next visit, also in a file", async () => {
  // The divider's role and span are altered and a brace is added, so parts that were merely made
  // anew on the next visit would not match.
  await read(`updateDriverGroupField(1, 'acousticOffset', 200, true)
    Object.assign(DS.elements.find(e => e.mwAutoDivider), { role: 'acoustic_divider', spanNyEnd: 0.8 })
    DS.elements.push(createElement('h_brace', 0.5, 0.3))`)
  const parts = "DS.elements.filter(e => ['v_shelf', 'h_brace'].includes(e.type))"
  const built = await read(parts)
  await window.locator('#mwCombinedCard').getByText('Pop out').click()
  await fits('floatChartBody')
  // The chart is floating at this moment, so leaving the mode also has to close its window.
  await window.locator('#mwEnabled').uncheck()
  expect(await window.locator('#floatChartWin').isVisible()).toBe(false)
  expect(await text('toast')).toMatch(/^⚠ Brace dari mode Multi-Way tidak ikut/)
  // Saved in single mode: the listed elements are the single cabinet's, yet the file also carries
  // the parts that were put aside.
  const left = await save()
  expect(JSON.parse(left).designerElements).toEqual(JSON.parse(singleDriver).designerElements)
  await window.locator('#mwEnabled').check()
  expect(await read(parts)).toEqual(built)

  // Another project must not inherit them, although they were put aside in the same window a
  // moment ago.
  await open(singleDriver)
  await window.locator('#mwEnabled').check()
  expect(await read(parts)).toEqual([])
  await open(left)
  await window.locator('#mwEnabled').check()
  expect(await read(parts)).toEqual(built)
})

test('after another group has gone, a group keeps its own figures until the next result', async () => {
  // A tuning of its own and an open lower side give the second group figures that can be told from
  // the first group's.
  await read(
    "updateDriverGroupField(1, 'tuningFreq', '60', true); updateDriverGroupField(1, 'crossoverLow', '', true)",
  )
  await isCurrent()
  const figures =
    "[DS.elements.find(e => e.label === 'MF Port').portLenCm, /MF.*HPF ([.0-9]+)Hz/.exec(dspRec.textContent)[1]]"
  const own = await read(figures)
  // Removing and reading happen in one evaluation, before a new result can arrive. The group has
  // moved from index 1 to 0, so a lookup by index in the old result would return the removed
  // group's figures.
  expect(await read(`removeDriverGroup(0); ${figures}`)).toEqual(own)
})

test('broken groups are still drawn, and the status says what is wrong', async () => {
  // The first group has no driver and no label, and its numbers are strings; the second has an
  // empty horn.
  const groups = [
    { quantity: '2', lateralOffset: '40' },
    { label: 'HF', driver: { Fs: '900' }, horn: {} },
  ]
  await open(JSON.stringify({ fields: {}, multiWay: { enabled: true, groups } }))
  await until('mwStatus.textContent').toContain('Error: Grup "(tanpa label)" tidak punya object "driver"')
  expect(await window.locator('.mw-group-card').count()).toBe(2)
  expect(await text('toast')).toContain('✓ Project dimuat')
  // No figures from the earlier project may remain beside the error.
  expect([await text('mF3'), await read('charts.spl.data.datasets.length')]).toEqual(['F3: — Hz', 0])
  await window.getByText('RUN FULL SIMULATION').click()
  await until('__mwResultStatus').toBe('none')
  await read('runSimulation()')
  // Switching the language twice rewrites the texts, and the error has to come through that.
  await read('toggleLanguage(); toggleLanguage()')
  expect(await text('statusPill')).toContain('Error: Grup "(tanpa label)"')
  // The quantity `'2'` still yields two elements, and a group without a label is drawn as
  // `Driver`.
  expect(await read('DS.elements.map(e => e.label)')).toEqual(['Driver', 'Driver', 'HF', 'HF Horn'])

  const answer = await read('applyDriverGroups([{ ...newDriverGroup("LF"), quantity: 5e6 }])')
  expect(answer).toContain('GAGAL disimulasikan')
  // The drawing stops at 64 units however large the quantity is; five million elements would stall
  // the page.
  expect(await read('DS.elements.filter(e => e.type === "group_driver").length')).toBe(64)

  // What the simulation refuses is still the design: it is saved, and has to open again.
  const segments = [{ type: 'duct', length: '30 cm' }, { type: 'pipe' }]
  const nonsense = {
    band: 1,
    volume: '60L',
    tuningFreq: [40],
    driver: { Re: '8 ohm', Fs: {} },
    internal: { segments },
  }
  await read(`applyDriverGroups([${JSON.stringify(nonsense)}])`)
  expect(await open(await save())).toBe(true)
  // The unusable volume is kept as typed, while each element still gets a finite depth to be drawn
  // at.
  expect(await read('[driverGroups[0].volume, DS.elements.every(e => Number.isFinite(e.nz))]')).toEqual([
    '60L',
    true,
  ])
  // The browser's own line about each refusal.
  await open(singleDriver)
  await forgive(/status of 400/)
})

test('the assistant sweeps a delay without a trace, and replaces the groups from either mode', async () => {
  // The sweep runs simulations of its own, and the unchanged counter shows that it leaves the
  // displayed result valid.
  const generation = await read('__mwGeneration')
  const lines = (await read<string>("sweepCardioidDelay(driverGroups, 'MF', [0, 1.5, 3])")).split('\n')
  expect(lines).toHaveLength(5)
  expect(lines[2]).toMatch(/^- delay=1\.5ms → avgF2B=\S+dB .* @crossover\(\d+Hz\): Front=/)
  expect(await read('__mwGeneration')).toBe(generation)

  await window.locator('#mwEnabled').uncheck()
  // Its first request is overtaken, as by the timer of an earlier edit.
  const [answer, status] = await read<string[]>(`{
    const applied = applyDriverGroups(['LF-L', 'LF-R'].map(label => ({ label, driver: PRESETS.bc_12ps76 })))
    markMultiwayResultsStale()
    applied.then(answer => [answer, __mwResultStatus])
  }`)
  expect(status).toBe('current')
  expect(answer).toContain('Multi-way system diset: 2 grup (LF-L, LF-R).')
  // The mode was off before the call, so replacing the groups also had to switch it on and put the
  // single cabinet's three elements aside.
  expect(await read('[isMultiWayActive(), __singleModeSnapshot.length]')).toEqual([true, 3])

  await window.getByText('Terapkan Preset').click()
  expect(await text('mwAmpPresetNote')).toBe('Diterapkan: LF-L=500W, LF-R=500W · grup tidak ditemukan: HF')
  expect(await card(1).getByLabel('Pe (W)').inputValue()).toBe('500')
  // A third driver takes its share only for as long as it is there.
  for (const [quantity, power] of [
    ['2', '333.33'],
    ['1', '500'],
  ]) {
    await card(0).getByLabel('Qty').fill(quantity)
    await window.keyboard.press('Tab')
    expect(await text('mwAmpPresetNote')).toBe('')
    // Until then the driver's own rating counts.
    expect(await card(0).getByLabel('Pe (W)').inputValue()).toBe('600')
    await window.getByText('Terapkan Preset').click()
    expect(await card(1).getByLabel('Pe (W)').inputValue()).toBe(power)
  }
  // Editing any driver value, not only the quantity, drops the preset's power and returns to the
  // 600 W rating.
  await card(1).getByLabel('Fs (Hz)').fill('59')
  await window.keyboard.press('Tab')
  expect(await card(1).getByLabel('Pe (W)').inputValue()).toBe('600')
})

/*
 * Drives the Designer's element chips, form fields and buttons in one browser window that the
 * tests share, and checks what arrives in `DS`, in the chips, in the toast and in a downloaded
 * DXF. The bill and net volume are read at boot, ahead of the first `reset`. From then on `reset`
 * gives each test the same four elements with shelf 4 selected. It does not write the form, so
 * tests that change the box width, the box type or multi-way mode end by setting it back. Expected
 * millimetres come from a cavity of 314 × 564 × 364 mm, which is the 350 × 600 × 400 mm box less
 * two 18 mm walls.
 */
import { text as textOf } from 'node:stream/consumers'
import DxfParser, { type ICircleEntity, type ILwpolylineEntity } from 'dxf-parser'
import { afterAll, beforeEach, expect, test } from 'vitest'
import { openWindow } from '../open-window'
import { paintOn, showDesigner } from './designer-sheets'

const { window, close } = await openWindow()
afterAll(close)
const { element, reset } = await showDesigner(window)
/**
 * Has to be read here: the first `beforeEach` rebuilds the elements, and the text would then no
 * longer show what the boot itself produced.
 */
const billAtBoot = await window.locator('#bomPreview').textContent()
const netAtBoot = await window
  .getByText(/ L net$/)
  .first()
  .textContent()
const { keyboard } = window
beforeEach(() => reset())

const chip = (id: number) => window.locator(`.el-chip[data-id="${id}"]`)
/**
 * `exact` matters because a label is otherwise matched as a case-insensitive substring, and names
 * such as "U" or "V" would fit other labels too.
 */
const field = (name: string) => chip(4).getByLabel(name, { exact: true })
const notice = () => window.locator('#toast').textContent()
/**
 * Stringified twice: the inner call makes the text of the project file, the outer one turns that
 * text into a string literal inside the evaluated expression. A project may bring its own
 * `fields`, as it is spread after the empty default.
 */
const open = (project: object) =>
  window.evaluate(
    `applyLoadedProject(new Blob([${JSON.stringify(JSON.stringify({ fields: {}, ...project }))}]))`,
  )

test('the boot puts its brace into the bill and the result, and the default set follows the form', async () => {
  expect(billAtBoot).toContain('H-Brace')
  expect(netAtBoot).toBe('58.0 L net')
  // Writes the form values without events, builds the default set from them and gives each element
  // as "id kind share". An element with an `axis` is named by it and placed by `nz`, another by
  // its type and `ny`, so "3 transverse 0.33" stands at a third of the depth.
  const setFor = (box: string, bracing: string) =>
    window.evaluate(`boxType.value = '${box}'; bracingType.value = '${bracing}'; initDefaultElements()
      DS.elements.map(({ id, type, axis, ny, nz }) => [id, axis ?? type, axis ? nz : ny].join(' '))`)
  expect(await setFor('sealed', 'x')).toEqual([
    '1 driver 0.65',
    '2 h_brace 0.5',
    '3 transverse 0.33',
    '4 transverse 0.66',
  ])
  expect(await setFor('bandpass', 'double')).toHaveLength(5)
  // The ported box with a single brace comes last on purpose: `reset` builds its set from these
  // same form values, and the later tests count on driver 1, port 2 and brace 3.
  expect(await setFor('ported', 'single')).toEqual(['1 driver 0.65', '2 port 0.25', '3 h_brace 0.5'])
})

test('Tab walks through a chip, typing survives a repaint, and what is refused does not stay', async () => {
  // 141 mm of the 564 mm height is the 0.25 expected below.
  await field('H 1').fill('141')
  await keyboard.press('Tab')
  await keyboard.type('42')
  // The list is repainted between "42" and "3". If focus or caret were lost there, the field would
  // not end at 423, which is 0.75 of 564 mm.
  await window.evaluate('runSimulation().then(updateElementPanel)')
  await keyboard.type('3')
  await keyboard.press('Tab')
  // "1e" is an unfinished number, so Enter must leave the stored start at 0 and put "0" back into
  // the field.
  await keyboard.type('1e')
  await keyboard.press('Enter')
  expect(await element(4)).toMatchObject({ spanNyStart: 0.25, spanNyEnd: 0.75, spanNzStart: 0 })
  expect(await field('D 1').inputValue()).toBe('0')
  // Typing, Tab and Enter inside a chip must not count as a click on it, which would isolate the
  // shelf.
  expect(await window.evaluate('DS.isolateIds.size')).toBe(0)

  await window.locator('#driverFacing').fill('4')
  // The same check for the form's facing field: the redraw falls between the two digits, and 45
  // results only if the caret stays behind the 4.
  await window.evaluate('redrawAllViews()')
  await keyboard.type('5')
  await keyboard.press('Enter')
  expect((await element(1)).facing).toBe(45)
})

test('a shelf that is turned across the box stays as wide as that, whatever is typed on the way', async () => {
  // Index 3 is the shelf with id 4. In the middle of the width it reaches both side walls once it
  // is turned by 90 degrees.
  await window.evaluate('DS.elements[3].nx = 0.5')
  await field('↻').fill('90')
  await keyboard.press('Tab')
  const widths = []
  // The two ends should lie one inner width apart: 500 − 36 = 464, then 414 and 314. A width of 5
  // is less than the two walls, so the shelf keeps its 464 instead of collapsing. The last entry
  // also restores the default width for the tests that follow.
  for (const width of ['500', '5', '450', '350']) {
    await window.locator('#boxW').fill(width)
    await keyboard.press('Tab')
    const [from, to] = await Promise.all(['D 1', 'D 2'].map(name => field(name).inputValue()))
    widths.push(Number(to) - Number(from))
  }
  expect(widths).toEqual([464, 464, 414, 314])
})

test('chips isolate, rename and delete, and show a name as text', async () => {
  await chip(2).getByText('Port').click()
  await chip(3).getByText('H-Brace').click()
  expect(await window.locator('.el-isolate-bar').textContent()).toContain('Menampilkan 2 elemen')

  // The first answer is trimmed and its markup kept as plain text; the second is blank after
  // trimming and is refused, so the name from the first round must remain.
  for (const answer of [' <b>Rib</b> ', '  ']) {
    // The handler is registered before the click, because the prompt holds the page until it is
    // answered.
    window.once('dialog', question => question.accept(answer))
    await chip(3).getByTitle('Ganti nama elemen ini').click()
  }
  expect(await chip(3).locator('.el-name').textContent()).toBe('<b>Rib</b>')
  expect(await notice()).toBe('Nama tidak boleh kosong — dibatalkan.')

  for (const id of [2, 3]) await chip(id).getByRole('button', { name: '✕' }).click()
  // The call for the driver must have no effect: "Driver" is still listed below, while port and
  // brace are gone.
  await window.evaluate('deleteElementById(1)')
  expect(await window.locator('.el-name').allTextContents()).toEqual(['Driver', 'V-Shelf'])
  // Both isolated elements were deleted, so the isolation has to end with them; otherwise the
  // remaining ones would stay hidden.
  expect(await window.locator('.el-isolate-bar').count()).toBe(0)
})

test('what is placed while a part is shown alone is shown beside it, and parts that are gone hide nothing', async () => {
  // Asks the front sheet's hit test at each element's own place and collects the ids that answer.
  // A missing id or an empty spot yields an empty array, which `flatMap` drops, and the set
  // removes an element that was hit at two places.
  const shown = () =>
    window.evaluate(`[...new Set([1, 2, 3, 4, 5, 6].flatMap(id => {
    const element = DS.elements.find(other => other.id === id)
    const { width, height } = designFrontCanvas
    return element && findHitElement('front', normToCanvas('front', element.nx, element.ny, element.nz, width, height, MARGIN))?.id || []
  }))]`)
  await chip(3).getByText('H-Brace').click()
  expect(await shown()).toEqual([3])
  // The new element gets id 5 and has to join the running isolation, or it would vanish as soon as
  // it was placed.
  await window.evaluate(`placeElement('front', 'terminal', { x: designFrontCanvas.width / 2, y: 60 })`)
  expect(await shown()).toEqual([3, 5])
  expect(await window.locator('.el-isolate-bar').textContent()).toContain('Menampilkan 2 elemen')

  // The brace is a part of the single cabinet alone, so every chip of the other one is shown.
  const bars = () =>
    window.evaluate(`updateElementPanel(); document.querySelectorAll('.el-isolate-bar').length`)
  // With the terminal gone, brace 3 is the one isolated element left when multi-way mode is
  // switched on.
  await window.evaluate('deleteElementById(5); mwEnabled.click()')
  expect(await bars()).toBe(0)
  await window.locator('.el-chip[data-kind="group_driver"] .el-name').first().click()
  // LF is shown alone at this moment, so the chips of the new group, HF and HF Port, must be added
  // to what is shown.
  await window.evaluate('addDriverGroup()')
  expect(await bars()).toBe(1)
  expect(await window.locator('.el-chip.isolated .el-name').allTextContents()).toEqual([
    'LF',
    'HF',
    'HF Port',
  ])
  // Leaving multi-way mode removes the isolated group chips, which has to lift the isolation
  // again. It also returns the form to the single-driver cabinet for the next tests.
  await window.evaluate('mwEnabled.click()')
  expect(await bars()).toBe(0)
})

test('a port is in the designer while the box has one, and keeps its place meanwhile', async () => {
  await window.evaluate('DS.selected = 2')
  // Three signs of the port: its number on the front sheet, its size label there, and its chip.
  const traces = async () => {
    const { texts } = await paintOn(window, 'front')
    return [texts.includes('#2'), texts.includes('PORT Ø7cm'), await chip(2).count()]
  }
  // The `change` event has to bubble, as it would after a choice by hand, so that listeners
  // further up the page hear it too.
  const choose = (type: string) =>
    window.evaluate(
      `boxType.value = '${type}'; boxType.dispatchEvent(new Event('change', { bubbles: true }))`,
    )
  for (const type of ['sealed', 'transmission']) {
    await choose(type)
    expect(await traces(), type).toEqual([false, false, 0])
    // The toolbar button, the Delete key and a press in port mode are tried in turn. None may add
    // or remove an element: the count stays 4, hidden port included, and the press clears the
    // mode.
    await window.getByRole('button', { name: '○ Port' }).click()
    await keyboard.press('Delete')
    await window.evaluate(
      `vState.front.addMode = 'port'; designFrontCanvas.dispatchEvent(new MouseEvent('mousedown'))`,
    )
    expect(await window.evaluate('[DS.elements.length, vState.front.addMode]')).toEqual([4, null])
  }
  await choose('ported')
  expect(await traces()).toEqual([true, true, 1])
  // The port was hidden, not removed and created anew, so its old place is still there.
  expect(await element(2)).toMatchObject({ nx: 0.72, ny: 0.25 })
})

test('the chamber card leads from a divider to two chambers, one of which is simulated', async () => {
  const card = window.locator('#chamberSummaryCard')
  expect(await card.isVisible()).toBe(false)
  // The role button turns the plain shelf into a divider, and that brings up the card.
  await chip(4).getByRole('button', { name: 'Structural' }).click()
  expect(await card.textContent()).toContain('crosses the Acoustic Divider. (element #3)')
  // The card now leads on step by step: the crossing brace has to go first, then driver and port
  // need a chamber, and then the chamber's type has to suit its port.
  await chip(3).getByRole('button', { name: '✕' }).click()
  expect(await card.textContent()).toContain('no Chamber assigned. (driver #1, port #2)')
  for (const id of [1, 2]) await chip(id).getByTitle('Chamber ownership').selectOption('chamber-b')
  expect(await card.textContent()).toContain('SEALED_CHAMBER_WITH_PORT')
  await window.getByTitle('Chamber type').last().selectOption('ported')
  // 242.2 of the 296 mm of air lie right of the divider.
  expect(await card.locator('dd').allTextContents()).toEqual([
    'Sealed',
    '10.9 L',
    '—',
    '—',
    'Ported',
    '49.1 L',
    '1',
    '1',
  ])
  // The simulated volume is that of chamber B, which holds the driver, and not the sum of about 60
  // L.
  expect(await window.evaluate('getBox().volume')).toBeCloseTo(49.09)
})

test('a hole mounted on a half-depth panel is cut where its driver is', async () => {
  await reset({ spanNzStart: 0.5 })
  // After the brace is deleted, index 2 is the shelf. An `Sd` of 78.54 cm² is a circle of 5 cm
  // radius, hence the Ø100 mm in the notice.
  await window.evaluate(`deleteElementById(3); DS.elements[2].nx = 0.5
    driverGroups = [{ ...newDriverGroup(), label: 'LF', acousticOffset: 300, driver: { Sd: 78.54 } }]
    tickMultiWay(true); redrawAllViews()`)
  await chip(4).getByRole('button', { name: 'LF' }).click()
  expect(await notice()).toBe('✓ Lubang "V-Shelf" (#4) dipasang utk "LF" — Ø100mm')
  // The group stands at 0.75 of the depth of 364 mm and 0.55 of the height of 564 mm.
  expect([await field('U').inputValue(), await field('V').inputValue()]).toEqual(['91', '310'])

  // Waiting starts before the click so that a quick download is not missed.
  const download = window.waitForEvent('download')
  await window.getByRole('button', { name: '⬇ Sekat Cut-List DXF' }).click()
  const { entities = [] } =
    new DxfParser().parseSync(await textOf(await (await download).createReadStream())) ?? {}
  const { vertices } = entities.find(({ type }) => type === 'LWPOLYLINE') as ILwpolylineEntity
  const { center, radius } = entities.find(({ type }) => type === 'CIRCLE') as ICircleEntity
  // Measures from the outline's lowest corner, so the result does not depend on where the panel
  // lies on the sheet.
  const fromEdge = (axis: 'x' | 'y') => center[axis] - Math.min(...vertices.map(corner => corner[axis]))
  expect([fromEdge('x'), fromEdge('y'), radius]).toEqual([91, 310.2, 50].map(mm => expect.closeTo(mm, 1)))

  // 490.87 cm² is a radius of 12.5 cm. The hole still had the size fitted to the old driver, so it
  // follows to Ø250 mm, also under the group's new label.
  await window.evaluate(
    `updateDriverGroupField(0, 'label', 'Woofer'); updateDriverGroupField(0, 'driver.Sd', 490.87, true)`,
  )
  expect(await notice()).toBe('✓ Lubang "V-Shelf" (#4) disesuaikan dengan driver baru "Woofer": Ø250mm')
  expect(await field('⌀').inputValue()).toBe('250')
  // A diameter entered by hand is kept when the driver changes; the user gets a warning that names
  // both sizes.
  await field('⌀').fill('240')
  await keyboard.press('Enter')
  await window.evaluate(`updateDriverGroupField(0, 'driver.Sd', 78.54, true)`)
  expect(await notice()).toBe(
    '⚠ Lubang "V-Shelf" (#4) tetap Ø240mm, padahal driver baru "Woofer" butuh Ø100mm',
  )
  await field('⌀').fill('100')
  await keyboard.press('Enter')

  // 20 mm away from the driver the button shows a warning sign. Pressing it then releases the
  // hole: the group label becomes null, and place and radius fall back to 0.5, 0.5 and 0.07.
  await field('U').fill('111')
  await keyboard.press('Enter')
  await chip(4).getByRole('button', { name: '⚠ Woofer' }).click()
  expect(await element(4)).toMatchObject({ holes: [{ nx: 0.5, ny: 0.5 }], holeR: 0.07, holeGroupLabel: null })

  // The groups stay, but their drivers are not in a single-driver cabinet.
  await window.evaluate('tickMultiWay(false); redrawAllViews()')
  expect(await chip(4).getByText('Pasang utk:').count()).toBe(0)
})

test('a damaged project is painted, listed and saved again, and a late boot keeps it', async () => {
  // Types without a matching element kind have to survive loading and saving untouched.
  // "constructor" is a hard case, since a lookup in a plain object finds an inherited function
  // under that name.
  const strangers = [
    { id: 8, type: 'horn_wing', frontXmm: 20, rearXmm: 120, rearZmm: 200 },
    { id: 9, type: 'constructor' },
  ]
  const shelf = {
    id: 4,
    type: 'v_shelf',
    nx: '0.25',
    spanNyEnd: '0.5',
    thickMm: 'thick',
    holes: [{ nx: '0.25' }],
  }
  const broken = { corners: { c1: 7 }, planPoints: { p1: {}, p2: {} }, polyPoints: [1, 2, 3] }
  // The driver comes without an id and with a word as its facing; it is given id 1 and shows −90
  // in the form.
  await open({
    designerElements: [{ ...shelf, ...broken }, { type: 'driver', facing: 'left' }, ...strangers],
  })
  await expect.poll(() => window.locator('#statusPill').textContent()).toContain('Ready')
  expect(await window.locator('#elementList').textContent()).not.toMatch(/NaN|undefined/)
  // The text "0.5" has to act as a number: half of 564 mm is 282.
  expect([await field('H 2').inputValue(), await window.inputValue('#driverFacing')]).toEqual(['282', '-90'])

  // Running the editor's start once more must not replace the loaded elements by the default set.
  // Numeric text is saved as numbers and broken geometry as null. The unusable thickness is gone;
  // `toEqual` treats an undefined property as absent.
  expect(await window.evaluate('initDesignerEditor(); serializeProjectState().designerElements')).toEqual([
    {
      id: 4,
      type: 'v_shelf',
      nx: 0.25,
      spanNyEnd: 0.5,
      holes: [{ nx: 0.25 }],
      corners: null,
      planPoints: null,
      polyPoints: null,
    },
    { id: 1, type: 'driver', facing: 'left' },
    ...strangers,
  ])
})

/*
 * Drives the network of chambers and ducts in a browser page: its segment list, cut list, DXF
 * exports and designer markers. One page serves all the tests, so what a test changes there
 * outlasts it. The hooks pick the view and the box type once, then before each test empty
 * networkSegments and let onBoxTypeChange put the first chain back. A test that selects another
 * box type must therefore return to 'network' itself, and routes that hold, answer or abort
 * requests are taken off again.
 */
import { text as textOf } from 'node:stream/consumers'
import DxfParser, { type ILwpolylineEntity } from 'dxf-parser'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { answered, openWindow } from '../open-window'

const { window, errors, close } = await openWindow()
afterAll(close)

const text = (id: string) => window.locator(`#${id}`).textContent()
const badges = () => window.locator('#segmentList .segment-badge').allTextContents()
/**
 * Counts from 0 while the badges count from 1, so field(1, …) lies in DUCT 2. A label may match in
 * part, so it has to fit a single field of the segment.
 */
const field = (segment: number, label: string) =>
  window.locator('#segmentList .segment').nth(segment).getByLabel(label)
const chain = () => window.evaluate<Record<string, unknown>[]>('networkSegments')
const cutList = () => window.locator('#networkPanelsTable tbody tr').allTextContents()

beforeAll(async () => {
  await window.evaluate("switchView('internal')")
  await window.locator('#boxType').selectOption('network')
})
beforeEach(async () => {
  await window.evaluate('networkSegments = []; onBoxTypeChange()')
})

test('the box type brings a first chain; rows are added up to twenty and removed', async () => {
  expect(await badges()).toEqual(['CHAMBER 1', 'DUCT 2'])
  expect(await chain()).toEqual([
    { type: 'chamber', volume: 10 },
    { type: 'duct', length: 600, areaStart: 80, areaEnd: 80, turnAngle: 0, fill: 'light' },
  ])
  // 80 cm² are 8000 mm², and over an inside width of 314 mm that gives a height of 25.5 mm at both
  // ends. The 2 before the length is the quantity.
  await expect.poll(cutList).toEqual([expect.stringMatching(/Duct 2\s*2\s*600\s*25.5\s*25.5/)])

  await window.getByRole('button', { name: '+ Chamber' }).click()
  expect(await text('segNetNote')).toContain('chamber tertutup')
  // A chamber with more path behind it is a shunt, and the last one closes the path. The duct
  // between them carries no such text, hence two entries for three segments.
  expect(await window.locator('.segment-end').allTextContents()).toEqual([
    '(shunt — jalur diteruskan)',
    '(ujung tertutup — sealed)',
  ])
  // With the duct gone the badges are numbered anew: the chamber that stood third becomes CHAMBER
  // 2.
  await window.locator('#segmentList .segment').nth(1).getByRole('button').click()
  expect(await badges()).toEqual(['CHAMBER 1', 'CHAMBER 2'])
  await expect.poll(() => text('networkPanelsTable')).toBe('Tambahkan minimal 1 duct untuk melihat cut-list.')

  // 2 + 18 segments reach the limit exactly, so the click that follows is the first to be refused.
  await window.evaluate("for (let i = 0; i < 18; i++) addSegment('duct')")
  expect(await badges()).toHaveLength(20)
  await window.getByRole('button', { name: '+ Duct / Tunnel' }).click()
  expect(await text('toast')).toBe('Maksimal 20 segmen')
  expect(await badges()).toHaveLength(20)
  // Read at once: the next simulation brings the first chain back.
  const emptied = await window.evaluate(`while (networkSegments.length) removeSegment(0)
    ;['segmentList', 'segNetNote'].map(id => document.getElementById(id).textContent)`)
  expect(emptied).toEqual([expect.stringContaining('Belum ada segmen'), ''])
})

test('the path counts before any box type until it is given up', async () => {
  await window.locator('#boxType').selectOption('ported')
  const portIds = () => window.evaluate<number[]>('CHAMBER_MODEL.chambers[0].portIds')
  // No port although the type is 'ported': the chain takes its place until it is emptied.
  expect(await portIds()).toEqual([])
  const remove = window.locator('#pathCountsFirst button')
  await remove.waitFor()
  expect(await text('mlType')).toBe('Network')
  await answered(window, 'dismiss', () => remove.click())
  expect(await chain()).toHaveLength(2)
  await answered(window, 'accept', () => remove.click())
  await expect.poll(() => text('mlType')).toBe('Ported')
  expect(await chain()).toEqual([])
  expect(await portIds()).toHaveLength(1)
  expect(await remove.isVisible()).toBe(false)
  await window.locator('#boxType').selectOption('network')
})

test('a field belongs to whoever types in it', async () => {
  const length = field(1, 'Panjang')
  // fill leaves the focus in the field, so the redraw below must not write 600 back into it, and
  // the empty text must not reach the chain as a length.
  await length.fill('')
  // As every accepted simulation does.
  await window.evaluate('onBoxTypeChange()')
  expect(await length.inputValue()).toBe('')
  expect((await chain())[1]).toMatchObject({ length: 600 })
  await length.fill('0')
  await expect.poll(() => text('networkPanelsTable')).toBe('Duct 2: panjangnya minimal 1 mm.')
  await length.fill('')
  // Typed key by key: if a redraw replaced the field in between, the focus and the remaining
  // digits would be lost.
  await length.pressSequentially('7000')
  expect(await length.evaluate(element => element === document.activeElement)).toBe(true)
  expect((await chain())[1]).toMatchObject({ length: 7000 })
  const curve = () => window.evaluate('String(simData.spl)')
  const former = await curve()
  await length.fill('1500')
  await expect.poll(curve).not.toBe(former)

  const width = field(0, 'W')
  await width.fill('250')
  expect((await chain())[0]).toEqual({ type: 'chamber', volume: 10, widthMm: 250 })
  // An emptied width disappears from the segment instead of staying as 0. The length above kept
  // its last number, and the angle below returns to 0 once the field is left.
  await width.fill('')
  expect((await chain())[0]).toEqual({ type: 'chamber', volume: 10 })
  await field(1, 'Peredam').selectOption('heavy')
  await field(1, 'Belok').fill('')
  await field(1, 'Belok').blur()
  await expect.poll(() => field(1, 'Belok').inputValue()).toBe('0')
  expect((await chain())[1]).toMatchObject({ turnAngle: 0, fill: 'heavy' })
})

test('an old cut list never replaces a newer one', async () => {
  // void makes the expression yield undefined. Otherwise evaluate could wait for the very answer
  // that the route holds back, and the test would never get to the newer width.
  const width = (mm: number) => window.evaluate(`boxW.value = ${mm}; void refreshNetworkPanels()`)
  let answerOldOnes = () => {}
  const oldOnesMayAnswer = new Promise<void>(resolve => {
    answerOldOnes = resolve
  })
  await window.route('**/api/cad/network-panels', async route => {
    const { internalW } = route.request().postDataJSON()
    // 350 mm less two walls of 18 mm is 314, so the first width waits here while 450, which is 414
    // inside, is answered at once.
    if (internalW === 314) await oldOnesMayAnswer
    // The name carries markup: the tags show up in the row's text content only if the page inserts
    // the name as text.
    const panel = {
      name: `<b>${internalW}</b>`,
      qty: 1,
      lengthMm: 1,
      heightStartMm: 1,
      heightEndMm: 1,
      note: '',
    }
    // The window has given up on an old one.
    await route.fulfill({ json: { success: true, panels: [panel] } }).catch(() => {})
  })
  const asked = window.waitForRequest('**/api/cad/network-panels')
  await width(350)
  // The old request has to be under way before the width changes, or there would be nothing to
  // overtake.
  await asked
  await width(450)
  await expect.poll(cutList).toEqual([expect.stringContaining('<b>414</b>')])
  answerOldOnes()
  // Nothing visible marks the arrival of a dropped answer, so the late one gets a moment in which
  // it could do harm.
  await window.waitForTimeout(100)
  expect(await cutList()).toEqual([expect.stringContaining('<b>414</b>')])

  await window.unroute('**/api/cad/network-panels')
  await window.route('**/api/cad/network-panels', route => route.fulfill({ json: { success: false } }))
  await window.locator('#networkPanelsCard').getByRole('button', { name: '↺ Refresh' }).click()
  await expect.poll(() => text('networkPanelsTable')).toBe('Gagal memuat cut-list')
  await window.unroute('**/api/cad/network-panels')
})

test('both drawings are saved, or a notice says why not', async () => {
  const download = window.waitForEvent('download')
  await window.getByRole('button', { name: '⬇ Export All (DXF)' }).click()
  const file = await download
  expect(file.suggestedFilename()).toBe('quorsel_network_panels.dxf')
  const drawing = new DxfParser().parseSync(await textOf(await file.createReadStream()))
  // shape is the closed flag of the polyline. Both walls of the duct have to be closed outlines to
  // be cut.
  const panels = drawing?.entities.filter(({ type }) => type === 'LWPOLYLINE') as ILwpolylineEntity[]
  expect(panels.map(({ shape }) => shape)).toEqual([true, true])
  expect(await text('toast')).toBe('✓ Panel cut-list DXF exported')

  // DS is back before evaluate returns, so the notice must come in the synchronous part of the
  // export. The trailing undefined keeps the block's value from being sent back.
  await window.evaluate(
    '{ const state = DS; DS = undefined; exportInternalPanelsDXF(); DS = state }; undefined',
  )
  expect(await text('toast')).toBe('Designer belum siap')

  await window.route('**/api/cad/network-panels-dxf', route => route.abort())
  await window.evaluate('exportNetworkPanelsDXF()')
  expect(await text('toast')).toBe('Export gagal (server tidak merespons)')
  await window.unroute('**/api/cad/network-panels-dxf')
  await window.evaluate("updateSegment(1, 'length', '0'); exportNetworkPanelsDXF()")
  await expect.poll(() => text('toast')).toBe('Duct 2: panjangnya minimal 1 mm.')
  // The browser itself reports both failures.
  expect(errors.splice(0)).toHaveLength(2)
})

test('every segment has one marker in the designer, and an edit keeps its id', async () => {
  // One element stays and the counter is set to 3, which makes the ids below predictable: the next
  // markers get 3 and 4.
  await window.evaluate('initDefaultElements(); DS.elements.length = 1; _elIdCounter = 3')
  const markers = () =>
    window.evaluate<Record<string, number | string>[]>(
      "DS.elements.filter(({ type, groupId }) => type === 'group_duct' && !groupId)",
    )
  const keys = async () => (await markers()).map(({ id, networkKey }) => [id, networkKey])

  await window.evaluate('syncNetworkDucts()')
  const [chamber, duct] = await markers()
  // 10 L are a cube of 215.4 mm; the cavity is 364 mm deep, and the duct's middle lies far behind it.
  expect(chamber).toMatchObject({ id: 3, label: 'Chamber #1', volumeL: 10, nx: 0.5, networkKey: 'single:0' })
  expect(chamber.nz).toBeCloseTo(215.443 / 2 / 364, 4)
  // 215.4 mm of chamber and half of the duct's 600 mm put its middle at 515 mm, 1.42 times the
  // depth. nz is held at 0.98 so that the marker stays inside the box.
  expect(duct).toMatchObject({
    id: 4,
    label: 'Duct #2',
    lengthMm: 600,
    areaCm2: 80,
    fillType: 'light',
    nz: 0.98,
  })

  await window.evaluate(
    "updateSegment(1, 'length', '100'); networkFrontSegments = [{ type: 'duct', length: 90 }]",
  )
  await window.evaluate('syncNetworkDucts()')
  // The shortened duct is still 4: a marker is found again by its networkKey, and only the new
  // front segment draws a fresh id.
  expect(await keys()).toEqual([
    [3, 'single:0'],
    [4, 'single:1'],
    [5, 'front:0'],
  ])
  expect((await markers())[2]).toMatchObject({ label: 'Horn #1', color: '#ffab40' })

  await window.evaluate('networkFrontSegments = undefined; removeSegment(1)')
  // No syncNetworkDucts call here: removeSegment brings the markers up to date by itself, and that
  // of the front path goes too.
  expect(await keys()).toEqual([[3, 'single:0']])
  // In one go: a result that arrived meanwhile would take the marker of a group that doesn't exist away, and clear the
  // cabinet for the groups while the box is ticked.
  const leftInMultiWay = await window.evaluate(`
    DS.elements.push(createElement('group_duct', 0, 0, 0, { groupId: 'grp-1' }))
    syncNetworkDucts()
    document.getElementById('mwEnabled').checked = true
    syncNetworkDucts()
    document.getElementById('mwEnabled').checked = false
    DS.elements.map(({ id }) => id)`)
  // 6 is the group's own marker, which both runs leave alone because it has a groupId. The
  // chamber's marker 3 goes while the box is ticked.
  expect(leftInMultiWay).toEqual([1, 6])
})

test('braces of a tapered cabinet are cut to its inside', async () => {
  await window.evaluate("boxW.value = 350; boxShape.value = 'tapered'; initDefaultElements()")
  const download = window.waitForEvent('download')
  await window.evaluate('exportInternalPanelsDXF()')
  const file = await download
  expect(file.suggestedFilename()).toBe('quorsel_internal_panels.dxf')
  const drawing = new DxfParser().parseSync(await textOf(await file.createReadStream()))
  const brace = drawing?.entities[0] as ILwpolylineEntity
  const across = brace.vertices.map(({ x }) => x)
  // 350 mm less two walls leave 314 mm at the front. The sides close in towards the back, so a
  // brace behind the front has to be narrower.
  expect(Math.max(...across) - Math.min(...across)).toBeLessThan(314)
  // Slanting sides give each corner an x of its own; a rectangle would have two values.
  expect(new Set(across).size).toBe(4)
  expect(await text('toast')).toBe('✓ Internal panel cut-list DXF exported')
})

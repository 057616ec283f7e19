/*
 * Plays real mouse, touch and key input on the Designer's sheets and checks what it does to the
 * elements, the selection and the painting. Places are given as shares of the cavity; `at` turns
 * them into window coordinates, and `paintOn` reports what a repaint draws. The tests share one
 * window, and `reset` restores port 2, brace 3 and the selected shelf 4 before each. Most expected
 * values are millimetres over the cavity's 314, 564 or 364 mm.
 */
import { afterAll, beforeEach, expect, test } from 'vitest'
import type { Point } from '../../../core/geometry/outline'
import { fingerOn } from '../finger'
import { openWindow } from '../open-window'
import { paintOn, showDesigner } from './designer-sheets'

// On a dense display, where canvas pixels are not display pixels.
const { window, close } = await openWindow({ deviceScaleFactor: 2, hasTouch: true })
afterAll(close)
const { at, onScreen, element, reset } = await showDesigner(window)
const { mouse, keyboard } = window
beforeEach(() => reset())

const click = ({ x, y }: Point) => mouse.click(x, y)
const moveTo = ({ x, y }: Point) => mouse.move(x, y)
/**
 * The pointer travels to the place before it presses, so the sheet sees the hover first, as with a
 * real mouse. The caller has to release the button.
 */
async function grab(point: Point) {
  await moveTo(point)
  await mouse.down()
}
/**
 * The shelf's field values in the order of the markup; entries 2 and 3 are the two ends along the
 * depth in millimetres.
 */
const shelfFields = () =>
  window
    .locator('.el-chip[data-id="4"] input')
    .evaluateAll(fields => fields.map(field => (field as HTMLInputElement).value))

test('a click moves nothing, also when it slips; a drag snaps, goes on outside the sheet and stops before the wall', async () => {
  // The port stands at 0.72, so this point holds it about 9 mm beside its middle. That offset has
  // to be kept through the drag.
  const { x, y } = await at('front', 0.75, 0.25, 0)
  await grab({ x, y })
  // Four pixels count as a slip of the hand: the element is selected but does not move.
  await moveTo({ x: x + 4, y })
  await mouse.up()
  expect(await element(2)).toMatchObject({ nx: 0.72, ny: 0.25 })
  expect(await window.evaluate('DS.selected')).toBe(2)

  // It stays as far from the pointer as it was.
  await grab({ x, y })
  // Less the offset of 0.03, the pointer asks for 0.414 of 314 mm and 0.142 of 564 mm, which snaps
  // to 130 and 80 mm.
  await moveTo(await at('front', 0.444, 0.142, 0))
  expect(await element(2)).toMatchObject({ nx: expect.closeTo(130 / 314), ny: expect.closeTo(80 / 564) })
  // The window's corner is outside the sheet. The drag goes on there and is held at 0.02 and 0.98,
  // just short of the walls.
  await moveTo({ x: 5, y: 5 })
  await mouse.up()
  // The button is up by now, so this move must not take the port along.
  await moveTo(await at('front', 0.5, 0.5, 0))
  expect(await element(2)).toMatchObject({ nx: 0.02, ny: 0.98 })
  expect(await window.locator('.el-chip[data-id="2"]').textContent()).toContain('y:98%')
})

test('a finger that has rested drags; a cancelled touch and a lost release end the drag', async () => {
  const { put, swipe } = await fingerOn(window)
  // A swipe without a rest is a scroll gesture and leaves the port alone.
  await swipe(await at('front', 0.72, 0.25, 0), 30, -90)
  expect(await element(2)).toMatchObject({ nx: 0.72, ny: 0.25 })

  await put('touchStart', await at('front', 0.72, 0.25, 0))
  // The finger has to lie still until the drag has begun; a move sent earlier would count as a
  // swipe like the one above.
  await expect.poll(() => window.evaluate('vState.front.dragging')).toMatchObject({ id: 2 })
  await put('touchMove', await at('front', 0.414, 0.142, 0))
  await expect.poll(async () => (await element(2)).nx, { timeout: 10_000 }).toBeCloseTo(130 / 314)
  await put('touchCancel')
  await expect.poll(() => window.evaluate('vState.front.dragging'), { timeout: 10_000 }).toBeNull()

  await grab(await at('front', 0.414, 0.142, 0))
  // Reports a move without a pressed button, as when the release happened outside the window.
  // Playwright's own `mouse.move` would still report the button as held, hence the raw protocol
  // session.
  const device = await window.context().newCDPSession(window)
  await device.send('Input.dispatchMouseEvent', { type: 'mouseMoved', x: 5, y: 5, buttons: 0 })
  expect(await window.evaluate('vState.front.dragging')).toBeNull()
  // The drag has to end before this move is applied, otherwise the port would jump towards the
  // window's corner.
  expect((await element(2)).nx).toBeCloseTo(130 / 314)
  // Brings Playwright's own record of the button back in line for the next test.
  await mouse.up()
})

test('a shelf that is held near its end and moved across stays whole', async () => {
  // 0.8 of the depth is close to the end handle but still on the body, so the whole shelf is
  // taken. The tiny step from 0.8 to 0.805 must not push its ends off 0 and 1.
  await grab(await at('plan', 0.2, 0.5, 0.8))
  await moveTo(await at('plan', 170 / 314, 0.5, 0.805))
  await mouse.up()
  expect(await element(4)).toMatchObject({ nx: expect.closeTo(170 / 314), spanNzStart: 0, spanNzEnd: 1 })
})

test('a shelf whose end handle is taken beside its middle and moved across keeps its length', async () => {
  const { x, y } = await at('plan', 0.2, 0.5, 1)
  // Taken 6 px off the handle's middle and moved 1 px further along the shelf. Neither the offset
  // nor the 40 px sideways may change length or position.
  await grab({ x, y: y - 6 })
  await moveTo({ x: x + 40, y: y - 7 })
  await mouse.up()
  expect(await element(4)).toMatchObject({ nx: 0.2, spanNzStart: 0, spanNzEnd: 1 })
})

test('the end handle and the rotate handle beside it are each taken where they are drawn', async () => {
  await grab(await at('plan', 0.2, 0.5, 1))
  await moveTo(await at('plan', 0.2, 0.5, 0.75))
  await mouse.up()
  const { spanNzEnd = 0, angleDeg } = await element(4)
  expect([spanNzEnd, angleDeg]).toEqual([expect.closeTo(0.75, 1), 0])
  // The field repeats the stored share in millimetres, so an end at 0.75 would read 273.
  expect((await shelfFields())[3]).toBe(String(Math.round(spanNzEnd * 364)))

  // The rotate handle sits a fixed 14 canvas pixels beside the end, which is why it is addressed
  // in canvas pixels and not as a share of the cavity.
  const end = `normToCanvas('plan', 0.2, 0.5, ${spanNzEnd}, c.width, c.height)`
  await grab(await onScreen('plan', `{ x: ${end}.x + 14, y: ${end}.y }`))
  // Half of `spanNzEnd` is the shelf's middle, as it starts at 0. A pointer level with the middle
  // and to its right makes a quarter turn, −90 degrees.
  await moveTo(await at('plan', 0.9, 0.5, spanNzEnd / 2))
  await mouse.up()
  expect((await element(4)).angleDeg).toBeCloseTo(-90, 0)
})

test('a dragged port wears a ring that names what is too near, and the pointer reads its place', async () => {
  // 57 mm beside the shelf, then 87 mm; the bore is 70 mm.
  await grab(await at('plan', 0.72, 0.5, 0))
  const to = async (mm: number) => {
    await moveTo(await at('plan', mm / 314, 0.5, 100 / 364))
    return await paintOn(window, 'plan')
  }
  const near = await to(120)
  // 57 mm is less than the bore of 70 mm, so the warning names the shelf. The readout includes the
  // wall: 120 + 18 = 138 mm.
  expect(near.texts).toEqual(expect.arrayContaining(['⚠ CLEARANCE <1×Ø (V-Shelf)', 'X=138mm  Z=100mm']))
  // Gives the port's middle in canvas pixels and the pixels per millimetre. The semicolon before
  // the last array is needed, or that array would be read as an index into the element before it.
  // The outer braces keep the constants out of the page's global scope.
  const [port, scale] = await window.evaluate<[Point, number]>(`{
    const { width, height } = designPlanCanvas
    const [a, b] = [0, 1].map(share => normToCanvas('plan', share, 0.5, 0, width, height, MARGIN))
    const { nx, nz } = DS.elements[1];
    [normToCanvas('plan', nx, 0.5, nz, width, height, MARGIN), (b.x - a.x) / 314]
  }`)
  expect(near.circles).toContainEqual([port.x, port.y, 35 * scale].map(px => expect.closeTo(px)))
  expect((await to(150)).texts).toContain('clearance 1×Ø7.0cm')
  // The ring belongs to the sheet on which the port is dragged, and it goes when the button is
  // released.
  expect((await paintOn(window, 'front')).texts.join()).not.toContain('1×Ø')
  await mouse.up()
  expect((await paintOn(window, 'plan')).texts.join()).not.toContain('1×Ø')
})

test('a placement waits for its own sheet, lands unsnapped and is simulated at once', async () => {
  await window.getByRole('button', { name: '━ H-Brace' }).click()
  await click(await at('plan', 0.8, 0.5, 0.9))
  // The button armed the front sheet, so a click on the plan places nothing and the mode stays on.
  expect(await window.evaluate('[DS.elements.length, vState.front.addMode]')).toEqual([4, 'h_brace'])
  // Its ghost lies across the cavity, at the pointer's height and 18 mm thick.
  await moveTo(await at('front', 0.5, 0.8, 0))
  const [left, right, row] = await window.evaluate<number[]>(`[0, 1].map(share =>
    normToCanvas('front', share, 0, 0, designFrontCanvas.width, designFrontCanvas.height, MARGIN).x
  ).concat(vState.front.my)`)
  const thick = (18 * (right - left)) / 314
  const ghost = [left, row - thick / 2, right - left, thick].map(px => expect.closeTo(px))
  expect((await paintOn(window, 'front')).rects).toContainEqual(ghost)
  // A plate of 314 × 364 × 18 mm is 2.06 L, so a request whose volume is more than 2 L lower must
  // already include the new brace. The wait begins before the click so that the request is not
  // missed.
  const before = await window.evaluate<number>('getBox().volume')
  const simulated = window.waitForRequest(request => request.postDataJSON()?.box?.volume < before - 2)
  // Left of the cavity on purpose: the position is stored as clicked, neither snapped nor held at
  // a wall.
  await click(await at('front', -0.3, 0.8, 0))
  await simulated
  expect(await element(5)).toMatchObject({ type: 'h_brace', nx: expect.closeTo(-0.3, 1), nz: 0.5 })

  window.once('dialog', question => question.accept('70'))
  const { x, y } = await at('front', 0.95, (await element(5)).ny, 0)
  // With the brace alone on the sheet, the double click cannot hit another element. The answer of
  // 70 is limited to 50 mm.
  await window.evaluate('toggleIsolateElement(5)')
  await mouse.dblclick(x, y)
  expect((await element(5)).thickMm).toBe(50)
})

test('placed on the front sheet, a port is in the baffle and not simulated, and a terminal cup is in the back', async () => {
  await window.getByRole('button', { name: '○ Port' }).click()
  await click(await at('front', 0.25, 0.2, 0))
  // `nz` is 0 at the baffle and 1 at the back, which tells where each of the two kinds ends up.
  expect(await element(5)).toMatchObject({ type: 'port', nx: expect.closeTo(0.25, 1), nz: 0 })
  await expect
    .poll(() => window.textContent('#portNote'))
    .toContain('Designer menampilkan 2 port, tapi simulasi hanya menghitung 1.')
  await window.getByRole('button', { name: '▤ Terminal' }).click()
  await click(await at('front', 0.25, 0.1, 0))
  expect(await element(6)).toMatchObject({ type: 'terminal', ny: expect.closeTo(0.1, 1), nz: 1 })
})

test('a free brace is closed at its first corner, and Escape gives one up', async () => {
  const button = window.locator('#hBracePolyBtn')
  await button.click()
  await click(await at('plan', 0.3, 0.5, 0.3))
  // Escape drops the corner that was already set, and the button shows its resting label again.
  await keyboard.press('Escape')
  expect(await button.textContent()).toBe('⬡ H-Brace Bebas')

  await button.click()
  // The second corner lies beyond the wall and is pulled back to 1. The fourth click falls on the
  // first corner and closes the shape without adding a point, so three remain; the mean of 0.3, 1
  // and 0.5 is the 0.6 expected for `nx`.
  for (const [nx, nz] of [
    [0.3, 0.3],
    [1.2, 0.3],
    [0.5, 0.9],
    [0.3, 0.3],
  ])
    await click(await at('plan', nx, 0.5, nz))
  const brace = await element(5)
  expect(brace).toMatchObject({ label: 'H-Brace (bebas)', spanNxEnd: 1, nx: expect.closeTo(0.6, 1) })
  expect(brace.polyPoints).toHaveLength(3)
})

test('a press beside the divider picks its chamber, and a second one lets it go', async () => {
  await reset({ role: 'acoustic_divider' })
  // Isolating the divider keeps the other elements from catching the presses, which are meant for
  // the empty space beside it.
  await window.evaluate('toggleIsolateElement(4)')
  const picked = []
  // The divider is at 0.2, so the first press falls in chamber A and the next two in chamber B.
  // The second press in B clears the choice.
  for (const nx of [0.02, 0.8, 0.9]) {
    await click(await at('plan', nx, 0.5, 0.8))
    picked.push(await window.evaluate('DS.selectedChamberId'))
  }
  expect(picked).toEqual(['chamber-a', 'chamber-b', null])
})

test('keys act after a press on a sheet, but not from a control, under a dialog or in another view', async () => {
  const widthMm = async () => ((await element(4)).nx - 0.2) * 314
  // Focus now rests on the check box, so the arrow and Delete must not reach the shelf. With
  // snapping off, the 5 mm step further down is not rounded either.
  await window.locator('#mvSnap').uncheck()
  await keyboard.press('ArrowRight')
  await keyboard.press('Delete')
  expect(await widthMm()).toBe(0)

  await click(await at('plan', 0.2, 0.5, 0.8))
  await keyboard.press('Shift+ArrowRight')
  expect(await widthMm()).toBeCloseTo(5)
  // A click from script moves no focus, so the sheet still gets the keys while snapping is on
  // again.
  await window.evaluate('mvSnap.click()')
  await keyboard.press('Alt+ArrowDown')
  // Both ends of the shelf draw in by 10 mm: 0 becomes 10 and 364 becomes 354.
  expect((await shelfFields()).slice(2, 4)).toEqual(['10', '354'])

  await window.evaluate("switchView('simulation')")
  await keyboard.press('Delete')
  // Selecting from script is no press on a sheet, so after the change of view Delete must still do
  // nothing.
  await window.evaluate("switchView('designer'); DS.selected = 1")
  await keyboard.press('Delete')
  await window.evaluate('DS.selected = 4; openSettings()')
  await keyboard.press('Backspace')
  expect(await window.evaluate('closeSettings(); DS.elements.length')).toBe(4)
  // The same key works once the dialog is closed, which shows that the dialog was what held it
  // back.
  await keyboard.press('Backspace')
  expect(await window.evaluate('[DS.elements.length, DS.selected]')).toEqual([3, null])
})

test('the overlay lies on the outline, and is asked for again only when that changes', async () => {
  // Found and measured in one step: a late reply replaces the picture.
  const overlay = () => window.evaluate('designPlanSvg.firstElementChild?.getBoundingClientRect().toJSON()')
  // The outline's outer corner lies one wall, 18 mm, outside the cavity on both axes.
  const corner = await at('plan', -18 / 314, 0.5, -18 / 364)
  await expect.poll(overlay).toMatchObject({
    x: expect.closeTo(corner.x, 0),
    y: expect.closeTo(corner.y, 0),
  })
  // Wraps the function to note each sheet it is called for. `push` returns the new length, which
  // is truthy, so the real call still follows. The first redraw finds nothing changed; after the
  // side sheet is marked as failed, that sheet alone is asked for again.
  const asked = await window.evaluate(`{
    const [real, views] = [positionSVGLayer, []]
    positionSVGLayer = (view, ...place) => views.push(view) && real(view, ...place)
    redrawAllViews()
    designSideSvg.dataset.failed = ''
    redrawAllViews()
    positionSVGLayer = real
    views
  }`)
  expect(asked).toEqual(['side'])
})

test('a box without a cavity shows no walls and takes no edit', async () => {
  // Both have to be read while there is still a cavity: the elements arrive as a copy, and the
  // port's place could not be worked out afterwards.
  const [before, port] = [await window.evaluate('DS.elements'), await at('front', 0.72, 0.25, 0)]
  // Two walls of 175 mm use up the whole width of 350 mm. The button's function, the nudge and the
  // press below must all leave the elements as they were.
  await window.evaluate('wallThick.value = 175; redrawAllViews(); addPort(); nudgeSelectedVShelf(0.1, 0)')
  expect(await window.locator('#designFrontSvg').isVisible()).toBe(false)
  await click(port)
  expect(await window.evaluate('DS.elements')).toEqual(before)
})

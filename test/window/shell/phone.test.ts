/*
 * Opens one touch window of 390 by 844 on a project that was put into localStorage beforehand, and
 * checks how the workstation fits small screens and fingers. The tests share this window and run
 * in order, so the one that changes its size puts it back for the next. Places are compared by
 * bounding boxes, which `boxOf` measures from the viewport; the beam test sends raw touch events
 * because a tap can't drag.
 */
import { afterAll, expect, onTestFinished, test } from 'vitest'
import { openWindow } from '../open-window'

const { window, close } = await openWindow({
  viewport: { width: 390, height: 844 },
  hasTouch: true,
  // Stored by a version that took a design file in centimetres.
  before: () => {
    const spk = [{ id: 1, name: 'Kiri', model: 'pt12', x: 0, y: 2, z: 0, az: 0, tilt: 0, gain: 0, delay: 0 }]
    const aud = { w: 2600, z0: 3, z1: 4, ear: 1.2, rake: 0 }
    const project = { room: { w: 3200, l: 46, h: 14, stage: 1 }, aud, spk, mic: [] }
    localStorage.setItem('quorsel.array3d.project', JSON.stringify(project))
  },
})
afterAll(close)

const boxOf = async (id: string) => (await window.locator(`#${id}`).boundingBox())!

test('a stored venue beyond the limits is held to them', async () => {
  // Both widths come down to 200, the room's from 3200 and that of `aud` from 2600, while the
  // length of 46 is within its limit and stays.
  expect(await window.evaluate('Array3D.getRawProject()')).toMatchObject({
    room: { w: 200, l: 46 },
    aud: { w: 200 },
    spk: [{ name: 'Kiri' }],
  })
})

test('the panel switches lie between the viewport and the list, over neither', async () => {
  const [view, list] = [await boxOf('a3d-vpCard'), await boxOf('a3d-venueNav')]
  for (const { y, height } of [await boxOf('a3dToggleVenueBtn'), await boxOf('a3dToggleInspBtn')]) {
    expect(y).toBeGreaterThan(view.y + view.height)
    expect(y + height).toBeLessThan(list.y)
  }
})

test('what the design settings do in the venue is seen at once', async () => {
  const press = (id: string) => window.locator(`#${id}`).tap()
  const settings = window.locator('#a3d-toolbarModal')
  for (const [button, result] of [
    ['a3d-addMic', '#a3d-insp h3 >> text=Mikrofon'],
    ['a3d-addAreaPoly', '#a3d-polyDrawHintBar'],
    ['a3d-subComposerBtn', '.a3d-subComposer'],
  ]) {
    await press('a3d-toolbarOpen')
    await press(button)
    expect([await settings.isVisible(), await window.locator(result).isVisible()]).toEqual([false, true])
  }
  // The last round opened this panel, and it would still be there in the next test.
  await window.evaluate('toggleSubComposerPanel()')
})

test.each([
  ['a phone on its side', 740, 360],
  ['a larger one', 844, 390],
  ['a small one', 568, 320],
  ['an upright tablet', 820, 1180],
  ['a smaller one', 768, 1024],
])('%s shows the map and the curve, and leaves a finger room to scroll', async (_, width, height) => {
  await window.setViewportSize({ width, height })
  // Registered before the first check, so the size goes back even when one fails and the beam test
  // still finds its narrow window.
  onTestFinished(() => window.setViewportSize({ width: 390, height: 844 }))
  const map = await boxOf('a3d-vp')
  expect(Math.min(map.width, map.height)).toBeGreaterThan(180)
  expect(map.height).toBeLessThan(height - 50)
  expect((await boxOf('a3d-resp')).width).toBeGreaterThan(250)
  // Whatever is below can be reached, and nothing lies beside the page.
  await window.locator('#a3d-insp button').last().scrollIntoViewIfNeeded()
  const { y } = (await window.locator('#a3d-insp button').last().boundingBox())!
  expect(y).toBeLessThan(height)
  expect(await window.evaluate('document.documentElement.scrollWidth')).toBe(width)
})

test('a finger drags a beam handle, which stays at its side behind the plot', async () => {
  await window.evaluate("switchView('reverse'); initReverseDesigner()")
  await window.locator('#beamCanvas').scrollIntoViewIfNeeded()
  const { x, y, width } = await boxOf('beamCanvas')
  // Zero degrees points up and positive ones turn to the right, on a circle of 0.357 of the width
  // around the middle. At -30 that is 0.32 of the width from the left and 0.19 from the top. Both
  // use the width, so this holds only for a square plot.
  const at = (degrees: number) => ({
    x: x + width * (0.5 + 0.357 * Math.sin((degrees * Math.PI) / 180)),
    y: y + width * (0.5 - 0.357 * Math.cos((degrees * Math.PI) / 180)),
  })
  const device = await window.context().newCDPSession(window)
  await device.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [at(-30)] })
  for (const degrees of [-60, -120]) {
    await device.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [at(degrees)] })
  }
  await device.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await expect.poll(() => window.textContent('#rev_beamW2')).toBe('120°')
})

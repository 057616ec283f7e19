/*
 * Clicks, drags and frames things in the 3D view by mouse and touch, and checks what got selected
 * or moved. Places in the venue are turned into page positions by repeating the camera's
 * projection, which holds for the view from above as it stands after each reset. Drags over the
 * empty floor move the camera, so a test that still needs those positions has to bring it back
 * first. All tests share one window, and each begins with the same two subwoofer groups.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { ArrayProject } from '../../../app/array/model/array-project'
import { presetCatalogue } from '../../../app/array/model/loudspeakers/loudspeaker-catalogue'
import { arrayFrameParams, heightOverVenue } from '../../../app/array/workspace/scene/framing'
import { framesPass, openWindow, undoStepEnds, venueShows } from '../open-window'

const { window, close } = await openWindow()
afterAll(close)
window.on('dialog', dialog => dialog.accept())

const ask = <Answer>(expression: string): Promise<Answer> => window.evaluate(expression)
const project = () => ask<ArrayProject>('Array3D.getRawProject()')
const press = (id: string) => ask(`document.getElementById('${id}').click()`)
const { mouse, keyboard } = window

type Place = readonly [x: number, y: number, z: number]

/** Where a place in the venue shows on the page, seen from above. */
let onPage: (place: Place) => [x: number, y: number]

beforeAll(() => venueShows(window))

/** Two groups of four 1.21 m wide subwoofers, 1.2 m apart, with a small box right behind the first one's second. */
beforeEach(async () => {
  await press('a3d-newProj')
  await ask(`{
    Array3D.setAudience({ w: 12, z1: 20 })
    Array3D.addSubGroup(4)
    Array3D.setSpeaker({ name: 'Sub Array 1', x: 0, z: 6 })
    Array3D.addSubGroup(4)
    Array3D.setSpeaker({ name: 'Sub Array 2', x: 0, z: 12 })
    Array3D.setSpeaker({ name: 'Front fill kiri', x: -0.6, z: 5.4 })
    Array3D.setSpeaker({ name: 'Array kiri', x: -4 })
    // The inspector lists the cabinets of a group that has delays.
    for (const name of ['Sub Array 1', 'Sub Array 2']) Array3D.setGroupDelayOffset(name, 1)
  }`)
  await window.click('[data-v="top"]')
  const framing = arrayFrameParams(await project(), presetCatalogue())
  const { x, y, width, height } = (await window.locator('#a3d-vp').boundingBox())!
  // The camera's height comes from the app's own framing functions, so the positions stay right
  // when the venue or the viewport gets another shape.
  const eye = heightOverVenue(framing, 12, width / height)
  onPage = place => {
    // Half the height of the view spans π/8, or 22.5°. With 600 pixels and the eye 20 m above the
    // place that is 300 / 0.414 / 20 = 36 pixels per metre; a higher place is nearer to the eye
    // and shows larger. On the page, z runs to the right and x upwards.
    const perMetre = height / 2 / Math.tan(Math.PI / 8) / (eye - place[1])
    return [x + width / 2 + (place[2] - framing.midZ) * perMetre, y + height / 2 - place[0] * perMetre]
  }
  await undoStepEnds(window)
  // The pointer meets what the last frame showed.
  await framesPass(window)
})

const click = async (place: Place) => mouse.click(...onPage(place))

async function drag(from: Place, to: Place): Promise<void> {
  await mouse.move(...onPage(from))
  await mouse.down()
  await mouse.move(...onPage(to), { steps: 4 })
  await mouse.up()
}

async function frame(from: Place, to: Place): Promise<void> {
  await keyboard.down('Shift')
  await drag(from, to)
  await keyboard.up('Shift')
}

const selected = () => window.locator('.a3d-item[aria-selected=true] .a3d-name').allTextContents()
const cabinets = () =>
  window
    .locator('[data-cabinet-select][aria-pressed=true]')
    .evaluateAll(buttons => buttons.map(button => Number((button as HTMLElement).dataset.cabinetSelect)))

/** Where the cabinets of a sub group stand, in decimetres. */
async function places(name = 'Sub Array 1') {
  const { elementX = [], elementZ = [] } = (await project()).spk.find(speaker => speaker.name === name)!
  // Rounded to 10 cm, as a drag by pointer does not land on the exact millimetre.
  return elementX.map((x, i) => [Math.round(10 * x), Math.round(10 * elementZ[i])])
}
const ROW = [
  [-18, 60],
  [-6, 60],
  [6, 60],
  [18, 60],
]

// Cabinet 2 is the one at x = 0.6, as a row runs from −1.8 in steps of 1.2 m. The click on the
// floor leaves Sub Array 2 selected, the last group added before the test.
test.each<[string, Place, string, number[]]>([
  ['a small box among the hit boxes of subwoofers', [-0.6, 1, 5.3], 'Front fill kiri', []],
  ['the top cabinet of a flown array', [-4, 10, -0.85], 'Array kiri', [0]],
  ['a subwoofer', [0.6, 0.6, 6], 'Sub Array 1', [2]],
  ['beside a subwoofer, where four hit boxes overlap', [0.5, 0.6, 6.6], 'Sub Array 1', [2]],
  ['a microphone', [0, 1.4, 8], 'Depan', []],
  ['the floor, which selects nothing else', [-4, 1.2, 17], 'Sub Array 2', []],
])('a click on %s', async (_, place, name, numbers) => {
  await click(place)
  expect(await selected()).toEqual([name])
  expect(await cabinets()).toEqual(numbers)
})

test('a wall hides what stands behind it; right before it, a small cabinet is meant', async () => {
  // 14 m high, from z = 11.35: before the second group.
  await press('a3d-addWall')
  // Selects the microphone first, so that the wall can have been selected only by the click that
  // follows.
  await click([0, 1.4, 8])
  await click([0.6, 0.6, 12])
  expect(await selected()).toEqual(['Dinding 1'])
  await ask(`{
    Array3D.setSpeaker({ name: 'Sub Array 1', z: 10.7 })
    Array3D.setSpeaker({ name: 'Sub Array 2', z: 13 })
  }`)
  // This is on the face of the wall itself, but the cabinet with its centre at z = 10.7 is close
  // enough before it to win.
  await click([0.6, 0.9, 11.35])
  expect([await selected(), await cabinets()]).toEqual([['Sub Array 1'], [2]])
})

test('a subwoofer follows the pointer over the floor, as one undo step', async () => {
  // Remembers where the microphone shows now. A click on this same spot finds it again only if the
  // camera has not moved.
  const camera = onPage([0, 1.4, 8])
  await drag([0.6, 0.3, 6], [2.6, 0.3, 9])
  expect(await places()).toEqual([ROW[0], ROW[1], [26, 90], ROW[3]])
  expect(await places('Sub Array 2')).toEqual(ROW.map(([x]) => [x, 120]))
  // A look at it that slips is no step.
  const [x, y] = onPage([2.6, 0.3, 9])
  // Four pixels are too little to count as a drag: the cabinet stays, and a single undo below
  // still takes back the real one.
  await mouse.move(x, y)
  await mouse.down()
  await mouse.move(x + 4, y)
  await mouse.up()
  expect([(await places())[2], await cabinets()]).toEqual([[26, 90], [2]])
  // The camera stood still meanwhile and answers again.
  await mouse.click(...camera)
  expect(await selected()).toEqual(['Depan'])
  await press('a3d-undoBtn')
  expect(await places()).toEqual(ROW)
  await window.locator('.a3d-item', { hasText: 'Array kiri' }).click()
  // Sideways: however far the camera has glided by the click, only floor passes under the pointer.
  await drag([-4, 1.2, 17], [4, 1.2, 17])
  await framesPass(window, 20)
  await mouse.click(...camera)
  expect(await selected()).toEqual(['Array kiri'])
  expect(await places()).toEqual(ROW)
})

test('a drag is a step between the number that was typed before it and the tick that follows', async () => {
  const panel = window.locator('#a3d-insp')
  await window.locator('.a3d-item', { hasText: 'Array kiri' }).click()
  const states = [await project()]
  for (const edit of [
    () => panel.getByLabel('Gain (dB)', { exact: true }).pressSequentially('6'),
    () => drag([0.6, 0.3, 6], [2.6, 0.3, 9]),
    () => panel.getByLabel('Balik polaritas').click(),
  ]) {
    await edit()
    expect(await project()).not.toEqual(states.at(-1))
    states.push(await project())
  }
  // Takes the present state off and goes on while an older one is left: four states make three
  // undos.
  while (states.pop() && states.length) {
    await press('a3d-undoBtn')
    expect(await project()).toEqual(states.at(-1))
  }
})

test('framed subwoofers of the group with the most are dragged together', async () => {
  // From x = 0 to 3 the frame holds two cabinets of each group, at 0.6 and 1.8 m; at a tie the
  // first group is taken. The next frame holds none and leaves that selection.
  await frame([3, 0.3, 5], [0, 0.3, 13])
  expect(await selected()).toEqual(['Sub Array 1'])
  await frame([3, 0.3, 10], [-1, 0.3, 8])
  expect(await selected()).toEqual(['Sub Array 1'])
  await frame([3, 0.3, 10], [-1, 0.3, 13])
  expect([await selected(), await cabinets()]).toEqual([['Sub Array 2'], [1, 2, 3]])

  await drag([0.6, 0.3, 12], [0.6, 0.3, 15])
  expect((await places('Sub Array 2')).map(([, z]) => z)).toEqual([120, 150, 150, 150])
  await drag([-1.8, 0.3, 12], [-1.8, 0.3, 15])
  expect((await places('Sub Array 2')).map(([, z]) => z)).toEqual([150, 150, 150, 150])
  expect(await cabinets()).toEqual([1, 2, 3])

  // Dragged whole, it takes its anchor along and grows where it stands.
  await frame([4.5, 0.3, 13.5], [-4.5, 0.3, 17])
  await drag([0.6, 0.3, 15], [2.6, 0.3, 15])
  const dragged = await places('Sub Array 2')
  expect(dragged[0]).toEqual([2, 150])
  const panel = window.locator('#a3d-insp')
  expect(Number(await panel.getByLabel('X kiri-kanan').inputValue())).toBeCloseTo(2, 1)
  await panel.getByText('+ Tambah baris').click()
  expect((await places('Sub Array 2')).slice(0, 4)).toEqual(dragged)
})

test('a drag goes on outside the viewport; from the side there is no floor to drag over', async () => {
  const [x, y] = onPage([0.6, 0.3, 6])
  await mouse.move(x, y)
  await mouse.down()
  // Up on the page, above the view, means a larger x. The move after the release has to do
  // nothing, or the cabinet would come back from beyond 10 m.
  await mouse.move(x, 5)
  await mouse.up()
  await mouse.move(x, y + 50)
  const [, , [far]] = await places()
  expect(far).toBeGreaterThan(100)
  await press('a3d-undoBtn')

  await window.click('[data-v="side"]')
  const { left, width, top, height } = await ask<DOMRect>(
    "document.getElementById('a3d-vp').getBoundingClientRect()",
  )
  // The computed positions hold only for the view from above, so grabs are tried all along the
  // side view instead.
  for (let share = 0.1; share < 1; share += 0.1) {
    await mouse.move(left + share * width, top + height * 0.7)
    await mouse.down()
    await mouse.move(left + share * width + 30, top + height * 0.6)
    await mouse.up()
  }
  expect(await places()).toEqual(ROW)
})

test('a finger drags a subwoofer, a second one does not let go of it', async () => {
  const finger = await window.context().newCDPSession(window)
  // Touch events go through the DevTools protocol, which is told of all fingers that are down; the
  // place in the list serves as the finger's id. An end without any lifts them all.
  const put = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...fingers: Place[]) =>
    finger.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: fingers.map((place, id) => ({ id, x: onPage(place)[0], y: onPage(place)[1] })),
    })
  await put('touchStart', [0.6, 0.3, 6])
  await put('touchMove', [1.6, 0.3, 8])
  // The second finger lands on a cabinet of the other group and moves off, but only the first one
  // drags: by 2 and 3 m, to x = 2.6 and z = 9.
  await put('touchStart', [1.6, 0.3, 8], [-1.8, 0.3, 12])
  await put('touchMove', [2.6, 0.3, 9], [-3, 0.3, 16])
  await put('touchEnd')
  expect(await places()).toEqual([ROW[0], ROW[1], [26, 90], ROW[3]])
  expect(await places('Sub Array 2')).toEqual(ROW.map(([x]) => [x, 120]))
})

test('the level under the pointer is that of the map', async () => {
  const tip = window.locator('#a3d-tip')
  await mouse.move(...onPage([-2.4, 1.7, 17]))
  await expect.poll(() => tip.isVisible()).toBe(true)
  // The minus sign is a typographic one that Number would not read, so only the digits are taken
  // and the sign is put back for predictAt.
  const [, level, x, z] = /^(\d+\.\d) dBZ SPL, X −(\d\.\d) m, Z (\d+\.\d) m$/.exec(
    (await tip.textContent())!,
  )!
  expect([Number(x), Number(z)]).toEqual([expect.closeTo(2.4, 0), expect.closeTo(17, 0)])
  // The ears rise by 2° from 1.2 m at z = 3: at 17 m that is 1.2 + 14 × 0.035 = 1.69, the height
  // aimed at above.
  const height = 1.2 + (Number(z) - 3) * Math.tan((2 * Math.PI) / 180)
  expect(
    Math.abs((await ask<number>(`Array3D.predictAt(${-x}, ${height}, ${z})`)) - Number(level)),
  ).toBeLessThan(1)
  await mouse.move(...onPage([-12, 0, 17]))
  expect(await tip.isVisible()).toBe(false)
})

test('an area is drawn corner by corner; Escape or too few corners make none', async () => {
  const hint = window.locator('#a3d-polyDrawHintBar')
  const corners: Place[] = [
    [4, 0, 6],
    [4, 0, 12],
    [-4, 0, 12],
  ]
  const areas = async () => (await project()).areas
  await press('a3d-addAreaPoly')
  for (const corner of corners) await click(corner)
  await keyboard.press('Escape')
  expect([await areas(), await hint.isVisible()]).toEqual([[], false])

  await press('a3d-addAreaPoly')
  for (const corner of corners.slice(1)) await click(corner)
  await hint.locator('button').click()
  expect([await areas(), await hint.isVisible()]).toEqual([[], false])

  await press('a3d-addAreaPoly')
  for (const corner of corners) await click(corner)
  // Over the subwoofers, there and back: while an area is drawn, a drag neither sets a corner nor
  // takes a cabinet along. With the camera back where it was, the computed position of the closing
  // click is right again.
  await drag([0, 0, 6], [0, 0, 7])
  await drag([0, 0, 7], [0, 0, 6])
  // The camera glides a little less far with each frame.
  await framesPass(window, 20)
  // Near enough to the first corner to close the outline.
  await click([4.2, 0, 6.2])
  const [area] = await areas()
  expect(area).toMatchObject({ name: 'Area custom 1', shape: 'poly', ear: 1.2, elev: 4 })
  expect(await selected()).toEqual(['Area custom 1'])
  expect(await places()).toEqual(ROW)
})

test('solo hears what is selected, on a scale of its own', async () => {
  const solo = window.locator('#a3d-soloBtn')
  const level = () => ask<number>('Array3D.predictAt(0, 1.2, 18, 1000)')
  await click([-0.6, 1, 5.3])
  const together = await level()
  await ask("Array3D.setSpeaker({ name: 'Front fill kiri', mute: true })")
  await solo.click()
  expect(await solo.getAttribute('aria-pressed')).toBe('true')
  expect(await window.locator('#a3d-scaleMode').inputValue()).toBe('auto')
  // Solo plays the selected speaker although it is muted: its level stays above 60, yet more than
  // 6 dB below that of all together.
  const alone = await level()
  expect(alone).toBeLessThan(together - 6)
  expect(alone).toBeGreaterThan(60)
  await click([-4, 10, -0.85])
  expect(await level()).toBeGreaterThan(alone)
  await solo.click()
  expect(await window.locator('#a3d-scaleMode').inputValue()).toBe('fixed')
  expect(await window.locator('#a3d-scaleFixedWrap').isVisible()).toBe(true)
})

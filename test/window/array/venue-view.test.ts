/*
 * Checks the 3-D venue of a stored project in a real browser by two measures: the colours of
 * chosen pixels and a count of the frames drawn. The places to sample are worked out from the
 * app's own framing functions, so world metres become viewport pixels without any stored
 * screenshot. The tests up to the balcony share one window and run in order, and each relies on
 * the loudspeaker, theme and view from above that the earlier ones leave behind. The balcony test
 * replaces the stored project, so it comes last in that window; the test without WebGL opens its
 * own.
 */
import { PerspectiveCamera, Vector3 } from 'three'
import { afterAll, beforeAll, expect, inject, onTestFinished, test, vi } from 'vitest'
import type { ArrayProject } from '../../../app/array/model/array-project'
import {
  arrayFrameParams,
  FIELD_OF_VIEW,
  heightOverVenue,
  overview,
  sideExtent,
} from '../../../app/array/workspace/scene/framing'
import { type Colour, coloursAt } from '../colours'
import { framesPass, openWindow } from '../open-window'

// One loudspeaker over a front corner of the audience, and two posts at opposite sides of the room.
const POST = { name: 'Tiang', w: 1, h: 4, d: 2, y: 7, ry: 0 }
/**
 * The loudspeaker points almost straight down at x 7, z 4, so of the four sampled corners only the
 * one at x 6, z 5 is loud. A map that was mirrored or turned would light another corner.
 */
const PROJECT = {
  projectId: 'venue',
  room: { w: 34, l: 30, h: 10, stage: 4 },
  aud: { w: 20, z0: 2, z1: 26, ear: 1.2, rake: 0 },
  spk: [{ id: 1, name: 'Sudut', model: 'pt12', x: 7, y: 5, z: 4, az: 0, tilt: -80, gain: 3, delay: 0 }],
  mic: [],
  walls: [
    { ...POST, id: 2, x: -16, z: 9 },
    { ...POST, id: 3, x: 16, z: 22 },
  ],
  areas: [],
}
const framing = arrayFrameParams(PROJECT as unknown as ArrayProject, new Map())

/**
 * The project lies in local storage under the app's origin before the page loads, so the app opens
 * with it.
 */
const { window, close } = await openWindow({
  storageState: {
    cookies: [],
    origins: [
      {
        origin: new URL(inject('address')).origin,
        localStorage: [{ name: 'quorsel.array3d.project', value: JSON.stringify(PROJECT) }],
      },
    ],
  },
  // Every frame begins by clearing the canvas. The very first is drawn unseen.
  before: () => {
    const clear = WebGL2RenderingContext.prototype.clear
    // Counts for the viewport's visible canvas alone, so other WebGL canvases don't disturb the
    // number. The count lives on the page's global object and begins again after a reload.
    WebGL2RenderingContext.prototype.clear = function (mask) {
      const canvas = this.canvas as HTMLCanvasElement
      if (canvas.closest('#a3d-vp') && !canvas.hidden)
        Object.assign(globalThis, { venueFrames: venueFrames() + 1 })
      clear.call(this, mask)
    }
    const venueFrames = () => (globalThis as { venueFrames?: number }).venueFrames ?? 0
  },
})
afterAll(close)

const ask = <Answer>(expression: string): Promise<Answer> => window.evaluate(expression)
const frames = () => ask<number>('globalThis.venueFrames ?? 0')

/** Waits until the maps are there and the last frame is drawn. */
async function venueRests(): Promise<void> {
  // No count equals -1, so the first look can't pass: rest needs two looks in a row with the same
  // count above zero. Counts of 3, 5, 5 pass at the third look.
  let before = -1
  const rests = async () => {
    const isMapped = await ask<boolean>(
      "document.querySelector('#a3d-legend span') && !document.getElementById('a3d-busy').textContent",
    )
    await framesPass(window)
    const now = await frames()
    const same = now > 0 && now === before
    before = now
    return isMapped && same
  }
  await vi.waitUntil(rests, { timeout: 30_000, interval: 400 })
}
beforeAll(venueRests)

const viewportSize = async () => (await window.locator('#a3d-vp').boundingBox())!
const colours = (points: number[][]) => coloursAt(window, '#a3d-vp', points)
const backdrop = async () => (await colours([[5, 300]]))[0]
/**
 * Allows each channel to differ by up to 11.
 */
const isSame = (a: Colour, b: Colour) => a.every((part, i) => Math.abs(part - b[i]) < 12)

/** Which corners of the audience the map shows as loud in the view from above: front right, front left, back ones. */
async function loudCorners(): Promise<boolean[]> {
  const { width, height } = await viewportSize()
  const cameraHeight = heightOverVenue(framing, PROJECT.aud.w, width / height)
  // Pixels per metre at ear height, where the map lies, for a lens of 45° from top to bottom. With
  // a viewport 800 px high and the camera 40 m above the ears, 400 / 0.414 / 40 gives about 24 px.
  // On the screen z runs to the right and x upwards.
  const perMetre = height / 2 / Math.tan(Math.PI / 8) / (cameraHeight - PROJECT.aud.ear)
  const corners = [
    [6, 5],
    [-6, 5],
    [6, 22],
    [-6, 22],
  ].map(([x, z]) => [width / 2 + (z - framing.midZ) * perMetre, height / 2 - x * perMetre])
  // Loud parts of the map are rich in red or green, quiet ones are blue, so the sum of the two
  // tells them apart.
  return (await colours(corners)).map(([red, green]) => red + green > 200)
}
const FRONT_RIGHT_ONLY = [true, false, false, false]

test('from above, the map lies on the audience as the sound does', async () => {
  await window.click('[data-v="top"]')
  expect(await window.getAttribute('[data-v="top"]', 'aria-pressed')).toBe('true')
  await venueRests()
  expect(await loudCorners()).toEqual(FRONT_RIGHT_ONLY)
})

test('edits cost one frame together, keep the painted map, and an idle view draws nothing', async () => {
  const before = await frames()
  await window.waitForTimeout(600)
  expect(await frames()).toBe(before)

  // Without timers no new map follows the edits.
  const drawn = await ask(`(async () => {
    const { setTimeout, venueFrames: before } = globalThis
    globalThis.setTimeout = () => 0
    for (const h of [11, 12, 13]) Array3D.setRoom({ h })
    Array3D.setSpeaker({ name: 'Sudut', x: 7 })
    for (let i = 0; i < 3; i++) await new Promise(requestAnimationFrame)
    globalThis.setTimeout = setTimeout
    return venueFrames - before
  })()`)
  // All four edits happen in one task, and the three animation frames awaited after them would
  // reveal a second drawing.
  expect(drawn).toBe(1)
  expect(await loudCorners()).toEqual(FRONT_RIGHT_ONLY)
})

test('a view that is not shown draws nothing, and draws what it missed when it is shown again', async () => {
  await ask("switchView('simulation')")
  const hidden = await frames()
  await ask("Array3D.setSpeaker({ name: 'Sudut', x: -7 })")
  // Runs even if the test fails, because later tests expect the loud corner at the front right.
  onTestFinished(async () => {
    await ask("Array3D.setSpeaker({ name: 'Sudut', x: 7 })")
    await venueRests()
  })
  // The new map must be finished before the count is compared, or a frame it caused would come too
  // late to be noticed.
  await expect.poll(() => window.locator('#a3d-busy').textContent()).toBe('')
  expect(await frames()).toBe(hidden)
  await ask("switchView('array')")
  await venueRests()
  expect(await loudCorners()).toEqual([false, true, false, false])
})

test('it does so too when it was away between two frames, so that no change of size tells of its return', async () => {
  const plot = () => ask<string>("document.getElementById('a3d-resp').toDataURL()")
  const darkPlot = await plot()
  onTestFinished(async () => {
    await window.click('#themeToggleBtn')
    await venueRests()
  })
  // The await yields to microtasks only, so the browser lays out nothing while the view is away,
  // and a ResizeObserver would find the size it already knew.
  await ask(`(async () => {
    switchView('simulation')
    document.getElementById('themeToggleBtn').click()
    await Promise.resolve()
    switchView('array')
  })()`)
  await expect.poll(backdrop).toEqual([255, 255, 255])
  await expect.poll(async () => (await plot()) === darkPlot).toBe(false)
})

test('from the side nothing is foreshortened', async () => {
  await window.click('[data-v="side"]')
  await venueRests()
  const { width, height } = await viewportSize()
  // This scale holds at every depth. In a perspective view the farther post would look smaller,
  // and its edges would miss the points below.
  const perMetre = width / 2 / sideExtent(framing, width / height).halfW
  const at = (z: number, y: number) => [
    width / 2 + (z - framing.midZ) * perMetre,
    height / 2 - (y - framing.midY) * perMetre,
  ]
  // Just inside and just outside the edges of both posts, of which one stands 32 m behind the other.
  const edges = PROJECT.walls.map(({ z, y }) => [
    [at(z - 0.7, y), at(z + 0.7, y), at(z, y - 1.7), at(z, y + 1.7)],
    [at(z - 1.3, y), at(z + 1.3, y), at(z, y - 2.3), at(z, y + 2.3)],
  ])
  const [empty, ...shown] = await colours([at(14, 8), ...edges.flat(2)])
  const isPost = shown.map(colour => !isSame(colour, empty))
  // Four points inside a post, then four outside. The post at z 9 reaches from z 8 to 10, so 8.3
  // shows it and 7.7 shows what is behind.
  const once = [true, true, true, true, false, false, false, false]
  expect(isPost).toEqual([...once, ...once])
  await window.click('[data-v="top"]')
})

test('the viewport moves into its window and back, with its one canvas', async () => {
  const place = () => ask('document.getElementById("a3d-vpCard").nextElementSibling?.id')
  const home = await place()
  // A mark on the element itself: a canvas made anew would lack it.
  await ask('document.querySelector("#a3d-vp canvas").isTheOne = true')
  const isTheOne = () => ask('document.querySelector("#a3d-vp canvas").isTheOne')

  await window.click('#a3d-popOutBtn')
  const head = (await window.locator('#floatArrayHead').boundingBox())!
  await window.mouse.move(head.x + 150, head.y + 12)
  await window.mouse.down()
  // Held 150 px from the left and 12 px from the top, the window would land at -90, -52; it has to
  // stop at 0, 0.
  await window.mouse.move(60, -40, { steps: 3 })
  await window.mouse.up()
  expect(await window.locator('#floatArrayWin').boundingBox()).toMatchObject({ x: 0, y: 0, width: 900 })
  // Frames the venue anew, for the window's proportions.
  await window.click('#a3d-centerViewBtn')
  await venueRests()
  expect(await window.locator('#floatArrayBody canvas').count()).toBe(1)
  expect([await isTheOne(), await loudCorners()]).toEqual([true, FRONT_RIGHT_ONLY])

  await window.click('#floatArrayCloseBtn')
  // loudCorners reckons with a camera height that fits the present proportions, so the view is
  // centred again after each move.
  await window.click('#a3d-centerViewBtn')
  await venueRests()
  expect([await place(), await window.isVisible('#floatArrayWin')]).toEqual([home, false])
  expect([await isTheOne(), await loudCorners()]).toEqual([true, FRONT_RIGHT_ONLY])
})

test('the venue follows the theme, and survives the loss of the graphics card', async () => {
  const dark = await backdrop()
  await window.click('#themeToggleBtn')
  await expect.poll(backdrop).toEqual([255, 255, 255])
  await window.click('#themeToggleBtn')
  await expect.poll(backdrop).toEqual(dark)

  // A context can be restored only after a listener has prevented the default of its lost event,
  // so the request waits in a timer until that event has been dispatched.
  await ask(`new Promise(resolve => {
    const canvas = document.querySelector('#a3d-vp canvas')
    const card = canvas.getContext('webgl2').getExtension('WEBGL_lose_context')
    canvas.addEventListener('webglcontextlost', () => setTimeout(() => card.restoreContext()))
    canvas.addEventListener('webglcontextrestored', resolve)
    card.loseContext()
  })`)
  await venueRests()
  expect(await loudCorners()).toEqual(FRONT_RIGHT_ONLY)
})

test('a balcony hides the floor under it, also where the middle of the floor is nearer', async () => {
  // Its map lies at 4 + 1.2 = 5.2 m, one metre under the loudspeaker, and covers only the back of
  // the floor. Drawing surfaces in order of their middles could paint the floor over it.
  const balcony = { id: 4, name: 'Balkon', w: 20, z0: 18, z1: 26, ear: 1.2, rake: 0, elev: 4, thickness: 0.5 }
  const over = { ...PROJECT.spk[0], x: -7, y: 6.2, z: 19, tilt: -90, gain: 0 }
  const project = { ...PROJECT, spk: [over], areas: [balcony], walls: [] } as unknown as ArrayProject
  await window.evaluate(
    text => localStorage.setItem('quorsel.array3d.project', text),
    JSON.stringify(project),
  )
  await window.reload()
  await venueRests()

  const { width, height } = await viewportSize()
  const camera = new PerspectiveCamera(FIELD_OF_VIEW, width / height)
  const { position, target } = overview(arrayFrameParams(project, new Map()), project, width / height)
  camera.position.set(...position)
  camera.lookAt(...target)
  // Brings the matrices that project() reads up to date with the rotation from lookAt.
  camera.updateMatrixWorld()
  const { x, y } = new Vector3(-6.5, 5.2, 19).project(camera)
  // Projected coordinates run from -1 to 1 with y upwards, pixels from the top left: 0.5, 0.5 in
  // 1000 by 800 px is 750, 200.
  const [[red]] = await colours([[((1 + x) / 2) * width, ((1 - y) / 2) * height]])
  // Beside the aim ray, a metre under the loudspeaker, the balcony's map is yellow; the floor's is blue.
  expect(red).toBeGreaterThan(110)
})

test('without WebGL a line in the place of each 3-D view says so', async () => {
  const { window, close } = await openWindow({
    before: () => {
      const { getContext } = HTMLCanvasElement.prototype
      // Refuses webgl2 alone, so plots on 2-D canvases still work.
      HTMLCanvasElement.prototype.getContext = function (this: HTMLCanvasElement, ...asked: [string]) {
        return asked[0] === 'webgl2' ? null : getContext.apply(this, asked)
      } as typeof getContext
    },
  })
  // Other views may hold the same line while hidden, so only a visible one counts.
  const line = window.getByText('Browser ini tidak menyediakan grafik 3D (WebGL).').filter({ visible: true })
  expect(await window.locator('#a3d-vp').filter({ has: line }).count()).toBe(1)
  await window.evaluate("switchView('designer')")
  await window.locator('[data-panel="3d"]').filter({ has: line }).waitFor()
  await window.evaluate("switchView('internal')")
  await window.selectOption('#internalView', 'exploded')
  await window.locator('.internal-pictures').filter({ has: line }).waitFor()
  await close()
})

import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { AudienceArea, PolygonArea } from '../../model/array-project'
import type { PlaneKey } from '../../model/maps/coverage-planes'
import { BELOW_RGB, COLOR_RGB } from '../../model/maps/map-colours'

// Keeps lit-html rendering and the legend's stylesheet out of these tests, which have no real
// document.
vi.mock('./map-legend', () => ({ drawLegend() {} }))

const speaker = { id: 1, name: 'Titik', model: 'pt12', x: 0, y: 2, z: 0, az: 0, tilt: 0, gain: 0, delay: 0 }
const project = {
  projectId: 'small',
  room: { w: 10, l: 20, h: 5, stage: 3 },
  aud: { w: 8, z0: 2, z1: 15, ear: 1.2, rake: 0 },
  spk: [speaker],
  mic: [],
}
const controls = () => ({
  'a3d-band': { value: '1000' },
  'a3d-weighting': { value: 'Z' },
  'a3d-mode': { value: 'coh' },
  'a3d-res': { value: '0.5' },
  'a3d-scaleMode': { value: 'auto' },
  'a3d-scaleFixedVal': { value: '' },
  'a3d-showGridIsobar': { checked: false },
  'a3d-busy': { textContent: '' },
})

/** A workspace that has just loaded with the small project, without a 3-D view: `shown` are the planes it was told. */
async function open() {
  // The map modules keep their state at module level: generation, scale, canvases, prepared
  // planes. Without the reset, one test would inherit the maps of another. The imports must
  // therefore stay dynamic and come after it.
  vi.resetModules()
  const { provide } = await import('../redraw')
  const maps = await import('./coverage-maps')
  const scale = await import('./map-scale')
  const { planeCanvas } = await import('./map-planes')
  const { P } = await import('../project-store')
  const shown: unknown[] = []
  provide({ showMap: plane => void shown.push(plane) })
  /** Red, green and blue of every pixel of a plane. */
  const colours = (plane: PlaneKey) => {
    // `picture` is what the fake putImageData stored, so the plane must have been painted before.
    // A pixel has four bytes, of which the alpha is dropped; the result lists each distinct colour
    // once.
    const { data } = (planeCanvas(plane) as unknown as { picture: ImageData }).picture
    const pixels = Array.from({ length: data.length / 4 }, (_, i) => data.slice(4 * i, 4 * i + 3).join())
    return [...new Set(pixels)]
  }
  return { maps, scale, P, shown, colours, provide }
}

let page: ReturnType<typeof controls>
beforeEach(() => {
  // Only the timeouts are faked. The clock that ends a turn stays real unless a test replaces it.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  page = controls()
  vi.stubGlobal('localStorage', { getItem: () => JSON.stringify(project), setItem() {} })
  vi.stubGlobal('document', {
    addEventListener: () => {},
    getElementById: (id: keyof typeof page) => page[id] ?? null,
    createElement: () => {
      const canvas = {
        getContext: () => ({ putImageData: (picture: unknown) => Object.assign(canvas, { picture }) }),
      }
      return canvas
    },
  })
  // An ordinary function, because the code calls it with `new`, which an arrow function doesn't
  // allow.
  vi.stubGlobal('ImageData', function (this: object, data: Uint8ClampedArray) {
    Object.assign(this, { data })
  })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

test('a burst of edits gives one run over all planes, 60 ms after the last', async () => {
  const { maps, shown } = await open()
  maps.ensureMap()
  // The first request would fire at 60 ms. The second, at 30 ms, moves that to 90 ms, so at 89 ms
  // nothing is shown yet.
  await vi.advanceTimersByTimeAsync(30)
  maps.scheduleMap()
  expect(page['a3d-busy'].textContent).toBe('Menghitung…')
  await vi.advanceTimersByTimeAsync(59)
  expect(shown).toEqual([])
  await vi.advanceTimersByTimeAsync(1000)
  expect(shown).toEqual(['floor', 'stage'])
  expect(page['a3d-busy'].textContent).toBe('')
  // There are maps by now, so ensureMap must not start a second run.
  maps.ensureMap()
  await vi.advanceTimersByTimeAsync(1000)
  expect(shown.length).toBe(2)
})

// An empty field falls back to the default top of 135. In automatic mode the field is ignored, and
// 126 follows from the loudest seat.
test.each([
  ['fixed', '', 135],
  ['fixed', '120', 120],
  ['auto', '120', 126],
])('with the scale "%s" and the field "%s" red stands at %d dB', async (mode, value, top) => {
  page['a3d-scaleMode'].value = mode
  page['a3d-scaleFixedVal'].value = value
  const { maps, scale } = await open()
  scale.setArrayScaleMode()
  await vi.advanceTimersByTimeAsync(1000)
  expect(maps.scaleTop).toBe(top)
})

test('the stage takes the floor’s scale, even when its top is 0 dB', async () => {
  const { maps, scale, P, colours } = await open()
  P.spk[0].gain = -96
  P.spk[0].az = 180
  scale.setArrayScaleMode()
  await vi.advanceTimersByTimeAsync(1000)
  expect(maps.scaleTop).toBeCloseTo(0)
  // The whole stage shows the first colour alone, as it would not if it had a scale of its own or
  // if a top of 0 counted as missing.
  expect(colours('stage')).toEqual([COLOR_RGB[0].join()])
})

const atSpeaker = { id: 7, name: 'Balkon', ear: 1.2, elev: 0.8, thickness: 0.3 }
/**
 * Two arms at x −8 to −6 and 6 to 8, joined behind z 18. The speaker at x 0, z 0 lies inside the
 * bounding rectangle but outside the polygon.
 */
const horseshoe: PolygonArea['points'] = [
  [-8, -3],
  [-6, -3],
  [-6, 18],
  [6, 18],
  [6, -3],
  [8, -3],
  [8, 20],
  [-8, 20],
]
// The floor alone gives 126. Seats far away leave it there, seats close to the speaker raise it to
// 135, and the horseshoe must not count the loud points in its gap.
test.each<[string, AudienceArea, number]>([
  ['far seats', { ...atSpeaker, w: 8, z0: 80, z1: 90, rake: 0 }, 126],
  ['the loudest seats', { ...atSpeaker, w: 2, z0: 0.7, z1: 1.7, rake: 0 }, 135],
  ['a balcony around the speaker', { ...atSpeaker, shape: 'poly', points: horseshoe }, 126],
])('with %s every plane is painted on the scale of the loudest seat', async (_, area, top) => {
  const { maps, scale, P, colours } = await open()
  P.areas.push(area)
  const planes = async () => {
    await vi.advanceTimersByTimeAsync(1000)
    return [colours('floor'), colours('stage'), colours(area.id)]
  }
  scale.setScaleMode('auto')
  const automatic = await planes()
  expect(maps.scaleTop).toBe(top)
  // Pinning the scale to the top just found must repaint all three planes in the same colours,
  // which shows that they shared it.
  scale.setScaleMode('fixed', top)
  expect(await planes()).toEqual(automatic)
})

test('the map and the headroom follow a wall that moves', async () => {
  const { maps, P, colours } = await open()
  const { headroomAt } = await import('../response/headroom')
  const [beside, inFront] = [20, 0]
  const wall = { id: 1, name: 'Dinding', x: beside, y: 2, z: 5, w: 10, h: 6, d: 0.2, ry: 0 }
  P.walls.push(wall)
  const withWallAt = async (x: number) => {
    // The wall is changed in place. The prepared planes notice because they compare a JSON text of
    // the walls, not the objects.
    wall.x = x
    maps.scheduleMap()
    await vi.advanceTimersByTimeAsync(1000)
    return { map: colours('floor').join(), ...headroomAt([0, 1.2, 10]) }
  }
  const clear = await withWallAt(beside)
  const shaded = await withWallAt(inFront)
  expect(shaded.map).not.toBe(clear.map)
  // The wall at z 5 stands between the speaker at z 0 and the seat at z 10, which gets quieter and
  // so gains headroom.
  expect(shaded.headroomDb).toBeGreaterThan(clear.headroomDb + 3)
  expect(await withWallAt(beside)).toEqual(clear)
})

test('when every speaker is muted the planes are below the scale and the page says why', async () => {
  const { maps, scale, P, colours } = await open()
  P.spk[0].mute = true
  scale.setArrayScaleMode()
  await vi.advanceTimersByTimeAsync(1000)
  expect([maps.scaleTop, page['a3d-busy'].textContent]).toEqual([0, 'Semua speaker dimatikan.'])
  expect([...colours('floor'), ...colours('stage')]).toEqual([BELOW_RGB.join(), BELOW_RGB.join()])
})

test('an edit ends the run at its next pause, and the unfinished plane keeps its picture', async () => {
  const { maps, scale, P, shown, colours } = await open()
  scale.setArrayScaleMode()
  await vi.advanceTimersByTimeAsync(1000)
  const before = colours('floor')

  // Every look at the clock ends the turn.
  let now = 0
  // Each reading is 100 ms later than the last, so a run pauses wherever it looks at the clock,
  // and its progress can be seen.
  vi.spyOn(performance, 'now').mockImplementation(() => (now += 100))
  P.spk[0].gain = -50
  scale.setScaleMode('fixed', 126)
  await vi.advanceTimersByTimeAsync(62)
  expect(page['a3d-busy'].textContent).toMatch(/^Menghitung… \d+%$/)
  maps.scheduleMap()
  // 50 ms is enough for the old run to stop and too short for the new one to start, so the count
  // stays at 2.
  await vi.advanceTimersByTimeAsync(50)
  expect([shown.length, colours('floor')]).toEqual([2, before])
  expect(page['a3d-busy'].textContent).toBe('Menghitung…')
  await vi.advanceTimersByTimeAsync(5000)
  expect([shown.length, colours('floor')]).toEqual([4, [BELOW_RGB.join()]])
})

test('planes too large for their room show the edit, plot included, before they are painted in full', async () => {
  // doMock isn't hoisted, so it has to stand before open(), which imports the modules anew. Room
  // for only 5000 forces a sketch first.
  vi.doMock('../../model/maps/coverage-planes', async original => ({
    ...(await original()),
    roomFor: () => 5000,
  }))
  const { maps, shown, provide } = await open()
  vi.doUnmock('../../model/maps/coverage-planes')
  provide({ drawResp: () => void shown.push('plot') })
  maps.scheduleMap()
  await vi.advanceTimersByTimeAsync(1000)
  expect(shown).toEqual(['floor', 'stage', 'plot', 'floor', 'stage', 'plot'])
  expect(page['a3d-busy'].textContent).toBe('')
})

test('a failure is told, and the next run starts afresh', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { maps, provide } = await open()
  provide({
    showMap() {
      throw new Error('no texture')
    },
  })
  maps.scheduleMap()
  await vi.advanceTimersByTimeAsync(1000)
  expect(page['a3d-busy'].textContent).toBe('Gagal menghitung: no texture')
  expect(log).toHaveBeenCalledWith('[Array3D] computeMap failed:', expect.any(Error))
  provide({ showMap() {} })
  // The failed run never counted as having computed a map and is no longer running, so ensureMap
  // may ask again.
  maps.ensureMap()
  await vi.advanceTimersByTimeAsync(1000)
  expect(page['a3d-busy'].textContent).toBe('')
})

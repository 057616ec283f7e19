/*
 * Checks that `heldToLimits` brings an oversized project down to sizes that `demandSizes` accepts,
 * and leaves one within the limits alone. It writes into the project it is given, so the tests
 * look at their own object afterwards and call `example` again for a project to compare with.
 */
import { expect, test } from 'vitest'
import type { ArrayProject } from './array-project'
import { defaultProject, newSpeaker } from './default-project'
import { MODELS } from './loudspeakers/loudspeaker-catalogue'
import { activeElements } from './prediction/elements'
import { cornerWithin, demandSizes, heldToLimits } from './venue-limits'

const example = () => defaultProject('test', MODELS)

test('a venue in centimetres is held to the limits, keeps its speakers and still has its floors', () => {
  const points = JSON.parse('[[-500, 0], [500, 0], [0, 3000]]')
  const project: ArrayProject = {
    ...example(),
    room: { w: 3200, l: 4600, h: 1400, stage: 800 },
    aud: { w: 2600, z0: 300, z1: 4000, ear: 120, rake: 2 },
    areas: [{ id: 20, name: 'Balkon', shape: 'poly', points, ear: 1.2, elev: 400, thickness: 0.6 }],
  }
  expect(() => demandSizes(project)).toThrow('(3200)')
  expect(() => demandSizes(heldToLimits(project, MODELS))).not.toThrow()
  expect(project).toMatchObject({
    room: { w: 200, l: 300, h: 60, stage: 40 },
    aud: { w: 200, z0: 0, z1: 300, ear: 30, rake: 2 },
    spk: example().spk,
  })
  // The polygon shrinks as a whole and keeps its shape: 3000 becomes 300, and the same factor of
  // 0.1 takes ±500 to ±50.
  expect(points.flat().map(Math.round)).toEqual([-50, 0, 50, 0, 0, 300])
})

test('a corner that is drawn too far away stops where the polygon has its greatest size', () => {
  const corners = JSON.parse('[[-10, 5], [30, 20]]')
  expect(cornerWithin([], [900, 900])).toEqual([900, 900])
  expect(cornerWithin(corners, [0, 40])).toEqual([0, 40])
  // The limits count from the opposite side of the corners already drawn: 30 - 200 = -170 across
  // and 5 + 300 = 305 in depth.
  expect(cornerWithin(corners, [-2000, 4000]).map(Math.round)).toEqual([-170, 305])
})

test('a venue within the limits stays as it is', () => {
  expect(heldToLimits(example(), MODELS)).toEqual(example())
})

test('too many cabinets are taken from the longest speakers', () => {
  const project = example()
  const subgrid = { rows: 10, perRow: 100, spacingX: 1, spacingZ: 1 }
  project.spk.push({ ...newSpeaker(20, 'Subs', 'sub18', { x: 0, y: 0, z: 0 }), subgrid })
  for (const flown of project.spk.slice(0, 2)) flown.n = 1000
  const elements = activeElements({ project: heldToLimits(project, MODELS), models: MODELS })
  const counts = project.spk.map(({ id }) => elements.filter(({ speakerId }) => speakerId === id).length)
  // The first two speakers end level at 665 and the group at 600 of its 10 × 100, while speakers
  // with a single element keep it.
  expect(counts).toEqual([665, 665, 1, 1, 1, 1, 600])
})

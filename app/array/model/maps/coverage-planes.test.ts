/*
 * Checks which planes of a project carry a coverage map and where their listening points lie.
 * `coveragePlanes` puts the floor and the stage first, so the extra areas under test start at
 * index 2, and `pointsOver` then divides a plane into cells.
 */
import { expect, test } from 'vitest'
import type { AudienceArea } from '../array-project'
import { defaultProject } from '../default-project'
import { MODELS } from '../loudspeakers/loudspeaker-catalogue'
import { coveragePlanes, pointsOver } from './coverage-planes'

const example = () => defaultProject('test', MODELS)

// Cells are rounded to a whole number per side, so their edge only comes close to the wanted one:
// a floor about 26 m wide gives 65 cells at 0.4 m and 104 at 0.25 m. At 100 m the rounding would
// leave none, and the minimum of 2 per side holds.
test.each([
  ['floor', 0.4, [65, 93]],
  ['stage', 0.4, [56, 20]],
  ['floor', 0.25, [104, 148]],
  ['stage', 100, [2, 2]],
])('the example’s %s has its cells at %d m', (key, resolution, size) => {
  const plane = coveragePlanes(example()).find(plane => plane.key === key)!
  const { nx, nz, points } = pointsOver(plane, resolution)
  expect([nx, nz]).toEqual(size)
  expect(points.z.length).toBe(nx * nz)
})

test('the ears of a raked tier rise from its front row over its floor', () => {
  const balcony: AudienceArea = {
    id: 3,
    name: 'Balkon',
    w: 10,
    z0: 20,
    z1: 30,
    ear: 1.2,
    rake: 45,
    elev: 4,
    thickness: 1,
  }
  const planes = coveragePlanes({ ...example(), areas: [balcony] })
  expect(planes.map(({ key, label }) => [key, label])).toEqual([
    ['floor', '(lantai utama)'],
    ['stage', '(panggung)'],
    [3, '(Balkon)'],
  ])
  // Two rows over 10 m have their middles 2.5 and 7.5 m behind the front. At 45° the ears rise as
  // much: 4 + 1.2 + 2.5 = 7.7 and 4 + 1.2 + 7.5 = 12.7.
  const { x, y, z } = pointsOver(planes[2], 5).points
  const rounded = [x, y, z].map(values => Array.from(values, value => Number(value.toFixed(9))))
  expect(rounded).toEqual([
    [-2.5, 2.5, -2.5, 2.5],
    [7.7, 7.7, 12.7, 12.7],
    [22.5, 22.5, 27.5, 27.5],
  ])
})

test('a polygon counts as its bounding rectangle, flat', () => {
  const points: [number, number][] = [
    [2, 10],
    [8, 12],
    [4, 20],
  ]
  const corner: AudienceArea = { id: 4, name: 'Sudut', shape: 'poly', points, ear: 1, elev: 2, thickness: 1 }
  // Without at least three corners an area gets no plane, so only `corner` is left.
  const broken = { ...corner, id: 5, points: [] }
  const [plane, ...more] = coveragePlanes({ ...example(), areas: [broken, corner] }).slice(2)
  expect(more).toEqual([])
  expect(plane).toMatchObject({ w: 6, xOffset: 5, z0: 10, z1: 20, rake: 0, elev: 2 })
})

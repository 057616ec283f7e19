/*
 * Runs a plane's predictions over 247 floor points and checks their levels and their cost. A
 * stand-alone `predict` gives the expected level of a point, and a counting obstacle check gives
 * the cost. `finished` drives a generator to its end and adds the count of that run alone. The
 * speakers are edited in place, so each call of `elements()` sees the latest edit.
 */
import { expect, test } from 'vitest'
import { defaultProject } from '../default-project'
import { MODELS } from '../loudspeakers/loudspeaker-catalogue'
import { activeElements } from '../prediction/elements'
import { bandFreqs, predict } from '../prediction/prediction'
import { coveragePlanes, pointsOver } from './coverage-planes'
import { PlaneLevels, type Predicting } from './plane-levels'

const freqs = bandFreqs('1000')
/** Of the sum at one point. */
const BYTES = 96

/** The example's floor as 13 × 19 points, with room for the sums of some of them. */
function floor(kept: number) {
  const project = defaultProject('test', MODELS)
  const grid = pointsOver(coveragePlanes(project)[0], 2)
  let paths = 0
  // Counts the paths that are tested and blocks none, as a count above 0 is never below it.
  const obstacles = { meshOcclusionCheck: () => ++paths < 0 }
  const plane = new PlaneLevels(grid, { freqs, coherent: true, obstacles }, kept * BYTES)
  const elements = () => activeElements({ project, models: MODELS })
  const finished = (predicting: Predicting) => {
    paths = 0
    let step = predicting.next()
    while (!step.done) step = predicting.next()
    return { ...step.value, paths }
  }
  const { x, y, z } = grid.points
  /** Levels leave in single precision. */
  const plainAt = (cell: number) =>
    expect.closeTo(predict([x[cell], y[cell], z[cell]], freqs, true, elements()), 4)
  return { fill: project.spk[4], plane, elements, finished, plainAt }
}

test('without room for every sum, an edit shows all over the plane at the cost of its speaker, and then in full', () => {
  const { fill, plane, elements, finished, plainAt } = floor(70)
  finished(plane.first(elements()))
  // Leaves the fill after one step, so `first` has to start again from the first point.
  plane.all().next()
  fill.x = 7

  const first = finished(plane.first(elements()))
  expect([first.nx, first.nz, first.paths, plane.isComplete]).toEqual([7, 10, 2 * 70, false])
  // 7 of 13 columns and 10 of 19 rows are every second one: entry 8 is row 2, column 2, cell 2 ×
  // 13 + 2 = 28.
  const everyOther = Array.from({ length: 70 }, (_, i) => 2 * 13 * Math.floor(i / 7) + 2 * (i % 7))
  expect([...first.levels]).toEqual(everyOther.map(plainAt))

  const all = finished(plane.all())
  // The other 177 points have no kept sum, so each costs a path for every element.
  expect([all.nx, all.nz, all.paths, plane.isComplete]).toEqual([
    13,
    19,
    (247 - 70) * elements().length,
    true,
  ])
  expect([...all.levels]).toEqual(Array.from(all.levels, (_, cell) => plainAt(cell)))
})

// No room still gives the four corners, and room beyond 247 sums adds no points.
test.each([
  [0, 2, 2],
  [247, 13, 19],
  [9000, 13, 19],
])('with room for %i sums the first levels are %i × %i', (kept, nx, nz) => {
  const { plane, elements, finished, plainAt } = floor(kept)
  const first = finished(plane.first(elements()))
  expect([first.nx, first.nz, first.levels.at(-1)]).toEqual([nx, nz, plainAt(246)])
})

test('a plane gives up its fields when others need the room, and begins anew when its sum has another size', () => {
  const { fill, plane, elements, finished } = floor(9000)
  const pathsAfterGain = (gain: number) => {
    fill.gain = gain
    return finished(plane.first(elements())).paths
  }
  pathsAfterGain(0)
  expect(pathsAfterGain(1)).toBe(0)
  // All 247 sums still fit, so the plane may go on, but the next gain edit costs one path a point.
  expect(plane.takesRoom(247 * BYTES)).toBe(true)
  expect(pathsAfterGain(2)).toBe(247)
  expect(plane.takesRoom(246 * BYTES)).toBe(false)
  // More room than before also means a new plane: 247 sums would fit where 70 are kept.
  expect(floor(70).plane.takesRoom(9000 * BYTES)).toBe(false)
})

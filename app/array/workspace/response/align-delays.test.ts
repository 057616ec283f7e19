/*
 * Runs the alignment on a venue built anew for each case, and checks the delays it leaves or the
 * arrival times they lead to. Alignment writes into the speakers themselves, so figures to compare
 * with are taken beforehand or from a second venue. A venue's helpers share one speaker array,
 * which must therefore be changed in place.
 */
import { expect, test } from 'vitest'
import { isSubGroup } from '../../model/array-project'
import { defaultProject } from '../../model/default-project'
import { presetCatalogue } from '../../model/loudspeakers/loudspeaker-catalogue'
import { earliestArrivalAt, elementsOf } from '../../model/prediction/elements'
import type { Vector } from '../../model/vectors'
import { savedForm } from '../stored-project'
import { alignDelays } from './align-delays'

const models = presetCatalogue()
const FRONT: Vector = [2, 1.2, 8]
const BACK: Vector = [-5, 1.2, 37]

/** Two arrays, two subs, two fills and an end-fire pair of subs. */
function venue() {
  const project = defaultProject('test', models)
  project.spk.push({
    ...project.spk[2],
    id: 99,
    subgrid: { rows: 2, perRow: 1, spacingX: 1, spacingZ: 1 },
    elementX: [0, 0],
    elementZ: [1, 0],
    elementDelayMs: [2.9, 0],
  })
  const scene = { project, models }
  const [array, , , , fill, , group] = project.spk
  return {
    project,
    array,
    fill,
    group,
    align: (point: Vector) => alignDelays(project.spk, scene, point),
    // Throws for a speaker without a sounding cabinet, as that has no arrival.
    arrivals: (point: Vector) =>
      project.spk.map(speaker => earliestArrivalAt(elementsOf(speaker, scene), point)!.arrivalMs),
  }
}

const spread = (values: number[]) => Math.max(...values) - Math.min(...values)

test('all speakers arrive together, the last one without a delay, and a sub group keeps its pattern', () => {
  const { project, group, align, arrivals } = venue()
  const latest = Math.max(...arrivals(FRONT))
  expect(align(FRONT)).toBe(true)
  // Delays are rounded to 0.01 ms, so the arrivals can't match exactly.
  expect(spread(arrivals(FRONT))).toBeLessThan(0.02)
  expect(Math.max(...arrivals(FRONT))).toBeCloseTo(latest, 1)
  expect(Math.min(...project.spk.filter(speaker => !isSubGroup(speaker)).map(({ delay }) => delay))).toBe(0)
  const [first, second] = group.elementDelayMs as number[]
  expect(first - second).toBeCloseTo(2.9)
})

test('another point replaces the earlier alignment, also after a reload, and leaves delays set by hand', () => {
  const [once, twice] = [venue(), venue()]
  for (const { fill } of [once, twice]) fill.delay = 1.5
  once.align(BACK)
  twice.align(FRONT)
  // Swaps all seven speakers inside the array that `align` holds. If saving lost their shares, the
  // next alignment would take the first one's delays for hand-set ones.
  twice.project.spk.splice(0, 9, ...JSON.parse(savedForm(twice.project)).spk)
  twice.align(BACK)
  const delays = ({ project }: typeof once) =>
    project.spk.flatMap(({ delay, elementDelayMs }) => (elementDelayMs as number[]) ?? [delay])
  for (const [i, delay] of delays(twice).entries()) expect(delay).toBeCloseTo(delays(once)[i], 1)
})

test('aligning again after delays were reset by hand aligns', () => {
  const { fill, group, align, arrivals } = venue()
  align(FRONT)
  // The share stays noted, but counts only as far as the delay still holds it: of a noted 5 ms, 0
  // ms remain here.
  fill.delay = 0
  group.elementDelayMs = [2.9, 0]
  align(FRONT)
  expect(spread(arrivals(FRONT))).toBeLessThan(0.02)
})

test('a speaker whose cabinets are all muted takes no part', () => {
  const { project, array, align } = venue()
  // Without an arrival the array is no source, so neither delay nor share is written.
  array.elementMuted = Array(12).fill(true)
  align(FRONT)
  expect([array.delay, array._micAlignMs]).toEqual([0, undefined])
  project.spk.length = 1
  expect(align(FRONT)).toBe(false)
})

/*
 * Runs sampling, occlusion and prediction together on simple shapes whose areas and distances can
 * be worked out by hand. A geometry is scattered with points, `samplesAt` wraps them, and
 * `predictSurface` fills an array of levels, asking `isBlocked` about paths it doesn't know yet.
 * The samples carry those answers from one run to the next, so the order of runs within a test
 * matters.
 */
import { BoxGeometry, Matrix4, Mesh, PlaneGeometry } from 'three'
import { MeshBVH } from 'three-mesh-bvh'
import { expect, test } from 'vitest'
import { defaultProject } from '../../model/default-project'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import { activeElements } from '../../model/prediction/elements'
import { bandFreqs, predict } from '../../model/prediction/prediction'
import type { Vector } from '../../model/vectors'
import { occlusionBy } from './occlusion'
import { sampleVenueMeshSurface } from './surface-points'
import { predictSurface, samplesAt } from './surface-prediction'

// A block 2 × 4 × 6 m in a file of centimetres; in the room it stands on the floor around (0, 2, 20).
const block = new BoxGeometry(200, 400, 600)
const pose = new Matrix4().makeScale(0.01, 0.01, 0.01).setPosition(0, 2, 20)
/**
 * Building the hierarchy reorders the index of `block`, and `occlusionBy` sets no index of its
 * own, so the mesh has to hold this very geometry.
 */
const mesh = { object3d: new Mesh(block), pose, tree: MeshBVH.serialize(new MeshBVH(block)) }

test('points lie equally dense 3 cm off every side', () => {
  const { x, y, z } = sampleVenueMeshSurface(block, pose, 8800)
  const sides = [
    x.map(at => Math.abs(at) - 1),
    y.map(at => Math.abs(at - 2) - 2),
    z.map(at => Math.abs(at - 20) - 3),
  ]
  // A point lifted off one pair of sides stays within the block along the other two axes, so it is
  // counted once and the three counts add up to all points.
  const counts = sides.map(off => off.filter(distance => Math.abs(distance - 0.03) < 1e-6).length)
  expect(counts[0] + counts[1] + counts[2]).toBe(8800)
  // 48, 24 and 16 of 88 m²; six standard deviations
  for (const [i, expected] of [4800, 2400, 1600].entries())
    expect(Math.abs(counts[i] - expected)).toBeLessThan(280)
})

// Each side of this box has an edge of length 0, so all areas are 0.
test('nothing is sampled on a surface without area', () => {
  expect(sampleVenueMeshSurface(new BoxGeometry(0, 0, 5), pose, 200).x).toHaveLength(0)
})

// The block fills z 17 to 23 and x -1 to 1. The path past the edge is already at x = 1.4 × 17 / 23
// ≈ 1.03 when it reaches z = 17, so it just clears the corner. In the last row the wall does lie
// between the two, but they are 4 cm apart, less than `AT_SOURCE`, and no ray is cast.
test.each([
  ['the side that faces the source', [0, 2, 0], [0, 2, 16.97], false],
  ['the far side', [0, 2, 0], [0.5, 2, 23.03], true],
  ['past the edge', [0, 2, 0], [1.4, 2, 23], false],
  ['inside, a step before the wall', [0, 2, 20], [0, 2, 22.97], false],
  ['a point at the source', [0, 2, 17.01], [0, 2, 16.97], false],
] as const)('the straight path to %s', async (_, source, point, blocked) => {
  const isBlocked = await occlusionBy(mesh)
  expect(isBlocked([...source], [...point])).toBe(blocked)
})

test('levels agree with the plain formula, and a known path costs no ray', async () => {
  const project = defaultProject('surface', MODELS)
  const elements = activeElements({ project, models: MODELS })
  const samples = samplesAt(sampleVenueMeshSurface(block, pose, 40))
  const { x, y, z, feet } = samples.points
  const castRay = await occlusionBy(mesh)
  let rays = 0
  const isBlocked: typeof castRay = (source, point) => {
    rays += 1
    return castRay(source, point)
  }
  const run = (band: string, sounding = elements) => {
    const levels = new Float64Array(40)
    const settings = { band, coherent: true, weighting: 'A' as const, resolution: 0.4 }
    const before = rays
    // The levels are filled only as the generator is stepped through; the empty loop runs it to
    // its end.
    for (const _ of predictSurface(samples, { elements: sounding, walls: [], settings, isBlocked }, levels));
    for (const [i, level] of levels.entries()) {
      // The comparison calls `castRay` directly, so its rays stay out of the count. It aims at the
      // foot on the triangle, not at the lifted point.
      const obstacles = { meshOcclusionCheck: (source: Vector) => castRay(source, feet[i]) }
      expect(level).toBeCloseTo(
        predict([x[i], y[i], z[i]], bandFreqs(band), true, sounding, obstacles, 'A'),
        6,
      )
    }
    return rays - before
  }

  // The first run casts one ray for each point and element. Another band or other levels leave the
  // paths as they were and cost none, but leaving out an element has the rays of all remaining
  // ones cast again.
  expect(run('1000')).toBe(40 * elements.length)
  expect(run('125')).toBe(0)
  const louder = elements.map(element => ({ ...element, lvl: element.lvl + 6 }))
  expect(run('125', louder)).toBe(0)
  expect(run('125', elements.slice(1))).toBe(40 * (elements.length - 1))
})

// With -1 the floor faces down and its points hang 3 cm beneath it, where a ray from above to the
// lifted point would have to cross the floor.
test.each([1, -1])('a floor wound %d ways up does not shadow itself', async up => {
  const floor = new PlaneGeometry(2000, 2000, 3, 3).rotateX((-up * Math.PI) / 2)
  const tree = MeshBVH.serialize(new MeshBVH(floor))
  const isBlocked = await occlusionBy({ object3d: new Mesh(floor), pose, tree })
  const samples = samplesAt(sampleVenueMeshSurface(floor, pose, 200))
  const elements = activeElements({ project: defaultProject('surface', MODELS), models: MODELS })
  const settings = { band: '1000', coherent: false, weighting: 'Z' as const, resolution: 0.4 }
  Array.from(predictSurface(samples, { elements, walls: [], settings, isBlocked }, new Float64Array(200)))
  // The set folds equal entries together, so one entry other than 0 among all the paths fails the
  // test.
  expect(new Set(samples.occlusionCache)).toEqual(new Set([0]))
})

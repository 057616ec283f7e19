import { expect, test } from 'vitest'
import type { ArrayWall } from '../array-project'
import type { Vector } from '../vectors'
import { segmentBlockedByWalls } from './wall-occlusion'

const wall: ArrayWall = { id: 1, name: 'Dinding 1', x: 0, y: 2, z: 10, w: 4, h: 4, d: 0.3, ry: 0 }

test.each([
  ['through the wall', [0, 1, 0], [0, 1, 20], 0, true],
  ['over it', [0, 5, 0], [0, 5, 20], 0, false],
  ['beside it', [3, 1, 0], [3, 1, 20], 0, false],
  ['that ends before it', [0, 1, 0], [0, 1, 9], 0, false],
  ['that starts behind it', [0, 1, 11], [0, 1, 20], 0, false],
  ['that ends inside it', [0, 1, 0], [0, 1, 10], 0, true],
  ['along it, inside', [-9, 1, 10], [9, 1, 10], 0, true],
  ['along it, in front', [-9, 1, 9.8], [9, 1, 9.8], 0, false],
  ['through the middle of the turned wall', [0, 1, 0], [0, 1, 20], 30, true],
  // Turned by 30°, its half width of 2 m reaches 1.73 m aside, and its thickness 0.08 m more.
  ['beside the turned wall', [1.9, 1, 0], [1.9, 1, 20], 30, false],
  // A positive turn brings the +x end to the front: at x = 1.7 the wall then stands at z = 9, at x = −1.7 at z = 11.
  ['to the front of the turned wall’s +x end', [1.7, 1, 0], [1.7, 1, 9.5], 30, true],
  ['to the front of its −x end', [-1.7, 1, 0], [-1.7, 1, 9.5], 30, false],
] as [string, Vector, Vector, number, boolean][])('a path %s', (_, from, to, ry, blocked) => {
  expect(segmentBlockedByWalls(from, to, [{ ...wall, ry }])).toBe(blocked)
  expect(segmentBlockedByWalls(to, from, [{ ...wall, ry }])).toBe(blocked)
})

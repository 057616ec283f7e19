import { Vector3 } from 'three'
import { expect, test } from 'vitest'
import { softBoxShare } from './reflections'

test.each([
  // The form factor of a square 30 wide at a distance of 35: (4/π)·q·atan(q), q = 15 / √(15² + 35²).
  ['a matt face turned up', 1, [0, 1, 0], 0.1882],
  ['a glossy face turned up', 0, [0, 1, 0], 0.98],
  ['a glossy face turned aside', 0, [1, 0, 0], 0],
  ['a matt face turned down', 1, [0, -1, 0], 0],
])('the soft box as %s sees it', (_, roughness, direction, share) =>
  expect(softBoxShare(roughness)(new Vector3(...direction))).toBeCloseTo(share, 1.5),
)

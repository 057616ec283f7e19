/*
 * Checks the three axes that `basis` derives from azimuth and tilt.
 */
import { expect, test } from 'vitest'
import { basis } from './vectors'

// At a tilt of -120° the z of `f` is cos(-120°) = -0.5. Its cross product with straight up changes
// sign there, which turns `r` round.
test.each([
  ['toward the audience', 0, 0, { f: [0, 0, 1], r: [-1, 0, 0], u: [0, 1, 0] }],
  ['across the stage', 90, 0, { f: [1, 0, 0], r: [0, 0, 1], u: [0, 1, 0] }],
  ['steeply down', 0, -60, { f: [0, -0.866, 0.5], r: [-1, 0, 0], u: [0, 0.5, 0.866] }],
  [
    'past vertical, where right and up turn round',
    0,
    -120,
    { f: [0, -0.866, -0.5], r: [1, 0, 0], u: [0, 0.5, -0.866] },
  ],
])('a cabinet that aims %s has this frame', (_, az, tilt, frame) => {
  const found = basis(az, tilt)
  for (const axis of ['f', 'r', 'u'] as const) {
    for (const [i, part] of frame[axis].entries()) expect(found[axis][i]).toBeCloseTo(part, 3)
  }
})

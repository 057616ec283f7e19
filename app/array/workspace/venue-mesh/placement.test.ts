/*
 * Checks the arithmetic that sizes a model to the room and the matrix that puts it there.
 */
import { Vector3 } from 'three'
import { expect, test } from 'vitest'
import { fittedScale, middleOf, poseOf, typedScale } from './placement'

const room = { w: 32, l: 46, h: 14, stage: 8 }

// The room's longer side is 46: 46 / 20,000 gives 0.0023, while 46 / 100,000 and 46 / 0.001 are
// clamped to 0.001 and 1000. A side of 0 or NaN counts as 1.
test.each([
  ['millimetres', { x: 20_000, z: 10_000 }, 0.0023],
  ['a model too large to fit', { x: 100_000, z: 0 }, 0.001],
  ['a footprint without size', { x: 0, z: 0 }, 46],
  ['a speck', { x: 0.001, z: 0 }, 1000],
  ['no numbers', { x: Number.NaN, z: 0 }, 46],
])('the longer side of the footprint becomes as long as the room: %s', (_, footprint, scale) => {
  expect(fittedScale(footprint, room)).toBeCloseTo(scale, 12)
})

test('a typed scale', () => {
  const typed = ['2.5', '', '0', 'x', '-3', '5000']
  expect(typed.map(typedScale)).toEqual([2.5, 1, 1, 1, 0.001, 5000])
})

// The turn takes (0, 1, 5) to (5, 1, 0) and the scale to (10, 2, 0). With `middleZ` at (46 - 8) /
// 2 = 19, the shift is (1, 3, 15).
test('a model stands in the middle of the room and turns +z toward +x', () => {
  const placement = { scale: 2, offsetX: 1, offsetY: 3, offsetZ: -4, middleZ: middleOf(room), rotationY: 90 }
  const place = new Vector3(0, 1, 5).applyMatrix4(poseOf(placement))
  expect(place.distanceTo(new Vector3(11, 5, 15))).toBeLessThan(1e-9)
})

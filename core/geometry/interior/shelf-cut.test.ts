import { expect, test } from 'vitest'
import { boxDimsOf } from '../box-dims'
import { cutFace } from './shelf-cut'

test('a shelf is drawn as it is cut: no further than the walls, and between sloping lids', () => {
  const corners = (shelf: object, box: Parameters<typeof boxDimsOf>[0]) => {
    const bd = boxDimsOf(box)
    return cutFace(shelf, bd).map(({ nx, ny, nz }) => [nx * bd.iW, ny * bd.iH, nz * bd.iD].map(Math.round))
  }
  // Its stored line is as long as the box is deep, 614 mm, and there are 464 between the sides.
  const subwoofer = { W: 500, H: 620, D: 650, T: 18, shape: 'rectangular' }
  expect(corners({ nx: 0.5, angleDeg: 90 }, subwoofer)).toEqual([
    [464, 0, 307],
    [0, 0, 307],
    [0, 584, 307],
    [464, 584, 307],
  ])
  // Lids of 16.1° leave 520 mm behind the baffle and 318 before the back.
  const monitor = { W: 440, H: 560, D: 380, T: 15, shape: 'trapezoid', tiltDeg: 30 }
  expect(corners({ nx: 0.5 }, monitor)).toEqual([
    [205, 5, 0],
    [205, 106, 350],
    [205, 424, 350],
    [205, 525, 0],
  ])
})

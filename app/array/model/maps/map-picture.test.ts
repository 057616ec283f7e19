/*
 * Checks the way from a grid of levels to a coloured picture: smoothing, interpolation between
 * cells, picture size, orientation and contour lines. Small grids with levels that can be worked
 * out by hand serve for the first two; for the contours the same slope is painted with and without
 * them and the pixels are compared.
 */
import { expect, test } from 'vitest'
import { BELOW_RGB, COLOR_RGB } from './map-colours'
import { bilinear, boxBlur, type LevelGrid, type MapPicture, pictureOf } from './map-picture'

const gridOf = (nx: number, nz: number, levelAt: (i: number, j: number) => number) => ({
  nx,
  nz,
  levels: Float32Array.from({ length: nx * nz }, (_, at) => levelAt(at % nx, Math.floor(at / nx))),
})
function paint(grid: LevelGrid, top: number, withContours: boolean): MapPicture {
  const work = pictureOf(grid, top, withContours)
  for (;;) {
    const step = work.next()
    if (step.done) return step.value
  }
}
/**
 * Leaves out the fourth byte, the opacity, so that the result compares with an RGB colour.
 */
const pixel = ({ width, pixels }: MapPicture, x: number, y: number) =>
  Array.from(pixels.subarray((y * width + x) * 4, (y * width + x) * 4 + 3))

test('smoothing takes the mean of the neighbours inside the grid, pass after pass', () => {
  const { levels } = gridOf(3, 3, (i, j) => (i === 0 && j === 0 ? 36 : 0))
  // The corner's 36 is divided by the cells that exist around each place: 4 at the corner gives 9,
  // 6 along the edge gives 6, 9 in the middle gives 4.
  expect(Array.from(boxBlur(levels, 3, 3, 1))).toEqual([9, 6, 0, 6, 4, 0, 0, 0, 0])
  expect(Array.from(boxBlur(new Float32Array([1, 2, 3, 6]), 2, 2, 2))).toEqual([3, 3, 3, 3])
  // With no passes the input array itself comes back, not a copy.
  expect(boxBlur(levels, 3, 3, 0)).toBe(levels)
})

test('between the cells the levels run straight; a silent neighbour leaves a cell its own value', () => {
  const levels = new Float32Array([0, 10, 20, 50])
  const at = (fx: number, fz: number) => bilinear(levels, 2, 2, fx, fz)
  expect([at(0, 0), at(1, 1), at(0.5, 0), at(0.5, 0.5)]).toEqual([0, 50, 5, 20])
  // Weighting −∞ by a share of 0 would give NaN; `between` returns the cell's own value instead.
  expect(bilinear(new Float32Array([7, -Infinity]), 2, 1, 0, 0)).toBe(7)
})

// The factor is the whole part of 360 / longest side, kept between 1 and 4: 93 cells give 3, 56
// would give 6 but get 4. For 800 cells it is 1, and the width is then cut to 360.
test.each([
  [65, 93, 195, 279],
  [56, 20, 224, 80],
  [104, 148, 208, 296],
  [800, 30, 360, 30],
  [2, 2, 8, 8],
])('a grid of %d × %d cells gives a picture of %d × %d pixels', (nx, nz, width, height) => {
  expect(
    paint(
      gridOf(nx, nz, () => 100),
      102,
      true,
    ),
  ).toMatchObject({ width, height })
})

test('the near edge lies in the bottom row, the smallest x in the left column', () => {
  // The loud block is 10 cells wide, so two passes of smoothing don't reach its outer corner,
  // which keeps the pure top colour.
  const picture = paint(
    gridOf(20, 20, (i, j) => (i < 10 && j < 10 ? 102 : 0)),
    102,
    false,
  )
  expect(pixel(picture, 0, picture.height - 1)).toEqual([...COLOR_RGB[0]])
  for (const [x, y] of [
    [0, 0],
    [picture.width - 1, 0],
    [picture.width - 1, picture.height - 1],
  ])
    expect(pixel(picture, x, y)).toEqual([...BELOW_RGB])
})

test('contours darken the map where it shows the colour of their level, and nothing else', () => {
  // Each row falls by 1/3 dB, so a contour `below` dB under the top crosses at grid row 3 ·
  // `below`. Smoothing leaves an even slope as it is away from the ends.
  const slope = gridOf(2, 90, (_, j) => 120 - j / 3)
  const [plain, drawn] = [paint(slope, 120, false), paint(slope, 120, true)]
  const darkened = Array.from({ length: plain.height }, (_, y) => y).filter(
    y => pixel(plain, 0, y).join() !== pixel(drawn, 0, y).join(),
  )
  // 9, 18 and 27 dB under the top; the top itself is only touched at the near edge.
  const rowOf = (below: number) => plain.height - 1 - (below * 3 * (plain.height - 1)) / 89
  // A crossing marks the two pixel rows on either side of it, so the three lines darken about six
  // rows.
  expect(darkened.length).toBeLessThan(9)
  for (const below of [9, 18, 27])
    expect(Math.min(...darkened.map(y => Math.abs(y - rowOf(below))))).toBeLessThan(1)
  // A precision of −1 allows a difference of less than 5, and one matching channel is enough.
  expect(pixel(plain, 0, Math.round(rowOf(9)))).toEqual(
    expect.arrayContaining([expect.closeTo(COLOR_RGB[3][0], -1)]),
  )
})

test('where nothing sounds the map has the colour under the scale and no contour', () => {
  const { pixels } = paint(
    gridOf(3, 3, () => -Infinity),
    0,
    true,
  )
  // Interpolating between two silent cells gives NaN rather than −∞. Both count as not finite for
  // the colour, and neither reaches a contour's level.
  expect(new Set(pixels)).toEqual(new Set([...BELOW_RGB, 255]))
})

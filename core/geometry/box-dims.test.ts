/*
 * Checks the sizes derived from typed figures, the inner width and height along the depth, and the
 * limits of a nose. The cases vary one box that carries tilt, taper and nose at once, so `shape`
 * alone decides which of them count.
 */
import { expect, test } from 'vitest'
import { type BoxFigures, boxDimsOf, wallHalfWidthAtDepthMm, wallHeightAtDepthMm } from './box-dims'

const typed = { W: 350, H: 600, D: 400, T: 18, tiltDeg: 8, taperDeg: 8, noseWidthMm: 100, noseLengthMm: 150 }
const box = (figures: Partial<BoxFigures>) => boxDimsOf({ ...typed, ...figures })
const near = (...values: number[]) => values.map(value => expect.closeTo(value, 2))

// 400 · tan 8° = 56.216, hence 600 − 56.216 = 543.784 for the tilted back.
test.each([
  ['rectangular', [600, 600, 350, 350], [157, 157, 157], 564],
  ['trapezoid', [543.784, 571.892, 350, 350], [157, 157, 157], 507.784],
  ['tapered', [600, 600, 293.784, 321.892], [157, 151.73, 128.892], 564],
  ['pentagon', [543.784, 571.892, 350, 303.125], [32, 94.5, 157], 507.784],
])('a %s box takes only its own angles and nose', (shape, sizes, halfWidths, backHeight) => {
  const bd = box({ shape })
  expect([bd.backH, bd.avgH, bd.backW, bd.avgW]).toEqual(near(...sizes))
  // Shares outside 0 to 1 are clamped. 0.1875 is 75 mm, halfway along the nose: (225 − 36) / 2 =
  // 94.5.
  expect([-0.2, 0.1875, 1.7].map(nz => wallHalfWidthAtDepthMm(bd, nz))).toEqual(near(...halfWidths))
  expect(wallHeightAtDepthMm(bd, 1.7)).toBeCloseTo(backHeight, 2)
})

test('a nose is no larger than its box, and a tip thinner than two walls is closed', () => {
  expect(box({ shape: 'pentagon', noseWidthMm: 900, noseLengthMm: 900 })).toMatchObject({
    noseWidthMm: 350,
    noseLengthMm: 400,
  })
  // 20 − 2 · 18 is below zero, so the width stops at 0.
  expect(wallHalfWidthAtDepthMm(box({ shape: 'pentagon', noseWidthMm: 20 }), 0)).toBe(0)
  expect(wallHalfWidthAtDepthMm(box({ shape: 'pentagon', noseLengthMm: 0 }), 0)).toBe(157)
})

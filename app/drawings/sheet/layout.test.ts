/*
 * Checks the sheet's scale, outlines, position lists and drawing numbers as plain numbers and
 * strings, without drawing anything.
 */
import { expect, it } from 'vitest'
import { boxDimsOf } from '../../../core/geometry/box-dims'
import { dwgNoFor } from './drawing-number'
import { featurePositions } from './feature-positions'
import { buildSideOutline, buildTopPlanOutline, layOutSheet } from './layout'

const BOX = { W: 350, H: 600, D: 400, T: 18 }

// A different limit decides each row: 466 / (600 + 400) = 0.466 by height, the cap of 1.2, and 456
// / (1000 + 60) = 0.43 by width.
it.each([
  [BOX, 0.466, 450.2],
  [{ W: 100, H: 100, D: 100 }, 1.2, 364],
  [{ W: 1000, H: 500, D: 300 }, 0.43, 984.4],
])('fits %o at one scale', (box, scale, rightEdge) => {
  const { s, section, hasLowerRow } = layOutSheet(box)
  expect([s, section.x + section.w, hasLowerRow]).toEqual([
    expect.closeTo(scale, 3),
    expect.closeTo(rightEdge, 1),
    true,
  ])
})

it('slopes a wedge at the top and the bottom alike, and narrows a nose toward the baffle', () => {
  const bd = boxDimsOf({ ...BOX, shape: 'pentagon', tiltDeg: 45, noseWidthMm: 100, noseLengthMm: 150 })
  // Each side has 25 points: 0 and 24 are side −1 at baffle and back, 25 and 49 are side 1 at back
  // and baffle.
  const corners = (outline: { x: number; y: number }[]) =>
    [0, 24, 25, 49].map(i => [outline[i].x, outline[i].y].map(Math.round).join())
  expect(corners(buildSideOutline(bd, 0, 0, 400, 600, 1))).toEqual(['0,0', '400,200', '400,400', '0,600'])
  expect(corners(buildTopPlanOutline(bd, 0, 0, 350, 400, 1))).toEqual(['125,0', '0,400', '350,400', '225,0'])
})

it('lists each position once, in lines that fit', () => {
  const at = (type: string, nx: number, label?: string) => ({ id: 1, type, nx, ny: 0, nz: 0.25, label })
  const elements = [
    ...[at('v_shelf', 0.5), at('v_shelf', 0.501, 'Twin'), at('v_shelf', 0.1, 'A'), at('v_shelf', 0.2, 'B')],
    { ...at('v_shelf', 0.9), axis: 'transverse' as const },
    // Turned about the middle of its depth, wherever it was placed.
    { ...at('v_shelf', 0.5, 'Baffle'), angleDeg: 90 },
    ...[at('group_driver', 0.2, 'Low'), at('group_driver', 0.8, 'Low'), at('driver', 0.5)],
  ]
  // The inside is 314 mm wide and 364 mm deep. Twin's 157.3 mm rounds to V-Shelf's 157 and is
  // dropped. Adding B to the first line would make 41 characters, over the 30 allowed.
  expect(featurePositions(elements, boxDimsOf(BOX), 30).map(({ text }) => text)).toEqual([
    'DIVIDER POSITIONS (from left inner wall):',
    'V-Shelf x=157mm  |  A x=31mm',
    'B x=63mm',
    'DIVIDER DEPTH (from front inner wall):',
    'V-Shelf z=91mm',
    'Baffle z=182mm',
    'DRIVER/PORT DEPTH (from front baffle):',
    'Low z=91mm',
  ])
})

// A plain object inherits the last two names, so a lookup by project name could find them without
// their having been stored.
it.each(['', 'constructor', '__proto__'])('numbers the project "%s" like any other', name => {
  expect(dwgNoFor(name)).toMatch(/^QL-\d{5}$/)
})

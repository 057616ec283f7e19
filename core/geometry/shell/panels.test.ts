/*
 * Compares the panels derived from the example boxes with worked figures: their sizes, order and
 * field names, which shape wins when several are set, and the empty list for a box whose walls
 * leave no room inside.
 */
import { expect, test } from 'vitest'
import type { BoxFigures } from '../box-dims'
import { EXAMPLE_BOXES, exampleBox } from './example-boxes'
import { buildPanels, sizeText } from './panels'

// Each lid of the wedge slopes 28.1 mm over 400, so its board is 400.99 long and its 18 mm take
// 18.04 of the height: 600 − 36.09 leaves 563.91 at the front.
test.each([
  [
    'plain',
    'top 350 × 400, bottom 350 × 400, left 564 × 400, right 564 × 400, front 314 × 564, back 314 × 564',
  ],
  [
    'wedge',
    'front 314 × 563.91, back 314 × 507.69, top 350 × 400.99, bottom 350 × 400.99, left 563.91/507.69 × 400, right 563.91/507.69 × 400',
  ],
  [
    'taper',
    'front 313.91 × 564, back 257.69 × 564, top 350/293.78 × 400, bottom 350/293.78 × 400, left 564 × 400.99, right 564 × 400.99',
  ],
  [
    'nose',
    'top 100/350 × 400, bottom 100/350 × 400, left 564 × 250, right 564 × 250, front 100 × 564, back 314 × 564, left-cheek 564 × 195.26, right-cheek 564 × 195.26',
  ],
] as const)('the panels of the %s box, in the order of the cut list', (name, list) => {
  // The unary plus drops trailing zeros, so 564.00 reads 564.
  const sizes = buildPanels(EXAMPLE_BOXES[name]).map(
    panel => `${panel.id} ${sizeText(panel, mm => +mm.toFixed(2))}`,
  )
  expect(sizes.join(', ')).toBe(list)
})

test('a panel names its sizes, and a half millimetre stays one', () => {
  expect(buildPanels(exampleBox({ T: 18.25 }), 'birch')[4]).toEqual({
    id: 'front',
    name: 'Front',
    type: 'front',
    material: 'birch',
    thickness_mm: 18.25,
    shape: 'rectangle',
    dimensions_mm: { width: 313.5, height: 563.5 },
  })
  // The order of the keys counts as well, because `sizeText` prints the values in that order.
  const keys = (name: 'wedge' | 'taper') =>
    buildPanels(EXAMPLE_BOXES[name]).map(panel => Object.keys(panel.dimensions_mm).join())
  expect(keys('wedge').slice(3, 5)).toEqual(['width,depth', 'height_front,height_back,depth'])
  expect(keys('taper').slice(3, 5)).toEqual(['width_front,width_back,depth', 'height,depth'])
})

test('a tilt goes before a taper, and a nose without length or slope is none', () => {
  const { wedge, taper, plain } = EXAMPLE_BOXES
  expect(buildPanels({ ...wedge, taperDeg: 8, backW: taper.backW })).toEqual(buildPanels(wedge))
  expect(buildPanels({ ...plain, noseWidthMm: 100, noseLengthMm: 0 })).toEqual(buildPanels(plain))
  expect(buildPanels({ ...plain, noseWidthMm: 350, noseLengthMm: 150 })).toEqual(buildPanels(plain))
})

// Exactly no room is too little: 350 − 2 × 175 = 0. Upright walls would leave 1 mm of a width of
// 37, but at a taper of −45° each takes 20.12 mm across, so they cross at the front.
test.each<Partial<BoxFigures>>([
  { T: 175 },
  { T: -18 },
  { D: 36 },
  { H: -600 },
  { W: Infinity },
  { H: 430, shape: 'trapezoid', tiltDeg: 45 },
  { shape: 'tapered', taperDeg: 45 },
  { W: 37, shape: 'tapered', taperDeg: -45 },
  { W: 36, shape: 'pentagon', noseWidthMm: 10, noseLengthMm: 100 },
])('a box without a cavity has no panels: %j', figures => {
  expect(buildPanels(exampleBox(figures))).toEqual([])
})

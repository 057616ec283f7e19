/*
 * Checks that edits to a shelf's shape come out as the right shares of the box's inner size, and
 * that edits which can't be worked out give nothing. An edit is a plain set of fields: many checks
 * compare it as returned, others write it into a panel with `applyEdit` and look at the panel
 * afterwards. Since `applyEdit` changes its panel in place, each case builds a fresh one with
 * `shelf`. The last table also puts the edit through the shell, the cavity and the cut, and there
 * each resize builds on the one before.
 */
import { expect, test } from 'vitest'
import type { BoxDims } from '../../../contract/box-dims'
import type { DesignElement } from '../../../contract/design-element'
import { type BoxFigures, boxDimsOf } from '../../../core/geometry/box-dims'
import { cavityIn } from '../../../core/geometry/interior/cavity'
import { shelfCut } from '../../../core/geometry/interior/shelf-cut'
import { boundsOf } from '../../../core/geometry/outline'
import { exampleBox } from '../../../core/geometry/shell/example-boxes'
import { shellOf } from '../../../core/geometry/shell/walls'
import { toTenth } from '../../../core/numbers'
import { newElement } from '../new-element'
import { applyEdit, type Edit } from './edit'
import {
  isFullSpan,
  lengthened,
  nudged,
  resizedWith,
  withCorner,
  withCornersToggled,
  withFullSpan,
  withPlanFreeToggled,
  withSpanEnd,
} from './shelf-shape'

/** 400 × 500 × 300 mm inside. */
const bd = boxDimsOf({ W: 436, H: 536, D: 336, T: 18 })
/**
 * `fields` replace the defaults whole, so a nested value such as `planPoints` isn't merged.
 */
const shelf = (fields: Edit = {}): DesignElement => ({
  ...newElement({ id: 1, type: 'v_shelf', nx: 0.5, ny: 0.5, nz: 0.5 }),
  ...fields,
})
/**
 * Spans found through angles or sums carry rounding, so their numbers are compared to within
 * 0.00005.
 */
const near = (fields: Record<string, number>) =>
  Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, expect.closeTo(value, 4)]))
const freeEnds = { p1: { nx: 0.2, nz: 0.2 }, p2: { nx: 0.4, nz: 0.8 } }

test('typed millimetres are stored as they are, and the anchor follows', () => {
  // 600 mm of 500 is 1.2: an end may lie beyond the wall. The anchor goes to the middle of 0 and
  // 1.2.
  expect(withSpanEnd(shelf(), 'spanNyEnd', 600, bd)).toEqual({ spanNyEnd: 1.2, ny: 0.6 })
  expect(withSpanEnd(shelf({ axis: 'transverse' }), 'spanNxStart', 120, bd)).toEqual({
    spanNxStart: 0.3,
    nx: 0.65,
  })
  // The depth of a free shelf is that of its ends.
  expect(withSpanEnd(shelf({ planPoints: freeEnds }), 'spanNzEnd', 150, bd)).toEqual({
    planPoints: { ...freeEnds, p2: { nx: 0.4, nz: 0.5 } },
  })
  // Not the end of any span, so there is no axis to measure along.
  expect(withSpanEnd(shelf(), 'label', 120, bd)).toBeUndefined()
  expect(withSpanEnd(shelf(), 'spanNyEnd', 120, { ...bd, iH: 0 })).toBeUndefined()
})

test('free corners start on the rectangle, carry the anchor, and give the rectangle back', () => {
  const panel = shelf({ spanNzStart: 0.1, spanNzEnd: 0.9, spanNyStart: 0.2, spanNyEnd: 0.8 })
  expect(withCorner(panel, 'c1', { ny: 0 })).toBeUndefined()
  applyEdit(panel, withCornersToggled(panel))
  expect(panel.corners).toMatchObject({ c2: { nz: 0.9, ny: 0.2 }, c4: { nz: 0.1, ny: 0.8 } })
  // Only `c1` rises, from 0.2 to 0.6, and the anchor is the mean of all four heights: (0.6 + 0.2 +
  // 0.8 + 0.8) / 4 = 0.6.
  expect(withCorner(panel, 'c1', { ny: 0.6 })).toMatchObject({
    corners: { c1: { nz: 0.1, ny: 0.6 } },
    ...near({ ny: 0.6 }),
  })
  // The stored span from 0.2 to 0.8 was never overwritten, so its middle gives the anchor back.
  expect(withCornersToggled(panel)).toEqual({ corners: null, ny: 0.5 })
})

test('free ends start on the turned line, whichever way round its pair is stored', () => {
  // 0.6 of the depth is 180 mm. Turned across the width about x = 120 mm, it reaches from 210 to
  // 30 mm, which is 0.525 and 0.075 of 400.
  const turned = shelf({ nx: 0.3, spanNzStart: 0.8, spanNzEnd: 0.2, angleDeg: 90 })
  expect(withPlanFreeToggled(turned, bd)?.planPoints).toEqual({
    p1: near({ nx: 0.525, nz: 0.5 }),
    p2: near({ nx: 0.075, nz: 0.5 }),
  })
})

// Lengths of turned shelves are shares of the depth: at 90° the 400 mm of width are 1.3333 of 300
// mm, hence −0.16667 to 1.16667. At 45° from x = 100 mm the line meets the walls at (250, 0) and
// (0, 250), so the anchor moves to their middle, (125, 125).
test.each<[Edit, Record<string, number>]>([
  [
    { nx: 0.25, angleDeg: 45 },
    { spanNzStart: -0.17259, spanNzEnd: 1.00592, nz: 0.41667, nx: 0.3125 },
  ],
  [{ angleDeg: 90 }, { spanNzStart: -0.16667, spanNzEnd: 1.16667, nx: 0.5 }],
  [{}, { spanNzStart: 0, spanNzEnd: 1, nz: 0.5 }],
  [
    { axis: 'transverse', spanNxEnd: 0.4, angleDeg: 30 },
    { spanNxStart: 0, spanNxEnd: 1, spanNzEnd: 0.75 },
  ],
  // Its line misses the box.
  [
    { nx: 3, angleDeg: 10 },
    { nx: 3, spanNzStart: 0.25 },
  ],
])('the full-span fix takes %j to the walls', (fields, expected) => {
  const panel = shelf({ spanNzStart: 0.25, spanNzEnd: 0.75, spanNyStart: 0.03, ...fields })
  expect(isFullSpan(panel, bd)).toBe(false)
  applyEdit(panel, withFullSpan(panel, bd))
  // The height is filled in every case, even where the line misses the box and the depth span
  // stays.
  expect(panel).toMatchObject(near({ ...expected, spanNyStart: 0, spanNyEnd: 1, ny: 0.5 }))
})

test('a key moves a shelf across its plane up to the wall, and along it without limit', () => {
  expect(nudged(shelf({ nx: 0.95 }), 0.1, 0)).toEqual({ nx: 0.98 })
  // The reversed pair comes back in rising order: middle 0.4, half 0.5.
  expect(nudged(shelf({ spanNzStart: 1, spanNzEnd: 0 }), 0, -0.1)).toEqual(
    near({ nx: 0.5, spanNzStart: -0.1, spanNzEnd: 0.9, nz: 0.4 }),
  )
  expect(nudged(shelf({ axis: 'transverse' }), 0.1, -0.6)).toEqual(
    near({ nz: 0.02, spanNxStart: 0.1, spanNxEnd: 1.1, nx: 0.6 }),
  )
  expect(nudged(shelf({ planPoints: freeEnds }), 0.1, 0.3)).toMatchObject({
    ...near({ nx: 0.4 }),
    planPoints: { p2: near({ nz: 1.1 }) },
  })
})

test('lengthening moves both ends, also of a reversed pair, and never leaves nothing', () => {
  expect(lengthened(shelf({ spanNzStart: 0.8, spanNzEnd: 0.2 }), 30, bd)).toEqual(
    near({ spanNzStart: 0.1, spanNzEnd: 0.9 }),
  )
  // −900 mm would turn the length negative, so half of it stops at 0.005, which leaves 4 mm of
  // 400.
  expect(lengthened(shelf({ axis: 'transverse' }), -900, bd)).toEqual(
    near({ spanNxStart: 0.495, spanNxEnd: 0.505 }),
  )
  expect(lengthened(shelf({ planPoints: freeEnds }), 10, bd)).toBeUndefined()
})

test('an edit with a NaN anywhere in it writes nothing', () => {
  const panel = shelf()
  // The valid `nx` beside the NaN must not be written either, which the comparison with a fresh
  // shelf below proves.
  expect(applyEdit(panel, { nx: 0.1, holes: [{ nx: Number.NaN }] })).toBe(false)
  expect(applyEdit(panel, nudged(panel, 0, Infinity))).toBe(false)
  expect(panel).toEqual(shelf())
})

test('in a wider box a turned divider closes its chamber again, and panels of the walls’ board stay of it', () => {
  const wider = boxDimsOf({ W: 630, H: 536, D: 330, T: 15 })
  const divider = shelf({ role: 'acoustic_divider', angleDeg: 90 })
  applyEdit(divider, withFullSpan(divider, bd))
  applyEdit(divider, resizedWith(divider, bd, wider))
  // The divider was as thick as the former walls, 18 mm, so it takes the new board's 15.
  expect(divider.thickMm).toBe(15)
  // 600 mm of the 300 mm of depth.
  expect([divider.nx, divider.spanNzStart, divider.spanNzEnd]).toEqual(
    [0.5, -0.5, 1.5].map(share => expect.closeTo(share)),
  )
})

/** From where to where a shelf is cut in plan, mm. */
function cutEnds(panel: DesignElement, box: BoxDims): string {
  // The outline is measured along the shelf's line, and `line.at` turns its two extremes back into
  // points of the plan.
  const shell = shellOf(box)
  const { line, outline } = shelfCut(panel, cavityIn(shell!, box))
  const { minX, maxX } = boundsOf(outline)
  const ends = [minX, maxX].map(mm => line.at(mm))
  return ends.map(({ x, y }) => [x, y].map(toTenth).join()).join(' ')
}

const taper = { shape: 'tapered', taperDeg: 8 }
const nose = { shape: 'pentagon', noseWidthMm: 100, noseLengthMm: 150 }

// 314 × 364 mm in plan, then 464 × 364.
test.each<[Edit, Partial<BoxFigures>, string]>([
  [{ angleDeg: 90 }, {}, '464,182 0,182'],
  [{ angleDeg: 90 }, taper, '450.5,182 13.5,182'],
  [{ angleDeg: 90 }, { ...taper, taperDeg: -20 }, '501.7,182 -37.7,182'],
  [{ angleDeg: -80 }, nose, '0,141.1 465.6,223.2'],
  [{ angleDeg: 90, spanNzStart: 0.3, spanNzEnd: 0.6 }, {}, '312.7,163.8 151.3,163.8'],
  // Across a corner.
  [{ angleDeg: 45, nx: 0.1, spanNzEnd: 0.3 }, {}, '85.5,19.5 -6.4,111.4'],
])('a structural shelf with %j follows the walls of a box with %j, and back', (fields, shape, widened) => {
  let former = exampleBox(shape)
  const panel = shelf(fields)
  // Each call resizes from the box of the call before, so their order matters. `figures` apply to
  // the starting box and don't add up.
  const inBox = (figures?: Partial<BoxFigures>) => {
    const box = exampleBox({ ...shape, ...figures })
    applyEdit(panel, resizedWith(panel, former, box))
    former = box
    return cutEnds(panel, box)
  }
  // Same size as `former`, so the panel is cut here just as its fields describe it.
  const asBuilt = inBox()
  // Ends short of the walls keep their proportion: 109.2 mm in a width of 314 become 161.4 in 464.
  expect(inBox({ W: 500 })).toBe(widened)
  for (const figures of [{ W: 250 }, { D: 700 }, { D: 250, T: 30 }]) inBox(figures)
  expect(inBox()).toBe(asBuilt)
})

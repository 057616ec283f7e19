/*
 * Checks where an upright shelf's handles lie, which field each one writes and how far it may be
 * dragged. `ask` builds a shelf, a sheet and the context from a few fields and puts them to one of
 * the providers, so that the tests need only state the pixels they expect. The last test passes
 * such handles on to `handleAt`, to see which one a press takes.
 */
import { expect, test } from 'vitest'
import type { DesignElement } from '../../../../contract/design-element'
import { type BoxFigures, boxDimsOf } from '../../../../core/geometry/box-dims'
import { handleAt } from '../../handles'
import { geomCtxOf, sheetOf, type View } from '../../sheet/mapping'
import { getCornerHandles, getHoleHandlesVShelf, getSpanHandles } from './handles'

/**
 * Walls of 20 leave 400 inside. A share s lies at 20 + 400s across or down in plan, and at 420 -
 * 400s as a height: 0.25 gives 120 and 320.
 */
const box = { W: 440, H: 440, D: 440, T: 20 }

/** One pixel per millimetre and no margins, so the cavity runs from 20 to 420 on every sheet. */
function ask<Handle>(
  provider: (...question: Parameters<typeof getSpanHandles>) => Handle[],
  view: View,
  fields: Partial<DesignElement>,
  figures?: Partial<BoxFigures>,
): Handle[] {
  // `fields` comes last, so a case can replace any of the defaults.
  const shelf = { id: 1, type: 'v_shelf', nx: 0.5, ny: 0.5, nz: 0.5, ...fields }
  const sheet = sheetOf(view, 440, 440, boxDimsOf({ ...box, ...figures }), { l: 0, t: 0, r: 0, b: 0 })
  return provider(shelf, view, geomCtxOf(sheet, shelf))
}

const corners = { c1: { nz: 0, ny: 0 }, c2: { nz: 1, ny: 0.25 }, c3: { nz: 1, ny: 1 }, c4: { nz: 0, ny: 1 } }
const planPoints = { p1: { nx: 0.25, nz: 0.25 }, p2: { nx: 0.75, nz: 1 } }
/**
 * Depths 120 to 320, with the middle at 220.
 */
const half = { spanNzStart: 0.25, spanNzEnd: 0.75 }

// Handles are listed in the order in which a press tries them. In the first row the start, at 1.1,
// lies beyond the wall at 460 and keeps its own field though it is the larger share; the rotate
// handle stands 14 px beside it. Turned by 90°, the end at (220, 320) swings to (120, 220). Free
// points override the turn, and a transverse shelf ignores them. From the front, heights stop at
// the walls, so 1.4 lands on 20, and an anchor at 220 is moved to the face's edge at 320.
test.each<[View, Partial<DesignElement>, string[]]>([
  [
    'plan',
    { spanNzStart: 1.1, spanNzEnd: 0.25 },
    ['y spanNzStart 220 460', 'y spanNzEnd 220 120', 'rotate angleDeg 234 460'],
  ],
  [
    'plan',
    { ...half, angleDeg: 90 },
    ['rotate angleDeg 120 206', 'rotlen spanNzEnd 120 220', 'rotlen spanNzStart 320 220'],
  ],
  [
    'plan',
    { planPoints, angleDeg: 90 },
    ['freepoint planPoints.p1 120 120', 'freepoint planPoints.p2 320 420'],
  ],
  [
    'plan',
    { axis: 'transverse', planPoints, spanNxStart: 0.75 },
    ['x spanNxStart 320 220', 'x spanNxEnd 420 220'],
  ],
  ['front', { axis: 'transverse', spanNyEnd: 0.25 }, ['x spanNxStart 20 320', 'x spanNxEnd 420 320']],
  ['front', { spanNyStart: 1.4, spanNyEnd: 0.25 }, ['y spanNyStart 220 20', 'y spanNyEnd 220 320']],
  ['side', { spanNzEnd: 0.5 }, ['y spanNyStart 120 420', 'y spanNyEnd 120 20']],
  ['side', { corners }, []],
  ['back', {}, []],
])('%s %j: each handle sits on the end that it writes', (view, fields, handles) => {
  const found = ask(getSpanHandles, view, fields)
  expect(
    found.map(({ axis, axisField, x, y }) => `${axis} ${axisField} ${Math.round(x)} ${Math.round(y)}`),
  ).toEqual(handles)
})

test('heights count up from the floor, which slopes in a wedge', () => {
  expect(ask(getSpanHandles, 'front', {})[0]).toMatchObject({ rangeLo: 420, rangeHi: 20 })
  // 88 mm lower at the back: floor and ceiling each come in by 22 mm at mid-depth, and by 44 mm at the back.
  const wedge = { shape: 'trapezoid', tiltDeg: (Math.atan(0.2) * 180) / Math.PI }
  const [floor, ceiling] = [expect.closeTo(398), expect.closeTo(42)]
  expect(ask(getSpanHandles, 'side', {}, wedge)).toMatchObject([
    { y: floor, rangeLo: floor, rangeHi: ceiling },
    { y: ceiling },
  ])
  // The hole lies at the back, so its range is that of its own depth and not of the middle: 420 -
  // 44 = 376 for the floor and 20 + 44 = 64 for the ceiling.
  expect(ask(getHoleHandlesVShelf, 'side', { holes: [{ nx: 1, ny: 1 }] }, wedge)).toMatchObject([
    { x: 420, y: expect.closeTo(64), rangeYLo: expect.closeTo(376) },
  ])
})

test('holes are shares of the face, and from the front they only move up and down', () => {
  // The face runs from 120 to 320 in depth and from 420 up to 220. The hole therefore lies at 120
  // + 0.25 × 200 = 170 and 420 - 0.75 × 200 = 270. Its height is given as `nz` here and as `ny` in
  // the wedge above; both must work.
  const drilled = { ...half, spanNyEnd: 0.5, holes: [{ nx: 0.25, nz: 0.75 }] }
  const heights = { y: 270, holeIdx: 0, rangeYLo: 420, rangeYHi: 220 }
  expect(ask(getHoleHandlesVShelf, 'side', drilled)).toEqual([
    { ...heights, x: 170, rangeXLo: 120, rangeXHi: 320 },
  ])
  // Both x limits equal the anchor's x, which leaves no room to move sideways.
  expect(ask(getHoleHandlesVShelf, 'front', drilled)).toEqual([
    { ...heights, x: 220, rangeXLo: 220, rangeXHi: 220 },
  ])
  for (const other of [{ corners }, { axis: 'transverse' as const }])
    expect(ask(getHoleHandlesVShelf, 'front', { ...drilled, ...other })).toEqual([])
})

test('only a lateral shelf has corners, and only from the side', () => {
  expect(ask(getCornerHandles, 'side', { corners })[1]).toMatchObject({
    corner: 'c2',
    x: 420,
    y: 320,
    rangeYLo: 420,
  })
  expect(ask(getCornerHandles, 'plan', { corners })).toEqual([])
  expect(ask(getCornerHandles, 'side', { corners, axis: 'transverse' })).toEqual([])
})

test.each([9, 18])(
  'with a tolerance of %i px a press on a handle takes it, and one between two the first',
  tolerance => {
    for (const angleDeg of [0, 30]) {
      const handles = ask(getSpanHandles, 'plan', { angleDeg })
      for (const handle of handles) expect(handleAt(handles, handle, tolerance)).toBe(handle)
    }
    const handles = ask(getSpanHandles, 'plan', {})
    // The press is 8 px from the end at 220 and 6 px from the rotate handle at 234, within either
    // tolerance. The end wins by standing earlier in the list, not by being nearer.
    expect(handleAt(handles, { x: 228, y: 420 }, tolerance)?.axisField).toBe('spanNzEnd')
  },
)

/*
 * Checks which edit one pointer move yields for an element's body, its span handles and its holes.
 * Most tests turn a place in the cabinet into canvas pixels with toCanvas, pass that as the
 * pointer and compare the fields that come back. The steps write nothing themselves, so a test
 * that needs the resulting shape lays the edit over the element first. Expected shares are often
 * written as millimetres over the inner size, 564 being the height.
 */
import { expect, test } from 'vitest'
import type { DesignElement } from '../../../contract/design-element'
import { endsInPlan } from '../../../core/geometry/interior/shelf-in-plan'
import { exampleBox } from '../../../core/geometry/shell/example-boxes'
import { sheetOf, toCanvas, toNorm, type View } from '../../symbols/sheet/mapping'
import { newElement } from '../new-element'
import { bodyDragged, gripOn, holeDragged, spanHandleDragged } from './drag-steps'
import type { Edit } from './edit'
import { spanAbout } from './span'

const sheet = (view: View) => sheetOf(view, 866, 584, exampleBox())
/**
 * The fields are spread a second time so that they win over what newElement makes of them, the
 * place included.
 */
const element = (type: string, fields: Edit = {}): DesignElement => ({
  ...newElement({ id: 1, type, nx: 0.5, ny: 0.5, nz: 0.5 }, fields),
  ...fields,
})
/**
 * Going to pixels and back leaves rounding errors, hence the tolerance. The set of names stays
 * strict: under toEqual, an edit with one field too many fails.
 */
const near = (fields: Record<string, number>) =>
  Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, expect.closeTo(value, 6)]))

/**
 * In millimetres this is 125.6 across and 327.6 deep, which the grid takes to 130 and 330. The
 * height of 2.8 mm rounds to 0 and is then lifted to 0.02.
 */
const target = { nx: 0.4, ny: 0.005, nz: 0.9 }
/** On the grid of 10 mm; the height is stopped before the floor. */
const [nx, ny, nz] = [130 / 314, 0.02, 330 / 364]

// The lateral shelf in the plan keeps the pointer's own depth of 0.9, since the grid acts only on
// its nx there. Its ends are stored in reverse, 0.8 and 0.2; half their distance is 0.3, so they
// come out in order as 0.6 and 1.2, the latter beyond the wall.
test.each<[string, Edit, View, Record<string, number> | undefined]>([
  ['port', {}, 'front', { nx, ny }],
  ['port', {}, 'back', { nx, ny }],
  ['driver', {}, 'side', { nz, ny }],
  [
    'v_shelf',
    { spanNzStart: 0.8, spanNzEnd: 0.2 },
    'plan',
    { nx, nz: 0.9, spanNzStart: 0.6, spanNzEnd: 1.2 },
  ],
  ['v_shelf', {}, 'front', { ny }],
  ['v_shelf', { axis: 'transverse' }, 'plan', { nx, nz }],
  ['v_shelf', { axis: 'transverse' }, 'side', { ny }],
  ['group_duct', { groupIndex: 0 }, 'plan', { nx, nz }],
  ['group_duct', {}, 'plan', undefined],
])('a %s with %j, dragged on the %s sheet', (type, fields, view, written) => {
  const edit = bodyDragged(element(type, fields), sheet(view), toCanvas(sheet(view), target), 10)
  // An expected undefined passes through as it is, so the last row demands that there is no edit,
  // not an empty one.
  expect(edit).toEqual(written && near(written))
})

// In mm from the left wall, between lines of the grid at 150 and 160.
test.each([
  ['a slip sideways keeps the place', 157, 161.9, 157],
  ['on the grid or not', 163, 158.1, 163],
  ['a drag brings the middle back', 163, 157.9, 157],
  ['from half a step before it', 100, 152, 157],
  ['and no sooner', 100, 151.9, 150],
])('%s: from %d mm to %d mm', (_, from, to, expected) => {
  const front = sheet('front')
  const place = (mm: number, ny: number) => ({ nx: mm / 314, ny, nz: 0 })
  // The element has moved since the drag began.
  const driver = element('driver', place(300, 0.3))
  // The slip is measured from the start that is passed last, not from the element's present 300
  // mm. Half a step is 5 mm: 4.9 mm from the start changes nothing, 5.1 mm does. A pointer at 152
  // is just 5 mm from the middle at 157 and goes there, while 151.9 falls to the line at 150.
  const edit = bodyDragged(driver, front, toCanvas(front, place(to, 0.7)), 10, place(from, 0.65))
  // The height has gone 28 mm, from 0.65 to 0.7, so it does take the grid: 394.8 mm becomes 390.
  expect(edit).toEqual(near({ nx: expected / 314, ny: 390 / 564 }))
  // With a step of 0 neither the hold at the start nor the pull of the middle has any width left.
  expect(bodyDragged(driver, front, toCanvas(front, place(to, 0.7)), 0)?.nx).toBeCloseTo(to / 314)
})

test('a port or terminal cup that is brought to the baffle or the back is in it, and damping stops before them', () => {
  const dragged = (type: string, view: View, nz: number) =>
    bodyDragged(
      element(type, { groupIndex: 0 }),
      sheet(view),
      toCanvas(sheet(view), { nx: 0.5, ny: 0.5, nz }),
      10,
    )?.nz
  // 0.004 of the depth is 1.5 mm. It rounds to 0, is stopped at 0.02 like any other place, and
  // only then is that limit read as the baffle itself. The back works the same way from the upper
  // limit.
  expect([dragged('port', 'plan', 0.004), dragged('terminal', 'side', 0.997)]).toEqual([0, 1])
  // A woofer that is moved along the baffle would else be simulated some millimetres behind it.
  expect([dragged('group_driver', 'plan', 0.004), dragged('group_port', 'side', 0.004)]).toEqual([0, 0])
  // Damping is not cut into a panel, so it keeps the limit.
  expect(dragged('damping', 'plan', 0.004)).toBe(0.02)
})

test('without snapping, and with free ends, the pointer is followed exactly', () => {
  const [plan, pointer] = [sheet('plan'), toCanvas(sheet('plan'), target)]
  expect(bodyDragged(element('port'), plan, pointer, 0)).toEqual(near({ nx: 0.4, nz: 0.9 }))
  const free = element('v_shelf', { planPoints: { p1: { nx: 0, nz: 0 }, p2: { nx: 0.2, nz: 0.6 } } })
  // The step of 10 has no effect on free ends. Their middle lies at 0.1 and 0.3, so both move by
  // 0.3 across and 0.6 in depth, and the second one may end at 1.2, past the back wall.
  expect(bodyDragged(free, plan, pointer, 10)).toEqual({
    ...near({ nx: 0.4 }),
    planPoints: { p1: near({ nx: 0.3, nz: 0.6 }), p2: near({ nx: 0.5, nz: 1.2 }) },
  })
})

/** From side wall to side wall. */
const square = { angleDeg: 90, spanNzStart: 0.5 - 157 / 364, spanNzEnd: 0.5 + 157 / 364 }

// In the second row the anchor's nz is 0.9 while the depth pair is still centred on 0.5. The grip
// must be taken from the pair, or the shelf would jump at the first move.
test.each<[string, Edit, [number, number]]>([
  ['v_shelf', {}, [0.52, 0.9]],
  ['v_shelf', { nz: 0.9 }, [0.52, 0.9]],
  ['v_shelf', square, [0.9, 0.52]],
  ['v_shelf', { axis: 'transverse' }, [0.9, 0.5]],
  ['port', {}, [0.52, 0.52]],
])('a %s with %j that is held at %j on the plan moves by its middle', (type, fields, [nx, nz]) => {
  const plan = sheet('plan')
  const press = toCanvas(plan, { nx, ny: 0.5, nz })
  const grip = gripOn(element(type, fields), plan, press)
  const moved = toNorm(plan, { x: press.x - grip.x, y: press.y - grip.y })
  expect([moved.nx, moved.nz]).toEqual([expect.closeTo(0.5), expect.closeTo(0.5)])
})

// 314 mm wide and 364 mm deep inside, so 2 % are 6.3 and 7.3 mm.
test.each<[string, Edit, number[], string]>([
  ['a whole shelf stays whole', {}, [100, 189], '100,0 100,364'],
  ['so does one turned square', square, [160, 200], '314,200 0,200'],
  [
    'and one with free ends',
    { planPoints: { p1: { nx: 0, nz: 0 }, p2: { nx: 0, nz: 1 } } },
    [100, 176],
    '100,0 100,364',
  ],
  ['a larger slip counts', {}, [100, 190], '100,8 100,372'],
  ['and so does any of a shorter one', { spanNzStart: 0.5 }, [100, 181], '100,90 100,272'],
])('%s when a drag lets it slip along itself', (_, fields, [x, z], ends) => {
  // A whole shelf has its middle at 182 mm. A pointer at 189 is a slip of 7 mm, below the 7.3
  // allowed, so the ends go back to the walls; at 190 the slip is 8 mm and stays, giving 8 to 372.
  const plan = sheet('plan')
  const pointer = toCanvas(plan, { nx: x / 314, ny: 0.5, nz: z / 364 })
  const shelf = element('v_shelf', fields)
  const dragged = endsInPlan({ ...shelf, ...bodyDragged(shelf, plan, pointer, 0) }, plan.bd)
  // The order of the ends counts too: turned to 90°, the first one lies at the right wall.
  expect(dragged.map(({ x, y }) => [x, y].map(Math.round).join()).join(' ')).toBe(ends)
})

test('nor does the grid shorten one that runs square across a narrow cabinet', () => {
  // 230 mm wide inside, so its middle lies between two steps of the grid: 5 mm off, where 2 % are 4.6.
  const plan = sheetOf('plan', 866, 584, exampleBox({ W: 260, T: 15 }))
  // Spans are shares of the depth even when the shelf is turned across the width, so its half
  // length of 115 mm is divided by iD.
  const shelf = element('v_shelf', { angleDeg: 90, ...spanAbout('z', 0.5, 115 / plan.bd.iD) })
  const pointer = toCanvas(plan, { nx: 0.5, ny: 0.5, nz: 0.7 })
  expect(bodyDragged(shelf, plan, pointer, 10)).toMatchObject({ nx: expect.closeTo(0.5), nz: 0.7 })
})

// The angle counts from straight down the canvas: a pointer below the pivot gives 0, one to its
// right -90, one to its left 90.
test.each([
  [10, 0, -90],
  [-10, 0, 90],
  [0, 10, 0],
])('the rotate handle at (%d, %d) from its pivot turns to %d°', (x, y, angleDeg) => {
  const handle = { axis: 'rotate', axisField: 'angleDeg', x: 0, y: 0, pivotX: 0, pivotY: 0 } as const
  expect(spanHandleDragged(element('v_shelf'), handle, sheet('plan'), { x, y })).toEqual(near({ angleDeg }))
})

test('the end of a turned shelf slides along its line, and past the other end', () => {
  const plan = sheet('plan')
  const anchor = toCanvas(plan, { nx: 0.5, ny: 0.5, nz: 0.5 })
  const handle = {
    axis: 'rotlen',
    axisField: 'spanNzEnd',
    x: 0,
    y: 0,
    dir: 1,
    angleRad: Math.PI / 2,
    anchorX: anchor.x,
    anchorY: anchor.y,
  } as const
  const shelf = element('v_shelf', { angleDeg: 90 })
  // The plan has 1.25 px per mm, and at 90° this end points left.
  const dragged = (mm: number) =>
    spanHandleDragged(shelf, handle, plan, { x: anchor.x - 1.25 * mm, y: anchor.y + 40 })
  // Only the part of the move along the shelf counts, so the 40 px downwards are ignored. The
  // other end stays at the anchor: the middle goes half of 91 mm to the left, and the length
  // becomes 91 / 364, a quarter of the depth.
  expect(dragged(91)).toEqual(near({ nx: 0.5 - 45.5 / 314, nz: 0.5, spanNzStart: 0.375, spanNzEnd: 0.625 }))
  // Past the anchor the half length turns negative, and the stored ends simply change places.
  expect(dragged(-91)).toMatchObject(near({ spanNzStart: 0.625, spanNzEnd: 0.375 }))
  // The left wall is 157 mm away. An end 4 mm before it would count as tight and so meets it; one 8 mm before it stays.
  expect([153, 149].map(mm => dragged(mm)?.nx)).toEqual([157, 165].map(mm => expect.closeTo(mm / 2 / 314)))
})

test('a span end and a hole stop at their range, and a range without length changes nothing', () => {
  const shelf = element('v_shelf', { spanNzStart: 0.4 })
  // A pointer at 900 is far beyond the range and is held at a share of 1. The end of a lateral
  // shelf takes its anchor along, here to 0.7, midway between 0.4 and 1.
  const end = { axis: 'y', axisField: 'spanNzEnd', x: 0, y: 0, rangeLo: 100, rangeHi: 300 } as const
  // 297 is 1.5 % short of the wall, which would count as tight.
  for (const y of [900, 297])
    expect(spanHandleDragged(shelf, end, sheet('plan'), { x: 0, y })).toEqual({ spanNzEnd: 1, nz: 0.7 })
  // The height range runs from 300 down to 100 because canvas y grows downwards, so 250 is a
  // quarter of the way up. The range across has no length, and nx keeps its 0.5 instead of being
  // divided by zero.
  const upright = { x: 0, y: 0, holeIdx: 0, rangeXLo: 50, rangeXHi: 50, rangeYLo: 300, rangeYHi: 100 }
  expect(holeDragged(shelf, upright, { x: 90, y: 250 })).toEqual({ holes: [{ nx: 0.5, ny: 0.25 }] })
})

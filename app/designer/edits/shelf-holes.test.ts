/*
 * Checks the holes that a shelf gets for a driver group: typed positions and diameters, cutting
 * them for a group, judging whether they fit, and cutting them again for another driver. `mounted`
 * lays the edit from mountedFor over a panel, and most later tests start from such a panel and
 * change one thing. In the plain box a share of 0.1 is 50 mm in each direction, which makes the
 * numbers easy to follow.
 */
import { expect, test } from 'vitest'
import type { DesignElement } from '../../../contract/design-element'
import { boxDimsOf } from '../../../core/geometry/box-dims'
import { holeRadiusOf, holesOf } from '../../../core/geometry/interior/panel-record'
import { newElement } from '../new-element'
import { applyEdit, type Edit } from './edit'
import { faceOf } from './shelf-face'
import {
  type GroupPlace,
  holesFit,
  mountedFor,
  mountOf,
  refittedTo,
  unmounted,
  withFirstHoleAt,
  withHoleDiameter,
} from './shelf-holes'

/** 500 mm inside, each way. */
const size = { W: 536, H: 536, D: 536, T: 18 }
const bd = boxDimsOf(size)
const shelf = (fields: Edit = {}): DesignElement => ({
  ...newElement({ id: 1, type: 'v_shelf', nx: 0.5, ny: 0.5, nz: 0.5 }),
  ...fields,
})
/**
 * Sd is an area in cm²: a circle of 530 has a radius of 129.9 mm, which is the 0.2598 of the 500
 * mm width expected below. Without units the group's own place gets the one hole.
 */
const group = (label: string, place: Partial<GroupPlace> = {}): GroupPlace => ({
  grp: { label, driver: { Sd: 530 } },
  ...{ nx: 0.6, ny: 0.7, nz: 0.6, units: null, ...place },
})
const mounted = (panel: DesignElement, to: GroupPlace, box = bd) => ({
  ...panel,
  ...mountedFor(panel, to, box),
})

test('typed holes stay on the face, whose own edges they count from', () => {
  const half = shelf({
    spanNzStart: 1,
    spanNzEnd: 0.5,
    holes: [
      { nx: 0.5, nz: 0.1 },
      { nx: 0.9, ny: 0.9 },
    ],
  })
  // The panel is 250 mm long, so 50 mm is 0.2 of it, counted from the front although the ends are
  // stored in reverse.
  expect(withFirstHoleAt(half, 'nx', 50, bd)?.holes?.[0]).toEqual({ nx: 0.2, nz: 0.1 })
  // 700 mm is above the upper edge and stops at 1. The typed height replaces the old nz, and the
  // second hole is left alone.
  expect(withFirstHoleAt(half, 'ny', 700, bd)?.holes).toEqual([
    { nx: 0.5, ny: 1 },
    { nx: 0.9, ny: 0.9 },
  ])
  // Without a hole to move, one is made, centred in the direction that was not typed.
  expect(withFirstHoleAt(shelf({ holes: [] }), 'nx', -5, bd)?.holes).toEqual([{ nx: 0, ny: 0.5 }])
  // The radius is a share of the cabinet's width, not of this shorter panel: 50 of 500 mm.
  expect(withHoleDiameter(half, 100, bd)?.holeR).toBe(0.1)
  expect(withHoleDiameter(half, -1, bd)).toBeUndefined()
  // With no height there is no finite share to store, so nothing may be written.
  const flat = shelf({ spanNyEnd: 0 })
  expect(applyEdit(flat, withFirstHoleAt(flat, 'ny', 10, bd))).toBe(false)
})

// The driver stands 300 mm from the left wall, 350 mm above the floor and 300 mm behind the baffle.
test.each<[string, Edit, number, number]>([
  ['whole', {}, 300, 350],
  ['partial', { spanNzStart: 0.5, spanNyStart: 0.4 }, 50, 150],
  ['transverse', { axis: 'transverse', spanNxStart: 0.9, spanNxEnd: 0.2 }, 200, 350],
  ['turned', { angleDeg: 90 }, 200, 350],
  // Mitred to the back wall, its longer face reaches 9 mm × 0.75 beyond the stored end.
  ['free', { planPoints: { p1: { nx: 0.9, nz: 1 }, p2: { nx: 0.15, nz: 0 } } }, 256.75, 350],
  ['square', { angleDeg: 90, nx: 0.3, spanNzStart: 0.1, spanNzEnd: 1.1 }, 100, 350],
])('a %s panel gets its hole where the driver is', (_, fields, u, v) => {
  // The expected U is the driver's distance from the edge where the panel starts. The partial
  // panel starts at 250 mm, leaving 50. The transverse one, its ends reversed, starts at 100,
  // leaving 200. Turned by 90° a panel starts at its right end: at 500 for the whole one, and at
  // 400 for the square one, whose middle is at 150.
  const panel = mounted(shelf(fields), group('LF'))
  expect(faceOf(panel, bd)?.mmOf(holesOf(panel)[0])).toEqual({ u: expect.closeTo(u), v: expect.closeTo(v) })
  expect(panel.holeR).toBeCloseTo(0.2598, 4)
  expect(holesFit(panel, group('LF'), bd)).toBe(true)
})

// 10° of taper move each side wall by 0.0882 mm per mm of depth; a sloping wall takes 0.07 mm more of the width.
test.each<[string, Edit, number, number]>([
  ['runs into the baffle', { spanNzStart: -0.2, spanNzEnd: 0.8 }, 0, 150],
  ['narrows', { axis: 'transverse' }, 10, 250 - 0.0882 * 259 - 0.07],
  ['widens', { axis: 'transverse' }, -10, 250 + 0.0882 * 277 - 0.07],
])('U counts from the edge that is cut where the panel or its box %s', (_, fields, taperDeg, u) => {
  const [panel, box] = [shelf(fields), boxDimsOf({ ...size, shape: 'tapered', taperDeg })]
  // In the first row the middle of the stored span is 150 mm deep. The cut piece begins at the
  // baffle, not 100 mm before it, so U is 150 and not 250.
  expect(faceOf(panel, box)?.mmOf({ u: 0.5, v: 0.5 }).u).toBeCloseTo(u, 1)
  // Typing the millimetres just read must lead back to the same share.
  expect(withFirstHoleAt(panel, 'nx', u, box)?.holes?.[0].nx).toBeCloseTo(0.5, 3)
})

test('a hole that was typed or fitted keeps its size in a larger box; any other is a share of the width', () => {
  const larger = boxDimsOf({ ...size, W: 666 })
  const diameter = (panel: DesignElement) => 2 * holeRadiusOf(panel, larger.iW)
  // The inner width grows from 500 to 630 mm, so a diameter kept only as a share would grow with
  // it.
  expect(diameter({ ...shelf(), ...withHoleDiameter(shelf(), 283, bd) })).toBeCloseTo(283)
  const panel = mounted(shelf({ nx: 0.6 }), group('LF'))
  expect(diameter(panel)).toBeCloseTo(259.8, 1)
  // Once unmounted the size is no longer fixed, and the diameter falls back to 0.14 of the width,
  // 88.2 mm here.
  expect(diameter({ ...panel, ...unmounted() })).toBeCloseTo(0.14 * 630)
})

test('in a wedge the hole keeps the height of its driver above the middle', () => {
  const wedge = boxDimsOf({ ...size, shape: 'trapezoid', tiltDeg: 20 })
  const panel = mounted(shelf(), group('LF'), wedge)
  const [hole] = holesOf(panel)
  const heightOf = (v: number) => Number(faceOf(panel, wedge)?.mmOf({ ...hole, v }).v)
  // At 0.7 of 500 mm the driver stands 100 mm above the middle.
  expect(heightOf(hole.v) - heightOf(0.5)).toBeCloseTo(100)
  // Those 100 mm are more than a quarter of the panel's height at this depth, so copying the
  // driver's 0.7 would put the hole too low.
  expect(hole.v).toBeGreaterThan(0.75)
})

test('holes fit when each unit has its own, of its size, in a panel that stands near', () => {
  const pair = group('LF', { units: [0.3, 0.7].map(ny => ({ nx: 0.6, ny, nz: 0.6 })) })
  const panel = mounted(shelf(), pair)
  const [lower, upper] = panel.holes ?? []
  // In turn: one hole for two units, both holes at the same unit, a radius 5 mm too small, a panel
  // 200 mm from the drivers, and a hole 20 mm off its unit.
  const misfits: Edit[] = [
    { holes: [lower] },
    { holes: [lower, lower] },
    { holeR: 0.25 },
    { nx: 0.2 },
    { holes: [lower, { ...upper, nx: 0.64 }] },
  ]
  // The order of the holes need not be that of the units.
  expect(holesFit({ ...panel, holes: [upper, lower] }, pair, bd)).toBe(true)
  // Filtering for those that still pass makes a failure show the very edit that was wrongly
  // accepted.
  expect(misfits.filter(fields => holesFit({ ...panel, ...fields }, pair, bd))).toEqual([])
})

test('for another driver the holes are cut anew, but not a typed diameter, and a moved hole stays where it is', () => {
  const pair = (Sd: number, apart: number): GroupPlace => ({
    ...group('LF', { units: [0.5 - apart, 0.5 + apart].map(ny => ({ nx: 0.6, ny, nz: 0.6 })) }),
    grp: { label: 'LF', driver: { Sd } },
  })
  const [former, next] = [pair(1140, 0.3), pair(530, 0.2)]
  const refit = (fields: Edit = {}) =>
    refittedTo({ ...mounted(shelf(), former), ...fields }, former, next, bd)
  // Untouched holes end up exactly as if the shelf had been mounted for the new group from the
  // start.
  expect(refit()).toEqual(mountedFor(shelf(), next, bd))
  // 381 mm is also what the former driver's 1140 cm² come to, so a typed diameter is told apart by
  // more than its size.
  expect(refit(withHoleDiameter(shelf(), 381, bd))).toBeUndefined()
  const moved = [
    { nx: 0.4, ny: 0.2 },
    { nx: 0.6, ny: 0.8 },
  ]
  // Moving one hole keeps both places, even that of the second, which still sits at its former
  // unit. Only the radius follows the new driver.
  expect(refit({ holes: moved })).toMatchObject({ holes: moved, holeR: expect.closeTo(0.2598, 4) })
})

test('the chosen group counts as mounted; without a choice, the only one that fits', () => {
  const twins = [group('L'), group('R')]
  const panel = mounted(shelf(), twins[1])
  // Both groups stand in the same place, so only the stored label can tell them apart.
  expect(mountOf(panel, twins, bd)).toEqual({ label: 'R', fits: true })
  // The choice outlasts a panel that was moved away; it is merely reported as not fitting.
  expect(mountOf({ ...panel, nx: 0.2 }, twins, bd)).toEqual({ label: 'R', fits: false })
  expect(mountOf({ ...panel, holeGroupLabel: null }, twins, bd)).toBeUndefined()
  expect(mountOf({ ...panel, holeGroupLabel: null }, [twins[0]], bd)).toEqual({ label: 'L', fits: true })
})

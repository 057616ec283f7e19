/*
 * Checks where `regenerateSubgrid` puts a sub group's cabinets and what becomes of their settings
 * when the grid changes. Several tests regenerate a group, edit its lists or counts and regenerate
 * it again, since the second pass reads the old lists by the column count and row order that the
 * first one noted in `subgrid`. The group is changed in place, and the last test reaches the same
 * lists through `subgridUnits`.
 */
import { expect, test } from 'vitest'
import type { SubGroup } from '../array-project'
import { newSpeaker } from '../default-project'
import { presetCatalogue } from '../loudspeakers/loudspeaker-catalogue'
import { regenerateSubgrid } from './subgrid-layout'
import { subgridUnits } from './subgrid-unit'

const models = presetCatalogue()

function group(subgrid: Partial<SubGroup['subgrid']> = {}, more: Partial<SubGroup> = {}): SubGroup {
  const sub = newSpeaker(1, 'Sub Array 1', 'kx18', { x: 0, y: 0.3, z: 0.5 })
  return { ...sub, subgrid: { rows: 1, perRow: 4, spacingX: 1.2, spacingZ: 1.2, ...subgrid }, ...more }
}
const regenerated = (sub: SubGroup) => {
  regenerateSubgrid(sub, models)
  return sub
}
/**
 * Hides floating-point residue such as -1.7999999999999998. A missing entry becomes NaN, so it
 * can't pass for a 0.
 */
const rounded = (list: readonly (number | null | undefined)[] = []) => list.map(v => Number(v?.toFixed(3)))

test('a new row stands behind the others, which keep their place and settings', () => {
  const sub = regenerated(group())
  expect(rounded(sub.elementX)).toEqual([-1.8, -0.6, 0.6, 1.8])
  Object.assign(sub, { elementDelayMs: [1, 2, 3, 4], elementPol: [false, true, false, false] })
  sub.subgrid.rows = 2
  regenerated(sub)
  expect(rounded(sub.elementZ)).toEqual([0.5, 0.5, 0.5, 0.5, -0.7, -0.7, -0.7, -0.7])
  // The new row takes the smallest delay of the group, min(1, 2, 3, 4) = 1, and doesn't copy the
  // row before it.
  expect(sub.elementDelayMs).toEqual([1, 2, 3, 4, 1, 1, 1, 1])
  expect(sub.elementPol?.indexOf(true)).toBe(1)
})

test('settings stay with their row and column when columns come and go', () => {
  const sub = regenerated(group({ rows: 2, perRow: 2 }))
  sub.elementDelayMs = [1, 2, 3, 4]
  sub.subgrid.perRow = 3
  expect(regenerated(sub).elementDelayMs).toEqual([1, 2, 2, 3, 4, 4])
  sub.subgrid.perRow = 1
  // Row 1 is looked up by the previous width of 3, so its delay comes from index 3 of [1, 2, 2, 3,
  // 4, 4].
  expect(regenerated(sub).elementDelayMs).toEqual([1, 3])
})

test.each(['gradient', 'stack'] as const)('new cabinets play along with their group (%s)', layout => {
  const sub = regenerated(group({ rows: 2, perRow: 2, layout }))
  const rear = [false, false, true, true]
  Object.assign(sub, { elementDelayMs: [10, 10, 13, 13], elementPol: rear, elementFacingBack: rear })
  sub.elementMute = [false, true, false, false]
  Object.assign(sub.subgrid, { rows: 3, perRow: 3 })
  const isRear = [false, false, false, true, true, true, false, false, false]
  // New columns copy the cabinet beside them. The new third row gets min(10, 13) = 10 and isn't
  // inverted or turned, because not all the old cabinets were. Mutes don't spread to new cabinets.
  expect(regenerated(sub)).toMatchObject({
    elementDelayMs: [10, 10, 10, 13, 13, 13, 10, 10, 10],
    elementPol: isRear,
    elementFacingBack: isRear,
    elementMute: [false, true, ...Array(7).fill(false)],
  })
  // The rear row of a cardioid may be a group of its own.
  Object.assign(sub, { elementPol: Array(9).fill(true), elementFacingBack: Array(9).fill(true) })
  sub.subgrid.rows = 4
  expect(regenerated(sub).elementPol).toEqual(Array(12).fill(true))
  expect(sub.elementFacingBack).toEqual(Array(12).fill(true))
})

test('dragged cabinets return to their columns, at the depth of the one farthest forward', () => {
  const sub = regenerated(group({ rows: 2, perRow: 2 }))
  sub.elementZ![1] = 2
  sub.elementX![0] = -9
  regenerated(sub)
  // The group moves to the largest depth in its list, max(0.5, 2, -0.7, -0.7) = 2, and the second
  // row follows at 2 - 1.2 = 0.8.
  expect(sub.z).toBe(2)
  expect(rounded(sub.elementZ)).toEqual([2, 2, 0.8, 0.8])
  expect(rounded(sub.elementX)).toEqual([-0.6, 0.6, -0.6, 0.6])
})

test('lists that began with the rear row are turned once', () => {
  const places = { elementX: [0, 1, 0, 1], elementZ: [0, 0, 1, 1] }
  const old = group({ rows: 2, perRow: 2 }, { ...places, elementDelayMs: [1, 2, 3, 4] })
  expect(regenerated(old).elementDelayMs).toEqual([3, 4, 1, 2])
  // The first pass swaps the rows and sets `_rowOrderVersion`, without which this second one would
  // swap them back.
  expect(regenerated(old).elementDelayMs).toEqual([3, 4, 1, 2])
  const stack = group({ rows: 2, perRow: 2, layout: 'stack' }, { ...places, elementDelayMs: [1, 2, 3, 4] })
  expect(regenerated(stack).elementDelayMs).toEqual([1, 2, 3, 4])
})

test.each([
  ['kx18', undefined, [0.3, 1.06, 1.82]],
  ['unknown', undefined, [0.3, 0.85, 1.4]],
  ['kx18', 1, [0.3, 1.3, 2.3]],
])('a stack of %s with a pitch of %s grows upward', (model, spacingY, heights) => {
  const stack = regenerated(group({ rows: 3, perRow: 1, layout: 'stack', spacingY }, { model }))
  expect(rounded(stack.elementY)).toEqual(heights)
  expect(stack.elementZ).toEqual([0.5, 0.5, 0.5])
})

test('a cabinet is read and moved like a subwoofer of its own', () => {
  const sub = regenerated(group({ perRow: 2 }))
  sub.elementFacingBack = [false, true]
  const [front, back] = subgridUnits(sub, models)
  expect(back.name).toBe('Sub Array 1 #2')
  // `Object.assign` runs the setters, so each value lands in the group's lists at index 1. `y` has
  // no setter and would throw here.
  Object.assign(back, { x: 5, z: 1, delay: 7, pol: true })
  expect([sub.elementX![1], sub.elementZ![1], sub.elementDelayMs, sub.elementPol]).toEqual([
    5,
    1,
    [0, 7],
    [false, true],
  ])
  // The box is 0.76 m deep.
  expect(rounded([front.acousticZ, back.acousticZ])).toEqual([0.88, 0.62])
  expect([front.delay, front.pol, back.y]).toEqual([0, false, 0.3])
})

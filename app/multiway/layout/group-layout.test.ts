/*
 * Checks where groups and their drivers are drawn, in shares of the cabinet, and how a group's row
 * of drivers follows its quantity and cone area. Records from exampleGroup go through
 * layOutGroups, which also fills in missing unit lists, or straight to the array-units functions.
 * Those functions change the record itself, so a test that takes several steps keeps working on
 * one group.
 */
import { expect, test } from 'vitest'
import type { DriverGroup } from '../../../contract/driver-group'
import { exampleGroup as group } from '../groups/example-group'
import {
  coneArea,
  ensureGroupArrayUnits,
  ensureGroupPortUnits,
  groupHasRealUnitPositions,
  realignUnits,
} from './array-units'
import { layOutGroups } from './group-layout'

const BOX = { W: 350, H: 500, D: 400, T: 18 }
const laterals = (of: DriverGroup) =>
  ensureGroupArrayUnits(of)?.map(unit => Number(unit.lateralOffset.toFixed(2)))

test.each([
  ['a single group', [{}], [0.5]],
  [
    'low groups spread, others cluster',
    [{}, {}, { band: 'mid' }, { band: 'high' }],
    [0.15, 0.3833, 0.44, 0.56],
  ],
  ['a cardioid pair', [{}, { acousticOffset: 200 }], [0.5, 0.5]],
  [
    'a moved group keeps its rank',
    [{ band: 'high' }, { band: 'high', lateralOffset: 100 }, { band: 'high' }],
    [0.44, 0.7857, 0.56],
  ],
  ['offsets as text, beyond the walls', [{ lateralOffset: '500' }, { lateralOffset: -500 }], [0.99, 0.01]],
])('across the baffle: %s', (_, groups, expected) => {
  const layout = layOutGroups(groups.map(group), BOX)
  expect(layout.map(({ nx }) => Number(nx.toFixed(4)))).toEqual(expected)
})

test('a positive vertical offset lowers a group, and height and depth have limits', () => {
  // 0.55 - 100 / 500 gives 0.35. The second group would land at 1.15 and 390 / 400 = 0.975, which
  // the limits cut to 0.95 and 0.85.
  const groups = [{ verticalOffset: 100 }, { verticalOffset: -300, acousticOffset: 390 }].map(group)
  expect(layOutGroups(groups, BOX)).toMatchObject([
    { ny: expect.closeTo(0.35), nz: 0 },
    { ny: 0.95, nz: 0.85 },
  ])
})

test('a group plays in the chamber of its first driver once somebody has moved one', () => {
  // The first unit is 200 mm up, 0.55 - 200 / 500 = 0.15, while the group's own height stays 0.55.
  const units = [200, -200].map(verticalOffset => ({ verticalOffset }))
  const groups = [{ quantity: 2 }, { quantity: 2, array: { units } }].map(group)
  expect(layOutGroups(groups, BOX).map(({ ny, inChamber }) => [ny, inChamber.ny])).toEqual([
    [0.55, 0.55],
    [0.55, expect.closeTo(0.15)],
  ])
})

test.each([
  [3, [-158.31, 0, 158.31]],
  [2.4, [-79.16, 79.16]],
  [0, undefined],
  [null, undefined],
])('%s drivers without a driver record stand in a row of 100 cm² cones', (quantity, expected) => {
  const several = group({ quantity, driver: undefined })
  expect(laterals(several)).toEqual(expected)
  expect(groupHasRealUnitPositions(several)).toBe(false)
})

test('a quantity of millions places 64 units', () => {
  expect(layOutGroups([group({ quantity: 5e6 })], BOX)[0].units).toHaveLength(64)
})

test('unmoved units follow quantity and cone area; a moved one stays', () => {
  const stepped = group({ quantity: 2 })
  // Object.assign changes the group in place, so the former cone area has to be read before it.
  const change = (fields: object) => {
    ensureGroupArrayUnits(stepped)
    const before = coneArea(stepped)
    realignUnits(Object.assign(stepped, fields), before)
  }
  for (const fields of [{ quantity: 4 }, { quantity: 1 }, { driver: { Sd: 100 } }, { quantity: 3 }])
    change(fields)
  expect(laterals(stepped)).toEqual([-158.31, 0, 158.31])
  expect(groupHasRealUnitPositions(stepped)).toBe(false)

  // A shift in height alone makes the unit a moved one: it also keeps its -158.31 across, while
  // the other takes its place in a row of two.
  ensureGroupArrayUnits(stepped)![0].verticalOffset = 40
  change({ quantity: 2 })
  expect(laterals(stepped)).toEqual([-158.31, 79.16])
  expect(groupHasRealUnitPositions(stepped)).toBe(true)
})

test('port units count only when there is one for each port', () => {
  const portUnits = [{}, {}]
  expect(ensureGroupPortUnits(group({ portUnits }))).toBeNull()
  expect(ensureGroupPortUnits(group({ portUnits, portCount: 2 }))).toBe(portUnits)
})

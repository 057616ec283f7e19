/*
 * Drags markers and lays the group out again, to prove that the move functions invert the marker
 * functions. A move writes offsets into the live record behind a layout entry, and a fresh layout
 * then turns these back into places. Other tests cover what a marker cannot show, the fields of
 * port markers and the dividers between groups of different depth.
 */
import { expect, test } from 'vitest'
import { newSegment } from '../../design/network/segment-chain'
import { newHornConfig } from '../groups/driver-groups'
import { exampleGroup } from '../groups/example-group'
import { dividerPlaces } from './divider-places'
import { moveChain, moveGroup, moveHorn, movePort, moveUnit } from './drag-inverses'
import { layOutGroups } from './group-layout'
import { driverMarkers, ductMarkers, hornMarkers, portMarkers } from './marker-places'

const BOX = { W: 350, H: 500, D: 400, T: 18 }
const entryOf = (fields: object) => layOutGroups([exampleGroup(fields)], BOX)[0]
/**
 * The table drags the second segment, whose base depends on the length and the 30° turn of the
 * first.
 */
const CHAIN = { segments: [{ ...newSegment('duct'), length: 100, azimuthDeg: 30 }, newSegment('chamber')] }

// The last column is the index of the marker, and of the unit, port or segment that the move
// function is told to move.
test.each([
  ['a driver', {}, moveGroup, driverMarkers, 0],
  ['one of three drivers', { quantity: 3 }, moveUnit, driverMarkers, 2],
  ['a port', {}, movePort, portMarkers, 0],
  ['one of two ports', { portCount: 2, portUnits: [{}, {}] }, movePort, portMarkers, 1],
  ['a segment', { internal: CHAIN }, moveChain, ductMarkers, 1],
  ['a horn', { horn: newHornConfig() }, moveHorn, hornMarkers, 0],
])('%s stands where it was dragged to', (_, fields, move, markers, member) => {
  // The group starts away from its origin, so that an inverse that leaves out the group's own
  // offsets fails. The entry is laid out once, so the second drag starts from places older than
  // the record.
  const entry = entryOf({ lateralOffset: -60, verticalOffset: 35, acousticOffset: 50, ...fields })
  for (const to of [
    { nx: 0.7, ny: 0.4, nz: 0.33 },
    { nx: 0.02, ny: 0.93, nz: 0.8 },
  ]) {
    move(entry, to, BOX, member)
    const { place } = markers(layOutGroups([entry.grp], BOX)[0], BOX)[member]
    for (const axis of ['nx', 'ny', 'nz'] as const) expect(place[axis]).toBeCloseTo(to[axis], 12)
  }
})

// -30 mm of depth is drawn at 0, and a height of 0.55 + 300 / 500 = 1.15 at 0.95. Offsets worked
// out from the marker would overwrite both values, though the hand moved it only sideways.
test.each([
  ['a tweeter', moveGroup, { acousticOffset: -30, verticalOffset: -300 }],
  ['one of two woofers', moveUnit, { quantity: 2 }],
])('%s that is dragged aside keeps a depth and height that its marker cannot show', (_, move, fields) => {
  const entry = entryOf(fields)
  const offsets = () => {
    const { acousticOffset, verticalOffset } = entry.grp.array?.units?.[1] ?? entry.grp
    return [acousticOffset, verticalOffset]
  }
  const before = offsets()
  const { nx, ny, nz } = entry.units?.[1] ?? entry
  // Without the grid a sheet rounds what the pointer hasn't moved.
  move(entry, { nx: nx + 0.1, ny: ny + 1e-15, nz: nz + 1e-15 }, BOX, 1)
  expect(offsets()).toEqual(before)
})

test('a woofer that a hand puts on the centre line stays there, also in a saved project', () => {
  const groups = [exampleGroup({}), exampleGroup({})]
  const woofer = () => layOutGroups(structuredClone(groups), BOX)[0]
  const [{ nx, ny }] = layOutGroups(groups, BOX)
  moveGroup(layOutGroups(groups, BOX)[0], { nx, ny: 0.4, nz: 0 }, BOX)
  // A drag in height alone must not fix the place across: the woofer still stands at 0.15 by
  // default, the first of two spread groups.
  expect(groups[0].lateralOffset ?? 0).toBe(0)
  // On the centre line the lateral offset is 0, which alone reads as not placed. The record needs
  // its isCentred mark to stay at 0.5 instead of going back to 0.15, and the clone shows that the
  // mark survives copying.
  moveGroup(layOutGroups(groups, BOX)[0], { nx: 0.5, ny, nz: 0 }, BOX)
  expect([nx, woofer().nx]).toEqual([0.15, 0.5])
  moveGroup(layOutGroups(groups, BOX)[0], { nx: 0.5, ny: 0.3, nz: 0 }, BOX)
  expect(woofer()).toMatchObject({ nx: 0.5, ny: expect.closeTo(0.3) })
})

test('offsets are shares of the outer sizes, a chain lies in inner millimetres', () => {
  const entry = entryOf({ internal: { segments: [newSegment('duct')] }, ductAcousticOffset: 40 })
  // The inner depth is 400 - 2 * 18 = 364 mm, whereas the offset of 40 mm counts against the outer
  // 400.
  expect(ductMarkers(entry, BOX)[0].place.nz).toBeCloseTo(150 / 364 + 40 / 400)
  moveGroup(entry, { nx: 0.7, ny: 0.4, nz: 0.25 }, BOX)
  expect(entry.grp).toMatchObject({
    lateralOffset: expect.closeTo(70),
    verticalOffset: expect.closeTo(75),
    acousticOffset: 100,
  })
})

test('a side port stays on its wall, and a built length goes before the recommended one', () => {
  // The side port ignores its -100 mm across: the group stands at 0.5, which is not below 0.5, so
  // the port goes to the wall at 1. The 200 mm that were entered give 20 cm and win over the
  // simulated 9.
  const portUnits = [{}, { exitWall: 'side', lateralOffset: -100 }]
  const entry = entryOf({ id: 'grp-1', label: 'LF', portCount: 2, portUnits, portLengthMm: 200 })
  expect(portMarkers(entry, BOX, { length: 9 })[1]).toMatchObject({
    key: 'grp-1-port1',
    place: { nx: 1, ny: 0.3, nz: 0.08 },
    fields: { label: 'LF Port 2/2 (side)', portLenCm: 20, portLenIsActual: true },
  })
  expect(portMarkers(entryOf({}), BOX, { length: 9 })[0].fields).toMatchObject({
    portLenCm: 9,
    portLenIsActual: false,
  })
  expect(portMarkers(entryOf({}), BOX)[0].fields.portLenCm).toBeUndefined()
})

test.each([
  ['in a closed box', { boxType: 'sealed' }],
  ['with a path behind its cone', { internal: CHAIN }],
  ['with a tweeter', { driver: { Fs: 900 } }],
])('a group %s has no port, though a new one begins as ported', (_, fields) => {
  expect(portMarkers(entryOf(fields), BOX)).toEqual([])
})

// A divider stands halfway between the two depths: 0 and 200 mm of 400 are 0 and 0.5, so it is at
// 0.25. Its key names the front group first, hence 1:0 for depths of 120 and 0. When the middle
// group needs no chamber, its neighbours share one divider, at half of 240 / 400.
test.each([
  [[0, 0, 200], [{ key: '1:2', nz: 0.25 }]],
  [[120, 0], [{ key: '1:0', nz: 0.15 }]],
  // Depths that align the sound: each cone is in the baffle.
  [[30, 12, 0], []],
  [[0, 100], []],
  // Beyond the cabinet's back, and before its baffle.
  [[350, 490], []],
  [[-150, 0], []],
  // A tweeter and a horn in between need no chamber.
  [[0, 120, 240], [{ key: '0:2', nz: 0.3 }], { driver: { Fs: 800 } }],
  [[0, 120, 240], [{ key: '0:2', nz: 0.3 }], { horn: newHornConfig() }],
])('dividers between groups %j mm deep', (depths: number[], dividers: object[], second: object = {}) => {
  const groups = depths.map((acousticOffset, id) =>
    exampleGroup({ id, acousticOffset, ...(id === 1 && second) }),
  )
  expect(dividerPlaces(layOutGroups(groups, BOX))).toMatchObject(dividers)
})

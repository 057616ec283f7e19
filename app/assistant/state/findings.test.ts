/*
 * Pins down the figures and limits that the assistant is told: element positions, hole sizes,
 * group and chamber warnings, port records, levels and places for new braces. The cases share one
 * cabinet and small builders that overlay a few fields on the program's own defaults, so a changed
 * default can move an expected number. Many inputs sit just on or beside a limit, to show on which
 * side it falls.
 */
import { expect, test } from 'vitest'
import type { DesignElement } from '../../../contract/design-element'
import type { DriverGroup } from '../../../contract/driver-group'
import { boxDimsOf } from '../../../core/geometry/box-dims'
import { newElement } from '../../designer/new-element'
import { newDriverGroup } from '../../multiway/groups/driver-groups'
import { checkedArguments } from '../tools/checked-arguments'
import { newPlace } from '../tools/new-place'
import { elementRecord } from './element-record'
import { groupRecord } from './group-record'
import {
  chamberWarnings,
  occupiedChambers,
  offsetWarnings,
  resonanceWarnings,
  wholeShellWarnings,
} from './group-warnings'
import { holeMismatches } from './hole-mismatches'
import { maximumPerBand, roomLevel, singleDriverMaximum } from './levels'
import { shapeRecord } from './shape-record'

/**
 * With walls of 18 mm the inside measures 354 by 564 by 364 mm; the expected numbers below derive
 * from these.
 */
const box = (shape = 'rectangular') =>
  boxDimsOf({
    W: 390,
    H: 600,
    D: 400,
    T: 18,
    shape,
    tiltDeg: 0,
    taperDeg: 8,
    noseWidthMm: 0,
    noseLengthMm: 0,
  })
/**
 * The fields are laid over the new element again, so they hold whatever newElement makes of them.
 */
const element = (type: string, fields: Partial<DesignElement> = {}) => ({
  ...newElement({ id: 4, type, nx: 0.5, ny: 0.5, nz: 0.5 }, fields),
  ...fields,
})
const group = (label: string, fields: object = {}): DriverGroup => ({ ...newDriverGroup(label), ...fields })
/**
 * Stands at half height and by default at the baffle, nz 0. The place inside the chamber is the
 * same as that in the cabinet.
 */
const placed = (grp: DriverGroup, nx: number, nz = 0) => ({
  grp,
  nx,
  ny: 0.5,
  nz,
  index: 0,
  units: null,
  inChamber: { nx, ny: 0.5, nz },
  color: '',
})

test('an element is told in millimetres, by the true wall at its depth', () => {
  // Lateral is 0.2 × 354 + 18 = 88.8, and the nearest wall is 177 − 0.3 × 354 = 70.8 away. The
  // mouth lies at 182 + 300 = 482, past the inner depth of 364, and is told as it is.
  expect(elementRecord(element('port', { nx: 0.2, nz: 0.5 }), box(), 300)).toMatchObject({
    position_mm: { lateral: 89, vertical: 300, depth: 182 },
    distanceToNearestWall_mm: 71,
    widthAtDepth_mm: 390,
    mouthDepth_mm: 482,
  })
  // A port at the back wall runs forward, so its length is subtracted: 364 − 300 = 64.
  expect(elementRecord(element('port', { nz: 1 }), box(), 300)).toMatchObject({
    throatDepth_mm: 364,
    mouthDepth_mm: 64,
  })
  expect(elementRecord(element('port', { nz: 1 }), box('tapered'), 0)).toMatchObject({
    widthAtDepth_mm: Math.round(box('tapered').backW),
    mouthDepth_mm: null,
  })
  // Compared as JSON text, because that also fixes the order of the keys and shows that undefined
  // spans vanish.
  const shelf = JSON.stringify(elementRecord(element('v_shelf', { axis: 'transverse' }), box(), 0))
  expect(shelf).toContain('"axis":"transverse","spanNx":[0,1],"spanNy":[0,1],"thickMm":18')
})

// An Sd of 530 cm² means a cone 260 mm across, so a 50 mm hole is 81% off, while holeR 0.35 gives
// 2 × 0.35 × 354 = 248 mm and passes. The shelf's centre is 182 mm behind the driver: tilted by
// 30° it passes at 182 × sin 30° = 91 mm, by 60° at about 158 mm, which no longer counts.
test.each<[Partial<DesignElement>, RegExp]>([
  [{}, /\(jarak 0mm.*Ø50mm — beda 81% .*Ø260mm, dari Sd=530cm²/],
  [{ angleDeg: 30 }, /miring 30°.*jarak tegak lurus 91mm/],
  [{ angleDeg: 60 }, /^$/],
  [{ axis: 'transverse' }, /^$/],
  [{ holeR: 0.35 }, /^$/],
  [{ notDriverHole: true }, /^$/],
])('the hole of a shelf %j at a driver', (fields, warning) => {
  expect(holeMismatches([element('v_shelf', fields)], [placed(group('LF'), 0.5)], box()).join()).toMatch(
    warning,
  )
})

test('the limits of the warnings about groups and shape', () => {
  const at = (...offsets: number[]) =>
    offsetWarnings(offsets.map(acousticOffset => group('', { acousticOffset })))
  // A spread of exactly 10 mm is still accepted; 15 mm is not.
  expect([at(110, 120), at(100, 115)]).toEqual([[], [expect.stringContaining('Group=115mm) — selisih 15mm')]])
  // Its own lower crossover puts the horn into another range than the woofer, so their depths
  // aren't compared.
  const horn = { acousticOffset: 60, crossoverLow: 1600 }
  expect(offsetWarnings([group('LF'), group('HF', horn)])).toEqual([])
  const split = [
    group('LF', { crossoverHigh: 300 }),
    group('MF', { crossoverLow: 300 }),
    group('HF', { crossoverLow: 301 }),
  ]
  // Both ends of a passband belong to it: 300 Hz falls into LF and MF, but not into HF, which
  // begins at 301.
  expect(resonanceWarnings([{ name: 'Side', freq: 300 }], split)).toHaveLength(2)
  // The plain inner box in litres, about 72.7. A loss of 1.9% stays silent and one of 2.1% is
  // told.
  const plain = (354 * 564 * 364) / 1e6
  expect(shapeRecord('tapered', box(), plain * 0.981).volumeShapeWarning).toBeUndefined()
  expect(shapeRecord('tapered', box(), plain * 0.979).volumeShapeWarning).toContain('2.1% lebih kecil')
})

test('a cone across a divider is named once, and compared with no chamber', () => {
  const small = { driver: { Sd: 10 } }
  const groups = [group('LF'), group('MF', { ...small, volume: 32 }), group('HF', { ...small, volume: 15 })]
  // The LF cone reaches about 130 / 354 = 0.37 to either side of 0.3 and so crosses the divider at
  // 0.5. The two small cones stay in their own halves.
  const chambers = occupiedChambers(
    {
      valid: true,
      axis: 'lateral',
      dividers: [{ id: 1, pos: 0.5 }],
      chambers: [0, 1].map(index => ({ index, volumeL: 30 })),
    },
    [0.3, 0.2, 0.8].map((nx, i) => placed(groups[i], nx)),
    box(),
  )
  expect(chambers.map(({ groups }) => groups.map(({ label }) => label).join())).toEqual(['LF,MF', 'LF,HF'])
  // MF's 32 L against 30 L is within a tenth, so it isn't named; HF's 15 L is half. LF is missing
  // from both sums.
  expect(chamberWarnings(chambers)).toEqual([
    expect.stringContaining('"HF": volume declared 15L berbeda 50%'),
    expect.stringContaining('"LF": footprint'),
  ])
})

test('groups in one chamber are compared by their sum, without a tweeter', () => {
  // The group with an Fs of 800 Hz is left out of the sum, which is 60 + 40 = 100 L. With it, 160
  // L would be far off the 105 L that pass below.
  const groups = [
    group('LF', { volume: 60 }),
    group('MF', { volume: 40 }),
    group('HF', { volume: 60, driver: { Fs: 800 } }),
  ]
  const within = (volumeL: number) => chamberWarnings([{ volumeL, groups }]).join()
  expect([within(105), wholeShellWarnings(groups, 105).join()]).toEqual(['', ''])
  const told = 'Grup "LF" + "MF": jumlah volume declared 100L berbeda 50% dari volume'
  expect(within(200)).toContain(`${told} aktual chamber-nya (200L`)
  expect(wholeShellWarnings(groups, 200)).toEqual([
    expect.stringContaining(`${told} shell internal (200.0L)`),
  ])
})

test('a group is accepted back with its chain, whatever a file has put into it', () => {
  const segments = [{ type: 'duct', length: 400 }]
  const odd = group('LF', {
    volume: '45',
    wiring: 2,
    horn: { mouthWidth: 'wide' },
    portUnits: [{ exitWall: 1 }],
    internal: { segments },
  })
  // The trip through JSON imitates the model sending back what it read. The numeric text returns
  // as 45, and the refused wiring as null.
  const { groups } = checkedArguments(
    'set_driver_groups',
    JSON.parse(JSON.stringify({ groups: [groupRecord(odd)] })),
  )
  expect(groups).toMatchObject([{ volume: 45, wiring: null, internal: { segments } }])
  // The group itself must keep its value: reading a design may not change it.
  expect(odd.wiring).toBe(2)
})

// A slot counts only with its shape, width and height together. Without a height, or without the
// shape, the round port is reported, with 7 cm where no diameter is set.
test.each([
  [
    { portShape: 'slot', slotPortWMm: 300, slotPortHMm: 40 },
    { portShape: 'slot', slotPortWMm: 300, slotPortHMm: 40 },
  ],
  [
    { portShape: 'slot', slotPortWMm: 300, mute: true },
    { portDiamCm: 7, mute: true },
  ],
  [{ portDiamCm: 10, slotPortWMm: 300, slotPortHMm: 40 }, { portDiamCm: 10 }],
])('the assistant reads the port that is simulated, and whether a group is muted: %j', (fields, read) => {
  const told = Object.entries(groupRecord(group('LF', fields as object)))
  const ofPort = told.filter(([field]) => /^(mute|portShape|portDiamCm|slot.*)$/.test(field))
  // The expected fields come after mute: false, so a case that mutes its group overrides that
  // default.
  expect(Object.fromEntries(ofPort)).toEqual({ mute: false, ...read })
})

test('levels: the sum beside the maximum, margins with their sign, and a room', () => {
  // 300 W add 10 × log10(300) = 24.8 dB to 97.5, giving 122.3. The margin is 120 − 122.04, shown
  // as -2.0.
  expect(singleDriverMaximum(120, 97.5, 300, 122.04)).toMatch(
    /\+24\.8dB\n.*122\.3dB\n.*\n\n.*: -2\.0dB margin$/,
  )
  const band = {
    label: 'HF',
    spl: [],
    phase: [],
    impedance: [],
    groupDelay: [],
    excursion: [],
    unfilteredMetrics: { f3: 1, maxSPL: 110 },
    highestSafeSPL: 110,
    highPass: 1,
    limiterSPL: 110,
  }
  // The band has no sensitivity, so dashes stand for the figures that depend on it, and equal
  // levels give a margin of +0.0.
  expect(maximumPerBand([band], [group('HF', { driver: { Pe: 50 } })], 110)).toMatch(
    /SPL1W=—dB, Pe=50W \(\+—dB.*\+0\.0dB margin/,
  )
  // No reverberation time is passed; 141 Hz is what 2000 × √(T60 / V) gives for 0.5 s in 100 m³.
  expect(roomLevel({ maxSPL: 120 }, { volume_m3: 100 })).toMatchObject({
    schroederFreq_Hz: 141,
    roomGain_dB: 8.63,
    distanceLoss_dB: -9.51,
    netRoomSPL_dB: 125.12,
  })
  const small = { volume_m3: 20, T60_s: 1, boundaries: 5, listeningDistance_m: 0.5 }
  expect(roomLevel({ maxSPL: 120 }, small).netRoomSPL_dB).toBe(120 + 12 + 9)
})

test('new braces keep apart until there is no room left', () => {
  const braces: DesignElement[] = []
  // Each place is chosen before its brace is pushed, so it sees the earlier ones. Steps of 0.12
  // lead to 0.86; the next would be 0.98 but stops at 0.95, where the sixth brace lands too.
  for (let i = 0; i < 6; i++) braces.push(element('h_brace', newPlace('h_brace', {}, braces)))
  expect(braces.map(({ ny }) => ny.toFixed(2)).join(' ')).toBe('0.50 0.62 0.74 0.86 0.95 0.95')
})

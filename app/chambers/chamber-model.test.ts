/*
 * Checks how many litres panels displace and how a typed box volume is split between two chambers,
 * with figures for a cavity of 314 × 564 × 364 mm. modelOf supplies 60 L and a ported chamber-a,
 * so a test names only what differs. The last tests describe one divider in several ways, then
 * break several rules at once to pin the order in which they are checked.
 */
import { expect, test } from 'vitest'
import type { DesignElement } from '../../contract/design-element'
import { exampleBox } from '../../core/geometry/shell/example-boxes'
import { type ChamberInput, computeChamberModel } from './chamber-model'
import { braceDisplacement } from './displacement'
import { divider, type Fields, part } from './example-cabinet'
import { straightChambers } from './straight-chambers'

const bd = exampleBox()
const brace = part('h_brace', 3, { holes: [{ nx: 0.3 }, { nx: 0.7 }], holeR: 0.065 })
const shelf = part('v_shelf', 4, { holes: [{ nx: 0.5 }] })
const driver = part('driver', 1, { chamberId: 'chamber-a' })
const port = part('port', 2, { chamberId: 'chamber-a' })

const modelOf = (elements: DesignElement[], input?: Partial<ChamberInput>) =>
  computeChamberModel({ bd, boxVolume: 60, elements, chamberTypes: { 'chamber-a': 'ported' }, ...input })

// The brace is 314 × 364 × 18 mm = 2.057328 L, less two holes of radius 0.065 × 314 = 20.41 mm,
// which take 0.047113 L. Malformed fields must still give a finite number: the thickness '18' is
// read as 18, and holes that are no list count as none.
test.each<[string, object[], number]>([
  ['a brace', [brace], 2.010215],
  ['a shelf of any span', [{ ...shelf, spanNzEnd: 0.1 }], 3.160408],
  ['a shelf whose holes have no size', [{ ...shelf, holeR: 0 }], 3.187728],
  ['an acoustic divider', [divider()], 0],
  ['holes larger than their panel', [{ ...brace, holeR: 2 }], 0],
  ['a record from a careless file', [{ ...shelf, thickMm: '18', holeR: 'wide', holes: [null] }], 3.160408],
  ['holes that are no list', [{ ...shelf, thickMm: {}, holes: 'two' }], 3.187728],
])('%s displaces its litres', (_, elements, litres) => {
  expect(braceDisplacement(elements as DesignElement[], bd)).toBeCloseTo(litres, 5)
})

test('a box without a cavity has nothing to displace', () => {
  expect(braceDisplacement([brace, shelf], exampleBox({ T: 400 }))).toBe(0)
})

// Ownership is checked only once a divider exists, so a driver and a port without a chamberId pass
// here.
test('without a divider the figures are the caller’s, and nobody needs an owner', () => {
  expect(
    modelOf([part('driver', 1), part('port', 2)], { braceVolOffset: 2.01, actualVbSingle: 57.99 }),
  ).toEqual({
    valid: true,
    chambers: [
      {
        id: 'chamber-a',
        fraction: 1,
        allocatedVb: 60,
        displacement: 2.01,
        actualVb: 57.99,
        driverIds: [1],
        portIds: [2],
      },
    ],
  })
  expect(() => computeChamberModel({} as ChamberInput)).toThrow('state.bd {iW,iH,iD} required')
})

test('a divider shares out the typed volume, less the shelves on each side; position gives no ownership', () => {
  const elements = [{ ...driver, nx: 0.9 }, port, divider(), { ...shelf, nx: 0.25 }]
  // The divider's faces are at 148 and 166 mm, which leaves 148 mm of air on each side. The shelf
  // ends at 87.5 mm, so its 3.1604 L come off the first 30 L. The driver stands at 0.9 of the
  // width but stays in the chamber it names.
  expect(modelOf(elements)).toMatchObject({
    chambers: [
      { allocatedVb: 30, actualVb: expect.closeTo(26.8396, 4), driverIds: [1], portIds: [2] },
      { fraction: 0.5, actualVb: 30, physicalCapacity: expect.closeTo(30.383808, 6), driverIds: [] },
    ],
    dividerThickMm: 18,
    capacityWarning: false,
  })
  // The cavity holds 2 × 30.38 = 60.77 L beside the divider, so 60 L fit and 70 L only raise a
  // warning.
  expect(modelOf(elements, { boxVolume: 70 })).toMatchObject({ capacityWarning: true })
  // The ends are given in reverse, 364 and 218.4 mm. Both lie behind the divider's far face at 100
  // mm, so the shelf counts in the second chamber.
  const behind = { ...shelf, spanNzStart: 1, spanNzEnd: 0.6 }
  expect(modelOf([divider({ axis: 'transverse', nz: 0.25 }), behind])).toMatchObject({
    chambers: [{ fraction: 82 / 346, displacement: 0 }, { displacement: expect.closeTo(3.1604, 4) }],
  })
})

// 280 mm deep in a cavity of 364 mm: 271 mm of air before the divider and 75 mm behind it.
const depth = 280 / 364
/**
 * The span runs from 123 to 437 mm, which is the cavity's width of 314 mm centred on 280 mm.
 * Turned by 90°, such a panel reaches from side wall to side wall.
 */
const across = { spanNzStart: depth - 157 / 364, spanNzEnd: depth + 157 / 364 }
test.each<[string, Fields]>([
  ['transverse', { axis: 'transverse', nz: depth }],
  ['turned by 90°', { angleDeg: 90, ...across }],
  ['turned by −90°', { angleDeg: -90, ...across }],
  ['with free ends', { planPoints: { p1: { nx: 1, nz: depth }, p2: { nx: 0, nz: depth } } }],
])('a divider that runs square across, %s, parts front from back', (_, fields) => {
  // This span lies within the first 182 mm, in front of the divider's near face at 271 mm, so its
  // litres go to the first chamber.
  const beside = { ...shelf, angleDeg: 90, spanNzStart: 0, spanNzEnd: 0.5 }
  expect(modelOf([divider(fields), beside])).toMatchObject({
    chambers: [
      {
        allocatedVb: expect.closeTo((60 * 271) / 346),
        physicalCapacity: expect.closeTo(47.99, 2),
        displacement: expect.closeTo(3.1604, 4),
      },
      { allocatedVb: expect.closeTo((60 * 75) / 346), physicalCapacity: expect.closeTo(13.28, 2) },
    ],
  })
  // The other calculator must read the same four records alike, and its volumes must equal the
  // physical capacities above.
  const volumes = straightChambers([divider(fields)], bd)
  expect(volumes).toMatchObject({ axis: 'transverse', chambers: [{ volumeL: 47.99 }, { volumeL: 13.28 }] })
})

// Each design also breaks every rule that comes later.
const strays = [part('port', 5), part('driver', 6), part('port', 7, { chamberId: 'attic' })]
/**
 * Only chamber-a is configured as ported, so a port in chamber-b sits in a chamber that counts as
 * sealed.
 */
const sealedPort = { ...port, chamberId: 'chamber-b' }
/**
 * A brace counts as whole whatever its spans, so the second one crosses the divider although it
 * ends at 62.8 mm. The last crossing panel is the one reported, hence id 8.
 */
const inTheWay = [brace, { ...brace, id: 8, spanNxEnd: 0.2 }]

test.each<[string, DesignElement[], object]>([
  ['MULTIPLE_ACOUSTIC_DIVIDERS', [divider({ nx: 0 }), divider(), ...inTheWay, ...strays], { count: 2 }],
  [
    'DIVIDER_POSITION_INVALID',
    [divider({ nx: 0.02 }), ...inTheWay, ...strays],
    { rawAirA: expect.closeTo(-2.72) },
  ],
  ['BRACE_CROSSES_DIVIDER', [divider(), ...inTheWay, ...strays], { elementId: 8 }],
  ['CHAMBER_VOLUME_NON_POSITIVE', [divider({ nx: 0.06 }), { ...shelf, nx: 0 }, ...strays], {}],
  [
    'MISSING_OWNERSHIP',
    [divider(), ...strays, sealedPort],
    {
      missing: [
        { kind: 'driver', id: 6 },
        { kind: 'port', id: 5 },
      ],
    },
  ],
  [
    'INVALID_CHAMBER_ID',
    [divider(), strays[2], sealedPort],
    { invalid: [{ kind: 'port', id: 7, chamberId: 'attic' }] },
  ],
  ['SEALED_CHAMBER_WITH_PORT', [divider(), port, sealedPort], { chambers: ['chamber-b'] }],
])('the first rule that fails decides: %s', (error, elements, detail) => {
  expect(modelOf(elements)).toMatchObject({ valid: false, error, ...detail })
})

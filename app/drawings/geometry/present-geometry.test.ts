/*
 * Checks the geometry model, driver placements and group vents by their numbers, on a page faked
 * with globals. Form fields come from `form` through a stubbed document, while designer elements,
 * the built port, the chamber model and the duct path are put on globalThis by the tests that need
 * them. The code under test reads these at each call, so they have to be removed after each test
 * or they would leak into the next. Expected numbers for the plain box follow from its outer size
 * of 350 × 600 × 400 mm and its 18 mm walls.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { DriverGroup } from '../../../contract/driver-group'
import { EXAMPLE_BOXES } from '../../../core/geometry/shell/example-boxes'
import { builtPort } from '../../design/built-port'
import { newSegment } from '../../design/network/segment-chain'
import { newDriverGroup } from '../../multiway/groups/driver-groups'
import { groupVents } from './group-vents'
import { buildGeometryModel, computeDriverPlacements } from './present-geometry'

// A page without a form: every live source is absent unless a test puts it there.
const form: Record<string, string> = {}
vi.stubGlobal('document', { getElementById: (id: string) => (id in form ? { value: form[id] } : null) })
afterEach(() => {
  delete form.boxType
  for (const name of ['DS', 'getBuiltPort', 'CHAMBER_MODEL', 'networkSegments'])
    Reflect.deleteProperty(globalThis, name)
})

const box = EXAMPLE_BOXES.plain
/**
 * One digit of precision accepts a difference below 0.05.
 */
const near = (values: Record<string, number>) =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [name, expect.closeTo(value, 1)]))
const group = (label: string, fields: Partial<DriverGroup>): DriverGroup => ({
  ...newDriverGroup(label),
  ...fields,
})
const withElements = (...elements: object[]) => Object.assign(globalThis, { DS: { elements } })

test('driver and port stand where the designer has them', () => {
  // The port comes first on purpose of the lookup by type: taking the first element as the driver
  // would give the wrong place. The driver's x is 18 + 0.25 · 314 = 96.5 and its y 18 + 0.75 · 564
  // = 441.
  withElements({ type: 'port', nx: 0, ny: 0.25, nz: 1 }, { type: 'driver', nx: 0.25, ny: 0.75, nz: 0 })
  const model = buildGeometryModel({ box, boxType: 'ported', driver: { Sd: 0.053 } })
  expect(model.drivers).toMatchObject([
    {
      id: 'driver-0',
      position_mm: near({ x: 96.5, y: 441, z: 18 }),
      diameterSource: 'derived_estimate',
      ...near({ diameter_mm: 259.8, cutoutDiameter_mm: 275.4 }),
    },
  ])
  expect(model.ports).toEqual([
    {
      id: 'port-1',
      position_mm: { x: 18, y: 159, z: 382 },
      positionSource: 'user_input',
      dimensions_mm: { diameter: 70, length: null, count: 1 },
    },
  ])
  // An Sd below 1 is read as m², so the 0.053 above is the same cone as 530 cm² and gives an equal
  // model.
  expect(buildGeometryModel({ box, boxType: 'ported', driver: { Sd: 530 } })).toEqual(model)
  expect(buildGeometryModel({ box, basketOD_mm: 457.2 }).drivers[0]).toMatchObject(
    near({ cutoutDiameter_mm: 397.8 }),
  )
})

test('a duct path that was built leaves no port, whatever the box type says', () => {
  form.boxType = 'ported'
  expect(buildGeometryModel({ box }).ports).toHaveLength(1)
  // The duct path leaves the ported box without its port, so the present type becomes 'network',
  // and ports are listed for 'ported' only.
  Object.assign(globalThis, { networkSegments: [newSegment('duct')] })
  expect(buildGeometryModel({ box })).toMatchObject({ ports: [], metadata: { boxType: 'network' } })
})

test('null counts as given, and the simulated port length goes before the stated one', () => {
  withElements({ type: 'port', nx: 0, ny: 0, nz: 0 })
  Object.assign(globalThis, {
    CHAMBER_MODEL: { valid: true, chambers: [{ id: 'chamber-a' }] },
    // The simulated 12 cm wins over the 300 mm in portLengthMm, hence the length of 120 below.
    getBuiltPort: () => builtPort({}, { length: 12 }),
  })
  const ported = { box, boxType: 'ported', portLengthMm: 300 }
  expect(buildGeometryModel(ported).chambers).toHaveLength(1)
  // A null portElement hides the page's element, so the port falls back to half the width and 0.22
  // of the height, 175 and 132. In the same way the null chamberModel hides the page's valid one;
  // undefined would have let both through.
  expect(
    buildGeometryModel({ ...ported, portElement: null, chamberModel: null, meta: { material: 'birch' } }),
  ).toMatchObject({
    ports: [
      {
        position_mm: { x: 175, y: 132, z: 0 },
        positionSource: 'assumed_placeholder',
        dimensions_mm: { length: 120 },
      },
    ],
    chambers: [],
    panels: Array(6).fill({ material: 'birch' }),
    metadata: { name: 'QUORSEL Design' },
  })
  expect(() => buildGeometryModel()).toThrow('no cabinet dimensions available')
})

test('ports that were each given a place stand there, and otherwise share the first place', () => {
  // Undoes x = 18 + nx · 314, so the elements land at 88 and 358 mm. The second has an nx of about
  // 1.08, past the cabinet's side, and is still expected where it was put.
  const places = [88, 358].map(x => ({ type: 'port', nx: (x - 18) / 314, ny: 0, nz: 0 }))
  const placed = (count: number) => {
    Object.assign(globalThis, { getBuiltPort: () => builtPort({ diameter: 10, count }) })
    return buildGeometryModel({ box, boxType: 'ported' }).ports.map(({ id, position_mm, dimensions_mm }) => [
      id,
      Math.round(position_mm.x),
      dimensions_mm.count,
    ])
  }
  withElements(...places)
  expect(placed(2)).toEqual([
    ['port-1', 88, 1],
    ['port-2', 358, 1],
  ])
  // Three ports can't be paired with two elements, so one entry stands at the first and carries
  // the whole count.
  expect(placed(3)).toEqual([['port-1', 88, 3]])
})

test('every unit of the groups that were passed in is placed, and the groups stay as they were', () => {
  const small = { ...newDriverGroup().driver, Sd: 20 }
  const groups = [
    group('Low', { lateralOffset: -35, basketIn: 10 }),
    group('Top', { band: 'high', quantity: 3, driver: small }),
  ]
  // The layout works on shallow copies, so a deep clone is needed here to notice writes to nested
  // objects such as `driver` too.
  const before = structuredClone(groups)
  const { drivers, ports } = buildGeometryModel({ box, boxType: 'ported', mwOn: true, groups })
  expect(drivers.map(({ id }) => id)).toEqual(['Low', 'Top', 'Top-2', 'Top-3'])
  expect(drivers[0]).toMatchObject({ position_mm: near({ x: 143.6, y: 328.2, z: 18 }), diameter_mm: 254 })
  expect(drivers.slice(1).map(({ position_mm }) => Math.round(position_mm.x))).toEqual([111, 175, 239])
  expect(ports).toEqual([])
  expect(groups).toEqual(before)
  // Index 1 is the first Top unit. Its radius comes from its own 20 cm² cone, about 2.52 cm, and
  // not from the default radius passed in, which serves the single driver.
  expect(computeDriverPlacements(true, groups, 17.5, 20, 1.8, 1, 60)[1].r).toBeCloseTo(
    Math.sqrt(20 / Math.PI),
  )
})

test('each of two groups with one label has the hole for its own driver', () => {
  const small = { ...newDriverGroup().driver, Sd: 20 }
  const groups = [group('HF', { driver: small, quantity: 2 }), group('HF', { basketIn: 15 })]
  const cutOuts = (...order: DriverGroup[]) =>
    buildGeometryModel({ box, mwOn: true, groups: order }).drivers.map(driver =>
      Math.round(driver.cutoutDiameter_mm),
    )
  // A lookup by label would give all three units the same hole. By index, the two small cones keep
  // 53 mm and the 15 inch basket 331 mm, whichever group comes first.
  expect(cutOuts(...groups)).toEqual([53, 53, 331])
  expect(cutOuts(...groups.toReversed())).toEqual([331, 53, 53])
})

test("a ported group's ports leave through the wall nearest to their markers, at the simulated size", () => {
  const unit = { lateralOffset: 0, verticalOffset: 0, acousticOffset: 300 }
  const groups = [
    group('Shut', { boxType: 'sealed' }),
    group('Slot', { boxType: 'ported', portShape: 'slot', slotPortWMm: 200, slotPortHMm: 40, portCount: 2 }),
    group('Sub', {
      boxType: 'ported',
      portDiamCm: 10,
      portLengthMm: 250,
      portCount: 2,
      portUnits: [unit, { ...unit, exitWall: 'side' }],
    }),
  ]
  // The sealed group adds no vent. Slot has one marker for both ports, so its count stays 2, while
  // Sub's two units give two vents of one port each. Slot states no length and takes the simulated
  // 12 cm; Sub's stated 250 mm stands against a simulated 30 cm. The vent through the side keeps
  // its own depth, where the others are moved to 18 or 382.
  expect(groupVents(groups, box, [undefined, { length: 12 }, { length: 30 }])).toMatchObject([
    {
      id: 'Slot Port',
      position_mm: near({ x: 175, y: 187.2, z: 18 }),
      dimensions_mm: { diameter: 40, slotWidth: 200, length: 120, count: 2 },
    },
    { position_mm: near({ x: 284.9, z: 382 }), dimensions_mm: { diameter: 100, length: 250, count: 1 } },
    { position_mm: near({ x: 332, z: 320.1 }), isSideways: true },
  ])
  // With neither a simulated nor a stated length, the length is null rather than 0.
  expect(groupVents(groups, box)[0].dimensions_mm.length).toBeNull()
})

test('a centre outside a narrowing shell moves just inside the wall', () => {
  withElements({ type: 'driver', nx: 0, ny: 1, nz: 1 })
  // The same far corner of the cavity is placed each time; only the back's half height and half
  // width vary.
  const placed = (...back: (number | undefined)[]) =>
    computeDriverPlacements(false, [], 17.5, 20, 1.8, 1.3, 60, ...back)[0]
  expect(placed()).toEqual(near({ x: -15.7, y: 28.2, z: -18.2, r: 13 }))
  // 38.2 cm behind the front the outer half height is 20.45 cm, and the sloping wall takes 1.86 of it.
  expect(placed(20)).toMatchObject(near({ x: -15.7, y: 18.55 }))
  // The undefined keeps the back at full height, so y stays put. The outer half width there is
  // 17.5 − 10 · 38.2 / 40 = 7.95 cm; less 1.86 for the sloping wall and 0.05 to lie inside, about
  // 6.05 remains.
  expect(placed(undefined, 7.5)).toMatchObject(near({ x: -6.05, y: 28.2 }))

  // Behind the tip the nose is 130 mm wide outside, and each cheek takes 23.4 of that.
  withElements({ type: 'driver', nx: 0, ny: 0.5, nz: 0 })
  const [inNose] = buildGeometryModel({ box: EXAMPLE_BOXES.nose }).drivers
  // Half of 130 less 23.4 leaves 41.6 mm, and 0.5 mm inside that is 41.1, so x = 175 − 41.1 =
  // 133.9.
  expect(inNose.position_mm).toEqual(near({ x: 133.9, y: 300, z: 18 }))
})

/*
 * Sends requests to the CAD routes without a network port and checks what comes back, mostly by
 * reading the DXF with a separate parser. `drawingOf` posts a payload, insists on status 200, and
 * reduces the drawing to panels and label texts that can be compared in tenths of a millimetre.
 * `post` serves the tests that expect a refusal or a JSON reply. The designs are spread from a few
 * shared elements and one cavity, so a change to those constants moves the expected numbers of
 * many tests. Where walls slope, the expected sizes come from formulas written out here,
 * independent of the geometry code.
 */
import DxfParser, {
  type ICircleEntity,
  type IEntity,
  type ILwpolylineEntity,
  type ITextEntity,
} from 'dxf-parser'
import { afterAll, expect, test } from 'vitest'
import { openDoor } from '../door'
import { cadRoutes } from './cad-routes'

/**
 * The routes have to be registered before the first `inject`, which makes the app ready; Fastify
 * accepts no new routes after that.
 */
const app = await openDoor()
cadRoutes(app)
afterAll(() => app.close())

const post = (path: string, payload: object) =>
  app.inject({ method: 'POST', url: `/api/cad/${path}`, headers: { host: 'localhost' }, payload })

/** The drawing as another program reads it; outlines start at their own lower left corner. */
async function drawingOf(path: string, payload: object) {
  const reply = await post(path, payload)
  // The body is the message of this assertion, so a refusal shows its text instead of just a
  // differing status.
  expect(reply.statusCode, reply.body).toBe(200)
  const dxf = new DxfParser().parseSync(reply.body)
  // The type argument is a cast: the filter compares the entity's type name, and nothing checks
  // that both agree.
  const of = <T extends IEntity>(type: string) => (dxf?.entities ?? []).filter(e => e.type === type) as T[]
  // The parser keeps the closed flag of an LWPOLYLINE in `shape`; without it the last edge would
  // be missing from the cut.
  const panels = of<ILwpolylineEntity>('LWPOLYLINE').map(({ vertices, shape, layer }) => {
    // Subtracting the lower left corner makes the result independent of where the panel lies on
    // the sheet.
    const [left, bottom] = [Math.min(...vertices.map(p => p.x)), Math.min(...vertices.map(p => p.y))]
    // A hole belongs to the panel whose bounding box holds its centre, which works as long as the
    // boxes of the panels on the sheet don't overlap.
    const inside = of<ICircleEntity>('CIRCLE').filter(
      ({ center }) =>
        center.x > left &&
        center.x < Math.max(...vertices.map(p => p.x)) &&
        center.y > bottom &&
        center.y < Math.max(...vertices.map(p => p.y)),
    )
    return {
      layer,
      closed: shape,
      outline: vertices.map(p => [tenth(p.x - left), tenth(p.y - bottom)]),
      holes: inside.map(({ center, radius }) => [center.x - left, center.y - bottom, radius].map(tenth)),
    }
  })
  // The texts of all panels form one list in file order. With a single panel, the first two are
  // its name and thickness, which is why later tests look from index 2 on.
  return { dxf, panels, texts: of<ITextEntity>('TEXT').map(({ text }) => text) }
}

/**
 * Rounding removes floating-point noise, so that `toEqual` can compare coordinates exactly: 0.1 ×
 * 564 counts as 56.4.
 */
const tenth = (mm: number) => Math.round(mm * 10) / 10
/**
 * The corners run counter-clockwise from the lower left. The order matters wherever an outline is
 * compared without sorting.
 */
const rectangle = (width: number, height: number) => [
  [0, 0],
  [width, 0],
  [width, height],
  [0, height],
]

/**
 * Areas are in cm² and the width in mm: 157 cm² over 314 mm gives a clear height of 15,700 / 314 =
 * 50 mm.
 */
const duct = { type: 'duct', length: 300, areaStart: 157, areaEnd: 157, turnAngle: 0, fill: 'none' }
const path = (...segments: object[]) => ({ internal: { segments }, internalW: 314 })

test('the duct panels are closed outlines in millimetres on named layers, each as often as it is cut', async () => {
  // The turn belongs to the start of the second duct, so one joint is folded and the one before
  // the third duct is straight. That gives four mitred walls, 300 ∓ 25 mm, and two equal ones of
  // 300 mm.
  const { dxf, panels } = await drawingOf('network-panels-dxf', path(duct, { ...duct, turnAngle: 90 }, duct))
  // In DXF, `$INSUNITS` 4 means millimetres and `$MEASUREMENT` 1 means metric.
  expect(dxf?.header).toMatchObject({ $INSUNITS: 4, $MEASUREMENT: 1 })
  expect(Object.keys(dxf?.tables.layer.layers ?? {})).toEqual(
    expect.arrayContaining(['CUT', 'CUT_MITRED', 'HOLES', 'LABELS']),
  )
  // The ducts are 50 mm high, so the fold moves 25 mm from each inner wall to the outer one.
  expect(panels).toEqual(
    [275, 325, 275, 325, 300, 300].map((length, i) => ({
      layer: i < 4 ? 'CUT_MITRED' : 'CUT',
      closed: true,
      outline: rectangle(length, 314),
      holes: [],
    })),
  )
})

test('a cut list answers a half-typed duct with a text, a drawing with a failure', async () => {
  // Both routes get the same input, because they differ in what they do with the refusal: the list
  // catches it and replies with 200, the drawing lets it through as a 400.
  const halfTyped = path({ ...duct, length: 0 })
  const list = await post('network-panels', halfTyped)
  expect([list.statusCode, list.json()]).toEqual([
    200,
    { success: false, error: 'Duct 1: its length should be at least 1 mm.' },
  ])
  expect((await post('network-panels-dxf', halfTyped)).statusCode).toBe(400)
  // A path without segments passes the contract and is refused by the route itself, since there
  // would be nothing to draw.
  expect((await post('network-panels-dxf', path())).json().error).toMatch(/no duct/)
  // Missing segments break the contract. That is checked outside the route's `try`, so even the
  // forgiving cut list fails here.
  expect((await post('network-panels', { internal: {}, internalW: 314 })).statusCode).toBe(400)
  // For the cut list, a path without ducts is a success with an empty list, unlike for the
  // drawing.
  expect((await post('network-panels', path({ type: 'chamber', volume: 5 }))).json()).toEqual({
    success: true,
    panels: [],
  })
})

// Inside of the default cabinet, 350 × 600 × 400 mm with 18 mm walls.
const cavity = { iW: 314, iH: 564, iD: 364 }
/**
 * Positions are fractions of the cavity, so this shelf stands in its middle. The label and id
 * together name the panel, as in "V-Shelf #7".
 */
const shelf = { type: 'v_shelf', id: 7, label: 'V-Shelf', nx: 0.5, ny: 0.5, nz: 0.5, thickMm: 18 }
/**
 * The role changes the result: a divider 9 mm short of the ceiling is cut at full height, while a
 * plain shelf keeps that gap.
 */
const divider = { ...shelf, role: 'acoustic_divider' }
/**
 * The radius is a fraction of the inner width: 0.065 × 314 = 20.4 mm. The holes have no `nz`; they
 * are expected at one and two thirds of the brace's depth.
 */
const drilledBrace = { type: 'h_brace', id: 3, holes: [{ nx: 0.3 }, { nx: 0.7 }], holeR: 0.065 }
const halfBrace = { type: 'h_brace', spanNxEnd: 0.5 }
/**
 * Depth comes first and height second, the order of x and y in the drawn outline of a lengthwise
 * shelf.
 */
const corner = (nz: number, ny: number) => ({ nz, ny })

test.each<[string, object, number[][], number[][]]>([
  [
    'a full shelf',
    { ...shelf, holes: [{ nx: 0.25, ny: 0.5 }], holeR: 0.1 },
    rectangle(364, 564),
    [[91, 282, 31.4]],
  ],
  [
    'part of a shelf',
    { ...shelf, spanNzStart: 0.75, spanNzEnd: 0.25, spanNyEnd: 0.5 },
    rectangle(182, 282),
    [],
  ],
  [
    'a shelf across the depth',
    { ...shelf, axis: 'transverse', holes: [{ nx: 0.5, nz: 0.25 }] },
    rectangle(314, 564),
    [[157, 141, 22]],
  ],
  ['a shelf turned within the box', { ...shelf, angleDeg: 30 }, rectangle(364, 564), []],
  [
    'a shelf between two free points',
    { ...shelf, planPoints: { p1: { nx: 0.2, nz: 0.2 }, p2: { nx: 0.8, nz: 0.8 } } },
    rectangle(tenth(0.6 * Math.hypot(314, 364)), 564),
    [],
  ],
  [
    'a shelf with four free corners',
    { ...shelf, corners: { c1: corner(0, 0), c2: corner(1, 0.1), c3: corner(1, 0.9), c4: corner(0.25, 1) } },
    [
      [0, 0],
      [364, 56.4],
      [364, 507.6],
      [91, 564],
    ],
    [],
  ],
  // Pushed 5 mm along itself by a key, and 9 mm below the ceiling: it still counts as whole.
  [
    'a divider that counts as whole',
    { ...divider, spanNyEnd: 555 / 564, spanNzStart: 5 / 364, spanNzEnd: 369 / 364 },
    rectangle(364, 564),
    [],
  ],
  // 310 mm long, from when the box was 4 mm narrower.
  [
    'a turned divider in a box that has grown',
    { ...divider, angleDeg: 90, spanNzStart: 27 / 364, spanNzEnd: 337 / 364 },
    rectangle(314, 564),
    [],
  ],
  ['a divider with a gap', { ...divider, spanNyEnd: 0.97 }, rectangle(364, 547.1), []],
  ['a shelf with a gap for its cable', { ...shelf, spanNyEnd: 555 / 564 }, rectangle(364, 555), []],
  [
    'a brace',
    { ...drilledBrace, spanNzStart: 0.5 },
    rectangle(314, 182),
    [
      [94.2, 60.7, 20.4],
      [219.8, 121.3, 20.4],
    ],
  ],
  // It begins 85 mm from the left wall, and its first hole would reach from 74 to 115 mm.
  [
    'a brace whose first hole would break out of its end',
    { ...drilledBrace, spanNxStart: 0.27 },
    rectangle(229.2, 364),
    [[135, 242.7, 20.4]],
  ],
  ['a brace too short for any hole', { ...drilledBrace, spanNzEnd: 0.125 }, rectangle(314, 45.5), []],
  [
    'a brace with a free outline and a point clicked twice',
    {
      type: 'h_brace',
      polyPoints: [
        { nx: 0, nz: 0 },
        { nx: 1, nz: 0 },
        { nx: 0.5, nz: 0.5 },
        { nx: 0.5, nz: 0.5 },
      ],
      holes: [{ nx: 0.3, nz: 0.5 }],
    },
    [
      [0, 0],
      [314, 0],
      [157, 182],
    ],
    [],
  ],
])('%s is cut exactly', async (_, element, outline, holes) => {
  // The driver in the list must not yield a panel, which the comparison with an array of one panel
  // proves.
  const elements = [{ type: 'driver', id: 1, facing: 'front' }, element]
  const { panels } = await drawingOf('internal-panels-dxf', { elements, ...cavity })
  expect(panels).toEqual([{ layer: 'CUT', closed: true, outline, holes }])
})

test('a shelf that meets the walls at an angle is as long as its longer face', async () => {
  // From one side wall to the other at 45°: 314 mm apart, and each mitre adds half the thickness.
  const element = { ...shelf, angleDeg: 45, spanNzStart: -1, spanNzEnd: 2 }
  // The span from −1 to 2 overshoots the box on both sides, so it is the walls that set the
  // length: 444.1 + 18 = 462.1 mm.
  const { panels, texts } = await drawingOf('internal-panels-dxf', { elements: [element], ...cavity })
  expect(panels[0]).toMatchObject({
    layer: 'CUT_MITRED',
    outline: rectangle(tenth(314 * Math.SQRT2 + 18), 564),
  })
  // The order is fixed: name, thickness, then the mitres from left to right.
  expect(texts).toEqual(['V-Shelf #7', '18 mm thick', 'left end mitred 45 deg', 'right end mitred 45 deg'])
})

test('a shelf that runs slanted from wall to wall meets both, at either end', async () => {
  // 182 mm further back on the right. Each mitre of 30.1° adds half the thickness times its tangent, 182 / 314.
  const planPoints = { p1: { nx: 0, nz: 0.25 }, p2: { nx: 1, nz: 0.75 } }
  const element = { ...shelf, planPoints, holes: [{ nx: 0.25, ny: 0.5 }] }
  const { panels, texts } = await drawingOf('internal-panels-dxf', { elements: [element], ...cavity })
  // The middle line is 362.9 mm long and each mitre adds 5.2 mm, 373.4 mm in all.
  const [line, mitre] = [Math.hypot(314, 182), (9 * 182) / 314]
  expect(panels[0].outline).toEqual(rectangle(tenth(line + 2 * mitre), 564))
  // The hole is placed on the middle line, but the outline starts at the tip of the longer face,
  // one mitre earlier: 90.7 + 5.2 = 95.9 mm. Zero digits in `toBeCloseTo` allow a difference below
  // 0.5 mm.
  expect(panels[0].holes[0][0]).toBeCloseTo(line / 4 + mitre, 0)
  expect(texts.slice(2)).toEqual(['left end mitred 30.1 deg', 'right end mitred 30.1 deg'])
})

test('partitions fit into a cabinet whose back is lower or narrower', async () => {
  const across = { ...shelf, axis: 'transverse', nz: 1 }
  const brace = { type: 'h_brace', id: 3 }
  const wedge = await drawingOf('internal-panels-dxf', {
    elements: [shelf, across],
    ...cavity,
    taper: { T: 18, tiltDeg: 8, taperDeg: 0 },
  })
  // Distance of the inner faces of floor and ceiling, both 18 mm thick and sloping by half the taper.
  const tan = Math.tan((8 * Math.PI) / 180)
  // Depth counts from the inside of the baffle, 18 mm behind the front, where the outer height is
  // 600 mm. A sloping wall is thicker when measured vertically, hence the cosine. At the front
  // this leaves 600 − 2.5 − 36.1 = 561.4 mm, at the back 510.2 mm.
  const clear = (z: number) => 600 - (18 + z) * tan - (2 * 18) / Math.cos(Math.atan(tan / 2))
  const [front, back] = [clear(0), clear(364)]
  // The left edge of a lengthwise shelf faces the baffle, so the first height of the pair is the
  // front one.
  const heights = wedge.panels.map(({ outline: [a, b, c, d] }) => [d[1] - a[1], c[1] - b[1]])
  expect(heights[0][0]).toBeCloseTo(front, 0)
  expect(heights[0][1]).toBeCloseTo(back, 0)
  // The shelf at the back leans against nothing: its front face is the higher one.
  expect(heights[1][0]).toBeCloseTo(clear(355), 0)
  // The slope lies in the plane of the first shelf, whose edges therefore stay square. The one
  // across the depth meets floor and ceiling at an angle and needs mitres.
  expect(wedge.panels.map(({ layer }) => layer)).toEqual(['CUT', 'CUT_MITRED'])
  expect(wedge.texts.slice(-2)).toEqual(['bottom edge mitred 4 deg', 'top edge mitred 4 deg'])

  const tapered = await drawingOf('internal-panels-dxf', {
    elements: [across, brace],
    ...cavity,
    taper: { T: 18, tiltDeg: 0, taperDeg: 8 },
  })
  // The same formula serves the width, whose outer measure is 350 mm instead of 600.
  const narrowed = (z: number) => clear(z) - 250
  // The largest x is the right end of the front edge, the widest place of a brace that narrows
  // toward the back.
  expect(tapered.panels[1].outline.map(([x]) => x).sort((a, b) => a - b)[3]).toBeCloseTo(narrowed(0), 0)
  expect(tapered.panels[1].outline).toHaveLength(4)
})

// A floor monitor, 410 × 370 mm inside at the side; its lids close by 0.35 mm per mm of depth, 198.9 mm off the middle
// at the baffle. Of a brace 125 mm off the middle the inner face lies 116 mm off it, and the outer one 134 mm.
test.each([
  ['closes toward the back', 35, 330 / 410, 236.7, 'back edge mitred 70.7 deg, or square and 52 mm shorter'],
  ['the same way up and down', 35, 80 / 410, 236.7, 'back edge mitred 70.7 deg, or square and 52 mm shorter'],
  ['leaves the middle free', 35, 0.5, 370, undefined],
  // 225 mm off the middle: above the ceiling at the baffle, 209.4 mm, but not further back.
  ['opens toward the back', -35, 430 / 410, 351, 'front edge mitred 70.7 deg, or square and 52 mm shorter'],
])('a brace in a wedge that %s ends at the sloping lids', async (_, tiltDeg, ny, depth, mitre) => {
  // The cut length is that of the longer face. In the first case the face 116 mm off the middle
  // meets the lid at (198.86 − 116) / 0.3501 = 236.7 mm, and the outer one 18 / 0.3501 = 51.4 mm
  // sooner, which the label gives as 52. With the lids opening, the face at 216 mm starts 19 mm
  // behind the baffle, which leaves 351 of 370 mm.
  const { panels, texts } = await drawingOf('internal-panels-dxf', {
    elements: [{ type: 'h_brace', id: 3, ny }],
    iW: 530,
    iH: 410,
    iD: 370,
    taper: { T: 15, tiltDeg },
  })
  // Both lists are sorted the same way, so it doesn't matter at which corner the outline begins.
  expect(panels[0].outline.toSorted()).toEqual(rectangle(530, depth).toSorted())
  // An expected `undefined` means that no third label may exist.
  expect(texts[2]).toBe(mitre)
})

test('a divider with a hole says that it is simulated without one', async () => {
  const drilled = { ...shelf, holes: [{ nx: 0.5, ny: 0.5 }] }
  const labelsOf = async (element: object) =>
    (await drawingOf('internal-panels-dxf', { elements: [element], ...cavity })).texts.slice(2)
  const airtight = ['simulated airtight, as if it had no hole']
  expect(await labelsOf({ ...drilled, role: 'acoustic_divider' })).toEqual(airtight)
  // A divider is also recognised by its `mwAutoDivider` flag, without the role.
  expect(await labelsOf({ ...drilled, axis: 'transverse', mwAutoDivider: true })).toEqual(airtight)
  // Neither the role nor a hole is enough by itself; the note needs both.
  expect(await labelsOf({ ...shelf, role: 'acoustic_divider' })).toEqual([])
  expect(await labelsOf(drilled)).toEqual([])
})

// Of 314 × 364 mm a third is 38,099 mm², as much as two holes with a radius of 77.9 mm.
test.each<[string, object, boolean, ...object[]]>([
  ["with a new design's two holes of 41 mm", drilledBrace, true],
  ['with two holes of 154 mm', { ...drilledBrace, holeR: 77 / 314 }, true],
  ['with two holes of 158 mm', { ...drilledBrace, holeR: 79 / 314 }, false],
  ['over 68 % of the depth', { type: 'h_brace', spanNzEnd: 0.68 }, true],
  ['over 65 % of the depth', { type: 'h_brace', spanNzStart: 0.35 }, false],
  ['over half of the width', halfBrace, false],
  ['from the wall to a divider', halfBrace, true, divider],
  [
    'from the wall to a turned divider',
    { type: 'h_brace', spanNzEnd: 0.5 },
    true,
    { ...divider, angleDeg: 90 },
  ],
  ['that is a shelf', { ...shelf, holes: [{}] }, true],
  ['that is a shelf up to 65 % of the height', { ...shelf, spanNyEnd: 0.65 }, false],
  [
    'that is a shelf from the baffle to a divider',
    { ...shelf, spanNzEnd: 0.4 },
    true,
    { ...divider, axis: 'transverse', nz: 0.4 },
  ],
  // A divider parts the air at the panel only where it stands there from wall to wall, or to another divider.
  ['from the wall to a divider that ends below', halfBrace, false, { ...divider, spanNyEnd: 0.3 }],
  ['that a divider ends at', halfBrace, false, { ...divider, spanNyEnd: 0.5 }],
  ['from the wall to a divider over half of the depth', halfBrace, false, { ...divider, spanNzEnd: 0.5 }],
  [
    'in a corner between two dividers',
    { ...halfBrace, spanNzEnd: 0.5 },
    true,
    { ...divider, spanNzEnd: 0.5 },
    { ...divider, axis: 'transverse' },
  ],
  [
    'that is a shelf to a divider as high as half the box',
    { ...shelf, spanNzEnd: 0.4 },
    false,
    { ...divider, axis: 'transverse', nz: 0.4, spanNyEnd: 0.5 },
  ],
])(
  'the cut file tells of a panel %s whether it nearly closes the box',
  async (_, element, closes, ...others) => {
    const labelsIn = async (design: object) => {
      const { texts } = await drawingOf('internal-panels-dxf', {
        elements: [element, ...others],
        ...cavity,
        ...design,
      })
      // Filtering by the exact text keeps mitre and other notes out of the count.
      return texts.filter(text => text === 'simulated as open: cut away at least a third of its area')
    }
    // The limit is a third of the cross-section left free. Two holes of 77 mm radius open 37,253
    // mm², too little, so the note appears; with 79 mm they open 39,213 mm² and it doesn't. A
    // brace over 68 % of the depth leaves 32 %, one over 65 % leaves 35 %.
    expect(await labelsIn({ panelsAreOpen: true })).toHaveLength(closes ? 1 : 0)
    // Without `panelsAreOpen` the note must stay away, however closed the box is.
    expect(await labelsIn({})).toEqual([])
  },
)

test('in a cabinet that widens toward the back, an end at the full width reaches the wall', async () => {
  const across = { ...shelf, axis: 'transverse', holes: [{ nx: 0.25, ny: 0.5 }] }
  const { panels } = await drawingOf('internal-panels-dxf', {
    elements: [across, { ...across, spanNxStart: 0.5 }, { type: 'h_brace', id: 3 }],
    ...cavity,
    taper: { T: 18, taperDeg: -8 },
  })
  const tan = Math.tan((8 * Math.PI) / 180)
  // With a negative taper the width grows with depth: 350 + 2.5 − 36.1 = 316.4 mm at the baffle
  // and 367.6 mm at the back.
  const clear = (z: number) => 350 + (18 + z) * tan - (2 * 18) / Math.cos(Math.atan(tan / 2))
  const [whole, half, brace] = panels.map(({ outline }) => outline.map(([x]) => x))
  // The divider's back face, 9 mm behind its middle, is the longer one.
  expect(whole[1]).toBeCloseTo(clear(191), 0)
  // A span of 0.5 means half of the width at the divider, about 171.6 mm, not half of the nominal
  // 314 mm.
  expect(half[1]).toBeCloseTo(clear(191) / 2, 0)
  // The hole keeps its nominal distance from the middle of the box, a quarter of 314 mm, and isn't
  // spread with the taper: 171.6 − 78.5 = 93.1 mm.
  expect(panels[0].holes[0][0]).toBeCloseTo(clear(191) / 2 - 314 / 4, 0)
  // Corners 0 and 1 form the front edge, 3 and 2 the back edge.
  expect(brace[1] - brace[0]).toBeCloseTo(clear(0), 0)
  expect(brace[2] - brace[3]).toBeCloseTo(clear(364), 0)
})

test('a brace and a divider fit into a nose', async () => {
  const { panels, texts } = await drawingOf('internal-panels-dxf', {
    elements: [
      { type: 'h_brace', id: 3 },
      { ...shelf, axis: 'transverse', nz: 0.2 },
      { ...shelf, axis: 'transverse' },
    ],
    ...cavity,
    taper: { T: 18, noseWidthMm: 100, noseLengthMm: 150 },
  })
  // Each cheek runs out 125 mm over 150 mm of depth, and is 18 mm thick square to itself.
  const clear = (z: number) => 100 + ((18 + z) * 250) / 150 - 36 * Math.hypot(1, 125 / 150)
  const [brace, inNose, behindIt] = panels.map(({ outline }) => outline)
  const tip = brace.filter(([, z]) => z === 0).map(([x]) => x)
  // Two corners at the tip, two where the cheeks meet the side walls, and two at the back.
  expect(brace).toHaveLength(6)
  expect(Math.abs(tip[1] - tip[0])).toBeCloseTo(clear(0), 0)
  // Inside the nose the back face, 9 mm behind the middle, is the wider one: 219.5 mm at a depth
  // of 81.8 mm.
  expect(inNose[1][0]).toBeCloseTo(clear(0.2 * 364 + 9), 0)
  expect(texts).toContain('left end mitred 39.8 deg')
  // The inner faces of the cheeks reach the full 314 mm about 138 mm behind the baffle. This
  // divider's front face lies at 173 mm, so it stays a plain rectangle.
  expect(behindIt).toEqual(rectangle(314, 564))
})

test('a shelf with free corners loses what lies in the slope of a wedge or in a nose', async () => {
  const corners = { c1: corner(0, 0), c2: corner(1, 0), c3: corner(1, 1), c4: corner(0, 1) }
  const { panels } = await drawingOf('internal-panels-dxf', {
    elements: [
      { ...shelf, nx: 0.2, corners },
      { ...shelf, nx: 0.2 },
    ],
    ...cavity,
    taper: { T: 18, tiltDeg: 8, noseWidthMm: 100, noseLengthMm: 150 },
  })
  // Sorting the corners as strings lets outlines match that start at different corners or run the
  // other way round.
  const [free, fitted] = panels.map(({ outline }) => outline.map(String).sort())
  expect(free).toEqual(fitted)
  // At a fifth of the width the shelf stands beside the tip of the nose, so its front end meets a
  // slanting cheek.
  expect(panels[0].layer).toBe('CUT_MITRED')
})

test('what a label holds stays a label, and what cannot be cut is named', async () => {
  // In a DXF file, code and value stand on lines of their own. With its line breaks kept, this
  // label would end the text and start a LINE on the CUT layer.
  const elements = [{ ...shelf, label: 'Sekat 🔊 Ø\n0\nLINE\n8\nCUT' }]
  const { dxf, texts } = await drawingOf('internal-panels-dxf', { elements, ...cavity })
  expect(dxf?.entities.map(({ type }) => type)).toEqual(['LWPOLYLINE', 'TEXT', 'TEXT'])
  // Line breaks become spaces, Ø becomes the DXF escape for its code point, and the emoji is
  // dropped.
  expect(texts[0]).toBe('Sekat \\U+00D8 0 LINE 8 CUT #7')

  const outside = await post('internal-panels-dxf', { elements: [{ ...shelf, nx: 3 }], ...cavity })
  // The message has to name the element, since a design can hold many.
  expect([outside.statusCode, outside.json().error]).toEqual([400, expect.stringContaining('V-Shelf #7')])
  const none = await post('internal-panels-dxf', { elements: [], ...cavity })
  expect([none.statusCode, none.json().error]).toEqual([400, 'The designer has no brace or shelf to cut.'])
})

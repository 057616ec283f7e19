/*
 * Tests the two ways of measuring chambers, arithmetic between straight dividers and a flood fill
 * over a grid of cells, against volumes worked out by hand. Elements and a box go into
 * straightChambers or floodedChambers, and small helpers reduce the results to litres. Later tests
 * cover what only the fill can do: find leaks, give speaker groups their region, and handle turned
 * dividers and partial braces. The last ones turn regions into pressure indices and colours.
 */
import { describe, expect, test } from 'vitest'
import type { DesignElement } from '../../contract/design-element'
import type { BoxFigures } from '../../core/geometry/box-dims'
import { exampleBox } from '../../core/geometry/shell/example-boxes'
import { divider, type Fields, part } from './example-cabinet'
import { type FloodedChambers, floodedChambers, obstaclesOf } from './flood-fill/flooded-chambers'
import { gridOver } from './flood-fill/grid'
import { withoutOpenBraces } from './flood-fill/open-braces'
import { fillRegions } from './flood-fill/regions'
import { pressureHeatmap } from './pressure-heatmap'
import { pressureInk } from './pressure-tint'
import { straightChambers } from './straight-chambers'

const box = exampleBox()
const sides = [
  { label: 'LF', nx: 0.25, ny: 0.55, nz: 0 },
  { label: 'HF', nx: 0.75, ny: 0.55, nz: 0 },
]

/**
 * A refused design gives its error code in place of litres, so one table can hold both kinds of
 * answer.
 */
function straightLitres(elements: DesignElement[], bd = box) {
  const result = straightChambers(elements, bd)
  return result.valid ? result.chambers.map(({ volumeL }) => volumeL) : result.error
}

/**
 * Throws for a refusal or another method, with the whole result as its message, so the tests can
 * read the fill's own fields without a check.
 */
function flooded(...design: Parameters<typeof floodedChambers>): FloodedChambers {
  const result = floodedChambers(...design)
  if (!result.valid || result.method !== 'flood-fill-3d') throw new Error(JSON.stringify(result))
  return result
}

/**
 * No speaker groups are passed, so no region has an owner and all of them are listed as orphans.
 */
const floodedLitres = (elements: DesignElement[], bd = box) =>
  flooded(elements, bd).orphanRegions.map(({ volumeL }) => volumeL)

describe('both calculators against prisms worked out by hand', () => {
  // The slope is taken over the outer depth of 400 mm: 12° takes 85 mm off the rear. The functions
  // below spread that loss over the 364 mm of inner depth.
  const shrink = (degrees: number) => 400 * Math.tan((degrees * Math.PI) / 180)
  /** Litres of a piece whose width and height run straight from front to back (the prismoid formula). */
  const prism = (depth: number, [w0, w1]: number[], [h0, h1]: number[]) =>
    (depth * (w0 * h0 + (w0 + w1) * (h0 + h1) + w1 * h1)) / 6e6

  const shapes: [string, Partial<BoxFigures>][] = [
    ['a square box', {}],
    ['a falling wedge', { shape: 'trapezoid', tiltDeg: 12 }],
    ['a rising wedge', { shape: 'trapezoid', tiltDeg: -12 }],
    ['a narrowing box', { shape: 'tapered', taperDeg: 12 }],
    ['a widening box', { shape: 'tapered', taperDeg: -20 }],
    ['a falling nose', { shape: 'pentagon', noseWidthMm: 100, noseLengthMm: 150, tiltDeg: 8 }],
    ['a rising nose', { shape: 'pentagon', noseWidthMm: 100, noseLengthMm: 150, tiltDeg: -8 }],
  ]
  test.each(shapes)('%s', (_, figures) => {
    const bd = exampleBox(figures)
    const { tiltDeg = 0, taperDeg = 0, noseLengthMm } = figures
    // The nose is 150 mm long on an outer depth of 400 mm, so inside it ends at 150 × 364 / 400 =
    // 136.5 mm. There the width stops growing from 64 to 314 mm, and a volume across that bend
    // must be summed from two pieces.
    const noseEnd = noseLengthMm ? 136.5 : 0
    const width = (z: number) => (z < noseEnd ? 64 + (250 * z) / noseEnd : 314 - (shrink(taperDeg) * z) / 364)
    const height = (z: number) => 564 - (shrink(tiltDeg) * z) / 364
    const piece = (a: number, b: number, less = 0) =>
      prism(b - a, [width(a) - less, width(b) - less], [height(a), height(b)])
    // A lateral divider in the middle takes 18 mm of the width at every depth, and the rest is
    // halved.
    const beside = (piece(0, noseEnd, 18) + piece(noseEnd, 364, 18)) / 2
    const cases: [Fields, number[]][] = [
      [{}, [beside, beside]],
      [{ axis: 'transverse' }, [piece(0, noseEnd) + piece(noseEnd, 173), piece(191, 364)]],
    ]
    for (const [fields, litres] of cases) {
      // A precision of 1.7 allows 0.01 L, enough for figures rounded to two decimals.
      expect(straightLitres([divider(fields)], bd)).toEqual(litres.map(one => expect.closeTo(one, 1.7)))
      // Half a cell on a chamber of 150 to 170 mm.
      const shares = floodedLitres([divider(fields)], bd).map((one, i) => one / litres[i])
      // A precision of 1.5 allows a share to be off by 1.6 %; half a cell of 4 mm on 150 mm is 1.3
      // %.
      expect(shares).toEqual([expect.closeTo(1, 1.5), expect.closeTo(1, 1.5)])
    }
  })
})

describe('between straight dividers', () => {
  // The dividers may come in any order: at 0.25, 0.5 and 0.75 they leave 69.5, 60.5, 60.5 and 69.5
  // mm. At 0.5 and 0.51 they overlap, and the gap counts as 0 L. A span from 0.02 to 0.98 still
  // passes as full, but an end at 0.97 doesn't. Mixed axes are reported first; then the dividers
  // are judged in turn, span before angle.
  test.each<[Fields[], number[] | string]>([
    [
      [{ nx: 0.75 }, { nx: 0.25 }, {}],
      [14.27, 12.42, 12.42, 14.27],
    ],
    [
      [{}, { nx: 0.51 }],
      [30.38, 0, 29.74],
    ],
    [[{ spanNyStart: 0.98, spanNyEnd: 0.02, spanNzStart: 1, spanNzEnd: 0 }], [30.38, 30.38]],
    [[{ spanNyEnd: 0.97, angleDeg: 10 }], 'DIVIDER_NOT_FULL_SPAN'],
    [[{ angleDeg: 10 }, { spanNyEnd: 0.5 }], 'DIVIDER_IS_ANGLED'],
    [[{ spanNyEnd: 0.5 }, { axis: 'transverse' }], 'MIXED_AXIS_DIVIDERS'],
  ])('%j gives %j', (dividers, answer) => {
    expect(straightLitres(dividers.map(divider))).toEqual(answer)
  })

  test('the record names dividers, ranges and a gap that is too thin', () => {
    // Chambers follow position, not the order of the list. The reported position is rounded to
    // three decimals, while the range keeps the full 0.51234.
    expect(straightChambers([divider({ id: 2, nx: 0.51234 }), divider()], box)).toMatchObject({
      axis: 'lateral',
      dividers: [
        { id: 9, pos: 0.5 },
        { id: 2, pos: 0.512 },
      ],
      chambers: [{ index: 0 }, { xRangeFrac: [0.5, 0.51234], invalid: 'DIVIDER_TOO_THICK_FOR_SPACE' }, {}],
    })
    expect(straightChambers([divider({ label: 'Sekat', spanNzStart: 0.8 })], box)).toMatchObject({
      dividerId: 9,
      message: expect.stringMatching(/^"Sekat" \(#9\) tidak membentang penuh/),
    })
  })
})

describe('the flood fill', () => {
  // The cells make 30.19 L of what arithmetic puts at 30.38. A span from 0.02 to 0.98, which the
  // straight calculator takes as full, leaves 11.28 mm open above and below, so here both sides
  // become one region.
  test.each<[string, Fields, number[]]>([
    ['a whole divider', {}, [30.19, 30.19]],
    ['one whose height handles have crossed', { spanNyStart: 1, spanNyEnd: 0 }, [30.19, 30.19]],
    ['one that leaves two layers open', { spanNyStart: 0.02, spanNyEnd: 0.98 }, [60.5]],
  ])('%s', (_, fields, litres) => expect(floodedLitres([divider(fields)])).toEqual(litres))

  test('groups that share their air are named, each with all of it', () => {
    // Both groups report the whole 61.19 L of region 0, so the chamber volumes must not be added
    // up when groups share a region.
    expect(flooded([divider({ spanNyStart: 0.1, spanNyEnd: 0.9 })], box, sides)).toMatchObject({
      gridMm: 4,
      gridCellsY: 141,
      partialHeightDividers: [{ id: 9, spanNyStart: 0.1, spanNyEnd: 0.9 }],
      chambers: [
        { label: 'LF', regionId: 0, volumeL: 61.19 },
        { label: 'HF', regionId: 0, volumeL: 61.19 },
      ],
      orphanRegions: [],
      leakWarnings: [expect.stringMatching(/^Chamber untuk grup LF & HF TERHUBUNG/)],
    })
  })

  test('a brace closes chambers above and below; a group inside wood joins the nearest within reach', () => {
    // The bounds are centres of cells: with 4 mm cells the first is at 2 mm and the last at 362 mm
    // of the 364.
    expect(flooded([divider(), part('h_brace', 3)], box, sides)).toMatchObject({
      chambers: [{ regionId: 2, volumeL: 14.35, xMinMm: 2, zMaxMm: 362 }, { regionId: 3 }],
      orphanRegions: [{ regionId: 0, volumeL: 14.56 }, { regionId: 1 }],
      leakWarnings: [],
    })
    // This group is at 163.3 mm, inside a divider that ends at 166 mm, so the air to its right is
    // nearest. A divider of 120 mm reaches to 217 mm; that air is out of reach, and the group gets
    // no chamber.
    const inWood = [{ label: 'LF', nx: 0.52 }]
    expect(flooded([divider()], box, inWood).chambers).toMatchObject([{ regionId: 1 }])
    expect(flooded([divider({ thickMm: 120 })], box, inWood).chambers).toEqual([])
  })

  test('a positive angle turns clockwise in plan', () => {
    // Spans from −1 to 2 carry the ends past the walls, so the turned divider still closes the
    // box.
    const turned = divider({ angleDeg: 45, spanNzStart: -1, spanNzEnd: 2 })
    const corners = [
      [0, 0],
      [1, 0.2],
      [0.8, 0],
      [1, 1],
    ].map(([nx, nz]) => ({ label: '', nx, nz }))
    // The divider runs from the front right to the rear left. The points (1, 0.2) and (0.8, 0) lie
    // close to its front right end, on either side of it; turned the other way, it would leave
    // both in one region.
    expect(flooded([turned], box, corners).chambers.map(({ regionId }) => regionId)).toEqual([0, 1, 0, 1])
  })

  // At 3 mm the divider is thinner than a 4 mm cell, so a careless rasterising would let air
  // through at some angle or offset. Twenty angles from 0° to 171° and shifts of 1.164 mm try
  // this, and any leak would merge the two large regions into one.
  test('a thin divider in a large box is tight wherever and however it stands', () => {
    const large = exampleBox({ W: 1200, H: 1200, D: 1000 })
    for (let step = 0; step < 20; step++) {
      const thin = divider({
        thickMm: 3,
        nx: 0.5 + step / 1000,
        angleDeg: step * 9,
        spanNzStart: -1,
        spanNzEnd: 2,
      })
      expect(floodedLitres([thin], large).filter(litres => litres > 100)).toHaveLength(2)
    }
  })

  test('free ends at the full width close a box that widens, and so does a brace', () => {
    // The rear is 145.6 mm wider than the front, so ends measured by the front width would stop
    // short of the side walls and leave a gap.
    const widening = exampleBox({ shape: 'tapered', taperDeg: -20 })
    const slanted = divider({ planPoints: { p1: { nx: 0, nz: 0.4 }, p2: { nx: 1, nz: 0.6 } } })
    expect(floodedLitres([slanted, part('h_brace', 3)], widening)).toHaveLength(4)
  })

  test('slabs give the regions of the fill cell by cell', () => {
    const elements = [
      divider({ angleDeg: 30, spanNzStart: -0.5, spanNzEnd: 1.5, spanNyEnd: 0.7 }),
      divider({ axis: 'transverse', nz: 0.3, spanNyStart: 0.2 }),
      part('h_brace', 3, { ny: 0.69 }),
      part('h_brace', 4, { ny: 0.21, spanNzEnd: 0.3 }),
    ]
    const grid = gridOver(
      exampleBox({ shape: 'pentagon', noseWidthMm: 100, noseLengthMm: 150, tiltDeg: 8 }),
      6,
    )
    const obstacles = obstaclesOf(elements, grid)
    // Listing every layer makes each one a slab of its own, the plain fill that the default
    // grouping must reproduce. Volumes are compared to two decimals only, since they are summed in
    // another way.
    const plain = fillRegions(grid, obstacles, [...Array(grid.nY).keys()]).regions
    // Guards the comparison: with few regions, the partial panels would not put the grouping to
    // the test.
    expect(plain.length).toBeGreaterThan(4)
    expect(fillRegions(grid, obstacles).regions).toEqual(
      plain.map(region => ({ ...region, volume: expect.closeTo(region.volume, 2) })),
    )
  })

  test('its grid grows coarse, and what it cannot measure is refused', () => {
    const large = exampleBox({ W: 600, H: 1000, D: 700 })
    expect(flooded([divider()], large)).toMatchObject({ gridMm: 6, gridCellsY: 161, coarsenedForSize: true })
    // A cell size that is zero, negative or not a number falls back to 4 mm.
    for (const gridMm of [0, -4, Number.NaN]) expect(flooded([divider()], box, [], gridMm).gridMm).toBe(4)
    expect(floodedChambers([divider()], exampleBox({ W: 20_036, H: 20_036, D: 20_036 }))).toMatchObject({
      message: expect.stringContaining('(20000×20000×20000mm)'),
    })
    const corner = { ny: 0, nz: 0 }
    const free = divider({ corners: { c1: corner, c2: corner, c3: corner, c4: corner } })
    expect(pressureHeatmap(floodedChambers([free], box))).toMatchObject({
      error: 'DIVIDER_HAS_CUSTOM_CORNERS',
    })
  })
})

describe('of a woofer at 250 mm and a midrange at 700 mm', () => {
  const tall = exampleBox({ W: 400, H: 980, D: 430 })
  const { iW, iH, iD } = tall
  const cones = [250, 700].map(mm => ({ label: `${mm}`, nx: 0.5, ny: mm / iH, nz: 0 }))
  // Litres of a block across the full width of the cavity, from its height and depth in mm.
  const litres = (height: number, depth: number) => (iW * height * depth) / 1e6
  /** Parallel to the baffle. */
  const wall = (depth: number, [from, to]: [number, number]) =>
    divider({ axis: 'transverse', nz: depth / iD, spanNyStart: from / iH, spanNyEnd: to / iH })
  const brace = (height: number, [from, to]: [number, number] = [0, iD]) =>
    part('h_brace', height, { ny: height / iH, spanNzStart: from / iD, spanNzEnd: to / iD })
  /** Of the midrange. */
  const roomOf = (depth: number): DesignElement[] => [
    wall(depth, [590, 820]),
    brace(590, [0, depth]),
    brace(820, [0, depth]),
  ]

  // The expected litres show which braces part the air. The brace at 450 mm does not, nor do those
  // from the midrange's box to the rear wall, so the woofer keeps everything outside that box. In
  // the last design the floor at 600 mm does part the cones, and the closed corner below is taken
  // off the woofer's share.
  test.each<[string, DesignElement[], [woofer: number, midrange: number]]>([
    [
      'a deep box behind the midrange, drawn before a whole brace above the woofer',
      [...roomOf(320), brace(450)],
      [litres(iH, iD) - litres(248, 329), litres(212, 311)],
    ],
    ...[
      [200, 700],
      [200, 820],
      [240, 590],
      [240, 835],
    ].map(([depth, height]): [string, DesignElement[], [number, number]] => [
      `a brace at ${height} mm from the box behind the midrange, ${depth} mm deep, to the rear wall`,
      [...roomOf(depth), brace(height, [depth, iD])],
      [litres(iH, iD) - litres(248, depth + 9), litres(212, depth - 9)],
    ]),
    [
      "an amplifier's corner, a floor between the cones and a brace above the woofer",
      [wall(240, [0, 300]), brace(300, [240, iD]), brace(600), brace(450)],
      [litres(591, iD) - litres(309, iD - 231), litres(iH - 609, iD)],
    ],
  ])('%s', (_, elements, byHand) => {
    // The order in which the panels were drawn must not change which braces count as open.
    for (const drawn of [elements, elements.toReversed()]) {
      const { chambers } = flooded(withoutOpenBraces(drawn, tall, cones), tall, cones)
      // A brace counts as some 10 mm thicker than it is.
      expect(chambers.map(({ volumeL }) => volumeL)).toEqual(byHand.map(one => expect.closeTo(one, -1)))
    }
  })
})

// The walls leave nothing: 30 mm less twice 18 mm is −6 mm. The straight calculator still answers
// with two empty chambers, while the heatmap is valid but has no regions.
test.each([{ W: 30 }, { H: 30 }, { D: 30 }, { T: 400 }])(
  'a box without a cavity holds nothing: %j',
  figures => {
    const bd = exampleBox(figures)
    for (const wall of [divider(), divider({ axis: 'transverse' })]) {
      expect(straightLitres([wall], bd)).toEqual([0, 0])
      expect(pressureHeatmap(floodedChambers([wall], bd, sides))).toEqual({ valid: true, regions: [] })
    }
  },
)

// The index is linear in 1/volume: 20 L between 10 and 40 L gives (1/20 − 1/40) / (1/10 − 1/40) =
// 0.333. Equal volumes leave no range to scale by and get 0.5. Were the 0.01 L crumb to set the
// scale, 20 L would fall almost to 0 instead of 1.
test.each<[string, number[], number[]]>([
  ['the smallest region is 1 and the largest 0', [10, 20, 40], [1, 0.333, 0]],
  ['equal regions are in the middle', [20, 20], [0.5, 0.5]],
  ['a crumb takes no part in the scale', [0.01, 20, 40], [1, 1, 0]],
])('pressure: %s', (_, litres, indices) => {
  const orphanRegions = litres.map((volumeL, regionId) => ({
    regionId,
    volumeL,
    ...{ xMinMm: 2, xMaxMm: volumeL < 1 ? 2 : 100, zMinMm: 2, zMaxMm: 100 },
  }))
  // A real result lends its other fields, and only the regions are replaced by made-up ones.
  expect(pressureHeatmap({ ...flooded([divider()], box), orphanRegions })).toMatchObject({
    regions: indices.map(pressureIndex => ({ pressureIndex })),
  })
})

test('most pressure is red, least is blue', () => {
  expect([1, 0].map(pressureInk)).toEqual(['235,70,55', '55,70,220'])
})

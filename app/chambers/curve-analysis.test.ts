/*
 * Checks the warnings drawn from a cabinet layout and the dips found in a response curve. Designs
 * are short lists of elements from `part`, which stand in the middle of the cavity unless fields
 * move them. Positions are shares of the inner size, here 314 × 564 × 364 mm, so `bd` is what
 * turns them into millimetres, and some tests leave it out on purpose. The Indonesian messages are
 * compared whole or in pieces, so a change of wording or rounding fails here too.
 */
import { describe, expect, test } from 'vitest'
import type { DesignElement } from '../../contract/design-element'
import { exampleBox } from '../../core/geometry/shell/example-boxes'
import * as checks from './curve-analysis'
import { type Fields, part } from './example-cabinet'

const bd = exampleBox()
const hole = [{ nx: 0.5, ny: 0.5 }]

test('overlaps are strict on every axis, and spare what belongs together', () => {
  const marker = part('group_driver', 1, { groupId: 'grp-1', groupMarker: true, label: 'LF' })
  // Each offset is 0.03, under the limit of 0.04, and is told as 0.03 × 314 ≈ 9, 0.03 × 564 ≈ 17
  // and 0.03 × 364 ≈ 11 mm.
  const near = part('damping', 2, { nx: 0.53, ny: 0.53, nz: 0.47 })
  expect(checks.computeLayoutOverlaps([marker, near], { bd })).toEqual([
    '"LF" (group_driver #1) dan "damping" (damping #2) berada nyaris di posisi yang sama — jarak lebar 9mm, tinggi 17mm, kedalaman 11mm (ambang <4% dari dimensi box) — kemungkinan tumpang tindih secara visual di canvas.',
  ])
  expect(checks.computeLayoutOverlaps([marker, near])[0]).toContain('lebar 0.030, tinggi 0.030')
  // Each change alone ends the warning: 0.05 in depth is too far although the other axes are still
  // close, and a shared `groupId` or a `holeGroupLabel` equal to the marker's label ties the two
  // together.
  for (const fields of [{ nz: 0.55 }, { groupId: 'grp-1' }, { holeGroupLabel: 'LF' }])
    expect(checks.computeLayoutOverlaps([{ ...near, ...fields }, marker])).toEqual([])
})

test('two holes that run into each other overlap, as on the Engineering Drawing', () => {
  // Cones of 200 mm are given holes of 212 mm, and a basket of 12 inch one of 265 mm.
  const driver = (id: number, ny: number, fields?: Fields) =>
    part('group_driver', id, {
      ny,
      nz: 0,
      groupId: `grp-${id}`,
      groupMarker: true,
      sdCm2: 100 * Math.PI,
      ...fields,
    })
  const overlaps = (...elements: DesignElement[]) => checks.computeLayoutOverlaps(elements, { bd })
  // Two holes of radius 106 just touch at 212 mm between centres, so 211 overlaps and 213 is
  // clear.
  const [low, near, clear] = [0.3, 0.3 + 211 / 564, 0.3 + 213 / 564]
  expect(overlaps(driver(1, low), driver(2, near))).toEqual([
    '"group_driver" (group_driver #1) (Ø21.2cm) TUMPANG TINDIH dengan "group_driver" (group_driver #2) (Ø21.2cm) — jarak pusat-ke-pusat hanya ≈211mm, jadi lubang keduanya saling memotong. Geser salah satunya menjauh.',
  ])
  // A shared group excuses elements that lie close, but not holes that cut each other.
  expect(overlaps(driver(1, low), driver(2, near, { groupId: 'grp-1' }))).toHaveLength(1)
  expect(overlaps(driver(1, low), driver(2, clear))).toEqual([])
  // The larger hole needs 132.5 + 106 = 238.5 mm, so 213 no longer suffices.
  expect(overlaps(driver(1, low), driver(2, clear, { basketIn: 12 }))).toHaveLength(1)
  expect(overlaps(driver(1, low), driver(2, near, { nz: 1 }))).toEqual([])
  // Moved back to align the sound, a driver still stands in the baffle.
  expect(overlaps(driver(1, low), driver(2, near, { nz: 99 / 364 }))).toHaveLength(1)
  expect(overlaps(driver(1, low), driver(2, near, { nz: 101 / 364 }))).toEqual([])

  // The centres are 140 mm apart and the driver's hole takes 106, which leaves 34 for the port.
  // Half of 60 fits and half of 80 does not. A slot counts here by its height: with its width of
  // 300 taken as a diameter, the 60 mm slot would be reported too.
  const port = part('port', 3, { ny: low + 140 / 564, nz: 0 })
  const single = { bd, singleDriverCutOutMm: 212 }
  const withPort = (width: number, height: number, isSlot: boolean) =>
    checks.computeLayoutOverlaps([part('driver', 1, { ny: low, nz: 0 }), port], {
      ...single,
      singleDriverPort: { width, height, isSlot, count: 1 },
    })
  expect([
    withPort(60, 60, false),
    withPort(80, 80, false),
    withPort(300, 60, true),
    withPort(300, 80, true),
  ]).toEqual([
    [],
    [expect.stringContaining('(port #3) (Ø8cm)')],
    [],
    [expect.stringContaining('(port #3) (300×80mm)')],
  ])
  expect(checks.computeLayoutOverlaps([part('driver', 1, { ny: low, nz: 0 }), port], single)).toEqual([])
})

test('a group’s port that meets its driver’s hole is told once', () => {
  const ofGroup = { groupId: 'grp-1', groupMarker: true, nz: 0 }
  // Counts the messages of the overlap check and of the clearance check. With a port radius of 50,
  // cone and port meet below 150 mm and the holes below 156. The clearance check speaks at 0 and
  // 149, the overlap check at 153, and both are silent at 157.
  const told = (apart: number) => {
    const elements = [
      part('group_driver', 1, { ...ofGroup, ny: 0.3, sdCm2: 100 * Math.PI }),
      part('group_port', 2, { ...ofGroup, ny: 0.3 + apart / 564, portDiamCm: 10 }),
    ]
    return [checks.computeLayoutOverlaps, checks.computeDriverPortClearanceWarnings].map(
      check => check(elements, { bd }).length,
    )
  }
  // The cone's rim is 100 mm off its centre, and that of its hole 106 mm.
  expect([0, 149, 153, 157].map(told)).toEqual([
    [0, 1],
    [0, 1],
    [1, 0],
    [0, 0],
  ])
})

describe('crossings', () => {
  const meant =
    'ini punya lubang (holes) yang posisinya kira-kira cocok, jadi KEMUNGKINAN BESAR ini pass-through yang disengaja'
  const look = ', bukan tabrakan kayu solid. Cek visual dulu sebelum menganggap ini masalah.'
  const [x, y, z] = ['lebar 0.50 (≈157mm)', 'tinggi 0.50 (≈282mm)', 'kedalaman 0.50 (≈182mm)']
  const [xs, ys, zs] = [
    ['lebar', 314],
    ['tinggi', 564],
    ['kedalaman', 364],
  ].map(([word, mm]) => `rentang ${word} 0.00 (≈0mm)-1.00 (≈${mm}mm)`)
  const [driver, port] = ['"driver" (driver #1)', '"port" (port #2)']

  // Each row ends with the text for the driver and the one for the port. The third stores its span
  // from 1 to 0, yet the message prints the low end first.
  test.each<[string, Fields, string, string]>([
    [
      'v_shelf',
      { axis: 'transverse', angleDeg: 30 },
      `(transverse) melintasi ${driver} di posisi ${x}, ${y} — sekat ${meant}${look}`,
      `(transverse, ${xs}, ${ys}) memotong ${port} yang berada di posisi ${x}, ${y} — geser posisi elemen, atau pendekkan sekat via spanNxStart/End atau spanNyStart/End.`,
    ],
    [
      'v_shelf',
      { angleDeg: -12.5 },
      `(dipasang miring -12.5°) melintasi ${driver} di ${z}, ${y} — sekat ${meant}${look}`,
      `(dipasang miring -12.5°) memotong ${port} di ${z}, ${y} — geser posisi elemen, pendekkan panjang panel (spanNzStart/End), atau geser nx/angleDeg.`,
    ],
    [
      'v_shelf',
      { nx: 0.55, spanNzStart: 1, spanNzEnd: 0 },
      `melintasi ${driver} di ${z}, ${y} — sekat ${meant} (brace baffle dengan lubang driver)${look}`,
      `(${zs}, ${ys}) memotong ${port} yang berada di posisi ${z}, ${y} — geser posisi elemen, atau pendekkan sekat via spanNzStart/End atau spanNyStart/End.`,
    ],
    [
      'h_brace',
      {},
      `melintasi ${driver} di posisi ${x}, ${z} — brace ${meant}${look}`,
      `(${xs}, ${zs}) memotong ${port} yang berada di posisi ${x}, ${z} — geser posisi elemen, atau pendekkan brace via spanNxStart/End atau spanNzStart/End.`,
    ],
  ])('%s %j lets a driver through its hole, and cuts a port', (type, fields, ...texts) => {
    // All four share one centre, where the panel has its hole. The hole excuses the driver but not
    // the port, and the terminal gives no message.
    const elements = [
      part('driver', 1),
      part('port', 2),
      part('terminal', 3),
      part(type, 4, { holes: hole, ...fields }),
    ]
    expect(checks.computeDividerCrossings(elements, { bd })).toEqual(
      texts.map(text => `"${type}" (${type} #4) ${text}`),
    )
  })

  // The span's middle is at 0.75, so the turned shelf lies across the box at that depth. Its hole,
  // at 0.8 of the length, is 0.3 × 364 ≈ 109 mm from the middle, or 0.35 of the width. At 90° a
  // driver at `nx` 0.15 meets the hole and one at 0.85 meets wood; at −90° they change places.
  test.each([90, -90])('a shelf turned by %d° has its hole where the driver is in the width', angleDeg => {
    const holed = part('v_shelf', 4, {
      angleDeg,
      spanNzStart: 0.25,
      spanNzEnd: 1.25,
      holes: [{ nx: 0.8, ny: 0.5 }],
    })
    const text = (nx: number) =>
      checks.computeDividerCrossings([part('driver', 1, { nx, nz: 0.75 }), holed], { bd })
    // 0.3 of 364 mm off the middle: to the left where the shelf begins at the right.
    const beside = (Math.sign(angleDeg) * 0.3 * 364) / 314
    expect(text(0.5 - beside)).toEqual([expect.stringContaining('melintasi')])
    expect(text(0.5 + beside)).toEqual([expect.stringContaining('memotong')])
  })

  test('a turned shelf runs clockwise in plan, and needs the box to be tested', () => {
    // 50 mm aside and 50 mm back is on the 45° line, but the shares differ, 50 / 314 and 50 / 364.
    // The angle therefore needs mm, and without the box the shelf is passed over.
    const design = (nx: number) => [
      part('v_shelf', 4, { angleDeg: 45 }),
      part('port', 2, { nx, nz: 0.5 + 50 / 364 }),
    ]
    expect(checks.computeDividerCrossings(design(0.5 - 50 / 314), { bd })).toHaveLength(1)
    expect(checks.computeDividerCrossings(design(0.5 + 50 / 314), { bd })).toEqual([])
    expect(checks.computeDividerCrossings(design(0.5 - 50 / 314))).toEqual([])
  })
})

// Shelves turned by 90° are measured across the width: 0.806 × 364 ≈ 293 mm fits in 314 although
// the span ends at 1.306. At `nx` 0.6 the pivot is at 188 mm and half of 364 reaches 370, which is
// 56 past the right wall. At 0.55 both ends pass a wall, by 9 mm left and 41 right, and the
// message names the 9.
test.each<[Fields, string[]]>([
  [{ spanNzStart: 1, spanNzEnd: 0 }, []],
  [
    { spanNzStart: -0.001, spanNyEnd: 1.4 },
    ['spanNzStart/spanNzEnd (kedalaman) = [-0.001, 1.000] melebihi', '(tinggi) = [0.000, 1.400]'],
  ],
  [{ angleDeg: 90, spanNzStart: 0.5, spanNzEnd: 1.306 }, []],
  [
    { angleDeg: 90, nx: 0.6 },
    ['(panjang 364mm, pivot di 188mm dari tepi kiri) menembus dinding samping sejauh ≈56mm.'],
  ],
  [{ angleDeg: 90, nx: 0.55 }, ['sejauh ≈9mm.']],
])('spans: %j', (fields, pieces) => {
  expect(checks.computeSpanRangeWarnings([part('v_shelf', 4, fields)], { bd })).toEqual(
    pieces.map(piece => expect.stringContaining(piece)),
  )
})

test('a port keeps one bore from braces and straight shelves; the single driver’s bore is the form’s', () => {
  // Without a diameter the port counts as 70 mm. The brace is 0.1 × 564 ≈ 56 mm away and too
  // close, the straight shelf 100 mm and clear until the bore is 150. The shelf at 5° runs through
  // the port's place but is left out.
  const elements = [
    part('port', 2),
    part('v_shelf', 4, { nx: 0.5 + 100 / 314 }),
    part('v_shelf', 5, { angleDeg: 5 }),
    part('h_brace', 3, { ny: 0.6, spanNzEnd: 0.5 }),
  ]
  expect(checks.computePortClearanceWarnings(elements, { bd })).toEqual([
    '"port" (port #2) (Ø7.0cm) hanya berjarak ≈56mm dari "h_brace" (h_brace #3) — kurang dari 1× diameter port (≈70mm) yang direkomendasikan untuk clearance udara. Risiko chuffing/port terhalang — geser port atau brace menjauh.',
  ])
  expect(checks.computePortClearanceWarnings(elements, { bd, singleDriverPortDiamCm: 15 })[0]).toMatch(
    /Ø15.0cm.*≈100mm dari "v_shelf".*atau sekat menjauh/,
  )
  expect(checks.computePortClearanceWarnings(elements)).toEqual([])
})

test('a group’s port is tested against every driver of its group', () => {
  const unit = (id: number, ny: number, groupId = 'grp-1') =>
    part('group_driver', id, { ny, groupId, sdCm2: 100 * Math.PI })
  // Driver 1 is 226 mm away, and driver 3 sits on the port but is of another group. Drivers 2 and
  // 4 are each 56 mm away where 100 + 35 are needed, so both are told, not just the first.
  const elements = [
    unit(1, 0.9),
    unit(2, 0.6),
    unit(3, 0.5, 'grp-2'),
    unit(4, 0.4),
    part('group_port', 5, { groupId: 'grp-1' }),
  ]
  expect(checks.computeDriverPortClearanceWarnings(elements, { bd })).toEqual(
    [2, 4].map(id =>
      expect.stringContaining(
        `#${id}) (radius cone ≈100mm) sejauh ≈79mm — jarak pusat-ke-pusat hanya ≈56mm, padahal radius driver+port = ≈135mm.`,
      ),
    ),
  )
})

test('a tube that leaves the cabinet is reported, the single driver’s only at a confirmed length', () => {
  // Ports 1 and 2 start at 0.5 × 364 = 182 mm. The second tube is 182 mm long and may end exactly
  // at the back; the first has no length until 230 is given, which makes 412.
  const ports = [
    part('port', 1),
    part('group_port', 2, { portLenCm: 18.2 }),
    part('group_port', 3, { portLenCm: 5, nz: -0.1 }),
  ]
  expect(checks.computePortProtrusionWarnings(ports, { bd })).toEqual([
    '"group_port" (group_port #3): posisi port (≈-36mm) berada di luar/di depan baffle — periksa posisi nz.',
  ])
  expect(checks.computePortProtrusionWarnings(ports, { bd, singleDriverPortLengthMm: 230 })[0]).toContain(
    'ujung tube (≈412mm dari baffle) melebihi kedalaman internal kabinet (364mm) sejauh ≈48mm',
  )
})

// Both tubes are 26 mm too long, 390 against 364 of depth and 340 against 314 of width. Shortened
// by that, they just touch the wall and are not reported.
test.each<[string, Fields, number, string[]]>([
  ['the back panel', { nz: 1 }, 39, ['390mm dari panel belakang', 'kedalaman', '≈26mm', 'keluar baffle']],
  [
    'a side',
    { exitWall: 'side', nx: 1, nz: 0.9 },
    34,
    ['340mm dari dinding kanan', 'lebar', '≈26mm', 'kiri'],
  ],
])('a tube in %s runs to the wall opposite', (_, place, portLenCm, pieces) => {
  const told = (length: number) =>
    checks.computePortProtrusionWarnings([part('group_port', 1, { ...place, portLenCm: length })], { bd })
  expect(told(portLenCm - 2.6)).toEqual([])
  expect(told(portLenCm)).toEqual([expect.stringMatching(pieces.join('.*'))])
})

// Depth is measured from 90 dB, so 83.26 gives 6.7. Of two equally deep hits in one dip, 110 Hz
// stands before 121. Rounded, 10 and 12 Hz are a ratio of 1.2 apart, where 12.4 / 10.4 is about
// 1.19. A null read as zero would be a dip of 90.
test.each<[string, number[], (number | null)[], number[][]]>([
  ['a dip of exactly 5 dB', [100], [85], [[100, 5]]],
  [
    'hits that follow each other closely are one, by the first deepest',
    [100, 110, 121, 133],
    [84, 80, 80, 83],
    [[110, 10]],
  ],
  [
    'hits further apart are two',
    [100, 125],
    [84, 83.26],
    [
      [100, 6],
      [125, 6.7],
    ],
  ],
  [
    'whole hertz are compared',
    [10.4, 12.4],
    [80, 80],
    [
      [10, 10],
      [12, 10],
    ],
  ],
  ['null is no level', [100], [null], []],
])('notches: %s', (_, freqs, levels, notches) => {
  const flat = Array(6).fill(90)
  expect(checks.detectSplAnomalies([...flat, ...freqs, ...flat], [...flat, ...levels, ...flat])).toEqual(
    notches.map(([freqHz, depthDb]) => ({ freqHz, depthDb })),
  )
})

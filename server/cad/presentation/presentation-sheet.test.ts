/*
 * Checks the finished drawing sheet by its SVG text: a request for an example box is altered,
 * drawn, and searched for circles, outlines and words. The tests share one helper that checks and
 * draws the altered request, so a refusal surfaces there as a thrown error. The expected numbers
 * rest on the plain box of 350 × 600 × 400 mm with 18 mm walls, whose cavity is 314 × 564 × 364
 * mm. Where a limit matters, lengths or depths on both sides of it are tried.
 */
import { expect, test } from 'vitest'
import type { BoxDims } from '../../../contract/box-dims'
import { PresentationRequest } from '../../../contract/presentation'
import { EXAMPLE_BOXES } from '../../../core/geometry/shell/example-boxes'
import { checked } from '../../refusal'
import { examplePresentation } from './example-presentation'
import { presentationSheet } from './presentation-sheet'

/** The sheet of the plain box after a change to its request. */
function sheetWith(change: (request: PresentationRequest) => void = () => {}, box = EXAMPLE_BOXES.plain) {
  const request = examplePresentation(box)
  change(request)
  // The change comes before the check, so an altered request can also be refused here; the last
  // test relies on that.
  const svg = presentationSheet(checked(PresentationRequest, request))
  const circles = [...svg.matchAll(/<circle cx="(.*?)" cy="(.*?)" r="(.*?)"/g)].map(found =>
    found.slice(1).map(Number),
  )
  // Texts are joined by single spaces in the order they are drawn. A table row thus reads as one
  // string, and a note that was wrapped over several lines becomes one sentence again.
  return { svg, circles, words: [...svg.matchAll(/>([^<]+)<\/text>/g)].map(([, words]) => words).join(' ') }
}

test('the holes are drawn and listed where they are, at the stated scale', () => {
  const { svg, circles, words } = sheetWith()
  expect(svg).toMatch(/^<svg [^>]*width="420mm" height="297mm" viewBox="0 0 420 297"/)
  // Label and value are two separate texts in the title block; joining the words has put them side
  // by side.
  const scale = Number(/SCALE 1:([\d.]+)/.exec(words)?.[1])
  const corners = /<polygon points="(.*?)"/
    .exec(svg)![1]
    .split(' ')
    .map(point => point.split(',').map(Number))
  // In SVG y grows downward, so the lowest corner has the largest y. Distances from these two
  // edges, times the scale, give cabinet millimetres again.
  const [left, bottom] = [Math.min(...corners.map(([x]) => x)), Math.max(...corners.map(([, y]) => y))]
  expect(
    circles.map(([x, y, r]) => [x - left, bottom - y, 2 * r].map(mm => +(mm * scale).toFixed(1))),
  ).toEqual([
    [175, 384.6, 275.4],
    [244, 159, 70],
  ])
  // The asterisk marks an estimate: a driver's size has one, while a single port at the user's own
  // position has none.
  expect(words).toContain('D1 driver-0 Ø275.4* 175 384.6 P1 port-1 Ø70 244 159 120 long')
  expect(words).toMatch(/F3 [\d.]+ Hz\s+·\s+Maximum level [\d.]+ dB SPL/)
  expect(words).toContain('Not counted in this bill: braces, dividers, terminal cups, damping.')
})

test('a hole that does not fit its baffle or runs into another is marked', () => {
  expect(sheetWith().words).not.toMatch(/does not fit|overlaps/)
  expect(sheetWith(() => {}, EXAMPLE_BOXES.nose).words).toContain('384.6 does not fit the baffle')
  // At a height of 230 the port's centre is about 169 mm from the driver's, less than the two
  // radii of 137.7 and 35 mm together.
  const raised = sheetWith(({ geometry }) => Object.assign(geometry.ports[0].position_mm, { y: 230 }))
  expect(raised.words).toMatch(/overlaps P1.*overlaps D1/)
})

test('every port is drawn, and a slot as a slot', () => {
  const withPort = (sizes: object) =>
    sheetWith(({ geometry }) => Object.assign(geometry.ports[0].dimensions_mm, sizes))
  // The centres are 70 + 20 = 90 mm apart and lie evenly about 244, hence 199 and 289. A row's
  // positions count as estimated, so they carry asterisks.
  expect(withPort({ count: 2 }).words).toMatch(/P1 port-1 Ø70 199\* 159\*.*P2 port-1 Ø70 289\* 159\*/)
  const slot = withPort({ slotWidth: 150 })
  // The circle that is left is the driver's.
  expect(slot.circles).toHaveLength(1)
  expect(slot.words).toContain('150 × 70 244 159 slot')
  const sayOfTubes = [withPort({}), slot].map(({ words }) => words.includes("the tube's outside"))
  expect(sayOfTubes).toEqual([true, false])
  // Two flat slots lie above each other and two upright ones stand side by side, each pair with 20 mm between.
  expect(withPort({ slotWidth: 150, count: 2 }).words).toMatch(/244\* 114\* slot.* 244\* 204\* slot/)
  // A slot that is narrower than it is high is spread sideways: 40 + 20 = 60 mm between centres,
  // so 244 ± 30.
  const upright = withPort({ slotWidth: 40, diameter: 160, count: 2 })
  expect(upright.words).toMatch(/40 × 160 214\* 159\* slot.* 40 × 160 274\* 159\* slot/)
})

test('a tube that is longer than the cabinet is deep ends at the back, and its remark says so', () => {
  const tubes = (length: number) => {
    const { svg, words } = sheetWith(({ geometry }) =>
      Object.assign(geometry.ports[0].dimensions_mm, { length }),
    )
    return { drawn: svg.match(/<polyline [^>]*>/g), words }
  }
  // 364 mm lie between baffle and back.
  expect(tubes(788).words).toContain('788 long, needs a bend')
  expect(tubes(364).words).not.toContain('bend')
  expect(tubes(788).drawn).toEqual(tubes(364).drawn)
  // Shows that the drawn lines do depend on the length, without which the equality above would
  // prove nothing.
  expect(tubes(300).drawn).not.toEqual(tubes(364).drawn)
})

test('a tube that runs into a sloping wall needs a bend too', () => {
  // A centre at 60 mm puts the edge of the 70 mm tube at 25 mm. The slope gets there 99 mm behind
  // the front, which leaves 81 mm of straight tube: 80 fits and 82 doesn't.
  const remark = (length: number, port: object, box: BoxDims) =>
    sheetWith(({ geometry: { ports } }) => {
      Object.assign(ports[0].position_mm, port)
      ports[0].dimensions_mm.length = length
    }, box).words.includes(`${length} long, needs a bend`)
  // The floor is 18.04 mm high at the front and rises by 0.0703 mm for each mm of depth: 99 mm behind the front it
  // is as high as the tube's lowest line, which starts 18 mm behind it.
  expect([80, 82].map(length => remark(length, { y: 60 }, EXAMPLE_BOXES.wedge))).toEqual([false, true])
  expect(remark(300, { y: 300 }, EXAMPLE_BOXES.wedge)).toBe(false)
  // From the back the floor falls away, and a side that narrows does the same as a floor that rises.
  expect(remark(300, { y: 90, z: 382 }, EXAMPLE_BOXES.wedge)).toBe(false)
  expect([80, 82].map(length => remark(length, { x: 60 }, EXAMPLE_BOXES.taper))).toEqual([false, true])
})

test('a tube that runs into a divider needs a bend too', () => {
  const divider = { type: 'v_shelf', role: 'acoustic_divider', nz: 0.5, thickMm: 18 }
  // The default of 18 puts the mouth on the baffle's inner face; 382 puts it on that of the back,
  // from where the tube runs forward.
  const remark = (length: number, fields: object, z = 18) =>
    sheetWith(request => {
      Object.assign(request.geometry.ports[0].position_mm, { z })
      request.geometry.ports[0].dimensions_mm.length = length
      Object.assign(request, { dividers: [{ ...divider, ...fields }] })
    }).words.includes(`${length} long, needs a bend`)
  // The middle of the cavity's 364 mm, less half the divider.
  const across = { axis: 'transverse' }
  // 364 / 2 - 18 / 2 = 173 mm, so one more millimetre needs a bend.
  expect([173, 174].map(length => remark(length, across))).toEqual([false, true])
  expect([173, 174].map(length => remark(length, across, 382))).toEqual([false, true])
  // One that runs beside it, and one that it passes through.
  expect(remark(300, {})).toBe(false)
  // At a depth of 200 the mouth lies in the divider's own plane, so only the back limits the tube:
  // 382 - 200 = 182 mm.
  expect(remark(180, across, 200)).toBe(false)
  // The port is 141 mm above the floor and 226 mm off the left wall, and 70 mm wide. One that ends at either side of it.
  const ending = [{ spanNyStart: 180 / 564 }, { spanNyEnd: 100 / 564 }, { spanNxEnd: 185 / 314 }]
  // The tube takes up 106 to 176 mm of the cavity's height and 191 to 261 mm of its width.
  // Dividers that start at 180 or end at 100 or 185 leave it free.
  expect(ending.map(span => remark(174, { ...across, ...span }))).toEqual([false, false, false])
  // Starting at 170 mm, the divider covers the tube's top 6 mm.
  expect(remark(174, { ...across, spanNyStart: 170 / 564 })).toBe(true)
})

test("a bandpass box's driver belongs in the divider, and a driver group's doesn't", () => {
  const bandpass = (change: (geometry: PresentationRequest['geometry']) => void = () => {}) =>
    sheetWith(({ geometry, meta }) => {
      meta.boxType = 'bandpass'
      // The port stands where the driver's hole would be.
      Object.assign(geometry.ports[0].position_mm, { x: 175, y: 384 })
      change(geometry)
    })
  // The driver is assigned to the divider although it stands at the front. Being on different
  // panels, it and the port don't count as overlapping, so one opening is red.
  const atTheFront = bandpass()
  expect(atTheFront.words).toMatch(
    /D1 driver-0 \S+ 175 384.6 belongs in the divider P1 \S+ Ø70 175 384 120 long/,
  )
  expect(atTheFront.words).toContain('Openings drawn in red (1)')
  const inside = bandpass(({ drivers }) => Object.assign(drivers[0].position_mm, { z: 200 }))
  expect(inside.words).toContain('384.6 in the divider')
  expect(inside.words).not.toContain('Openings drawn in red')
  // 110 mm from the left wall its 275 mm only fit a divider that runs from front to back.
  const lengthwise = sheetWith(request => {
    // In a divider that runs across, the hole would need 2 × 47 + 275.4 = 369.4 mm of the 314 mm
    // width. Lengthwise it is centred in a depth of 364 mm.
    request.meta.boxType = 'bandpass'
    Object.assign(request.geometry.drivers[0].position_mm, { x: 128, z: 200 })
    Object.assign(request, {
      dividers: [{ type: 'v_shelf', role: 'acoustic_divider', nx: 0.35, thickMm: 18 }],
    })
  })
  expect(lengthwise.words).toContain('128 384.6 in the divider, 200 behind the front')
  // Another id than driver-0 makes it a driver group, which stays in the baffle despite the box
  // type and so meets the port.
  const group = bandpass(({ drivers }) => Object.assign(drivers[0], { id: 'LF' }))
  expect(group.words).toContain('384.6 overlaps P1')
})

test("a driver group that is moved back to align its sound is cut into the baffle, and one further back isn't", () => {
  const isInside = (id: string, behind: number) =>
    sheetWith(({ geometry: { drivers } }) => {
      Object.assign(drivers[0], { id })
      Object.assign(drivers[0].position_mm, { z: 18 + behind })
    }).words.includes(`384.6 ${18 + behind} behind the front`)
  // The depth counts from the baffle's inner face, and 100 mm still belongs to the baffle. A
  // single driver gets no such allowance.
  expect([isInside('LF', 100), isInside('LF', 101), isInside('driver-0', 100)]).toEqual([false, true, true])
})

test('a panel that nearly closes the box is named in the notes', () => {
  // Written out in full, so that a change to the shared wording, by which the notes find such
  // panels, shows up here.
  const desc = 'simulated as open: cut away at least a third of its area'
  const { words } = sheetWith(({ bom }) =>
    bom.panels.push({ name: 'H-Brace', qty: 1, w: 314, h: 364, t: 18, desc }),
  )
  expect(words).toContain(`H-Brace of 314 × 364: ${desc}.`)
})

test("a vent is drawn like a port, in the side view where it leaves through a side, and isn't in the bill", () => {
  const withVents = (...positions: { x: number; y: number; z: number }[]) =>
    sheetWith(request => {
      // Empties the list of ports and keeps the first as a pattern, so the vents are the only
      // mouths on the sheet.
      const [port] = request.geometry.ports.splice(0)
      request.vents = positions.map((position_mm, i) => ({ ...port, position_mm, isSideways: i > 0 }))
    }, EXAMPLE_BOXES.taper)
  const { circles, words } = withVents({ x: 100, y: 90, z: 382 }, { x: 332, y: 200, z: 300 })
  expect(circles).toHaveLength(3)
  expect(words).toContain('P1 port-1 Ø70 100 90 120 long, in the back')
  // 300 mm behind the front the side has come in by 21.1 mm.
  expect(words).toContain('P2 port-1 Ø70 310.9 200 120 long, right side, 300 behind the front')
  expect(words).toMatch(/Not counted in this bill: [^.]*ports\./)
  // Along the side wall the second vent would need 2 × 160 + 70 = 390 mm of the 364 mm between
  // baffle and back.
  const atTheCorner = withVents({ x: 100, y: 90, z: 18 }, { x: 18, y: 90, z: 40 })
  expect(atTheCorner.words).toMatch(/P1 port-1 Ø70 100 90 120 long P2 .* does not fit its panel/)
})

test("a cabinet of driver groups isn't titled with the single driver's box type", () => {
  expect(sheetWith().words).toContain('ENCLOSURE ported')
  const named = sheetWith(({ geometry }) => Object.assign(geometry.drivers[0], { id: 'LF' }))
  expect(named.words).toContain('ENCLOSURE multi-way')
})

test('without a simulation a sentence stands in its place, and a name stays text', () => {
  const { svg, words } = sheetWith(request => {
    request.simulation = null
    request.meta.name = '<script>"&\u0000'
  })
  expect(words).toContain('No simulation came with this drawing')
  // Markup characters come out as numeric references, and the null character, which XML can't
  // hold, as a space.
  expect(svg).toContain('>&#60;script&#62;&#34;&#38; <')
  expect(svg).not.toMatch(/NaN|undefined/)
})

test.each<[(request: PresentationRequest) => void, string]>([
  [({ geometry }) => Reflect.deleteProperty(geometry, 'panels'), 'geometry.panels: is missing'],
  [
    ({ geometry }) => Object.assign(geometry.cabinet, { depth_mm: -1 }),
    'geometry.cabinet.depth_mm: should be a positive',
  ],
  [({ geometry }) => Object.assign(geometry.cabinet, { wallThickness_mm: 200 }), 'no cavity'],
])('an unsound geometry is refused: %#', (change, error) => {
  // A string given to toThrow has to be only a part of the message, so the cases name just the
  // field and the start of the complaint.
  expect(() => sheetWith(change)).toThrow(error)
})

/*
 * Tests how DXF text becomes the summary of one panel: which outline is chosen, which circles
 * count as its holes, what is dropped and when lone lines are reported. Small builders return flat
 * arrays of alternating group codes and values, which are wrapped in a section and joined by line
 * breaks for the parser. The first test takes its text from a DXF library instead, so the parser
 * also meets text that these builders didn't shape.
 */
import { DxfWriter, point2d, point3d } from '@tarikjabiri/dxf'
import { expect, test } from 'vitest'
import { parseDXFEntities } from './dxf-entities'
import { summarizeDXFImport } from './import-summary'

type Value = number | string
const polyline = (...corners: Value[][]) => [0, 'LWPOLYLINE', ...corners.flatMap(([x, y]) => [10, x, 20, y])]
const panel = (w: number, h: number) => polyline([0, 0], [w, 0], [w, h], [0, h])
const circle = (x: Value, y: Value, r: Value) => [0, 'CIRCLE', 10, x, 20, y, 40, r]
const line = (x: Value, y: Value, endX: Value, endY: Value) => [0, 'LINE', 10, x, 20, y, 11, endX, 21, endY]
/**
 * The modulo joins the last corner to the first, so three corners give three lines that close.
 */
const edge = (...corners: [x: number, y: number][]) =>
  corners.map(([x, y], i) => line(x, y, ...corners[(i + 1) % corners.length]))
const section = (name: string, ...entities: Value[][]) => [
  0,
  'SECTION',
  2,
  name,
  ...entities.flat(),
  0,
  'ENDSEC',
]
const file = (...entities: Value[][]) => section('ENTITIES', ...entities).join('\n')

test('the file of a DXF library: the largest outline with its holes, and nothing from blocks', () => {
  const dxf = new DxfWriter()
  const rectangle = (x: number, y: number, w: number, h: number) =>
    dxf.addLWPolyline(
      [point2d(x, y), point2d(x + w, y), point2d(x + w, y + h), point2d(x, y + h)].map(point => ({ point })),
    )
  rectangle(0, 0, 100, 100)
  // Its area of 70,012 beats the 10,000 of the square drawn before it, and its width of 350.06 is
  // reported as 350.1.
  rectangle(1000, -500, 350.06, 200)
  dxf.addCircle(point3d(1100, -450), 12.5)
  // The outline's left edge is at x = 1000. This circle reaches 1002 and is kept with a negative
  // place; the next ends at 995 and is dropped.
  dxf.addCircle(point3d(997, -400), 5)
  dxf.addCircle(point3d(990, -400), 5)
  dxf.addBlock('screw').addCircle(point3d(1100, -400), 2)
  expect(summarizeDXFImport(dxf.stringify())).toEqual({
    valid: true,
    outline: { widthMm: 350.1, heightMm: 200 },
    holes: [
      { diameterMm: 25, xMm: 100, yMm: 50, nx: expect.closeTo(0.2857, 4), ny: 0.25 },
      { diameterMm: 10, xMm: -3, yMm: 100, nx: expect.closeTo(-0.0086, 4), ny: 0.5 },
    ],
    otherOutlineCount: 1,
  })
})

test.each(['\n', '\r', '\r\n'])('lines may end in %j, codes be indented and numbers carry text', end => {
  const lines = section('ENTITIES', [...circle(' 5mm', 6, 7), 8, 'HOLES']).map((line, i) =>
    i % 2 ? line : `  ${line}`,
  )
  expect(parseDXFEntities(lines.join(end)).circles).toEqual([{ x: 5, y: 6, r: 7, layer: 'HOLES' }])
})

test('what is no finite number is dropped, and so is what follows the section', () => {
  // 'x' is no number and '1e999' overflows to Infinity, so both corners go whole. Had their other
  // halves stayed, the nines would show up as maxX and maxY.
  const corners = polyline([0, 0], ['x', 9], [4, 0], [9, '1e999'], [4, 3])
  // The first circle has no numeric radius and the second no y; the third is complete but stands
  // after ENDSEC.
  const text = `${file(corners, circle(1, 1, 'wide'), [0, 'CIRCLE', 10, 1, 40, 1])}\n${circle(1, 1, 1).join('\n')}`
  expect(parseDXFEntities(text)).toMatchObject({
    outlines: [{ layer: '0', bbox: { maxX: 4, maxY: 3 } }],
    circles: [],
  })
})

test.each([
  ['no DXF', 'hello'],
  ['two corners', file(polyline([0, 0], [5, 5]))],
  ['no height', file(panel(300, 0))],
  ['only in a block', section('BLOCKS', panel(300, 200)).join('\n')],
])('%s: no outline', (_, text) => {
  expect(summarizeDXFImport(text)).toEqual({
    valid: false,
    error: expect.stringContaining('Tidak ditemukan outline'),
  })
})

// Beside an outline, the flag needs lines with their middles outside its box that together pass it
// on all four sides: by 50, 50, 851 and 50 mm in the first case. Offsets of 1e-9 round to 0 and
// don't count. Without an outline, more than one line is enough.
test.each([
  ['round a cut-out', [panel(99, 200), ...edge([-50, -50], [950, -50], [950, 250], [-50, 250])], true],
  ['sloping beside a handle', [panel(99, 400), ...edge([-50, -50], [950, -50], [950, 99], [-50, 500])], true],
  ['without an outline', edge([0, 0], [300, 0], [0, 200]), true],
  ['across the panel', [panel(300, 300), line(-9, 150, 309, 150), line(150, -9, 150, 309)], undefined],
  ['below it and at its left', [panel(300, 200), line(0, -9, 300, -9), line(-9, 0, -9, 200)], undefined],
  [
    'under its edge',
    [panel(300, 300), ...edge([-1e-9, -1e-9], [300 + 1e-9, 0], [300, 300 + 1e-9])],
    undefined,
  ],
])('single lines %s', (_, entities, mayBe) => {
  expect(summarizeDXFImport(file(...entities)).hasLoneLines).toBe(mayBe)
})

test('an outline may have 200,000 corners', () => {
  // Spreading this many values into one call, as in Math.max(...xs), can exceed an engine's
  // argument limit. The remainders run from 0 to 400 and from 0 to 300, hence the expected size.
  const corners = Array.from({ length: 200_000 }, (_, i) => `10\n${i % 401}\n20\n${i % 301}`)
  const summary = summarizeDXFImport(file([0, 'LWPOLYLINE', corners.join('\n')]))
  expect(summary).toMatchObject({ outline: { widthMm: 400, heightMm: 300 } })
})

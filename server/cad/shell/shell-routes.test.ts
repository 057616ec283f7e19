/*
 * Asks the CAD and bill routes for drawings of the example boxes and checks that the answers agree
 * with each other and with the geometry. One app serves all the tests: `get` and `post` inject
 * requests into it, so no port is opened, and it closes after the last test. DXF replies go
 * through `drawingOf`, which parses them and checks what every drawing must have before it hands
 * on outlines and texts. The tests rely on the order of those outlines to match them with panels
 * and faces.
 */
import DxfParser, { type ILwpolylineEntity, type ITextEntity } from 'dxf-parser'
import { afterAll, describe, expect, test } from 'vitest'
import type { BomResult } from '../../../contract/bom'
import type { BoxDims } from '../../../contract/box-dims'
import { boundsOf, sizeOf } from '../../../core/geometry/outline'
import { EXAMPLE_BOXES } from '../../../core/geometry/shell/example-boxes'
import { buildPanels, sizeText } from '../../../core/geometry/shell/panels'
import { rounded } from '../../../core/numbers'
import { bomRoutes } from '../../bom/bom-routes'
import { openDoor } from '../../door'
import { cadRoutes } from '../cad-routes'
import { examplePresentation, figuresOf } from '../presentation/example-presentation'

const app = await openDoor()
cadRoutes(app)
bomRoutes(app)
afterAll(() => app.close())

const headers = { host: 'localhost' }
/**
 * `more` is spread last, so it overrides the box's own figures: `W: 0` replaces the width of the
 * box. Values enter the address unescaped, so they must be plain words or numbers.
 */
const get = (path: string, box: BoxDims, more: object) => {
  const query = Object.entries({ ...figuresOf(box), ...more }).map(([name, value]) => `${name}=${value}`)
  return app.inject({ url: `/api/cad/${path}?${query.join('&')}`, headers })
}
const post = (path: string, payload: object) =>
  app.inject({ method: 'POST', url: `/api/${path}`, headers, payload })

/** As another program reads it. */
async function drawingOf(path: string, box: BoxDims, more: object) {
  const reply = await get(path, box, more)
  expect(reply.headers['content-disposition']).toMatch(/^attachment; filename="quorsel_.*\.dxf"$/)
  const { entities, header, tables } = new DxfParser().parseSync(reply.body)!
  const outlines = entities.filter(({ type }) => type === 'LWPOLYLINE') as ILwpolylineEntity[]
  // In DXF, unit code 4 means millimetres.
  expect(header.$INSUNITS).toBe(4)
  // The parser gives the closed flag of a polyline as `shape`. An open outline, or one on a layer
  // missing from the layer table, fails here.
  expect(outlines.every(({ shape, layer }) => shape && layer in tables.layer.layers)).toBe(true)
  return { outlines, texts: entities.flatMap(entity => (entity as ITextEntity).text ?? []) }
}

const tenths = (mm: number) => rounded(mm, 1)
const enclosing = ({ vertices }: ILwpolylineEntity) => Object.values(sizeOf(boundsOf(vertices)))
/**
 * Both sides are sorted, so a panel may lie turned on the sheet. A size may differ by less than
 * 0.005 mm.
 */
const near = (sizes: number[]) => sizes.toSorted((a, b) => a - b).map(mm => expect.closeTo(mm, 2))
const sorted = (sizes: number[]) => sizes.toSorted((a, b) => a - b)

test("a bevelled rectangle's label says where its front is", async () => {
  const { outlines, texts } = await drawingOf('shell-panels-dxf', EXAMPLE_BOXES.taper, { joint: 'dado' })
  expect(texts.filter(text => text.startsWith('drawn'))).toEqual([
    'drawn with its front at the right',
    'drawn with its front at the left',
  ])
  // The last three outlines are one side and its two grooves, in that order. Bounds suffice
  // because only the distance from the side's left end to the nearest groove counts.
  const [side, ...grooves] = outlines.slice(-3).map(({ vertices }) => boundsOf(vertices))
  // At the front the inner face stops short of the outer one, and the groove with it.
  expect(Math.min(...grooves.map(({ minX }) => minX)) - side.minX).toBeCloseTo(1.265)
})

describe.each(Object.entries(EXAMPLE_BOXES))('%s', (_, box) => {
  test('a panel has one size in cut list, bill, DXF and presentation sheet', async () => {
    const bill: BomResult = (await post('bom', { ...figuresOf(box), wallT: box.T })).json()
    // A butt joint has no grooves, so there is just one outline for each panel and index `i` means
    // the same panel in the drawing, the bill and `panels`.
    const { outlines, texts } = await drawingOf('shell-panels-dxf', box, { joint: 'butt' })
    const sheet = (await post('cad/presentation/sheet', examplePresentation(box))).body
    const panels = buildPanels(box)
    expect([outlines.length, bill.panels.length]).toEqual([panels.length, panels.length])
    panels.forEach((panel, i) => {
      const [a, b, depth] = Object.values(panel.dimensions_mm)
      // A panel that isn't a rectangle is measured by its longer parallel edge and its depth, as
      // its bounds are: one labelled 563.9/507.7 x 400 counts as 563.9 by 400.
      const size = panel.shape === 'rectangle' ? [a, b] : [Math.max(a, b), depth]
      expect(bill.panels[i]).toMatchObject({
        name: panel.name,
        w: expect.closeTo(size[0]),
        h: expect.closeTo(size[1]),
      })
      expect(sorted(enclosing(outlines[i]))).toEqual(near(size))
      expect(outlines[i].layer).toBe(bill.panels[i].desc?.includes('bevelled') ? 'CUT_MITRED' : 'CUT')
      expect(texts).toContain(
        `${panel.name} ${sizeText(panel, tenths).replace('×', 'x')} mm, ${box.T} mm thick`,
      )
      // The angle brackets make the size the whole text of an element, not a part of a longer one.
      // The sheet keeps the × that the DXF label writes as x.
      expect(sheet).toContain(`>${sizeText(panel, tenths)}<`)
    })
  })

  test('overlay and DXF of each view have the extent of its sheet, and are the same way up', async () => {
    const { W, H, D, backW, backH } = box
    const extents = {
      plan: [Math.max(W, backW), D],
      front: [W, H],
      side: [D, Math.max(H, backH)],
      back: [backW, backH],
    }
    for (const [view, [width, height]] of Object.entries(extents)) {
      const svg = (await get('svg', box, { view })).body
      expect(svg).toContain(`viewBox="0 0 ${rounded(width, 3)} ${rounded(height, 3)}"`)
      const faces = [...svg.matchAll(/points="(.*?)"/g)].map(([, points]) =>
        points.split(' ').map(point => point.split(',').map(Number)),
      )
      // SVG counts y downward and DXF upward, so a corner at y 0 in the DXF must be at `height` in
      // the overlay. Faces and their corners must also come in the same order in both.
      const { outlines } = await drawingOf('dxf', box, { view })
      expect(
        outlines.map(({ vertices }) => vertices.map(({ x, y }) => [x, expect.closeTo(height - y, 2)])),
      ).toEqual(faces)
    }
  })

  test.each(['dado', 'dovetail'])('with a %s joint the panels lie apart', async joint => {
    const { outlines } = await drawingOf('shell-panels-dxf', box, { joint })
    // Grooves lie within their panels and would count as touching, so only the cut layers are
    // compared.
    const boxes = outlines
      .filter(({ layer }) => layer.startsWith('CUT'))
      .map(({ vertices }) => boundsOf(vertices))
    // Bounding rectangles are compared, which is stricter than comparing outlines. Even a shared
    // edge counts as touching. Panels are told apart by identity, so two of equal size are still
    // checked against each other.
    const touching = boxes.filter(a =>
      boxes.some(
        b => a !== b && a.minX <= b.maxX && b.minX <= a.maxX && a.minY <= b.maxY && b.minY <= a.maxY,
      ),
    )
    expect(touching).toEqual([])
  })
})

test('the baffle is at the top of the plan and at the left of the side view', async () => {
  const plan = (await get('svg', EXAMPLE_BOXES.nose, { view: 'plan' })).body
  expect(plan).toMatch(/points="[^"]*125,0 .*vector-effect="non-scaling-stroke"/)
  // The wedge's sides measure 563.9 mm at the front and 507.7 mm at the back. Half the difference
  // is about 28.1 mm, which is how far the top has dropped at x 400, the back end.
  expect((await get('svg', EXAMPLE_BOXES.wedge, { view: 'side' })).body).toMatch(/[" ]400,28.108[" ]/)
})

test('a rabbet makes each covered edge half a wall longer, and its grooves as deep', async () => {
  const { outlines } = await drawingOf('shell-panels-dxf', EXAMPLE_BOXES.plain, { joint: 'rabbet' })
  const on = (wanted: string) =>
    outlines.filter(({ layer }) => layer === wanted).map(one => enclosing(one).join('x'))
  // With 18 mm walls each covered edge grows by 9 mm. The sides are covered above and below: 600 -
  // 36 + 18 = 582. Front and back are covered on all four edges, so their width is 350 - 36 + 18 =
  // 332. Top and bottom are covered nowhere and keep 350 x 400.
  expect(on('CUT')).toEqual(['350x400', '350x400', '400x582', '400x582', '332x582', '332x582'])
  // Top and bottom each take four grooves, for two sides, front and back. Each side takes two, for
  // front and back: 8 + 4 = 12.
  expect(on('POCKET_9MM')).toHaveLength(12)
})

test.each([
  ['svg', { view: 'top' }, 'view: should be plan, front, side or back'],
  ['dxf', { view: 'plan', W: 0 }, 'W: should be a positive number'],
  ['svg', { view: 'plan', H: 'tall' }, 'H: should be a number'],
  ['svg', { view: 'plan', tilt: 90 }, 'tilt: should be an angle between −90 and 90 degrees'],
  [
    'svg',
    { view: 'side', taper: 45 },
    'Walls of thickness T 18 leave no cavity in a box of W 350, H 600, D 400, taper 45.',
  ],
  ['shell-panels-dxf', { joint: 'nails' }, 'joint: should be butt, dado, rabbet, finger or dovetail'],
])('%s refuses %j', async (path, more, error) => {
  // Each row spoils one figure or choice of a box that is otherwise good, so the error can only
  // come from that one.
  const reply = await get(path, EXAMPLE_BOXES.plain, more)
  expect([reply.statusCode, reply.json().error]).toEqual([400, error])
})

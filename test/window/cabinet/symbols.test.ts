/*
 * Checks how the design sheets draw, hit-test and label the elements of a cabinet, and how those
 * elements change the simulated volume. Single symbols are drawn by the page's own registry on a
 * separate canvas whose text and image calls are recorded, while whole sheets are painted and read
 * back through paintOn. Expected positions follow from the box in the form, 350 × 600 × 400 mm
 * with walls of 18 mm. A test that changes the box shape must set it back to rectangular, since
 * the window is shared; the last two tests replace the elements and volumes for good.
 */
import { afterAll, expect, test } from 'vitest'
import type { DesignElement } from '../../../contract/design-element'
import { openWindow } from '../open-window'
import { paintOn } from './designer-sheets'

const { window, close } = await openWindow()
afterAll(close)

/** Draws an element through the registry on a canvas of 866 × 584 px, and answers its texts and pictures. */
await window.evaluate(`
  const ctx = Object.assign(document.createElement('canvas'), { width: 866, height: 584 }).getContext('2d')
  globalThis.contextOf = (el, view, isSel) => ({
    view, CW: 866, CH: 584, iW: 800, iH: 500, bd: boxDims(), ml: MARGIN, isSel,
    pt: normToCanvas(view, el.nx, el.ny, el.nz, 866, 584, MARGIN),
  })
  globalThis.drawn = (fields, view, isSel = false) => {
    const el = { id: 7, nx: 0.5, ny: 0.5, nz: 0.5, ...fields }
    ctx.reset()
    const seen = { texts: [], pictures: [] }
    ctx.fillText = text => seen.texts.push(text)
    ctx.drawImage = (image, x, y, width) => {
      const { c, d } = ctx.getTransform()
      seen.pictures.push({ width, down: [c, d] })
    }
    symbolRegistry[el.type][view](ctx, el, contextOf(el, view, isSel))
    return seen
  }
`)

type Fields = Partial<DesignElement>
/**
 * The fields travel as JSON and override the defaults of the page-side helper, which places an
 * element at the middle of the box. A test therefore names just what matters to it.
 */
const drawn = (fields: object, view: string, isSel = false) =>
  window.evaluate<{ texts: string[]; pictures: object[] }>(
    `drawn(${JSON.stringify(fields)}, '${view}', ${isSel})`,
  )

/**
 * Assigning a value fires no event, so an input event is sent by hand. It bubbles, which also
 * reaches handlers on an ancestor of the field.
 */
const type = (values: Record<string, string>) =>
  window.evaluate(`for (const [id, value] of Object.entries(${JSON.stringify(values)})) {
    const field = document.getElementById(id)
    field.value = value
    field.dispatchEvent(new Event('input', { bubbles: true }))
  }`)

/**
 * Sits on the side wall with a tube of 400 mm in a box 350 mm wide, so it cannot fit. That is why
 * the front sheet warns that it pierces the wall.
 */
const sidePort: Fields = {
  type: 'group_port',
  label: 'lf Port',
  exitWall: 'side',
  nx: 1,
  portDiamCm: 10,
  portLenCm: 40,
}

// The rows cover the choices in the labels: unitIndex counts from 0, so 1 of 2 reads #2/2; a port
// length is called a recommendation until it is marked as actual; an angle of 8.705° is shown
// rounded to 8.7°.
test.each<[Fields, string, string[]]>([
  [{ type: 'driver' }, 'front', ['DRIVER', 'Ø275mm CUTOUT']],
  [
    { type: 'group_driver', label: 'lf', unitIndex: 1, quantity: 2, basketIn: 18 },
    'front',
    ['LF #2/2', 'Ø398mm CUTOUT'],
  ],
  [{ type: 'port' }, 'back', ['PORT Ø7cm']],
  [sidePort, 'side', ['lf Port', 'Ø10cm']],
  [sidePort, 'front', ['⚠ TEMBUS', 'LF PORT', 'L=40cm (rekomendasi — belum dikonfirmasi)']],
  [
    { ...sidePort, exitWall: 'back', portLenIsActual: true },
    'plan',
    ['⚠ MENEMBUS DINDING', 'LF PORT', 'L=40cm (aktual)'],
  ],
  [
    { type: 'h_brace', polyPoints: [0, 1, 0].map((nx, i) => ({ nx, nz: i / 2 })) },
    'plan',
    ['H-BRACE T18 (BEBAS, 3 titik)'],
  ],
  [
    { type: 'v_shelf', thickMm: 12.5, role: 'acoustic_divider' },
    'plan',
    ['DIVIDER T12.5 (LATERAL) 🔊 ACOUSTIC DIVIDER'],
  ],
  [
    { type: 'v_shelf', angleDeg: 8.705027968591368 },
    'side',
    ['DIVIDER T18 (LATERAL, FACE VIEW) — terputar 8.7°'],
  ],
  [{ type: 'v_shelf', angleDeg: 45, axis: 'transverse' }, 'front', ['DIVIDER T18 (TRANSVERSE, FACE VIEW)']],
  [{ type: 'damping' }, 'side', ['FOAM ZONE', 'Ø160mm']],
  [
    { type: 'group_duct', label: 'Duct #1', lengthMm: 300, areaCm2: 60 },
    'plan',
    ['Duct #1', '300mm A=60cm²'],
  ],
  [{ type: 'group_horn' }, 'front', ['HORN', '300×150mm cd']],
  [{ type: 'reflector' }, 'plan', ['REFLECTOR', '100×60mm']],
  [{ type: 'hardware', kind: 'constructor' }, 'front', ['CONSTRUCTOR']],
])('%j reads on the %s sheet', async (fields, view, texts) => {
  // Compares the whole list, so an extra, missing or reordered text fails as well.
  expect((await drawn(fields, view)).texts).toEqual(texts)
})

// The box of 350 × 600 × 400 mm fills 500 px: 0.83 px per mm on the elevations and 1.25 on the plan.
test.each([
  ['plan', 'TOP / PLAN VIEW', 'DEPTH (D)', '350 mm', [233, 544, 671, 544], '400 mm', [20, 28, 20, 528], 125],
  ['front', 'FRONT CUT  A–A', 'HEIGHT (H)', '350 mm', [306, 544, 598, 544], '600 mm', [20, 28, 20, 528], 83],
  ['side', 'SIDE CUT  B–B', 'HEIGHT (H)', '400 mm', [285, 544, 619, 544], '600 mm', [20, 28, 20, 528], 83],
  ['back', 'BACK VIEW', '', '350 mm', [306, 12, 598, 12], '600 mm', [282, 28, 282, 528], undefined],
])(
  'the %s sheet has its title, and dimensions as long as its box',
  async (view, title, aside, width, across, height, upright, scaleBar) => {
    // The canvas gets a fixed size, because the expected pixel positions hold for 866 × 584 alone.
    await window.evaluate(
      `Object.assign(document.getElementById(VIEWS.${view}.id), { width: 866, height: 584 })`,
    )
    const { texts, lines, rects } = await paintOn(window, view)
    expect(texts).toEqual(expect.arrayContaining([title, width, height, ...(aside ? [aside, '100mm'] : [])]))
    // A dimension line must be as long as the side it measures: 350 mm × 500/600 is 292 px, from
    // 306 to 598 on the front sheet. On the plan 350 mm × 1.25 is 438 px, from 233 to 671.
    expect(lines.map(line => line.map(Math.round))).toEqual(expect.arrayContaining([across, upright]))
    expect(rects.some(([, , w, h]) => h === 4 && Math.round(w) === scaleBar)).toBe(scaleBar !== undefined)
  },
)

test('a driver is pictured at its true size, and its body runs along its facing even at a wall', async () => {
  // The picture loads on its own time, and nothing is recorded until it is there.
  await expect.poll(() => window.evaluate("drawn({ type: 'driver' }, 'plan').pictures.length")).toBeTruthy()
  const { pictures } = await drawn({ type: 'driver', facing: 30, nx: 1 }, 'plan')
  // The width is twice 158.46 mm at 1.25 px per mm, about 396 px. The pair is the direction in
  // which the picture's downward axis points after turning by 30°: sine 0.5 and cosine 0.866.
  expect(pictures).toEqual([
    { width: expect.closeTo(2 * 158.46 * 1.25, 1), down: [expect.closeTo(0.5), expect.closeTo(0.866)] },
  ])
})

test('a tube is hit where it is drawn: away from its nearer wall, also on the mirrored back sheet', async () => {
  const [front, back, side] = await window.evaluate<object[]>(`['front', 'back', 'side'].map(sheet => {
    const el = { ny: 0.5, nz: 0.5, ...${JSON.stringify(sidePort)} }
    const { view, isSel, ...context } = contextOf(el, sheet)
    return getSymbolHitRect(el.type, el, sheet, context)
  })`)
  // The inner face of the wall lies 15 px (18 mm) inside the edge, at 582.83, and the tube runs
  // 400 mm or 333.33 px inwards from there. Its diameter of 100 mm gives the height of 83.33 px.
  expect(front).toMatchObject({
    x: expect.closeTo(582.83 - 333.33, 1),
    w: expect.closeTo(333.33),
    h: expect.closeTo(83.33),
  })
  // Mirrored, the same wall is on the left, so the tube begins at its inner face and runs to the
  // right.
  expect(back).toMatchObject({ x: expect.closeTo(321.17, 1) })
  // This sheet looks at the tube end on, where there is no length to take hold of.
  expect(side).toBeNull()
})

test('under a sloping lid the end of a brace is taken hold of where it is drawn', async () => {
  await type({ boxShape: 'trapezoid', wedgeTiltDeg: '35' })
  const [front, back] = await window.evaluate<number[]>(`{
    const el = { type: 'h_brace', nx: 0.5, ny: 500 / 564, nz: 0.5 }
    getSpanHandles(el.type, el, 'side', contextOf(el, 'side')).map(({ x }) => x)
  }`)
  // Set back before the check, so that a failure does not leave the sloping lid to the tests that
  // follow.
  await type({ boxShape: 'rectangular' })
  // The lid leaves it 187 of its 364 mm.
  expect((back - front) / (500 / 600)).toBeCloseTo(187.5, 0)
})

test("a wedge's back sheet names its panels as the cut list does, not by the cabinet's outside", async () => {
  await type({ boxShape: 'trapezoid', wedgeTiltDeg: '8' })
  const { texts } = await paintOn(window, 'back')
  // Both readings have to be taken before the shape is reset, which would change the list.
  const cutList = await window.textContent('#cutListBody')
  await type({ boxShape: 'rectangular' })
  // The inner height is 600 - 2 × 18 = 564 mm. A tilt of 8° over the depth of 400 mm takes 56 mm
  // off it, which leaves 508 mm at the back.
  expect(texts).toContain('Panel cut size differs from front: 314×508mm vs front 314×564mm')
  expect(cutList).toMatch(/Front\s*RECT\s*314 × 564 mm\s*2\s*Back\s*RECT\s*314 × 508 mm/)
})

test('whatever a file put into a record, every symbol is drawn and shows no NaN', async () => {
  // Each unsuitable value is put into all the listed fields at once, for each element type and on
  // three sheets. Drawing them as selected also runs the code for the selection marks.
  const texts = await window.evaluate<string[]>(`{
    const fields = 'thickMm holes holeR corners planPoints polyPoints angleDeg spanNxEnd spanNyEnd spanNzEnd color sdCm2 facing portDiamCm portLenCm radiusMm widthMm sizeMm mouthWidthMm groupIndex'
    const records = [null, -5, '1e7', 'wide', [null, 1, {}], { c1: 1, p1: {} }].map(value => Object.fromEntries(fields.split(' ').map(name => [name, value])))
    Object.values(ET).flatMap(type => records.flatMap(record =>
      ['plan', 'front', 'side'].flatMap(view => drawn({ ...record, type }, view, true).texts)))
  }`)
  // Guards the next check, which would also pass if nothing had been drawn.
  expect(texts.length).toBeGreaterThan(200)
  expect(texts.filter(text => /NaN|undefined|null|object/.test(text))).toEqual([])
  // The name constructor is found on any plain object through its prototype, so a lookup without a
  // check for own entries would return a function here. The plain radius of 16 shows that it is
  // treated as an unknown type.
  expect(await window.evaluate("getSymbolHitRadius('constructor', {}, 'plan', {})")).toBe(16)
})

test('braces and a divider reach the simulated volume, and the warnings know the form’s port', async () => {
  expect(await window.evaluate('getBox().volume')).toBeCloseTo(60 - 2.010215, 5)
  await window.evaluate(`DS.elements = [
    { ...createElement('driver'), chamberId: 'chamber-b' },
    createElement('v_shelf', 0.5, 0.5, 0.5, { role: 'acoustic_divider' }),
  ]`)
  await type({ boxVolume: '80', portDiam: '15' })
  // The divider stands in the middle, so the driver's chamber gets half of the 80 litres typed.
  expect(await window.evaluate('getBox().volume')).toBe(40)
  // This is the geometric volume, not the typed one: the divider of 18 mm leaves 148 mm on either
  // side of the inner width of 314 mm, and 148 × 564 × 364 mm is 30.38 litres.
  expect(await window.evaluate('computeChamberVolumesFromDividers().chambers[1].volumeL')).toBe(30.38)
  expect(await window.evaluate('computeChamberPressureHeatmap({}).regions.map(one => one.volumeL)')).toEqual([
    30.19, 30.19,
  ])
  // The 15 cm come from the form field set above. The distance is the step from 0.5 to 0.9 across
  // the inner width: 0.4 × 314 mm is about 126 mm.
  expect(
    await window.evaluate(
      "computePortClearanceWarnings([...DS.elements, createElement('port', 0.9)], { bd: boxDims() })",
    ),
  ).toEqual([expect.stringContaining('(Ø15.0cm) hanya berjarak ≈126mm')])
})

test('a bandpass box is simulated as the chambers that the sheets name, or says that they show none; beside driver groups they name no litres', async () => {
  const labels = () =>
    window.evaluate<string[]>(`{
      const texts = []
      const ctx = document.createElement('canvas').getContext('2d')
      ctx.fillText = text => texts.push(text)
      drawChamberBoundaryAnnotation(ctx, 'plan', 866, 584, MARGIN, boxDims(), 800, 500)
      texts
    }`)
  // Driver and port are assigned to different chambers while no divider separates them, so there
  // are two chambers to simulate but none to see on the sheets.
  await window.evaluate(`
    DS.elements = [
      { ...createElement('driver'), chamberId: 'chamber-a' },
      { ...createElement('port'), chamberId: 'chamber-b' },
    ]
    chambersConfig = { 'chamber-a': 'sealed', 'chamber-b': 'ported' }`)
  await type({ boxType: 'bandpass', boxVolume: '60' })
  const portNote = () => window.textContent('#portNote')
  await expect.poll(portNote).toContain('dua chamber, tetapi designer tidak menampilkannya')
  // The divider's centre lies at 0.75 of the inner depth of 364 mm, which is 273 mm. Half its 18
  // mm goes to each side, which leaves 264 mm behind one face and 82 mm behind the other.
  await window.evaluate(`
    DS.elements.push(createElement('v_shelf', 0.5, 0.5, 0.75, {
      role: 'acoustic_divider', angleDeg: 90, spanNzStart: 0.25, spanNzEnd: 1.25,
    }))
    syncToSimulation()`)
  // 264 and 82 mm of the 346 that the divider leaves of the depth.
  await expect.poll(() => window.evaluate('simData.metrics.chambers')).toEqual({ rear: 45.8, front: 14.2 })
  expect(await portNote()).not.toContain('dua chamber')
  // The typed 60 litres are shared out by depth: 60 × 264/346 is 45.8 and 60 × 82/346 is 14.2, the
  // same numbers that the simulation reports.
  expect(await labels()).toEqual(['CHAMBER A (45.8 L)', 'CHAMBER B (14.2 L)'])
  await window.evaluate("document.getElementById('mwEnabled').click()")
  expect(await labels()).toEqual(['CHAMBER A', 'CHAMBER B'])
})

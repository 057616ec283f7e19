/*
 * Checks the PDF export, the Internal tab, the drawing sheet and the 3-D cabinet by what they
 * draw. Spies placed in the window collect canvas texts and count WebGL frames, linked programs
 * and bill requests; the tests read them through `spied`. `beforeEach` writes the form's defaults
 * back, but leaves the elements and the open view alone, so the order of the tests matters. The
 * counts run on from the start of the window, which is why the test for the hidden Designer has to
 * precede those that open it.
 */
import { buffer } from 'node:stream/consumers'
import { PerspectiveCamera, Vector3 } from 'three'
import { extractText, getDocumentProxy } from 'unpdf'
import { afterAll, beforeEach, describe, expect, it } from 'vitest'
import { openWindow } from '../open-window'

/**
 * These two exist in the window, not in this process; the declarations let the functions passed to
 * `evaluate` be type-checked.
 */
declare const spied: { texts: string[]; frames: number; programs: number; bills: number }
declare const page: import('../../../app/shell/page').Page

const { window, close } = await openWindow({
  before: () => {
    // This function runs inside the window and cannot use variables from outside it, so spies and
    // counters are all set up in here.
    const spied = { texts: [] as string[], frames: 0, programs: 0, bills: 0 }
    Object.assign(globalThis, { spied, page: globalThis })
    // Replaces a method by one that reports its receiver and first argument and then calls the
    // original with everything unchanged, so the app behaves as before.
    const spy = (
      owner: object,
      name: string,
      heard: (self: { canvas?: Element }, first: unknown) => unknown,
    ) => {
      const original = Reflect.get(owner, name)
      Reflect.set(owner, name, function (this: object, ...args: unknown[]) {
        // `fetch` is normally called without a receiver, so `this` can be undefined here.
        heard(this ?? {}, args[0])
        return original.apply(this, args)
      })
    }
    // Limits the counts to the two 3-D canvases; WebGL work on another canvas must not disturb
    // them.
    const isOurs = ({ canvas }: { canvas?: Element }) =>
      ['canvas3d', 'explodedCanvas'].includes(canvas?.id ?? '')
    spy(CanvasRenderingContext2D.prototype, 'fillText', (_, text) => spied.texts.push(String(text)))
    // A clear stands for one drawn frame, and a linked program for one compiled shader pair.
    spy(WebGL2RenderingContext.prototype, 'clear', gl => isOurs(gl) && spied.frames++)
    spy(WebGL2RenderingContext.prototype, 'linkProgram', gl => isOurs(gl) && spied.programs++)
    spy(globalThis, 'fetch', (_, address) => String(address).endsWith('/bom') && spied.bills++)
  },
})
afterAll(close)
// The tests need the first results and the default elements, and both arrive some time after the
// page has loaded.
await window.waitForFunction(() => page.simData && page.DS?.elements.length)

/** Writes fields without telling the form, so that no simulation follows. */
const fill = (fields: Record<string, string | number>) =>
  window.evaluate(fields => {
    for (const [id, value] of Object.entries(fields)) {
      document.querySelector<HTMLInputElement>(`#${id}`)!.value = String(value)
    }
  }, fields)

const textsOf = (draw: 'drawInternal' | 'redrawTechDrawing') =>
  window.evaluate(draw => {
    // Emptied in place, because the spy holds on to this same array.
    spied.texts.length = 0
    page[draw]()
    return [...spied.texts]
  }, draw)

/**
 * The inner callback runs one frame after the outer one, so a frame that was requested just before
 * has been drawn by then.
 */
const twoFrames = () =>
  window.evaluate(() => new Promise(done => requestAnimationFrame(() => requestAnimationFrame(done))))
const count = (what: 'frames' | 'programs' | 'bills') => window.evaluate(what => spied[what], what)

beforeEach(() =>
  fill({
    ...{ boxW: 350, boxH: 600, boxD: 400, wallThick: 18, boxShape: 'rectangular', boxType: 'ported' },
    ...{ Sd: 530, portDiam: 7, internalView: 'section_h', projName: 'Speaker Cabinet' },
  }),
)

async function exportedPdf() {
  // The wait and the export start together; a wait begun after the export could miss the download.
  const [download] = await Promise.all([
    window.waitForEvent('download'),
    window.evaluate(() => page.exportPDF()),
  ])
  const file = await buffer(await download.createReadStream())
  // The PDF reader gets its own copy of the bytes, as it may take over the buffer it is given, and
  // `file` is searched afterwards.
  return {
    name: download.suggestedFilename(),
    file,
    pdf: await getDocumentProxy(new Uint8Array(file), { verbosity: 0 }),
  }
}

it('saves three A3 pages before any of their views was opened', async () => {
  await fill({ projName: 'Big  Sub', internalView: 'exploded' })
  const { name, file, pdf } = await exportedPdf()
  // The name is put in lower case and each of the two spaces becomes an underscore.
  expect(name).toMatch(/^quorsel_big__sub_\d{4}-\d\d-\d\d\.pdf$/)
  // The view was set to "exploded", yet the export needs the section. It has to draw that by
  // itself and leave the user's choice as it was.
  expect(await window.evaluate(() => spied.texts)).toContain('SECTION A-A — HORIZONTAL CUT (mid-height)')
  expect(await window.inputValue('#internalView')).toBe('exploded')

  const pages = await Promise.all(
    Array.from({ length: pdf.numPages }, async (_, i) => {
      const sheet = await pdf.getPage(i + 1)
      // The page box is in points, 72 to the inch: 1190.55 × 25.4 / 72 rounds to 420 mm.
      return {
        mm: sheet.view.slice(2).map(points => Math.round((points * 25.4) / 72)),
        text: (await sheet.getTextContent()).items.map(item => ('str' in item ? item.str : '')).join(''),
      }
    }),
  )
  expect(pages.map(({ mm }) => mm.join())).toEqual(['420,297', '420,297', '420,297'])
  // Read as latin1, each byte is one character, so the binary parts of the file cannot upset the
  // search.
  expect(file.toString('latin1').match(/\/Subtype \/Image/g)).toHaveLength(7)
  expect(pages[2].text).toMatch(/Frequency Response.*Phase Response.*Impedance.*SPL vs Power/)
  // Normalizing makes the ohm sign and the Greek capital omega one and the same character.
  expect(pages[1].text.normalize()).toMatch(
    /W350 × H600 × D400 mm.*Re: 5\.7Ω.*T·m.*Port: Ø7cm × L[\d.]+cm × 1pc/,
  )
})

it('waits for the results of an edit that was made right before', async () => {
  // The form's own simulation overtakes the one that the export asks for, and is the slower one.
  let asked = 0
  // Each request is held 1.5 s longer than the one before: 1.5 s, then 3 s. This gives the export
  // the chance to finish with results that are already outdated.
  await window.route('**/api/simulate', async route => {
    asked += 1
    await new Promise(passed => setTimeout(passed, asked * 1500))
    await route.continue()
  })
  await fill({ projName: 'Speaker Cabinet' })
  const former = await window.evaluate(() => page.simData!.metrics.f3)
  await window.evaluate(() => {
    // Written by hand and followed by `schedSim`, since `fill` alone starts no simulation. The
    // export below is called while that one is still pending.
    document.querySelector<HTMLInputElement>('#tuningFreq')!.value = '55'
    page.schedSim()
  })
  const { text } = await extractText((await exportedPdf()).pdf, { mergePages: true })
  const present = await window.evaluate(() => page.simData!.metrics.f3)
  // Guards the next check: if the edit left F3 unchanged, an outdated value in the PDF would go
  // unnoticed.
  expect(present).not.toBe(former)
  expect(text).toContain(`F3: ${present}Hz`)
  await window.unroute('**/api/simulate')
})

it('compiles and draws nothing for the 3-D cabinet while the Designer is hidden', async () => {
  await window.waitForSelector('.chamber-readout', { state: 'attached' })
  // Asks for a rebuild outright, so the zeros below show that the hidden view holds it back, not
  // that nobody asked.
  await window.evaluate(() => page.update3D())
  await twoFrames()
  expect([await count('programs'), await count('frames')]).toEqual([0, 0])
})

describe('the Internal tab', () => {
  it('cuts B-B along the depth, and hides what a check box names', async () => {
    // The tab has to be open, because the check boxes below can be clicked only while they are
    // visible.
    await window.evaluate(() => page.switchView('internal'))
    // 855 cm² is a circle of 16.5 cm radius, hence the label Ø330mm; 364 mm is the depth of 400
    // less two walls.
    await fill({ internalView: 'section_v', Sd: 855 })
    const parts = ['H-BRACE 1 (12mm)', 'ACOUSTIC FOAM (50mm)']
    expect(await textsOf('drawInternal')).toEqual(
      expect.arrayContaining(['D = 400 mm', '364 mm (clear)', 'Ø330mm', ...parts]),
    )
    for (const box of ['#chkBrace', '#chkFoam']) await window.uncheck(box)
    const texts = await textsOf('drawInternal')
    expect(texts.filter(text => parts.includes(text))).toEqual([])
    // Both are switched on again because `beforeEach` does not cover check boxes.
    for (const box of ['#chkBrace', '#chkFoam']) await window.check(box)
  })

  it('shows the path of a network box, and rates the joint', async () => {
    await fill({ boxType: 'network', cornerJoint: 'rabbet' })
    expect(await textsOf('drawInternal')).toContain('INTERNAL NETWORK PATH (schematic, unrolled)')
    // Half of the 18 mm wall.
    expect(await window.textContent('#dDadoDepth')).toBe('9mm (1/2 T)')
  })
})

it("cuts a driver's motor as well as its cone", async () => {
  const colours = await window.evaluate(() => {
    const ctx = document.createElement('canvas').getContext('2d')!
    // The flange's middle is at pixel (100, 75) and the cone radius is 60 px, so the point 0.7, 0
    // below is pixel (142, 75). The canvas starts transparent: an alpha of 0 means that nothing
    // was painted there.
    page.drawDriverCrossSection(ctx, 100, 75, 60)
    // In cone radii behind the flange and below the axis: back plate, magnet, voice coil, and the air beside them.
    return [
      [0.45, 0.56],
      [0.45, 0.34],
      [0.22, 0.21],
      [0.7, 0],
    ].map(([x, y]) => [...ctx.getImageData(100 + 60 * x, 75 + 60 * y, 1, 1).data].join())
  })
  expect(colours).toEqual(['26,32,48,255', '26,32,48,255', expect.stringMatching(/,255$/), '0,0,0,0'])
})

describe('the sheet', () => {
  it("draws driver and port at the form's sizes, and each layer switch asks for one bill", async () => {
    await window.evaluate(() => page.switchView('drawings'))
    // 1210 cm² is a radius of 19.6 cm and the port is 12 cm wide, which at a scale of 1 gives the
    // 196 and 60 expected below.
    await fill({ Sd: 1210, portDiam: 12 })
    const radii = () =>
      window.evaluate(() => {
        const ctx = document.createElement('canvas').getContext('2d')!
        const found: number[] = []
        // An own property hides the context's method, so the radii are noted and no arc is added.
        ctx.arc = (_x, _y, radius) => found.push(Math.round(radius))
        page.drawDesignerElementsOverlay(ctx, 'top', 0, 0, 314, 364, page.boxDims(), 1)
        return found
      })
    expect(await radii()).toEqual([196, 60])
    // Counts within a single step of the page, so requests that other events cause later are left
    // out.
    const bills = await window.evaluate(() => {
      const before = spied.bills
      document.getElementById('layerFittings')!.click()
      return spied.bills - before
    })
    expect([bills, await radii()]).toEqual([1, []])
    // Puts the layer back and waits for the table, so that no later test starts with the fittings
    // hidden.
    await window.check('#layerFittings')
    await window.waitForSelector('#bomFull table')
  })
})

describe('the 3-D cabinet', () => {
  const canvas = window.locator('#canvas3d')

  /** Where a point of the default cabinet, in cm from its centre, is on the screen as the view starts. */
  async function onScreen(x: number, y: number, z: number): Promise<[number, number]> {
    const box = (await canvas.boundingBox())!
    const camera = new PerspectiveCamera(42, box.width / box.height)
    // Rebuilds the view's starting camera; field of view, position and scale have to agree with
    // the app, or the pointer would miss its target.
    camera.position.set(37.2, -29.55, 88)
    camera.lookAt(0, 0, 0)
    // `project` works with the camera's world matrices, and these are still the old ones until
    // this call.
    camera.updateMatrixWorld()
    // A height of 60 cm becomes 40 units. The result runs from −1 to 1 on both axes with y
    // upwards, hence the changed sign in the next line.
    const seen = new Vector3(x, y, z).multiplyScalar(40 / 60).project(camera)
    return [box.x + ((1 + seen.x) * box.width) / 2, box.y + ((1 - seen.y) * box.height) / 2]
  }

  it('lets the divider be dragged by its foot and through a rebuild, and reads the chambers', async () => {
    const before = await count('frames')
    await window.evaluate(() => {
      const [driver, port] = page.DS.elements
      const owned = [driver, port].map(element => ({ ...element, chamberId: 'chamber-b' }))
      // The brace is left out because it would cross the divider, and driver and port already have
      // their chamber, so the model can become valid.
      page.DS.elements = [
        ...owned,
        page.createElement('v_shelf', 0.5, 0.5, 0.5, { role: 'acoustic_divider' }),
      ]
      page.chambersConfig = { 'chamber-a': 'sealed', 'chamber-b': 'ported' }
      page.switchView('designer')
      page.update3D()
    })
    await canvas.scrollIntoViewIfNeeded()
    // Input makes sense only once a new frame is drawn and the canvas is no longer faded.
    await window.waitForFunction(
      before => spied.frames > before && !document.getElementById('canvas3d')!.style.opacity,
      before,
    )

    await window.mouse.move(...(await onScreen(0, -20, 10)))
    await window.mouse.down()
    await window.mouse.move(...(await onScreen(-3, -20, 10)))
    // A rebuild in the middle of the drag replaces the scene, and the pointer must still hold the
    // divider afterwards.
    await window.evaluate(() => page.update3D())
    // The inner width is 31.4 cm, so 7.85 cm left of the centre is 0.25.
    await window.mouse.move(...(await onScreen(-7.85, -20, 10)))
    await window.mouse.up()
    expect(await window.evaluate(() => page.DS.elements[2].nx)).toBeCloseTo(0.25, 1)
    await window.waitForFunction(
      () => page.CHAMBER_MODEL?.valid && page.CHAMBER_MODEL.chambers[0].fraction < 0.3,
    )

    // The camera stands to the right, so it sees the divider's right face, which bounds chamber B.
    // The second point lies to the left of the divider.
    await window.mouse.dblclick(...(await onScreen(-7.85, 0, 10)))
    expect(await window.locator('.chamber-readout').innerText()).toMatch(/^Chamber B: 4\d\.\d L$/)
    await window.mouse.dblclick(...(await onScreen(-13, 0, 20)))
    expect(await window.locator('.chamber-readout').innerText()).toMatch(/^Chamber A: 1\d\.\d L$/)
  })

  /** The blue of every pixel of a new frame, row by row. */
  const picture = (hasLines = true) =>
    canvas.evaluate(async (canvas: HTMLCanvasElement, hasLines) => {
      const gl = canvas.getContext('webgl2')!
      const { drawArrays } = WebGL2RenderingContext.prototype
      // Lets a picture be taken without line primitives by skipping those calls, which takes the
      // floor grid away.
      gl.drawArrays = (mode, ...range) =>
        (hasLines || mode !== gl.LINES) && drawArrays.call(gl, mode, ...range)
      page.update3D()
      // The pixels have to be read in the frame that drew them, because the browser may clear a
      // WebGL buffer once it has been shown.
      await new Promise(requestAnimationFrame)
      const { width, height } = canvas
      const pixels = new Uint8Array(4 * width * height)
      gl.readPixels(0, 0, width, height, gl.RGBA, gl.UNSIGNED_BYTE, pixels)
      gl.drawArrays = drawArrays
      return { width, blue: pixels.filter((_, i) => i % 4 === 2) }
    }, hasLines)

  it('shows the floor grid around the cabinet, and never across it', async () => {
    const [{ blue: bare, width }, { blue: lined }] = [await picture(false), await picture()]
    // A pixel counts as cabinet if it and its four neighbours are dark in the picture without
    // lines. This leaves out blended edge pixels. Beyond the picture's end the value is undefined,
    // and that comparison is false.
    const isCabinet = (i: number) => [0, -1, 1, -width, width].every(step => bare[i + step] < 230)
    const changed = [...bare.keys()].filter(i => bare[i] !== lined[i])
    // Without this the next line would also pass if no grid were drawn at all.
    expect(changed.length).toBeGreaterThan(500)
    expect(changed.filter(isCabinet).length).toBe(0)
  })

  it('comes back from a lost context as it was', async () => {
    const before = await picture()
    await canvas.evaluate(async (canvas: HTMLCanvasElement) => {
      const card = canvas.getContext('webgl2')!.getExtension('WEBGL_lose_context')!
      const heard = (type: string) => new Promise(done => canvas.addEventListener(type, done, { once: true }))
      // The context can be restored only after the loss event has been handled, so the call is put
      // off until then.
      canvas.addEventListener('webglcontextlost', () => setTimeout(() => card.restoreContext()), {
        once: true,
      })
      card.loseContext()
      // Listening this late is early enough, because the loss is announced in a later task and not
      // within `loseContext`.
      await heard('webglcontextrestored')
      await new Promise(requestAnimationFrame)
    })
    await window.waitForFunction(() => !document.getElementById('canvas3d')!.style.opacity)
    const { blue } = await picture()
    // Compared pixel by pixel: geometry, materials and camera must all be back.
    expect(blue.filter((value, i) => value !== before.blue[i]).length).toBe(0)
  })

  it('compiles nothing for a rebuild, and draws nothing while idle', async () => {
    await twoFrames()
    const programs = await count('programs')
    await fill({ boxShape: 'trapezoid', material: 'birch' })
    await window.evaluate(() => page.update3D())
    await twoFrames()
    // Shape and material change, but the shaders linked earlier have to be used again; compiling
    // on each edit would make it stutter.
    expect(await count('programs')).toBe(programs)
    const framesDrawn = async () => {
      const before = await count('frames')
      await twoFrames()
      return (await count('frames')) - before
    }
    // Polled because frames may still be due from the rebuild; in the end two display frames must
    // pass without a drawing.
    await expect.poll(framesDrawn, { timeout: 10_000 }).toBe(0)
  })
})

// Each row is written over the defaults that `beforeEach` has just set: negative sizes, huge walls
// and drivers, extreme proportions with a steep tilt, and a tapered network box.
it.each<Record<string, string | number>>([
  { boxW: -350, boxH: -600, boxD: -400, wallThick: -18, Sd: -5, portDiam: -7 },
  { boxH: 400, boxD: -400, wallThick: 1e9, Sd: 1e12 },
  { boxW: 0.001, boxH: 1e9, boxShape: 'trapezoid', wedgeTiltDeg: 89.9 },
  { boxType: 'network', boxShape: 'tapered', taperWidthDeg: 80 },
])('draws everything for %o and odd records', async fields => {
  // The server would refuse the bill of such a box, which the browser logs as an error.
  await window.route('**/api/bom', route => route.fulfill({ json: { error: 'refused' } }))
  await fill(fields)
  const texts = await window.evaluate(() => {
    const [elements, segments] = [page.DS.elements, page.networkSegments]
    // One element of each type that has a drawing layer, plus "constructor", which a plain object
    // inherits and a lookup would therefore find.
    const kinds = [...Object.keys(page.DRAWING_LAYER_OF_TYPE), 'constructor']
    const odd = { role: 'acoustic_divider', nx: 'x', sdCm2: -1, thickMm: -4, areaCm2: -9, color: {} }
    Object.assign(page.DS, { elements: kinds.map(type => ({ ...odd, type })) })
    Object.assign(page, {
      networkSegments: [{ type: 'duct', areaStart: -3, length: 'x' }, { volume: -1 }],
    })
    // An error in one of these calls rejects the evaluation and fails the test, so getting through
    // them is part of the check.
    spied.texts.length = 0
    page.drawInternal()
    page.drawVerticalSection()
    page.redrawTechDrawing()
    page.update3D()
    // The real records return for the next row, which runs in the same window.
    page.DS.elements = elements
    page.networkSegments = segments
    return spied.texts
  })
  // These labels prove that the drawings were carried out and not merely skipped for such a box.
  expect(texts).toEqual(expect.arrayContaining(['NET VOLUME', 'SIDE ELEVATION (RIGHT)']))
})

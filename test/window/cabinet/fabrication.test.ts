/*
 * Checks what the page hands to the workshop: cut list, bill of materials, overlays, DXF files,
 * DXF import and presentation sheet, all for a box of 350 × 600 × 400 mm with 18 mm walls. One
 * page in the designer view serves all the tests, and beforeEach restores width, height, wall and
 * shape but nothing else. Tests that provoke refusals end with expectOnlyRefusals, which also puts
 * the wall back. The multi-way test stands last and leaves its driver groups in place.
 */
import { text as textOf } from 'node:stream/consumers'
import type { Route } from 'playwright-core'
import { afterAll, beforeEach, expect, test } from 'vitest'
import { openWindow } from '../open-window'

const { window, errors, forgive, close } = await openWindow()
afterAll(close)
await window.evaluate("switchView('designer')")

const text = (selector: string) => window.locator(selector).textContent()
/**
 * Joins the cells of a row with single spaces, so that a whole row compares as one string.
 */
const rows = (id: string) =>
  window
    .locator(`#${id} tbody tr`)
    .evaluateAll(all => all.map(row => [...row.children].map(cell => cell.textContent).join(' ')))
const extent = (id: string) => window.locator(`#${id} > svg`).getAttribute('viewBox')
const nextBody = async (path: string) => (await window.waitForRequest(`**/api/${path}`)).postData()
/**
 * Port diameter and length are in centimetres here: 7 and 15 appear in the bill as Ø70 mm and 150
 * mm.
 */
const fillBill = (width: number) =>
  window.evaluate(`fillBOMTable(${width}, 600, 400, 18, 'birch', 'ported', 7, 15)`)

/** The browser reports each refused request on the console. */
async function expectOnlyRefusals() {
  // The console message can come later than the notice on the page. Without the wait, forgive
  // might run too early and the message would turn up in a later test.
  await expect.poll(() => errors.length).toBeGreaterThan(0)
  // A 200 mm wall leaves 350 − 400 mm of inside width, so every further redraw would be refused
  // too. The valid wall has to return before the errors are forgiven.
  await window.locator('#wallThick').fill('18')
  await forgive(/status of 400/)
  expect(errors).toEqual([])
}

/** Holds the next request for a path back, and gives the means to let it through. */
async function holdBack(pattern: string) {
  let hold: (route: Route) => void
  const held = new Promise<Route>(resolve => {
    hold = resolve
  })
  // Catches a single request, so later ones for the same pattern overtake it. The promise's
  // executor runs at once, so hold is set before any route can arrive.
  await window.route(pattern, route => hold(route), { times: 1 })
  return { asked: () => held, release: async () => (await held).continue() }
}

beforeEach(async () => {
  for (const [id, value] of Object.entries({ boxW: '350', boxH: '600', wallThick: '18' })) {
    await window.locator(`#${id}`).fill(value)
  }
  await window.locator('#boxShape').selectOption('rectangular')
})

test('the cut list and the walls over the sheets follow the box', async () => {
  // The sides stand between top and bottom: 600 − 2 · 18 = 564 mm.
  expect((await rows('cutListBody'))[2]).toBe('3 Left Side RECT 564 × 400 mm')
  expect(await text('#cutListBody > p')).toBe('6 panels · mdf 18mm')
  await window.locator('#boxShape').selectOption('trapezoid')
  // A tilt of 8° over 400 mm of depth takes 56.2 mm off the back: 543.784 mm outside, 508 mm
  // between the panels.
  expect((await rows('cutListBody'))[4]).toBe('5 Left Side TRAP 564/508 × 400 mm')
  await expect.poll(() => extent('designBackSvg')).toBe('0 0 350 543.784')
  const [layer, drawing] = await Promise.all(
    ['#designBackSvg', '#designBackSvg > svg'].map(selector =>
      window.locator(selector).evaluate(element => JSON.stringify(element.getBoundingClientRect())),
    ),
  )
  // The drawing must fill its layer exactly, or its walls would be shifted against the sheet.
  expect(drawing).toBe(layer)
  // 350 − 400 · tan 8° mm
  await window.locator('#boxShape').selectOption('tapered')
  await expect.poll(() => extent('designBackSvg')).toBe('0 0 293.784 600')
  // No inside width is left, and the list shows a dash instead of negative sizes.
  await window.locator('#wallThick').fill('200')
  await expect.poll(() => text('#cutListBody')).toBe('—')
})

test('while one of its sizes is empty, no list shows another cabinet and nothing is exported', async () => {
  await window.evaluate("switchView('drawings')")
  /** As a project does that was saved without the size. Whoever empties a field by hand gets its number back. */
  const empty = (id: string) =>
    window.evaluate(`${id}.value = ''; ${id}.dispatchEvent(new Event('input', { bubbles: true }))`)
  const expectNamed = async (name: string) => {
    const text = `${name} masih kosong. Isi dulu ukurannya.`
    for (const id of ['cutListBody', 'bomPreview', 'bomFull']) {
      await expect.poll(() => window.locator(`#${id} > p`).allTextContents()).toEqual([text])
    }
    await window.evaluate('exportShellPanelsDXF()')
    await expect.poll(() => window.locator('#toast').textContent()).toContain(text)
  }
  await empty('boxW')
  await expectNamed('Width (W)')
  await window.locator('#boxW').fill('480')
  await expect.poll(async () => (await rows('bomFull'))[0]).toBe('1 Top 1 480 × 400 18mm MDF — —')
  // Without its angle a wedge would be cut as a plain box.
  await window.locator('#boxShape').selectOption('trapezoid')
  await empty('wedgeTiltDeg')
  await expectNamed('Wedge Tilt Angle')
  // beforeEach restores neither the angle nor the view, so both are put back here.
  await window.locator('#wedgeTiltDeg').fill('8')
  await window.evaluate("switchView('designer')")
})

test('an overtaken overlay and an overtaken bill are dropped', async () => {
  const overlay = await holdBack('**/api/cad/svg?view=plan&W=500*')
  await window.locator('#boxW').fill('500')
  // Waits until the request for 500 mm is really held; changed sooner, the width might never have
  // been asked for.
  const late = (await overlay.asked()).request()
  await window.locator('#boxW').fill('420')
  await expect.poll(() => extent('designPlanSvg')).toBe('0 0 420 400')
  await overlay.release()
  // Only after the late answer has arrived in full can the last check show that it was dropped.
  // response() gives null for a request that the page has cancelled, hence the question mark.
  await (await late.response())?.finished()

  const bill = await holdBack('**/api/bom')
  // Not awaited yet, since this bill cannot finish while its request is held. It is awaited after
  // the release, so that its late answer has been dealt with before the rows are read.
  const first = fillBill(500)
  await bill.asked()
  await fillBill(420)
  await bill.release()
  await first
  expect((await rows('bomFull'))[0]).toBe('1 Top 1 420 × 400 18mm BIRCH — —')
  expect(await extent('designPlanSvg')).toBe('0 0 420 400')
})

test('the bill asks for the shape and the parts that the design has, and a refused one says why', async () => {
  await window.locator('#boxShape').selectOption('pentagon')
  // The listener comes first in the list, because a request sent before it listens would be
  // missed.
  const [body] = await Promise.all([nextBody('bom'), fillBill(350)])
  // Compared as text, so the order of the keys counts too. The brace measures 350 − 36 by 400 − 36
  // mm, but its area of 98307 mm² is below the 114296 mm² of that rectangle, as the pentagon cuts
  // into it.
  expect(body).toBe(
    '{"W":350,"H":600,"D":400,"wallT":18,"material":"birch","boxType":"ported","portDiam":7,"portLen":15,"portCount":1,' +
      '"braceCount":1,"dividerPresent":false,"terminalCount":0,"dampingCount":0,"tilt":8,"noseW":100,"noseLen":150,' +
      '"innerPanels":[{"name":"H-Brace","w":314,"h":364,"t":18,"area":98307,' +
      '"desc":"no rectangle: cut it from its DXF; simulated as open: cut away at least a third of its area","qty":1}]}',
  )
  expect((await rows('bomFull')).slice(9, 11)).toEqual([
    'ACCESSORIES & HARDWARE',
    'A1 Port Tube 1 Ø70 mm, 150 mm long — Rp 23K',
  ])
  expect(await text('#bomCostSummary')).toMatch(/^\s*Wood \(1 sheets\)Rp 150K/)
  await fillBill(-1)
  expect(await text('#bomFull')).toBe('W: should be a positive number')
  // The former price must go as well, or it would stand beside an error as if it belonged to it.
  expect(await text('#bomCostSummary')).toBe('')
  await expectOnlyRefusals()
})

test('a DXF file is downloaded; a refused one leaves the page and says why', async () => {
  await window.locator('#boxShape').selectOption('pentagon')
  const downloadBy = async (name: string) => {
    // The click is only started here. waitForEvent begins to listen in the same turn, before the
    // download can be reported.
    const press = window.getByRole('button', { name, exact: true }).click()
    return (await Promise.all([window.waitForEvent('download'), press]))[0]
  }
  const shell = await downloadBy('⬇ Shell Cut-List DXF')
  expect(shell.suggestedFilename()).toBe('quorsel_shell_panels_350x600x400_dado.dxf')
  expect(await textOf(await shell.createReadStream())).toContain('Left Cheek')
  for (const [sheet, view] of [
    ['▤ Side Section B–B', 'side'],
    ['⊞ All Views', 'plan'],
  ]) {
    await window.getByRole('button', { name: sheet }).click()
    expect((await downloadBy('⬇ DXF')).suggestedFilename()).toBe(`quorsel_${view}_350x600x400.dxf`)
  }

  const address = window.url()
  await window.locator('#wallThick').fill('200')
  await window.locator('#sheetDxfBtn').click()
  await expect.poll(() => text('#toast')).toContain('tidak menyisakan rongga')
  // A refusal that the browser followed as a link would have replaced the page, and the design
  // with it.
  expect(window.url()).toBe(address)
  await expectOnlyRefusals()
})

test('an imported outline is reported and sets the box', async () => {
  // Code and value alternate and are put on lines of their own below. The outline spans 380.06 ×
  // 640 mm, so the circle at 190, 160 lies at 0.500 and 0.250 of it, and its radius of 35 gives ⌀
  // 70.
  const pairs =
    '0 SECTION 2 ENTITIES 0 LWPOLYLINE 10 0 20 0 10 380.06 20 0 10 380 20 640 0 CIRCLE 10 190 20 160 40 35'
  const pick = (name: string, content: string) =>
    window
      .locator('#dxfImportInput')
      .setInputFiles({ name, mimeType: 'image/vnd.dxf', buffer: Buffer.from(content) })
  await pick('<b>baffle.dxf', pairs.replaceAll(' ', '\n'))
  await expect.poll(() => text('#dxfImportTitle')).toBe('Import DXF — <b>baffle.dxf')
  expect(await rows('dxfImportBody')).toEqual(['#1 ⌀ 70mm x=190mm, y=160mm (nx=0.500, ny=0.250)'])
  await window.getByRole('button', { name: '✓ Set sebagai Box W × H' }).click()
  expect(await text('#toast')).toBe('✓ Box diset 380.1×640mm dari DXF')
  await expect.poll(() => extent('designFrontSvg')).toBe('0 0 380.1 640')

  // 599 small circles and the first make 600 holes. The table starts with 500 rows and adds the
  // rest when its end is scrolled into view.
  await pick('grille.dxf', (pairs + ' 0 CIRCLE 10 9 20 9 40 1'.repeat(599)).replaceAll(' ', '\n'))
  const holes = window.locator('#dxfImportBody tr')
  await expect.poll(() => holes.count()).toBe(500)
  await holes.last().scrollIntoViewIfNeeded()
  await expect.poll(() => holes.count()).toBe(600)

  await pick('empty.dxf', '')
  await expect.poll(() => text('#dxfImportTitle')).toBe('Import DXF gagal — empty.dxf')
  await window.locator('#dxfImportClose').click()
  expect(await window.locator('#dxfImportPanel').isHidden()).toBe(true)
})

test('the presentation sheet opens, is offered for saving, and is printed from our page', async () => {
  const notices: string[] = []
  window.on('dialog', dialog => {
    notices.push(dialog.message())
    // Once there is a listener, Playwright leaves each dialog to it, and an unanswered one would
    // block the page.
    dialog.dismiss()
  })
  await window.evaluate('printPresentationPdf()')
  // The edit runs in the same evaluation, right before the sheet is made. It fires no input event,
  // so the sheet has to read the field itself.
  const newSheet = async (edit = '') =>
    (
      await Promise.all([
        window.waitForEvent('popup'),
        window.evaluate(`${edit}; generatePresentationSheet()`),
      ])
    )[0]
  const sheet = await newSheet('tuningFreq.value = 35')
  await expect.poll(() => sheet.locator('circle').count()).toBe(2)
  // Helmholtz: c² S / (ω² V) − 1.463 r = 105 mm for 60 L and a bore of 70 mm. At the former 42 Hz it would be 57 mm.
  const length = parseFloat((await sheet.getByText(/^[\d.]+ long/).textContent()) ?? '')
  // A missing text becomes NaN, which fails here too.
  expect(Math.abs(length - 105)).toBeLessThan(5)
  await sheet.close()
  expect(await window.locator('#presentationDownload').getAttribute('download')).toBe(
    'quorsel_engineering_350x600x400.svg',
  )

  await window.locator('#boxType').selectOption('bandpass')
  const bandpass = await newSheet()
  await expect.poll(() => bandpass.locator('circle').count()).toBe(2)
  await bandpass.close()

  // The real window has to be opened before window.open is replaced. Its print is swapped for one
  // that reports the title and the circles, so no print dialog appears. The replacement stays in
  // the page, so tests that need true popups must come earlier.
  const printed = await window.evaluate(`new Promise(resolve => {
    const printWindow = open('', '_blank')
    printWindow.print = () => resolve([printWindow.document.title, printWindow.document.querySelectorAll('circle').length])
    window.open = () => printWindow
    document.getElementById('presentationPdfBtn').click()
  })`)
  expect(printed).toEqual(['QUORSEL Engineering Drawing', 2])

  await window.locator('#wallThick').fill('200')
  await window.evaluate('generatePresentationSheet()')
  // The full list: one notice for printing before a sheet existed, one for the refused sheet, and
  // none from the successful runs between them.
  expect(notices).toEqual([
    'Generate an engineering drawing first.',
    expect.stringMatching(/^Engineering drawing generation failed: .*tidak menyisakan rongga/),
  ])
  expect(await window.locator('#presentationBtn').isEnabled()).toBe(true)
  await expectOnlyRefusals()
})

test("every unit of the real driver groups is cut where the designer's marker stands", async () => {
  await window.evaluate(`
    document.getElementById('mwEnabled').click()
    addDriverGroup()
    updateDriverGroupField(driverGroups.length - 1, 'quantity', 2)
    updateDriverGroupField(0, 'verticalOffset', 120)
  `)
  // Markers are fractions of the inside, cut-outs are millimetres from the outer corner: nx 0.5
  // becomes 18 + 314 · 0.5 = 175 mm, the middle of 350. Both lists are sorted, because their order
  // may differ.
  const markers = `DS.elements.filter(({ type }) => type === 'group_driver')
    .map(({ nx, ny, nz }) => [18 + 314 * nx, 18 + 564 * ny, 18 + 364 * nz].map(mm => mm.toFixed(2)).join()).sort()`
  const cutOuts = await window.evaluate<string[]>(
    'buildGeometryModel().drivers.map(({ position_mm }) => Object.values(position_mm).map(mm => mm.toFixed(2)).join()).sort()',
  )
  // Keeps two empty lists from passing as equal, and makes sure that the added units are among
  // them.
  expect(cutOuts.length).toBeGreaterThan(2)
  await expect.poll(() => window.evaluate(markers)).toEqual(cutOuts)
})

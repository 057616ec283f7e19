import { extractText, getDocumentProxy } from 'unpdf'
import { afterAll, expect, test } from 'vitest'
import { openWindow } from '../open-window'
import { watchLettering } from './exported-files'
import { PATIENT, userOf, WHOLE_JOB_MS, withoutFilePickers } from './user'

const { window, close } = await openWindow({ before: withoutFilePickers })
afterAll(close)
const { read, show, press, download, fileMenu, openProject } = userOf(window)
await show('internal')
await window.selectOption('#internalView', 'section_v')
await show('drawings')
const textsInPictures = await watchLettering(window)
await read('globalThis.open = () => null')
await fileMenu('file_drawing')
await window.locator('#presentationDownload:not([hidden])').waitFor({ state: 'attached' })

const START = {
  damping: 'none',
  ...{ boxShape: 'rectangular', boxW: 450, boxH: 600, boxD: 400, boxType: 'ported', boxVolume: 60 },
  ...{ tuningFreq: 42, portDiam: 7, portCount: 1, slotPortW: 0, wallThick: 18, basketIn: '' },
}
/** Fields as they are typed, without waiting for what follows. */
const fill = (fields: object) =>
  window.evaluate(fields => {
    for (const [id, value] of Object.entries(fields)) {
      const field = document.getElementById(id) as HTMLInputElement
      field.value = String(value)
      for (const kind of ['input', 'change']) field.dispatchEvent(new Event(kind, { bubbles: true }))
    }
  }, fields)

async function exportedPdf() {
  const pdf = await download(() => press('Export PDF'))
  const pictures = await textsInPictures(pdf)
  const [sheet, section] = ['DWG NO', 'SECTION B-B'].map(
    title => pictures.find(text => text.includes(title)) ?? '',
  )
  const document = await getDocumentProxy(new Uint8Array(pdf), { verbosity: 0 })
  const { text } = await extractText(document, { mergePages: true })
  return { sheet, section, specification: text.normalize() }
}

/** Saved by the entry that the first drawing has brought. */
async function presentationSheet(): Promise<string> {
  await window.click('#fileMenuDropdown > summary')
  const svg = (await download(() => window.click('#presentationDownload'))).toString()
  return svg.replace(/<[^>]+>/g, ' ').replace(/\s+/g, ' ')
}

/** Its list of openings, with the sizes written as on the other papers. */
function portsOn(presentation: string): string {
  const openings = presentation.matchAll(
    /port-\d (Ø[\d.]+|[\d.]+ × [\d.]+) (?:[\d.*]+ ){2}(?:[a-z ]+, )*([\d.]+) long/g,
  )
  return [...openings].map(([, opening, length]) => `${opening} mm, ${length} mm`).join('\n')
}

/** The same list's places and remarks, without names, sizes and lengths: "P1 244.1 159 needs a bend". */
function openingsOn(presentation: string): string[] {
  const list = /Remark (.*) SIMULATED RESPONSE/.exec(presentation)?.[1] ?? ''
  return list.split(/ (?=[DP]\d )/).map(row =>
    row
      .replace(/^(\w+) .*?(?:Ø[\d.]+|[\d.]+ × [\d.]+)\*? /, '$1 ')
      .replace(/,? [\d.]+ long,?/, '')
      .trim(),
  )
}

/** How often a paper says that a panel has to be opened. */
const closingPanelsOn = (text: string) =>
  text.split('simulated as open: cut away at least a third of its area').length - 1

const billOfPort = async () =>
  (await window.locator('#bomFull tr', { hasText: /Port Tube|Slot Port/ }).allTextContents()).join('\n')

/** Each row's cells, with one blank between them. */
const wholeBill = async () =>
  (await window.locator('#bomFull td').allTextContents()).join(' ').replace(/\s+/g, ' ')

interface Port {
  count: number
  /** Of one opening, mm² */
  area: number
  /** mm */
  length: number
}

/** The port that a paper names, in whichever form. */
function portOn(text: string): Port | undefined {
  const form =
    /(?:(?:Tube|Slot Port)\s+(\d)\s+)?(?:Ø([\d.]+)|([\d.]+) ?× ?([\d.]+)) ?(cm|mm)(?:, | × L=?)([\d.]+) ?(cm|mm)(?: × (\d)pc)?/g
  const named = [...text.matchAll(form)]
  if (!named.length) return undefined
  const [, rows, bore, width, height, unit, length, lengthUnit, pieces] = named[0]
  const inMm = (figure: string, unit: string) => Number(figure) * (unit === 'cm' ? 10 : 1)
  return {
    count: Number(rows ?? pieces ?? named.length),
    area: bore ? (Math.PI * inMm(bore, unit) ** 2) / 4 : Number(width) * Number(height),
    length: inMm(length, lengthUnit),
  }
}

/** Hz. The air that swings reaches beyond the port's two ends, by 1.46 radii together. */
function tuningOf(litres: number, { count, area, length }: Port): number {
  const effective = length + 1.46 * Math.sqrt(area / Math.PI)
  return (343_000 / 2 / Math.PI) * Math.sqrt((count * area) / (litres * 1e6 * effective))
}

const element = (kind: string) => `DS.elements.find(({ type }) => type === '${kind}')`
/** A cabinet, what is changed once it has been simulated, and what a paper then says of that. */
interface Cabinet {
  fields: object
  interior?: string
  edit: () => Promise<unknown>
  shows: RegExp
  /** Each opening's centre from the left and the bottom, mm, and its remark. */
  openings: string[]
  /** Panels that nearly close the box; one unless it says so. */
  closing?: number
  /** How much larger its filling lets the box seem; 1 without one. */
  air?: number
}
const CABINETS: Record<string, Cabinet> = {
  'a round port, then a higher box': {
    fields: {},
    edit: () => fill({ boxH: 720 }),
    shows: /450 × 720 × 400 mm/,
    openings: ['D1 225 462.6', 'P1 316.1 189'],
  },
  'an opening too small for its tuning, then thicker walls': {
    fields: { tuningFreq: 65 },
    edit: () => fill({ wallThick: 21 }),
    // As wide and deep as the cavity.
    shows: /H-Brace 1 408 × 358 21mm/,
    openings: ['D1 225 383.7', 'P1 314.8 160.5'],
  },
  'a slot, then a narrower one': {
    fields: { boxW: 600, boxD: 650, boxVolume: 200, tuningFreq: 34, slotPortW: 54.5, portDiam: 9 },
    edit: () => fill({ slotPortW: 48 }),
    shows: /480 × 90 mm/,
    openings: ['D1 300 384.6', 'P1 342 159 slot'],
  },
  'two ports, each at its place, then an 18-inch driver': {
    fields: { boxVolume: 90, portDiam: 10, portCount: 2 },
    interior: `${element('port')}.nx = 0.17; DS.elements.push(createElement('port', 0.82, 0.25, 0))`,
    edit: () => fill({ basketIn: 18 }),
    // 87 % of the basket's 457.2 mm.
    shows: /Ø397\.8/,
    openings: ['D1 225 384.6 does not fit the baffle', 'P1 88.4 159', 'P2 357.5 159'],
  },
  'a wedge with a brace, after another project was open': {
    fields: { boxShape: 'trapezoid', wedgeTiltDeg: 20, boxVolume: 50, tuningFreq: 50, portDiam: 10 },
    interior: `${element('h_brace')}.ny = 0.75`,
    async edit() {
      const project = await download(() => fileMenu('file_save'))
      await fill({ ...START, boxW: 500, tuningFreq: 36 })
      await read('runSimulation()')
      await openProject(project)
    },
    shows: /450 × 600 × 400 mm/,
    openings: ['D1 225 384.6', 'P1 316.1 159'],
  },
  'a bandpass box, then its divider moves': {
    fields: { boxType: 'bandpass', boxVolume: 90, tuningFreq: 60, portDiam: 10 },
    interior: `Object.assign(${element('driver')}, { nx: 0.3, chamberId: 'chamber-a' })
    Object.assign(${element('port')}, { nx: 0.85, chamberId: 'chamber-b' })
    DS.elements = [${element('driver')}, ${element('port')},
      createElement('v_shelf', 0.7, 0.5, 0.5, { role: 'acoustic_divider' })]
    chambersConfig = { 'chamber-a': 'sealed', 'chamber-b': 'ported' }`,
    edit: () => read(`{ ${element('v_shelf')}.nx = 0.62 }`),
    shows: /450 × 600 × 400 mm/,
    openings: ['D1 142.2 384.6 belongs in the divider', 'P1 369.9 159'],
    closing: 0,
  },
  // The port's lowest line is 36 mm high, and the floor rises to that within 78 mm. The tube is 262 mm long.
  'a wedge with a long tube, then a steeper one': {
    fields: { boxShape: 'trapezoid', wedgeTiltDeg: 2, boxVolume: 50, tuningFreq: 38, portDiam: 10 },
    interior: `${element('port')}.ny = 0.12`,
    edit: () => fill({ wedgeTiltDeg: 20 }),
    shows: /262 long, needs a bend/,
    openings: ['D1 225 384.6', 'P1 316.1 85.7 needs a bend'],
  },
  'a ported box, then a closed one': {
    fields: {},
    edit: () => fill({ boxType: 'sealed' }),
    shows: /ENCLOSURE sealed/,
    openings: ['D1 225 384.6'],
  },
  'a slot from wall to wall, then a higher one': {
    fields: { boxW: 600, boxD: 650, boxVolume: 200, tuningFreq: 34, slotPortW: 56.4, portDiam: 7 },
    edit: () => fill({ portDiam: 9 }),
    shows: /564 × 90 mm/,
    openings: ['D1 300 384.6', 'P1 300 159 slot'],
  },
  // Two holes of 199 mm leave 41 % of the brace's 414 × 364 mm free. Wool in 60 % of the box takes up heat, and makes
  // that air 1.4 times as soft.
  'a box lined with wool, then its brace is cut open': {
    fields: { damping: 'wool' },
    edit: () => read(`{ ${element('h_brace')}.holeR = 0.24 }`),
    shows: /450 × 600 × 400 mm/,
    openings: ['D1 225 384.6', 'P1 316.1 159'],
    closing: 0,
    air: 1.24,
  },
}

test.each(Object.entries(CABINETS))(
  'every paper names the port that tunes this box, and what to do by hand: %s',
  async (_, { fields, interior = '', edit, shows, openings, closing = 1, air = 1 }) => {
    await fill({ ...START, ...fields })
    await read('initDefaultElements()')
    await read(`{ ${interior} }`)
    await read('refreshChamberVolumeState(), runSimulation()')
    await edit()
    const { section, specification } = await exportedPdf()
    const asked = Number(/Fb:([\d.]+)Hz/.exec(section)?.[1])
    const vented = /([\d.]+) L berport/.exec((await window.textContent('#boxNote')) ?? '')
    const litres = Number((vented ?? /Volume: ([\d.]+) L/.exec(specification))?.[1])
    const sheet = await presentationSheet()
    const papers = { section, specification, presentation: portsOn(sheet), bill: await billOfPort() }
    const isVented = openings.some(opening => opening.startsWith('P'))
    for (const [paper, text] of Object.entries(papers)) {
      const port = portOn(text)
      expect(Boolean(port), paper).toBe(isVented)
      if (!isVented) continue
      expect(Math.abs(tuningOf(air * litres, port as Port) / asked - 1), paper).toBeLessThan(0.05)
    }
    const bill = await wholeBill()
    expect(`${sheet} ${bill}`).toMatch(shows)
    expect(openingsOn(sheet)).toEqual(openings)
    const cutFile = (await download(() => read('exportInternalPanelsDXF()'))).toString()
    expect([sheet, bill, cutFile].map(closingPanelsOn)).toEqual([closing, closing, closing])
  },
  WHOLE_JOB_MS,
)

test(
  'without a result of the present design no paper names a port or a figure, and each says why',
  async () => {
    const refusal = { success: false, error: 'No air in this box.' }
    await window.route('**/api/simulate', route => route.fulfill({ json: refusal }))
    await fill({ ...START, boxVolume: 110 })
    const { sheet, section, specification } = await exportedPdf()
    await expect.poll(billOfPort, PATIENT).toContain('length not simulated')
    for (const text of [section, specification, portsOn(await presentationSheet()), await billOfPort()])
      expect(portOn(text)).toBeUndefined()
    expect(sheet).toMatch(/F3 \(–3dB\)\n—/)
    expect(specification).toContain(refusal.error)
    expect(await window.textContent('#toast')).toBe(`⚠ PDF diekspor tanpa hasil simulasi: ${refusal.error}`)
    await window.unroute('**/api/simulate')
  },
  WHOLE_JOB_MS,
)

test(
  "a multi-way cabinet's papers leave the single driver out, as the banner says",
  async () => {
    await show('simulation')
    await window.check('#mwEnabled')
    await show('drawings')
    const { sheet, section, specification } = await exportedPdf()
    for (const text of [section, specification, await billOfPort()]) expect(portOn(text)).toBeUndefined()
    expect(sheet).toMatch(/BOX VOL\n—/)
    expect(specification).not.toMatch(/Volume:|Driver Fs/)
    expect(specification).toContain('Mode Multi-Way aktif.')

    // A new brace nearly closes the chamber of an only cone. Several may be parted by it, and a path is folded by it.
    const designs: [string, number][] = [
      ["DS.elements.push(createElement('h_brace'))", 0],
      ["loadGroupDriverPreset(1, 'bc_de250_est')", 1],
      ["updateDriverGroupField(0, 'mute', true)", 1],
      ['toggleGroupNetwork(0, true)', 0],
    ]
    for (const [change, closing] of designs) {
      await read(`{ ${change} }`)
      expect(closingPanelsOn(await presentationSheet()), change).toBe(closing)
      await read('redrawTechDrawing()')
      await expect.poll(async () => closingPanelsOn(await wholeBill()), PATIENT).toBe(closing)
    }
  },
  WHOLE_JOB_MS,
)

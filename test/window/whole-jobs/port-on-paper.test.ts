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
}
const CABINETS: Record<string, Cabinet> = {
  'a round port, then a higher box': {
    fields: {},
    edit: () => fill({ boxH: 720 }),
    shows: /450 × 720 × 400 mm/,
  },
  'an opening too small for its tuning, then thicker walls': {
    fields: { tuningFreq: 65 },
    edit: () => fill({ wallThick: 21 }),
    // As wide and deep as the cavity.
    shows: /H-Brace 1 408 × 358 21mm/,
  },
  'a slot, then a narrower one': {
    fields: { boxW: 600, boxD: 650, boxVolume: 200, tuningFreq: 34, slotPortW: 54.5, portDiam: 9 },
    edit: () => fill({ slotPortW: 48 }),
    shows: /480 × 90 mm/,
  },
  'two ports, each at its place, then an 18-inch driver': {
    fields: { boxVolume: 90, portDiam: 10, portCount: 2 },
    interior: `${element('port')}.nx = 0.17; DS.elements.push(createElement('port', 0.82, 0.25, 0))`,
    edit: () => fill({ basketIn: 18 }),
    // 87 % of the basket's 457.2 mm.
    shows: /Ø397\.8/,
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
  },
}

test.each(Object.entries(CABINETS))(
  'every paper names the port that tunes this box: %s',
  async (_, { fields, interior = '', edit, shows }) => {
    await read('initDefaultElements()')
    await fill({ ...START, ...fields })
    await read(`{ ${interior} }`)
    await read('refreshChamberVolumeState(), runSimulation()')
    await edit()
    const { section, specification } = await exportedPdf()
    const asked = Number(/Fb:([\d.]+)Hz/.exec(section)?.[1])
    const vented = /([\d.]+) L berport/.exec((await window.textContent('#boxNote')) ?? '')
    const litres = Number((vented ?? /Volume: ([\d.]+) L/.exec(specification))?.[1])
    const sheet = await presentationSheet()
    const papers = { section, specification, presentation: portsOn(sheet), bill: await billOfPort() }
    for (const [paper, text] of Object.entries(papers)) {
      const port = portOn(text)
      expect(port, paper).toBeDefined()
      expect(Math.abs(tuningOf(litres, port as Port) / asked - 1), paper).toBeLessThan(0.05)
    }
    expect(`${sheet} ${await wholeBill()}`).toMatch(shows)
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
  },
  WHOLE_JOB_MS,
)

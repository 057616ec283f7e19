/*
 * Draws the rear chain of ducts and chambers as editable rows and passes each edit on to the rest
 * of the design. The chain lives in the shared `networkSegments`; rows refer to a segment by its
 * position in it. Adding or removing a segment changes the array, rebuilds the rows and then calls
 * `showChange`. Typing changes the stored segment and calls `showChange` too, but leaves the rows
 * standing until a number field loses focus. The page object carries the four published functions,
 * so code elsewhere can call them without importing them.
 */
import './network.css'
import { html, type TemplateResult } from 'lit-html'
import type { ChamberSegment, DuctSegment, NetworkSegment } from '../../../contract/network-segment'
import { tr } from '../../shell/i18n/tr'
import { fieldOf } from '../../shell/input/fields'
import { storedText } from '../../shell/input/stored-text'
import { page, publish } from '../../shell/page'
import { t, toast } from '../../shell/page-helpers'
import { renderInto } from '../../shell/render-into'
import { schedSim } from '../simulation'
import { refreshNetworkPanels, refreshNetworkPanelsSoon } from './panel-cut-list'
import { FILLS, MOST_SEGMENTS, networkSegments, newSegment, setSegmentField } from './segment-chain'
import { syncNetworkDucts } from './segment-markers'

/** A number field of a segment. The bounds serve its spinner; any value that is typed is taken. */
interface NumberField {
  /**
   * Name of the segment's property, used both to read the stored value and to write it through
   * `setSegmentField`. It is a plain string, so the type checker won't notice a misspelt one.
   */
  field: string
  label: string
  unit?: string
  min?: number
  max?: number
  step?: number
  title?: string
  /** Left empty, it follows from the other fields. */
  optional?: boolean
}

const DUCT_SIZES: NumberField[] = [
  { field: 'length', label: 'Panjang', unit: 'mm', min: 10, max: 5000, step: 10 },
  { field: 'areaStart', label: 'Luas Awal', unit: 'cm²', min: 1, max: 2000, step: 1 },
  { field: 'areaEnd', label: 'Luas Akhir', unit: 'cm²', min: 1, max: 2000, step: 1 },
  {
    field: 'turnAngle',
    label: 'Belok',
    unit: '°',
    min: -180,
    max: 180,
    step: 5,
    title:
      'Sudut lipat AKUSTIK di sambungan dengan duct tepat sebelumnya; duct pertama dan duct setelah chamber tidak berbelok (buat panel miter cut-list) — tidak mempengaruhi gambar 3D',
  },
]
const DUCT_DIRECTION: NumberField[] = [
  {
    field: 'azimuthDeg',
    label: 'Azimuth',
    unit: '°',
    min: -180,
    max: 180,
    step: 5,
    title: 'Rotasi gambar 3D sekeliling sumbu vertikal — 0°=lurus masuk ke belakang box. Murni visual.',
  },
  {
    field: 'elevationDeg',
    label: 'Tilt',
    unit: '°',
    min: -90,
    max: 90,
    step: 5,
    title: 'Kemiringan gambar 3D naik(+)/turun(-) dari horizontal. Murni visual.',
  },
]
const CHAMBER_VOLUME: NumberField = {
  field: 'volume',
  label: 'Volume',
  unit: 'L',
  min: 0.05,
  max: 500,
  step: 0.1,
}
/**
 * Labels and property names are paired by position: W with `widthMm`, H with `heightMm`, D with
 * `depthMm`. Reordering one list without the other would make a field edit the wrong side.
 */
const CHAMBER_SIZES: NumberField[] = ['W', 'H', 'D'].map((label, i) => ({
  field: ['widthMm', 'heightMm', 'depthMm'][i],
  label,
  unit: 'mm',
  optional: true,
  title: 'Dimensi box nyata (mm) untuk gambar/CNC — kosongkan semua untuk kubus otomatis dari volume',
}))

/** Shows the rear chain, one row per segment. */
export function renderSegmentEditor(): void {
  const rows = networkSegments.map((segment, i) =>
    segment.type === 'duct' ? ductRow(segment, i) : chamberRow(segment, i),
  )
  // An empty array is truthy, so the length decides whether the placeholder text is shown.
  renderInto('segmentList', rows.length ? rows : html`<p class="empty">${tr('designer_no_segments')}</p>`)
  // With an empty chain `at(-1)` is undefined and the note becomes an empty string, which clears
  // what a removed last segment had left there.
  t('segNetNote', endOfPath(networkSegments.at(-1)))
}

function endOfPath(last: NetworkSegment | undefined): string {
  if (!last) return ''
  return last.type === 'duct'
    ? 'Ujung jalur = duct terbuka → memancarkan suara (seperti mulut port/tunnel).'
    : 'Ujung jalur = chamber tertutup → murni kompliansi (seperti sealed box).'
}

const ductRow = (duct: DuctSegment, i: number) =>
  row(
    i,
    html`<span class="segment-badge duct">DUCT ${i + 1}</span>`,
    html`${DUCT_SIZES.map(field => numberInput(duct, i, field))}
      <label class="field"
        >Peredam<select
          ${storedText(duct.fill)}
          @change=${(event: Event) => updateSegment(i, 'fill', fieldOf(event).value)}
        >
          ${FILLS.map(fill => html`<option ?selected=${fill === duct.fill}>${fill}</option>`)}
        </select></label
      >
      ${DUCT_DIRECTION.map(field => numberInput(duct, i, field))}`,
  )

/**
 * Position decides the closing words: in a chain of three, the chamber at index 2 is the sealed
 * end, while one at index 0 or 1 is a shunt that the path continues past. Adding a segment
 * therefore changes the row before it, too, and all rows have to be redrawn.
 */
const chamberRow = (chamber: ChamberSegment, i: number) =>
  row(
    i,
    html`<span class="segment-badge chamber">CHAMBER ${i + 1}</span>`,
    html`${[CHAMBER_VOLUME, ...CHAMBER_SIZES].map(field => numberInput(chamber, i, field))}
      <span class="segment-end note"
        >${i === networkSegments.length - 1 ? '(ujung tertutup — sealed)' : '(shunt — jalur diteruskan)'}</span
      >`,
  )

const row = (i: number, badge: TemplateResult, fields: TemplateResult) =>
  html`<div class="segment">
    ${badge}
    <div class="segment-fields">${fields}</div>
    <button
      type="button"
      class="btn-quiet btn-danger segment-remove"
      title="Hapus segmen ${i + 1}"
      @click=${() => removeSegment(i)}
    >
      ✕
    </button>
  </div>`

function numberInput(segment: NetworkSegment, i: number, input: NumberField) {
  const { field, label, unit, title = '', min = '', max = '', step = 1, optional } = input
  // The two kinds of segment have different properties, so the cast lets one function read either
  // by name. A property that isn't set gives undefined: an optional field then stays empty and
  // shows "auto", while a required one shows 0.
  const stored = (segment as unknown as Record<string, number | undefined>)[field]
  return html`<label class="field" title=${title}
    ><span>${label} <small>${unit}</small></span
    ><input
      type="number"
      min=${min}
      max=${max}
      step=${step}
      placeholder=${optional ? 'auto' : ''}
      ${storedText(optional ? stored : (stored ?? 0))}
      @input=${(event: Event) => updateSegment(i, field, fieldOf(event).value)}
      @blur=${showStoredValues}
  /></label>`
}

/** Later, because a field that is taken away blurs while the rows are being drawn. */
const showStoredValues = () => setTimeout(renderSegmentEditor)

/** Brings whatever shows the chain up to date, after it has changed. */
function showChange(updateCutList: () => void): void {
  // Both drawing functions are looked up on the page and skipped if nobody has put them there.
  page.drawInternal?.()
  schedSim()
  // The caller chooses how the cut list follows: `refreshNetworkPanelsSoon` for typing, which
  // fires on each keystroke, and `refreshNetworkPanels` for adding or removing a segment.
  updateCutList()
  syncNetworkDucts()
  page.redrawAllViews?.()
}

/** @param type "duct", or anything else for a chamber */
function addSegment(type: string): void {
  if (networkSegments.length >= MOST_SEGMENTS) {
    // The number is written out in the text, so it has to be changed together with
    // `MOST_SEGMENTS`.
    toast('Maksimal 20 segmen')
    return
  }
  // Changed in place, as in `removeSegment`: other modules import this same array, and an imported
  // binding can't be assigned a new one.
  networkSegments.push(newSegment(type))
  renderSegmentEditor()
  showChange(refreshNetworkPanels)
}

/** Takes over what is typed into a field. The rows aren't rebuilt, so the field keeps its focus. */
function updateSegment(i: number, field: string, value: string): void {
  // Badges and the closing note depend on a segment's type and position, not on its field values,
  // so they stay right without a redraw.
  const segment = networkSegments[i]
  if (!segment) return
  setSegmentField(segment, field, value)
  showChange(refreshNetworkPanelsSoon)
}

function removeSegment(i: number): void {
  networkSegments.splice(i, 1)
  // The handlers in the rows hold positions. After index 0 is removed, the segment that was at 1
  // is at 0, and a row that wasn't redrawn would edit or remove its neighbour.
  renderSegmentEditor()
  showChange(refreshNetworkPanels)
}

const published = publish({ renderSegmentEditor, addSegment, updateSegment, removeSegment })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

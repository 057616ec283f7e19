/*
 * Turns a picked DXF file into a report in the import panel and, on request, copies the outline's
 * size into the box form. The file's text goes through summarizeDXFImport, and the summary is both
 * drawn and kept in lastDXFImport, so applyDXFImportBoxSize works from the last file that could be
 * read. Hole rows are drawn in steps: scrolling near the end of the list renders the report again
 * with a higher limit.
 */
import './import-panel.css'
import { html, nothing } from 'lit-html'
import { bothLanguages } from '../../shell/i18n/both-languages'
import { publish } from '../../shell/page'
import { show, t, toast } from '../../shell/page-helpers'
import { renderInto } from '../../shell/render-into'
import { onContentReady } from '../../shell/start-up'
import { onFilePicked } from '../../shell/storage/picked-file'
import { parseDXFEntities } from './dxf-entities'
import {
  type DxfImportSummary,
  type ImportedHole,
  type ImportedPanel,
  summarizeDXFImport,
} from './import-summary'

/** A grille has tens of thousands of holes, which would take many seconds to lay out: rows come as the list is scrolled. */
const ROWS_AT_A_TIME = 500

/**
 * Keeps its value when a later file can't be read, and holds the refusal when a file was read but
 * has no usable outline.
 */
let lastDXFImport: DxfImportSummary | null = null

/** Reads a DXF file and shows what it holds. */
async function handleDXFImportFile(file?: File): Promise<void> {
  if (!file) return
  // A failed read becomes undefined rather than an exception. The check below compares with
  // undefined because the text of an empty file, '', must still go on to the summary.
  const text = await file.text().catch(() => undefined)
  if (text === undefined) return toast('Gagal membaca file DXF.')
  lastDXFImport = summarizeDXFImport(text)
  renderDXFImportPanel(lastDXFImport, file.name)
}

function renderDXFImportPanel(summary: DxfImportSummary, fileName: string): void {
  showPanel(true)
  t('dxfImportTitle', `Import DXF ${summary.valid ? '' : 'gagal '}— ${fileName}`)
  renderInto(
    'dxfImportBody',
    summary.valid
      ? report(summary, ROWS_AT_A_TIME)
      : html`<p class="dxf-error">${summary.error}</p>${loneLines(summary)}`,
  )
}

const loneLines = ({ hasLoneLines }: DxfImportSummary) =>
  hasLoneLines
    ? html`<p class="bad">${bothLanguages({
        id: 'Garis tunggal tidak dibaca. Kalau itu tepi panel, gabungkan menjadi satu polyline.',
        en: "Single lines aren't read. If they are the panel's edge, join them into one polyline.",
      })}</p>`
    : nothing

function showPanel(isShown: boolean): void {
  show('dxfImportPanel', isShown)
}

function report(panel: ImportedPanel, rows: number) {
  const { outline, holes, otherOutlineCount } = panel
  // Each drawing carries its own limit: the first shows 500 rows, its showMore draws 1000, and the
  // handler made in that drawing asks for 1500.
  const showMore = () => renderInto('dxfImportBody', report(panel, rows + ROWS_AT_A_TIME))
  const others = html`<span class="note"> (${otherOutlineCount} outline lain diabaikan — diambil yang area-nya terbesar)</span>`
  return html`<div class="bar">
      <p>Outline: <b>${outline.widthMm} × ${outline.heightMm} mm</b>${otherOutlineCount ? others : nothing}</p>
      <button class="btn-small btn-accent" data-press="applyDXFImportBoxSize">✓ Set sebagai Box W × H</button>
    </div>
    ${loneLines(panel)}
    ${holes.length ? holeList(holes, rows, showMore) : html`<p class="note">Tidak ada lubang bundar (CIRCLE) ditemukan.</p>`}`
}

/**
 * The scroll handler is bound only while rows remain undrawn. With 1200 holes that ends at the
 * limit of 1500, and slice copes with a limit past the end.
 */
const holeList = (
  holes: ImportedHole[],
  rows: number,
  showMore: () => void,
) => html`<p>${holes.length} lubang bundar ditemukan (posisi diukur dari pojok kiri-bawah outline):</p>
  <div class="dxf-holes" @scroll=${rows < holes.length ? nearTheEnd(showMore) : nothing}>
    <table>
      <tbody>
        ${holes.slice(0, rows).map(
          ({ diameterMm, xMm, yMm, nx, ny }, i) => html`<tr>
            <td>#${i + 1}</td>
            <td>⌀ ${diameterMm}mm</td>
            <td>x=${xMm}mm, y=${yMm}mm</td>
            <td class="note">(nx=${nx.toFixed(3)}, ny=${ny.toFixed(3)})</td>
          </tr>`,
        )}
      </tbody>
    </table>
  </div>
  <p class="note">Belum dibuatkan elemen driver/port otomatis — diameter per-lubang tidak punya tempat aman di elemen Port/Driver standar (field diameter-nya global, bukan per-elemen), jadi daripada salah tebak jenisnya, silakan tambahkan manual pakai "+ Port"/"+ Driver" di posisi (x,y) di atas.</p>`

/**
 * A plain function, not an arrow, because it reads the sizes of the scrolled element from `this`.
 * It acts when less than two views remain below the visible one: at 300 px high with 10,000 px of
 * rows, from a scrollTop above 9100.
 */
const nearTheEnd = (act: () => void) =>
  function (this: Element) {
    if (this.scrollHeight - this.scrollTop < 3 * this.clientHeight) act()
  }

/** Gives the box the imported outline's width and height, as if they had been typed. */
function applyDXFImportBoxSize(): void {
  const [width, height] = ['boxW', 'boxH'].map(id => document.querySelector<HTMLInputElement>(`#${id}`))
  // No file yet, a refused file or a missing field leaves the form untouched, so width and height
  // are not set one without the other.
  if (!lastDXFImport?.valid || !width || !height) return
  const { widthMm, heightMm } = lastDXFImport.outline
  width.value = String(widthMm)
  height.value = String(heightMm)
  // Setting a value from script fires no events, so they are sent by hand. Both values are in
  // place first, so no listener sees the new width beside the old height. They bubble to reach
  // listeners on an ancestor too.
  for (const type of ['input', 'change']) {
    for (const field of [width, height]) field.dispatchEvent(new Event(type, { bubbles: true }))
  }
  toast(`✓ Box diset ${widthMm}×${heightMm}mm dari DXF`)
}

onContentReady(() => {
  onFilePicked('dxfImportInput', handleDXFImportFile)
  document.getElementById('dxfImportClose')?.addEventListener('click', () => showPanel(false))
})

const published = publish({
  parseDXFEntities,
  summarizeDXFImport,
  handleDXFImportFile,
  applyDXFImportBoxSize,
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

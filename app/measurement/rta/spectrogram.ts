// The band levels over time: a column for each block of sound. What has been drawn of them is kept as a picture of one
// pixel per cell.
import { clamp, figure } from '../../../core/numbers'
import { KEPT_PICTURE } from '../../display/surface'
import { hertzText } from '../figures'
import { numberIn, showText } from '../form'
import { drawCrosshair } from '../graph/crosshair'
import { type Graph, setupCanvas } from '../graph/graph'
import { M, type Panel } from '../state'

/** What a picture was painted for; when any of it changes, the picture is painted anew from the history. */
interface Layout {
  columns: number
  bands: number
  bottomDb: number
  rangeDb: number
}

interface Picture extends Layout {
  pen: OffscreenCanvasRenderingContext2D
  /** The column that is overwritten next: the picture is a ring, and this is its oldest. */
  next: number
  /** What its newest column was painted from. */
  newest: number[]
}

const SHADES = 256
/** As many as the widest graph shows, one to a pixel. */
const MOST_COLUMNS = 2048
const pictures = new Map<Panel, Picture>()
let palette: Uint32Array | undefined

/** The pixels from quiet to loud: faint and dark blue to opaque and red. */
function makePalette(): Uint32Array {
  const pen = new OffscreenCanvas(SHADES, 1).getContext('2d')!
  for (let shade = 0; shade < SHADES; shade++) {
    const share = shade / (SHADES - 1)
    pen.fillStyle = `hsl(${240 - 240 * share} 85% ${25 + 40 * share}% / ${Math.min(1, 1.15 * share)})`
    if (share > 0.02) pen.fillRect(shade, 0, 1, 1)
  }
  return new Uint32Array(pen.getImageData(0, 0, SHADES, 1).data.buffer)
}

function addColumns(picture: Picture, added: readonly number[][]): void {
  if (added.length === 0) return
  const { pen, columns, bands, bottomDb, rangeDb } = picture
  const image = pen.createImageData(added.length, bands)
  const pixels = new Uint32Array(image.data.buffer)
  palette ??= makePalette()
  for (const [column, levels] of added.entries()) {
    for (let band = 0; band < bands; band++) {
      const share = clamp((levels[band] - bottomDb) / rangeDb, 0, 1)
      pixels[(bands - 1 - band) * added.length + column] = palette[Math.round(share * (SHADES - 1))]
    }
  }
  pen.putImageData(image, picture.next, 0)
  picture.next = (picture.next + added.length) % columns
}

function pictureOf(panel: Panel, layout: Layout, history: readonly number[][]): Picture {
  const kept = pictures.get(panel)
  const known = kept ? history.lastIndexOf(kept.newest) : -1
  const fits =
    kept && known >= 0 && Object.entries(layout).every(([key, value]) => kept[key as keyof Layout] === value)
  const picture = fits
    ? kept
    : {
        ...layout,
        pen: new OffscreenCanvas(layout.columns, layout.bands).getContext('2d', KEPT_PICTURE)!,
        next: 0,
        newest: [],
      }
  const added = fits ? history.slice(known + 1) : history
  const beforeSeam = layout.columns - picture.next
  addColumns(picture, added.slice(0, beforeSeam))
  addColumns(picture, added.slice(beforeSeam))
  picture.newest = history.at(-1)!
  pictures.set(panel, picture)
  return picture
}

/** The ring twice side by side, placed so that its newest column touches the right edge. */
function show({ pen, width, height }: Graph, { pen: { canvas }, next, columns }: Picture): void {
  const seam = width * (1 - next / columns)
  pen.imageSmoothingEnabled = false
  pen.drawImage(canvas, seam - width, 0, width, height)
  pen.drawImage(canvas, seam, 0, width, height)
}

/** `levels` are in dBFS, calibrated or not. */
export function keepColumn(panel: Panel, levels: number[]): void {
  // Columns of another resolution would fall on other frequencies.
  const earlier = M.spectroCols[panel]?.[0]?.length === levels.length ? M.spectroCols[panel] : []
  M.spectroCols[panel] = [...earlier.slice(1 - MOST_COLUMNS), levels]
}

export function drawSpectrogram(panel: Panel, centres: readonly number[]): void {
  const graph = setupCanvas(`meas-rta-spectro-${panel}`)
  if (!graph) return
  const topDb = numberIn(`meas-spectro-top-${panel}`, -20)
  const rangeDb = numberIn(`meas-spectro-range-${panel}`, 60)
  showText(`meas-spectro-legendMin-${panel}`, `${topDb - rangeDb}`)
  showText(`meas-spectro-legendMax-${panel}`, `${topDb}`)

  const columns = clamp(Math.floor(graph.width), 10, MOST_COLUMNS)
  const history = M.spectroCols[panel]?.slice(-columns) ?? []
  const levels = history.at(-1)
  if (!levels) return
  const bands = levels.length
  show(graph, pictureOf(panel, { columns, bands, bottomDb: topDb - rangeDb, rangeDb }, history))

  drawCrosshair(graph, () => {
    const y = M.hover[graph.id]?.y ?? 0
    const band = clamp(Math.floor((1 - y / graph.height) * bands), 0, bands - 1)
    return [hertzText(centres[band]), Number.isFinite(levels[band]) ? `${figure(levels[band])} dB` : '—']
  })
}

import { type Bounds, boundsOf, holds, rectangle, sizeOf } from '../../../core/geometry/outline'
import { toTenth } from '../../../core/numbers'
import { asPoints, type DxfOutline, parseDXFEntities } from './dxf-entities'

/** From the outline's lower left corner, in mm and in shares of its size. */
export interface ImportedHole {
  diameterMm: number
  nx: number
  ny: number
  xMm: number
  yMm: number
}

export interface ImportedPanel {
  valid: true
  outline: { widthMm: number; heightMm: number }
  holes: ImportedHole[]
  otherOutlineCount: number
  /** The panel's edge may be drawn with single lines, which make no outline. */
  hasLoneLines?: boolean
}

export type DxfImportSummary = ImportedPanel | { valid: false; error: string; hasLoneLines?: boolean }

const NO_OUTLINE =
  'Tidak ditemukan outline (LWPOLYLINE) di file ini — cuma panel dengan 1 outline tertutup + lubang bundar yang didukung import ini.'

/** The panel that a DXF text draws: its largest outline, and the circles that lie in it or overlap its edge. */
export function summarizeDXFImport(text: string): DxfImportSummary {
  const { outlines, circles, lines } = parseDXFEntities(text)
  const refusal: DxfImportSummary = {
    valid: false,
    error: NO_OUTLINE,
    hasLoneLines: lines.length > 1 || undefined,
  }
  const bbox = pickMainOutline(outlines)?.bbox
  if (!bbox) return refusal
  const { minX, minY, maxX, maxY } = bbox
  const { width, height } = sizeOf(bbox)
  const outline = { widthMm: toTenth(width), heightMm: toTenth(height) }
  if (!Object.values(outline).every(mm => mm > 0 && mm < Infinity)) return refusal

  const holes = circles
    .filter(({ x, y, r }) => x >= minX - r && x <= maxX + r && y >= minY - r && y <= maxY + r)
    .map(({ x, y, r }) => ({
      diameterMm: toTenth(2 * r),
      nx: (x - minX) / width,
      ny: (y - minY) / height,
      xMm: toTenth(x - minX),
      yMm: toTenth(y - minY),
    }))
  const hasLoneLines = reachBeyond(bbox, lines) || undefined
  return { valid: true, outline, holes, otherOutlineCount: outlines.length - 1, hasLoneLines }
}

/** A woofer's centre lines cross the edge too: their middles lie inside. A copy of the edge may differ by a hair. */
function reachBeyond(outline: Bounds, lines: DxfOutline['points'][]): boolean {
  const corners = rectangle(outline)
  const isBeside = ([[x1, y1], [x2, y2]]: DxfOutline['points']) =>
    !holds(corners, { x: (x1 + x2) / 2, y: (y1 + y2) / 2 })
  const { minX, minY, maxX, maxY } = boundsOf(asPoints(lines.filter(isBeside).flat()))
  const beyond = [outline.minX - minX, outline.minY - minY, maxX - outline.maxX, maxY - outline.maxY]
  return beyond.every(mm => toTenth(mm) > 0)
}

/** Of equally large ones the first. */
function pickMainOutline(outlines: DxfOutline[]): DxfOutline | undefined {
  const area = ({ bbox }: DxfOutline) => (bbox.maxX - bbox.minX) * (bbox.maxY - bbox.minY)
  return outlines.reduce((main, outline) => (area(outline) > area(main) ? outline : main), outlines[0])
}

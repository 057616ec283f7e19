import { sizeOf } from '../../../core/geometry/outline'
import { toTenth } from '../../../core/numbers'
import { type DxfOutline, parseDXFEntities } from './dxf-entities'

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
}

export type DxfImportSummary = ImportedPanel | { valid: false; error: string }

const NO_OUTLINE =
  'Tidak ditemukan outline (LWPOLYLINE) di file ini — cuma panel dengan 1 outline tertutup + lubang bundar yang didukung import ini.'

/** The panel that a DXF text draws: its largest outline, and the circles that lie in it or overlap its edge. */
export function summarizeDXFImport(text: string): DxfImportSummary {
  const { outlines, circles } = parseDXFEntities(text)
  const bbox = pickMainOutline(outlines)?.bbox
  if (!bbox) return { valid: false, error: NO_OUTLINE }
  const { minX, minY, maxX, maxY } = bbox
  const { width, height } = sizeOf(bbox)
  const outline = { widthMm: toTenth(width), heightMm: toTenth(height) }
  if (!Object.values(outline).every(mm => mm > 0 && mm < Infinity)) return { valid: false, error: NO_OUTLINE }

  const holes = circles
    .filter(({ x, y, r }) => x >= minX - r && x <= maxX + r && y >= minY - r && y <= maxY + r)
    .map(({ x, y, r }) => ({
      diameterMm: toTenth(2 * r),
      nx: (x - minX) / width,
      ny: (y - minY) / height,
      xMm: toTenth(x - minX),
      yMm: toTenth(y - minY),
    }))
  return { valid: true, outline, holes, otherOutlineCount: outlines.length - 1 }
}

/** Of equally large ones the first. */
function pickMainOutline(outlines: DxfOutline[]): DxfOutline | undefined {
  const area = ({ bbox }: DxfOutline) => (bbox.maxX - bbox.minX) * (bbox.maxY - bbox.minY)
  return outlines.reduce((main, outline) => (area(outline) > area(main) ? outline : main), outlines[0])
}

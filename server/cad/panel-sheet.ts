import { Colors, DxfWriter, LWPolylineFlags, point2d, point3d, Units } from '@tarikjabiri/dxf'
import type { Point } from '../../core/geometry/outline'

/** A flat piece of wood as it is cut, in mm. */
export interface FlatPanel {
  outline: Point[]
  holes: (Point & { radius: number })[]
  /** At least one edge is not cut square; the labels say which and how. */
  mitred: boolean
  labels: string[]
}

/** A cutting program chooses by layer what to rout, what to drill and what to leave alone. */
const LAYERS = {
  square: { name: 'CUT', color: Colors.White },
  mitred: { name: 'CUT_MITRED', color: Colors.Magenta },
  holes: { name: 'HOLES', color: Colors.Red },
  labels: { name: 'LABELS', color: Colors.Cyan },
}

/** Length of a standard board. */
const ROW_LENGTH = 2440
const GAP = 40
const TEXT_HEIGHT = 10
const LINE_HEIGHT = 16

/** Lays the panels out in rows, apart from each other, and writes the sheet as a DXF file in millimetres. */
export function panelSheet(panels: FlatPanel[]): string {
  const dxf = new DxfWriter()
  dxf.setUnits(Units.Millimeters)
  // 1: metric line types and hatches
  dxf.setVariable('$MEASUREMENT', { 70: 1 })
  for (const { name, color } of Object.values(LAYERS)) dxf.addLayer(name, color, 'Continuous')

  let x = 0
  let y = 0
  let rowHeight = 0
  for (const panel of panels) {
    const left = Math.min(...panel.outline.map(point => point.x))
    const bottom = Math.min(...panel.outline.map(point => point.y))
    const width = Math.max(widthOfText(panel.labels), ...panel.outline.map(point => point.x - left))
    const height = Math.max(...panel.outline.map(point => point.y - bottom))
    if (x > 0 && x + width > ROW_LENGTH) {
      x = 0
      y += rowHeight + GAP
      rowHeight = 0
    }
    const text = panel.labels.length * LINE_HEIGHT
    draw(dxf, panel, { x: x - left, y: y + text - bottom })
    panel.labels.forEach((label, i) => {
      const at = point3d(x, y + text - (i + 1) * LINE_HEIGHT)
      dxf.addText(at, TEXT_HEIGHT, plainText(label), { layerName: LAYERS.labels.name })
    })
    x += width + GAP
    rowHeight = Math.max(rowHeight, height + text)
  }
  return dxf.stringify()
}

function draw(dxf: DxfWriter, { outline, holes, mitred }: FlatPanel, shift: Point): void {
  // A thousandth of a millimetre is finer than any machine; more digits only show the rounding of the arithmetic.
  const place = (value: number) => Math.round(value * 1000) / 1000
  dxf.addLWPolyline(
    outline.map(({ x, y }) => ({ point: point2d(place(x + shift.x), place(y + shift.y)) })),
    { flags: LWPolylineFlags.Closed, layerName: (mitred ? LAYERS.mitred : LAYERS.square).name },
  )
  for (const { x, y, radius } of holes) {
    const centre = point3d(place(x + shift.x), place(y + shift.y))
    dxf.addCircle(centre, place(radius), { layerName: LAYERS.holes.name })
  }
}

const widthOfText = (lines: string[]) => Math.max(0, ...lines.map(line => line.length)) * TEXT_HEIGHT

/**
 * A line break would end the text and begin an entity of its own. Other signs than ASCII are written by their number,
 * because programs disagree on the file's encoding; that number has four digits, so emoji can't be written.
 */
function plainText(text: string): string {
  return text
    .replace(/[\p{Cc}\u{10000}-\u{10FFFF}]+/gu, ' ')
    .replace(/[^ -~]/g, sign => `\\U+${sign.charCodeAt(0).toString(16).toUpperCase().padStart(4, '0')}`)
    .replace(/ +/g, ' ')
}

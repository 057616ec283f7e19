import { Colors, type DxfWriter, point3d } from '@tarikjabiri/dxf'
import { SHEET } from '../../contract/shell-materials'
import { boundsOf, type Point, sizeOf } from '../../core/geometry/outline'
import { rounded } from '../../core/numbers'
import { addOutline, drawingWith, place } from './dxf'

/** A recess that is routed into a panel, in mm. */
export interface Pocket {
  outline: Point[]
  depth: number
}

/** A flat piece of wood as it is cut, in mm. */
export interface FlatPanel {
  outline: Point[]
  holes: (Point & { radius: number })[]
  pockets?: Pocket[]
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
/** One layer for each depth: "POCKET_6MM". */
const pocketLayer = ({ depth }: Pocket) => ({ name: `POCKET_${rounded(depth, 1)}MM`, color: Colors.Green })

const GAP = 40
const TEXT_HEIGHT = 10
const LINE_HEIGHT = 16

/** Lays the panels out in rows, apart from each other, and writes the sheet as a DXF file in millimetres. */
export function panelSheet(panels: FlatPanel[]): string {
  const pocketLayers = panels.flatMap(({ pockets = [] }) => pockets.map(pocketLayer))
  const dxf = drawingWith([
    ...Object.values(LAYERS),
    ...new Map(pocketLayers.map(layer => [layer.name, layer])).values(),
  ])

  let x = 0
  let y = 0
  let rowHeight = 0
  for (const panel of panels) {
    const bounds = boundsOf([panel, ...(panel.pockets ?? [])].flatMap(({ outline }) => outline))
    const size = sizeOf(bounds)
    const width = Math.max(widthOfText(panel.labels), size.width)
    if (x > 0 && x + width > SHEET.length) {
      x = 0
      y += rowHeight + GAP
      rowHeight = 0
    }
    const text = panel.labels.length * LINE_HEIGHT
    draw(dxf, panel, { x: x - bounds.minX, y: y + text - bounds.minY })
    panel.labels.forEach((label, i) => {
      const at = point3d(x, y + text - (i + 1) * LINE_HEIGHT)
      dxf.addText(at, TEXT_HEIGHT, plainText(label), { layerName: LAYERS.labels.name })
    })
    x += width + GAP
    rowHeight = Math.max(rowHeight, size.height + text)
  }
  return dxf.stringify()
}

function draw(dxf: DxfWriter, { outline, holes, pockets = [], mitred }: FlatPanel, shift: Point): void {
  const shifted = ({ x, y }: Point) => ({ x: x + shift.x, y: y + shift.y })
  addOutline(dxf, outline.map(shifted), mitred ? LAYERS.mitred : LAYERS.square)
  for (const pocket of pockets) addOutline(dxf, pocket.outline.map(shifted), pocketLayer(pocket))
  for (const hole of holes) {
    const { x, y } = shifted(hole)
    dxf.addCircle(point3d(place(x), place(y)), place(hole.radius), { layerName: LAYERS.holes.name })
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

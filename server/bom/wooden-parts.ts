import type { BomPanel, CheckedBomRequest, InnerPanel } from '../../contract/bom'
import { areaOf, boundsOf, type Point, sizeOf } from '../../core/geometry/outline'
import { type Board, innerPlane } from '../../core/geometry/shell/boards'
import { shapeOf } from '../../core/geometry/shell/panels'
import { wallOutlines } from '../../core/geometry/shell/views'
import { type Shell, section } from '../../core/geometry/shell/walls'
import { rounded } from '../../core/numbers'
import { bevelNotes, shapeNotes } from '../cad/shell/board-notes'
import { type Blank, piecesOf } from './sheet-layout'

/** A row of panels, with what it takes from the sheets. */
interface WoodenPart {
  row: BomPanel
  blank: Blank
  /** Of all its pieces, mm² */
  area: number
}

/** A panel of the shell, with its sizes in the cut list's order. */
export function shellPart(shell: Shell, board: Board): WoodenPart {
  const { wall, outline } = board
  const enclosing = (corners: Point[]) => {
    const { width, height } = sizeOf(boundsOf(corners))
    return wall.type === 'side' || wall.type === 'cheek' ? { w: height, h: width } : { w: width, h: height }
  }
  // An inner face that stands out needs wood too.
  const innerFace = section(shell, innerPlane(board, shell.T), board.edges)
  const blank = { ...enclosing([...outline, ...innerFace]), qty: 1 }
  const notes = [...shapeNotes(shapeOf(board)), ...bevelNotes(board, shell.T)]
  const { w, h } = enclosing(outline)
  return { row: rowOf(wall.name, w, h, shell.T, blank, notes), blank, area: areaOf(outline) }
}

export const innerParts = (shell: Shell, request: CheckedBomRequest): WoodenPart[] =>
  (request.innerPanels ?? countedPanels(shell, request)).map(({ name, qty, w, h, t, desc, area }) => {
    const blank = { w, h, qty }
    return { row: rowOf(name, w, h, t, blank, desc ? [desc] : []), blank, area: qty * area }
  })

/** A request that has only their number gets them as large as the cavity lets them be. */
function countedPanels(shell: Shell, { braceCount = 0, dividerPresent }: CheckedBomRequest): InnerPanel[] {
  const panel = (name: string, qty: number, outline: Point[], desc: string) => {
    const { width: w, height: h } = sizeOf(boundsOf(outline))
    return { name, qty, w, h, t: shell.T, desc, area: areaOf(outline) }
  }
  const upright = wallOutlines(shell, 'side').inner.map(({ x, y }) => ({ x: y, y: x }))
  return [
    panel('H-Brace', braceCount, wallOutlines(shell, 'plan').inner, "at the cavity's full width and depth"),
    panel('Internal Divider', dividerPresent ? 1 : 0, upright, "at the cavity's full height and depth"),
  ].filter(({ qty }) => qty > 0)
}

function rowOf(name: string, w: number, h: number, t: number, blank: Blank, notes: string[]): BomPanel {
  const pieces = piecesOf(blank).qty / blank.qty
  const joined = pieces > 1 ? [`larger than a sheet: joined from ${pieces} pieces`] : []
  return {
    name,
    qty: blank.qty,
    w: rounded(w, 6),
    h: rounded(h, 6),
    t,
    desc: [...notes, ...joined].join('; '),
  }
}

import type { BomPanel, CheckedBomRequest } from '../../contract/bom'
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

/** The request has only their number, so they are listed as large as the cavity lets them be. */
export function innerParts(
  shell: Shell,
  { braceCount = 0, dividerPresent, dividerAcross, shelvesAlong, shelvesAcross }: CheckedBomRequest,
): WoodenPart[] {
  const part = (name: string, qty: number, outline: Point[], note: string): WoodenPart[] => {
    const { width: w, height: h } = sizeOf(boundsOf(outline))
    const blank = { w, h, qty }
    return qty ? [{ row: rowOf(name, w, h, shell.T, blank, [note]), blank, area: qty * areaOf(outline) }] : []
  }
  const upright = (name: string, qty: number, isAcross: boolean) => {
    const outline = wallOutlines(shell, isAcross ? 'front' : 'side').inner.map(({ x, y }) => ({ x: y, y: x }))
    return part(name, qty, outline, `at the cavity's full height and ${isAcross ? 'front width' : 'depth'}`)
  }
  return [
    ...part('H-Brace', braceCount, wallOutlines(shell, 'plan').inner, "at the cavity's full width and depth"),
    ...upright('Internal Divider', dividerPresent ? 1 : 0, dividerAcross),
    ...upright('V-Shelf', shelvesAlong, false),
    ...upright('V-Shelf', shelvesAcross, true),
  ]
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

import type { PanelShape } from '../../../contract/shell-panel'
import { type Bevel, type Board, bevelsOf } from '../../../core/geometry/shell/boards'
import { rounded } from '../../../core/numbers'

export const tenths = (mm: number) => rounded(mm, 1)

/** "top and bottom edges" */
export function edgeList(names: string[]): string {
  const sorted = names.toSorted()
  return sorted.length > 1
    ? `${sorted.slice(0, -1).join(', ')} and ${sorted.at(-1)} edges`
    : `${sorted[0]} edge`
}

/** The edges of a panel that is no rectangle, for whoever has only its enclosing size. */
export function shapeNotes({ shape, dimensions_mm }: PanelShape): string[] {
  if (shape === 'rectangle') return []
  const [front, back, depth, nose] = Object.values(dimensions_mm).map(tenths)
  const edges = `front edge ${front}, back edge ${back}, ${depth} mm apart`
  return [
    shape === 'trapezoid' ? `trapezoid: ${edges}` : `${edges}, full width from ${nose} mm behind the tip`,
  ]
}

/** One sentence for each kind of bevel on a board. */
export function bevelNotes(board: Board, T: number): string[] {
  const alike = new Map<string, Bevel[]>()
  for (const bevel of bevelsOf(board, T)) {
    const kind = `${bevel.degrees.toFixed(1)} ${bevel.innerLonger > 0}`
    alike.set(kind, [...(alike.get(kind) ?? []), bevel])
  }
  const notes = [...alike.values()].map(bevels => {
    const [{ degrees, innerLonger }] = bevels
    const mm = (edges: number) => `${Math.abs(edges * innerLonger).toFixed(1)} mm`
    const each = bevels.length > 1 ? ` (${mm(1)} at each)` : ' there'
    const innerFace = `inner face ${mm(bevels.length)} ${innerLonger > 0 ? 'longer' : 'shorter'}${each}`
    return `${edgeList(bevels.map(({ edge }) => edge))} bevelled ${degrees.toFixed(1)}°, ${innerFace}`
  })
  // The two boards of a pair run round in opposite senses, and should read alike.
  return notes.sort()
}

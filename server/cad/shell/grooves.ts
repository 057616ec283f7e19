import {
  type Board,
  boardOf,
  edgeName,
  endsOf,
  innerPlane,
  type Sinking,
} from '../../../core/geometry/shell/boards'
import { type Shell, section, type Wall } from '../../../core/geometry/shell/walls'
import { inset, moved } from '../../../core/geometry/space'
import type { FlatPanel } from '../panel-sheet'
import { edgeList, tenths } from './board-notes'

/** What a joint makes of a board. */
export type Jointed = Pick<FlatPanel, 'outline' | 'pockets' | 'labels'>

/** Each covered edge grows by `addition` mm and enters a groove along the edge of the board that covers it. */
export function withGrooves(shell: Shell, wall: Wall, addition: number): Jointed {
  // The edge grows straight up or across, so it enters a sloping wall less deeply.
  const sinking: Sinking = ({ normal }) => addition * Math.hypot(normal.x, normal.y)
  const board = boardOf(shell, wall, sinking)
  const longer = board.edges.filter(({ neighbour }) => neighbour.rank < wall.rank)
  const pockets = shell.walls
    .filter(guest => guest.rank > wall.rank)
    .map(guest => ({ outline: grooveFor(shell, guest, board, sinking), depth: sinking(wall) }))
    // A cheek covers the back only where the nose reaches that far.
    .filter(({ outline }) => outline.length > 2)

  const labels = []
  if (longer.length)
    labels.push(`+${tenths(addition)} mm at ${edgeList(longer.map(end => edgeName(wall, end)))}`)
  if (pockets.length) labels.push(`grooves ${tenths(sinking(wall))} mm deep in the inner face`)
  return { outline: board.outline, pockets, labels }
}

/** Where the guest passes through the host's inner face. It runs on into a third wall only as far as the host does. */
function grooveFor(shell: Shell, guest: Wall, host: Board, sinking: Sinking) {
  const ends = endsOf(shell, guest, cover => (cover.rank < host.wall.rank ? sinking(cover) : 0))
  const { normal, limit } = inset(guest, shell.T)
  const beyondInnerFace = { normal: moved(normal, normal, -2), limit: -limit }
  const sides = ends.filter(({ neighbour }) => neighbour !== host.wall)
  return section(shell, innerPlane(host, shell.T), [guest, beyondInnerFace, ...sides])
}

import type { Joint } from '../../../contract/shell-request'
import { type Board, boardOf, isLid } from '../../../core/geometry/shell/boards'
import { shapeOf, sizeText } from '../../../core/geometry/shell/panels'
import type { Shell } from '../../../core/geometry/shell/walls'
import type { FlatPanel } from '../panel-sheet'
import { bevelNotes, tenths } from './board-notes'
import { withFingers } from './fingers'
import { type Jointed, withGrooves } from './grooves'

const DOVETAIL_DEG = 12

/** Every panel of the shell as it is cut for this joint, labelled with the cut list's size and what the joint adds. */
export function jointedPanels(shell: Shell, joint: Joint): FlatPanel[] {
  const { T } = shell
  const boards = shell.walls.map(wall => boardOf(shell, wall))
  const cuts: Record<Joint, (board: Board) => Jointed> = {
    butt: ({ outline }) => ({ outline, labels: [] }),
    dado: ({ wall }) => withGrooves(shell, wall, T / 3),
    rabbet: ({ wall }) => withGrooves(shell, wall, T / 2),
    finger: board => withFingers(boards, board, T, 0),
    dovetail: board => withFingers(boards, board, T, DOVETAIL_DEG),
  }
  return boards.map(board => {
    const { outline, pockets, labels } = cuts[joint](board)
    const bevels = bevelNotes(board, T)
    const title = `${board.wall.name}  ${sizeText(shapeOf(board), tenths)} mm, ${T} mm thick`
    return {
      outline,
      pockets,
      holes: [],
      mitred: bevels.length > 0 || (joint === 'dovetail' && isLid(board.wall) && labels.length > 0),
      labels: [
        title,
        ...labels.map(label => `${joint}: ${label}`),
        ...bevels,
        ...(bevels.length ? bearing(board) : []),
        ...(isBaffle(board) ? OPENINGS : []),
      ].map(inPlainSigns),
    }
  })
}

const isBaffle = ({ wall }: Board) => wall.type === 'front' || wall.type === 'cheek'

/** The shell is cut without knowing what stands in it. */
const OPENINGS = [
  'no openings for driver and port here:',
  'the Engineering Drawing has their sizes and places',
]

/** Sockets and grooves lie differently at the two ends of a bevelled board, and a rectangle doesn't show its front. */
function bearing({ wall }: Board): string[] {
  if (wall.type === 'front' || wall.type === 'back') return []
  const place = isLid(wall) ? 'bottom' : wall.normal.x < 0 ? 'right' : 'left'
  return [`drawn with its front at the ${place}`]
}

/** Not every program shows a sign that is written by its number. */
const inPlainSigns = (label: string) => label.replaceAll('×', 'x').replaceAll('°', ' deg')

import { toRadians } from '../../../core/geometry/angles'
import { planLine } from '../../../core/geometry/interior/plan-line'
import type { Point } from '../../../core/geometry/outline'
import { type Board, edgeName, isLid } from '../../../core/geometry/shell/boards'
import type { Wall } from '../../../core/geometry/shell/walls'
import { dot, inSpace, type Vector } from '../../../core/geometry/space'
import { edgeList, tenths } from './board-notes'
import type { Jointed } from './grooves'

/** Narrower fingers, mm, break off. */
const NARROWEST = 10

/** The fingers of the corner in which a side meets top or bottom. */
interface Comb {
  /** Along the corner, 1 long. */
  along: Vector
  /** Where each of the side's fingers begins and ends at its root, mm along the corner. */
  fingers: [number, number][]
}

/**
 * The sides' fingers pass through sockets in top and bottom. With a flare they are dovetails, wider at the tip. A
 * socket is drawn as wide as its finger's root, because wood can be taken off but not put on.
 */
export function withFingers(boards: Board[], board: Board, T: number, flareDeg: number): Jointed {
  const flare = T * Math.tan(toRadians(flareDeg))
  const hasSockets = isLid(board.wall)
  const combs = board.edges.map(({ neighbour }) => {
    const [side, lid] = hasSockets ? [neighbour, board.wall] : [board.wall, neighbour]
    const sideBoard = boards.find(({ wall }) => wall === side)
    return sideBoard && side.type === 'side' && isLid(lid) ? combOf(sideBoard, lid, T) : undefined
  })
  const outline = board.outline.flatMap((corner, i) => {
    const comb = combs[i]
    return comb ? [corner, ...teeth(board, i, comb, hasSockets ? -T : T, hasSockets ? 0 : flare)] : [corner]
  })

  const toothed = board.edges.filter((_, i) => combs[i]?.fingers.length)
  if (!toothed.length) return { outline, labels: [] }
  const edges = edgeList(toothed.map(end => edgeName(board.wall, end)))
  const angle = `${flareDeg.toFixed(1)}°`
  const labels = hasSockets
    ? [`sockets ${tenths(T)} mm deep at ${edges}`]
    : [`+${tenths(T)} mm at ${edges}, ${flare ? `tails of ${angle}` : 'fingers'}`]
  if (hasSockets && flare) {
    labels.push(`socket walls bevelled ${angle}: ${flare.toFixed(1)} mm wider at each wall on the outer face`)
  }
  return { outline, labels }
}

/** Equal parts about two walls wide, an odd number of them: the lid keeps both ends, where bevels and mitres are. */
function combOf(side: Board, lid: Wall, T: number): Comb {
  const i = side.edges.findIndex(({ neighbour }) => neighbour === lid)
  const [start, end] = endsOfEdge(side, i)
  const length = Math.hypot(end.x - start.x, end.y - start.y, end.z - start.z)
  const along = {
    x: (end.x - start.x) / length,
    y: (end.y - start.y) / length,
    z: (end.z - start.z) / length,
  }
  const count = Math.round((length / Math.max(2 * T, NARROWEST) - 1) / 2)
  const at = (part: number) => dot(start, along) + (length * part) / (2 * count + 1)
  return { along, fingers: Array.from({ length: count }, (_, n) => [at(2 * n + 1), at(2 * n + 2)]) }
}

const cornersOfEdge = ({ outline }: Board, i: number) => [outline[i], outline[(i + 1) % outline.length]]
const endsOfEdge = (board: Board, i: number) => cornersOfEdge(board, i).map(at => inSpace(board.plane, at))

/** The corners that a comb adds to edge `i`: teeth that stand `height` mm out of it and widen by `flare` each way. */
function teeth(board: Board, i: number, { along, fingers }: Comb, height: number, flare: number): Point[] {
  const [start, end] = cornersOfEdge(board, i)
  const [from, to] = endsOfEdge(board, i).map(corner => dot(corner, along))
  const line = planLine(start, end)
  return fingers
    .map(finger => finger.map(mm => (mm - from) * Math.sign(to - from)).sort((a, b) => a - b))
    .sort(([a], [b]) => a - b)
    .flatMap(([a, b]) => [line.at(a), line.at(a - flare, -height), line.at(b + flare, -height), line.at(b)])
}

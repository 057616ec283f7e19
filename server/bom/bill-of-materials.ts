/*
 * Turns a checked request into a bill with its panels, accessories, sheets and sums. The shell's
 * boards and the inner panels become one list of parts, which supplies the rows to show, the
 * blanks to lay out on sheets and the areas to add up. Accessories have to wait for the parts,
 * because glue and screws depend on the joint length.
 */
import type { BomResult, CheckedBomRequest } from '../../contract/bom'
import { sheetPrice } from '../../contract/shell-materials'
import { type Board, boardOf } from '../../core/geometry/shell/boards'
import { rounded, sum } from '../../core/numbers'
import { requestedShell } from '../cad/shell/requested-shell'
import { accessoriesFor } from './accessories'
import { sheetsFor } from './sheet-layout'
import { innerParts, shellPart } from './wooden-parts'

/** What tells of each kind of part. */
const COUNTED = [
  [['braceCount', 'innerPanels'], 'braces'],
  [['dividerPresent', 'innerPanels'], 'dividers'],
  [['terminalCount'], 'terminal cups'],
  [['dampingCount'], 'damping'],
] as const

export function billOfMaterials(request: CheckedBomRequest): BomResult {
  const shell = requestedShell({ ...request, T: request.wallT })
  const boards = shell.walls.map(wall => boardOf(shell, wall))
  const inner = innerParts(shell, request)
  const parts = [...boards.map(board => shellPart(shell, board)), ...inner]

  // Two boards of the shell share each joint; an inner panel is glued all round.
  const jointLength =
    sum(boards.map(perimeter)) / 2 + sum(inner.map(({ row }) => row.qty * 2 * (row.w + row.h)))
  const accessories = accessoriesFor(request, jointLength)
  const sheets = sheetsFor(parts.map(({ blank }) => blank))
  const woodTotal = sheets * sheetPrice(request.material)
  const accTotal = sum(accessories.map(({ price }) => price))
  // For `notCounted`, one known field is enough to count a kind: a `braceCount` of 0 is an answer,
  // so braces aren't named there.
  return {
    panels: parts.map(({ row }) => row),
    accessories,
    sheets,
    woodTotal,
    accTotal,
    total: woodTotal + accTotal,
    totalArea: rounded(sum(parts.map(({ area }) => area)) / 1e6, 2),
    notCounted: COUNTED.filter(([fields]) => fields.every(field => request[field] === undefined)).map(
      ([, parts]) => parts,
    ),
  }
}

/**
 * For the first corner `at(-1)` is the last one, so the closing edge is included.
 */
const perimeter = ({ outline }: Board) =>
  sum(outline.map(({ x, y }, i) => Math.hypot(x - outline.at(i - 1)!.x, y - outline.at(i - 1)!.y)))

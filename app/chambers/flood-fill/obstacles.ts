import type { DesignElement } from '../../../contract/design-element'
import { ordered, placeOf, spanOf } from '../../../core/geometry/interior/element-place'
import { thicknessOf } from '../../../core/geometry/interior/panel-record'
import { endsInPlan, reachingWall, reachingWalls } from '../../../core/geometry/interior/shelf-in-plan'
import { clamp } from '../../../core/numbers'
import { columnAt, type Grid, xOfColumn, zOfRow } from './grid'

/** The cells that a panel fills: the same ones in each of its layers. Holes are left out; every panel is solid. */
export interface Obstacle {
  /** Both included, and within the grid unless the panel lies outside it. */
  layers: Indices
  /** row × nX + column */
  footprint: number[]
}

type Indices = [first: number, last: number]

/** The cells from the one that holds `low` to the one after that which holds `high`; both are given in cells. */
const covering = (low: number, high: number, count: number): Indices => [
  Math.max(0, Math.floor(low)),
  Math.min(count - 1, Math.ceil(high)),
]

/** A strip with round ends about the divider's line. */
export function dividerObstacle(divider: DesignElement, grid: Grid): Obstacle {
  const { bd, nX, nY, nZ, cellWidth, cellDepth } = grid
  const [a, b] = reachingWalls(endsInPlan(divider, bd), bd.iW, grid.overhang)
  // Thinner than a cell, it would slip between their middles.
  const half = Math.max(thicknessOf(divider), cellWidth, cellDepth) / 2 + 1e-9
  const [left, right] = ordered(a.x, b.x)
  const [front, back] = ordered(a.y, b.y)
  const columns = covering(columnAt(grid, left - half), columnAt(grid, right + half), nX)
  const rows = covering((front - half) / cellDepth, (back + half) / cellDepth, nZ)

  const [dx, dz] = [b.x - a.x, b.y - a.y]
  const lengthSquared = dx * dx + dz * dz || 1
  const footprint: number[] = []
  for (let row = rows[0]; row <= rows[1]; row++) {
    const z = zOfRow(grid, row) - a.y
    for (let column = columns[0]; column <= columns[1]; column++) {
      const x = xOfColumn(grid, column) - a.x
      const along = clamp((x * dx + z * dz) / lengthSquared, 0, 1)
      if ((x - along * dx) ** 2 + (z - along * dz) ** 2 <= half * half) footprint.push(row * nX + column)
    }
  }
  const [low, high] = spanOf(divider, 'y')
  return { layers: covering(low * nY, high * nY - 1, nY), footprint }
}

/** The box of a brace's spans, also where it was drawn freely. */
export function braceObstacle(brace: DesignElement, grid: Grid): Obstacle {
  const { bd, nX, nY, nZ } = grid
  const [left, right] = spanOf(brace, 'x').map(nx =>
    columnAt(grid, reachingWall(nx * bd.iW, bd.iW, grid.overhang)),
  )
  const [front, back] = spanOf(brace, 'z').map(nz => (nz * bd.iD) / grid.cellDepth)
  const [columns, rows] = [covering(left, right, nX), covering(front, back, nZ)]
  const footprint: number[] = []
  for (let row = rows[0]; row <= rows[1]; row++)
    for (let column = columns[0]; column <= columns[1]; column++) footprint.push(row * nX + column)

  const { ny } = placeOf(brace)
  const half = thicknessOf(brace) / 2 / grid.meanHeight
  return { layers: covering((ny - half) * nY, (ny + half) * nY, nY), footprint }
}

import type { BoxDims } from '../../../contract/box-dims'
import { wallHeightAtDepthMm, wallOverhangMm } from '../../../core/geometry/box-dims'
import { clamp } from '../../../core/numbers'

/** Cells over the cavity's widest section. A layer is a share of the height, so it stretches with a wedge. */
export interface Grid {
  bd: BoxDims
  /** The cell size aimed at, mm. */
  gridMm: number
  /** Columns across, layers up, rows in depth. */
  nX: number
  nY: number
  nZ: number
  /** mm */
  cellWidth: number
  cellDepth: number
  meanHeight: number
  /** How far the first column begins left of the front's left wall, mm. */
  overhang: number
}

export const GRID_MM = 4
export const MAX_VOXELS = 2_000_000
/** Cells that have reached this size, mm, grow no further. */
const COARSEST = 64

export const cellCount = ({ nX, nY, nZ }: Grid) => nX * nY * nZ

/** The grid of this cell size, or a coarser one that keeps within the budget if any does. */
export function gridOver(bd: BoxDims, cellMm: number): Grid {
  const overhang = wallOverhangMm(bd)
  const [width, depth] = [Math.max(0, bd.iW + 2 * overhang), Math.max(0, bd.iD)]
  const meanHeight = Math.max(1, (wallHeightAtDepthMm(bd, 0) + wallHeightAtDepthMm(bd, 1)) / 2)
  for (let gridMm = cellMm; ; gridMm *= 1.5) {
    const cells = (mm: number, least: number) => Math.max(least, Math.round(mm / gridMm))
    const [nX, nY, nZ] = [cells(width, 1), cells(meanHeight, 6), cells(depth, 1)]
    const grid = {
      bd,
      gridMm,
      nX,
      nY,
      nZ,
      cellWidth: width / nX,
      cellDepth: depth / nZ,
      meanHeight,
      overhang,
    }
    if (cellCount(grid) <= MAX_VOXELS || gridMm >= COARSEST) return grid
  }
}

/** The middle of a column, mm from the front's left wall. */
export const xOfColumn = (grid: Grid, column: number) => (column + 0.5) * grid.cellWidth - grid.overhang

/** The middle of a row, mm from the baffle. */
export const zOfRow = (grid: Grid, row: number) => (row + 0.5) * grid.cellDepth

/** Not yet a whole number, and not held within the grid. */
export const columnAt = (grid: Grid, x: number) => (x + grid.overhang) / grid.cellWidth

/** The index, among `count`, of the cell that holds a position given in cells, or of the nearest one. */
export const cellAt = (position: number, count: number) => clamp(Math.floor(position), 0, count - 1)

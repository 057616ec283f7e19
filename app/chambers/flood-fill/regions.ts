import { wallHalfWidthAtDepthMm, wallHeightAtDepthMm } from '../../../core/geometry/box-dims'
import { type Grid, xOfColumn, zOfRow } from './grid'
import type { Obstacle } from './obstacles'

/** Connected air: its volume in mm³, and the columns and rows that it reaches, both ends included. */
export interface Region {
  volume: number
  firstColumn: number
  lastColumn: number
  firstRow: number
  lastRow: number
}

export interface FilledGrid {
  /** A region's index is its id: the order in which a scan by row, then layer, then column meets them. */
  regions: Region[]
  /** −1 in a panel or outside the shell. */
  regionAt(column: number, layer: number, row: number): number
}

const SOLID = -1
const UNFILLED = -2

/**
 * The layers at which a panel begins or ends. From one to the next all layers are alike, and air passes straight
 * through them, so they are filled as one slab: some tens of thousands of cells in place of two million.
 */
function slabStartsOf(obstacles: Obstacle[], nY: number): number[] {
  const changes = obstacles.flatMap(({ layers: [first, last] }) => [first, last + 1])
  return [...new Set([0, ...changes])].filter(layer => layer >= 0 && layer < nY).sort((a, b) => a - b)
}

/** One layer of the empty shell. */
function emptyLayer(grid: Grid): Int32Array {
  const { bd, nX, nZ } = grid
  const layer = new Int32Array(nX * nZ).fill(SOLID)
  if (!(grid.cellWidth > 0 && grid.cellDepth > 0)) return layer
  for (let row = 0; row < nZ; row++) {
    const half = wallHalfWidthAtDepthMm(bd, zOfRow(grid, row) / bd.iD)
    for (let column = 0; column < nX; column++)
      if (Math.abs(xOfColumn(grid, column) - bd.iW / 2) <= half) layer[row * nX + column] = UNFILLED
  }
  return layer
}

/** Slab after slab, each row after row. */
function cellsOf(grid: Grid, obstacles: Obstacle[], slabStarts: number[]): Int32Array {
  const empty = emptyLayer(grid)
  const cells = new Int32Array(empty.length * slabStarts.length)
  for (const [slab, layer] of slabStarts.entries()) {
    const first = slab * empty.length
    cells.set(empty, first)
    for (const { layers, footprint } of obstacles)
      if (layer >= layers[0] && layer <= layers[1]) for (const cell of footprint) cells[first + cell] = SOLID
  }
  return cells
}

/** Joins the open cells by their faces. With every layer in `slabStarts` this is the plain fill, cell by cell. */
export function fillRegions(
  grid: Grid,
  obstacles: Obstacle[],
  slabStarts = slabStartsOf(obstacles, grid.nY),
): FilledGrid {
  const { bd, nX, nY, nZ } = grid
  const perSlab = nX * nZ
  const cells = cellsOf(grid, obstacles, slabStarts)
  const layersIn = slabStarts.map((start, slab) => (slabStarts[slab + 1] ?? nY) - start)
  const cellVolumes = Float64Array.from(
    { length: nZ },
    (_, row) => (grid.cellWidth * grid.cellDepth * wallHeightAtDepthMm(bd, (row + 0.5) / nZ)) / nY,
  )

  /** Takes a whole run of a row at a time, and keeps one cell of each run beside, above or below it for later. */
  function flood(seed: number, id: number): Region {
    const region = { volume: 0, firstColumn: nX, lastColumn: 0, firstRow: nZ, lastRow: 0 }
    const pending = [seed]
    const keepRunsOf = (from: number, to: number) => {
      for (let cell = from; cell <= to; cell++)
        if (cells[cell] === UNFILLED && (cell === from || cells[cell - 1] !== UNFILLED)) pending.push(cell)
    }
    for (let cell = pending.pop(); cell !== undefined; cell = pending.pop()) {
      if (cells[cell] !== UNFILLED) continue
      const rowStart = cell - (cell % nX)
      let from = cell
      let to = cell
      while (from > rowStart && cells[from - 1] === UNFILLED) from--
      while (to < rowStart + nX - 1 && cells[to + 1] === UNFILLED) to++
      cells.fill(id, from, to + 1)

      const slab = Math.floor(cell / perSlab)
      const row = (rowStart % perSlab) / nX
      region.volume += (to - from + 1) * layersIn[slab] * cellVolumes[row]
      region.firstColumn = Math.min(region.firstColumn, from - rowStart)
      region.lastColumn = Math.max(region.lastColumn, to - rowStart)
      region.firstRow = Math.min(region.firstRow, row)
      region.lastRow = Math.max(region.lastRow, row)

      if (row > 0) keepRunsOf(from - nX, to - nX)
      if (row < nZ - 1) keepRunsOf(from + nX, to + nX)
      if (slab > 0) keepRunsOf(from - perSlab, to - perSlab)
      if (slab < slabStarts.length - 1) keepRunsOf(from + perSlab, to + perSlab)
    }
    return region
  }

  const regions: Region[] = []
  for (let rowStart = 0; rowStart < perSlab; rowStart += nX)
    for (let first = rowStart; first < cells.length; first += perSlab)
      for (let cell = first; cell < first + nX; cell++)
        if (cells[cell] === UNFILLED) regions.push(flood(cell, regions.length))

  const slabOf = layersIn.flatMap((count, slab) => new Array<number>(count).fill(slab))
  return { regions, regionAt: (column, layer, row) => cells[slabOf[layer] * perSlab + row * nX + column] }
}

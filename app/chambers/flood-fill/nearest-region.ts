import type { Place } from '../../../core/geometry/interior/element-place'
import { cellAt, columnAt, type Grid } from './grid'
import type { FilledGrid } from './regions'

/** A place inside a panel joins the chamber beside it, but none that is further away than this, mm. */
const SNAP_RADIUS = 30

/** The region at a place, or the first in growing cubic shells around it; −1 when none is within reach. */
export function nearestOpenRegion(
  grid: Grid,
  { regions, regionAt }: FilledGrid,
  { nx, ny, nz }: Place,
): number {
  if (!regions.length) return -1
  const { bd, nX, nY, nZ, cellWidth, cellDepth } = grid
  const column = cellAt(columnAt(grid, nx * bd.iW), nX)
  const layer = cellAt(ny * nY, nY)
  const row = cellAt((nz * bd.iD) / cellDepth, nZ)
  const reach = Math.min(Math.ceil(SNAP_RADIUS / Math.min(cellWidth, cellDepth)), Math.max(nX, nY, nZ))
  for (let r = 0; r <= reach; r++)
    for (let z = Math.max(0, row - r); z <= Math.min(nZ - 1, row + r); z++)
      for (let y = Math.max(0, layer - r); y <= Math.min(nY - 1, layer + r); y++) {
        const isOnShell = Math.abs(z - row) === r || Math.abs(y - layer) === r
        for (let x = column - r; x <= column + r; x += isOnShell ? 1 : 2 * r)
          if (x >= 0 && x < nX && regionAt(x, y, z) >= 0) return regionAt(x, y, z)
      }
  return -1
}

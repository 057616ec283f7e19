import type { ArrayUnit } from '../../../contract/driver-group'
import type { Place } from '../../../core/geometry/interior/element-place'
import { storedNumber } from '../../../core/numbers'
import type { MarkerBox } from '../../design/network/segment-places'

/**
 * Where offsets in mm lead from `base`: to the right, downwards and backwards. They count in shares of the outer
 * sizes, although a place is a share of the inner ones.
 */
export const movedBy = (base: Place, offsets: Partial<ArrayUnit>, box: MarkerBox): Place => ({
  nx: base.nx + storedNumber(offsets.lateralOffset) / box.W,
  ny: base.ny - storedNumber(offsets.verticalOffset) / box.H,
  nz: base.nz + storedNumber(offsets.acousticOffset) / box.D,
})

/** The inverse of `movedBy`. */
export const offsetsBetween = (base: Place, place: Place, box: MarkerBox): ArrayUnit => ({
  lateralOffset: (place.nx - base.nx) * box.W,
  verticalOffset: (base.ny - place.ny) * box.H,
  acousticOffset: (place.nz - base.nz) * box.D,
})

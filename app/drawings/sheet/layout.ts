import type { BoxDims } from '../../../contract/box-dims'
import { wallHalfWidthAtDepthMm, wallHeightAtDepthMm } from '../../../core/geometry/box-dims'
import type { Point } from '../../../core/geometry/outline'
import { rect } from '../../../core/geometry/rect'

// Where things lie on the sheet, in its px.

export const SHEET_SIZE = { width: 1060, height: 750 }
export const TITLE_BLOCK = rect(14, 646, 1032, 90)
/** The views end above this line. */
const DRAWING_BOTTOM = 626

/** The four views at the one scale `s`, px per mm, at which they fit. Odd sizes may leave the lower row no room. */
export function layOutSheet({ W, H, D }: Pick<BoxDims, 'W' | 'H' | 'D'>) {
  const s = Math.min(456 / (Math.max(W, D) + 60), (DRAWING_BOTTOM - 160) / (H + D), 1.2)
  const [left, right] = [44, 44 + W * s + 80]
  const [upper, lower] = [50, 50 + H * s + 58]
  return {
    s,
    front: rect(left, upper, W * s, H * s),
    side: rect(right, upper, D * s, H * s),
    plan: rect(left, lower, W * s, D * s),
    section: rect(right, lower, W * s, D * s),
    hasLowerRow: lower + D * s + 40 < DRAWING_BOTTOM,
  }
}

export const outerHalfWidthAtDepthMm = (bd: BoxDims, nz: number) => wallHalfWidthAtDepthMm(bd, nz) + bd.T
export const outerHeightAtDepthMm = (bd: BoxDims, nz: number) => wallHeightAtDepthMm(bd, nz) + 2 * bd.T

const DEPTHS = Array.from({ length: 25 }, (_, i) => i / 24)

/** From the baffle to the back along side −1, and home along side 1. */
const around = (edge: (nz: number, side: number) => Point): Point[] => [
  ...DEPTHS.map(nz => edge(nz, -1)),
  ...DEPTHS.map(nz => edge(1 - nz, 1)),
]

/** The footprint, with the baffle at the top. */
export const buildTopPlanOutline = (bd: BoxDims, x: number, y: number, w: number, d: number, s: number) =>
  around((nz, side) => ({ x: x + w / 2 + side * outerHalfWidthAtDepthMm(bd, nz) * s, y: y + nz * d }))

/** The side, with the baffle at the left. A wedge slopes at the top and the bottom alike. */
export const buildSideOutline = (bd: BoxDims, x: number, y: number, w: number, h: number, s: number) =>
  around((nz, side) => ({ x: x + nz * w, y: y + (h + side * outerHeightAtDepthMm(bd, nz) * s) / 2 }))

import { D2R } from '../../../core/geometry/angles'
import { holds } from '../../../core/geometry/outline'
import { combinedGainDB, combinedGainHorizontalDB, type LineElement } from './line-array'

/** What one computation leaves for the venue map. Metres and dB SPL at 1 m. */
export interface ArrayState {
  elements: LineElement[]
  aperture: number
  apertureH: number
  SPLfull: number
  mountH: number
  n: number
}

/** A floor plan drawn on a canvas, in canvas pixels. */
export interface VenueMap {
  points: Pixel[]
  closed: boolean
  /** null until two points of a known distance were clicked. */
  scalePxPerM: number | null
  bgImage: HTMLImageElement | null
  arrayPx: Pixel
  /** At 0 the array aims down the canvas; positive turns clockwise. */
  arrayRotDeg: number
  mode: string
  calibPts: Pixel[]
}

export interface Pixel {
  x: number
  y: number
}

export const pointInPolygon = (x: number, y: number, pts: readonly Pixel[]) => holds(pts, { x, y })

/**
 * The level in dB SPL at a point of the plan. The vertical pattern of the line and the horizontal one of a cabinet
 * count as separate factors; the line hangs level, and nothing is reflected or absorbed.
 */
export function venueSPLAtPixel(
  px: number,
  py: number,
  { elements, aperture, apertureH, SPLfull, mountH }: ArrayState,
  { arrayPx, arrayRotDeg, scalePxPerM }: VenueMap,
  earHeightM: number,
): number {
  const [x, y] = [px - arrayPx.x, py - arrayPx.y]
  const below = mountH - earHeightM
  const distance = Math.hypot(x, y) / (scalePxPerM ?? 1)
  const vertical = combinedGainDB(elements, Math.atan2(below, distance) / D2R, aperture)
  const horizontal = combinedGainHorizontalDB(Math.atan2(-x, y) / D2R - arrayRotDeg, apertureH)
  return SPLfull + vertical + horizontal - 20 * Math.log10(Math.max(Math.hypot(distance, below), 1))
}

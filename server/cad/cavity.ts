import type { InternalPanelsRequest } from '../../contract/cad'
import type { Edge } from '../../core/geometry/outline'

/** The inside of the cabinet, in mm: x from the left wall, y from the floor, z from the baffle's inner face. */
export interface Cavity {
  width: number
  height: number
  depth: number
  /** Its four walls as seen in plan, with depth as the drawing's y. */
  walls: Edge[]
  /** Where a share of the inner height lies at this depth. Floor and ceiling of a wedge slope alike. */
  heightAt(share: number, z: number): number
}

export function cavityOf({ iW, iH, iD, taper }: InternalPanelsRequest): Cavity {
  const tilt = slope(taper?.tiltDeg, taper?.T)
  const narrowing = slope(taper?.taperDeg, taper?.T)
  const middle = iW / 2
  const side = (iW - narrowing.atBaffle) / 2
  return {
    width: iW,
    height: iH,
    depth: iD,
    walls: [
      { x: 0, y: -1, limit: 0 },
      { x: 0, y: 1, limit: iD },
      { x: 1, y: narrowing.perMm / 2, limit: middle + side },
      { x: -1, y: narrowing.perMm / 2, limit: side - middle },
    ],
    heightAt: (share, z) => iH / 2 + (share - 0.5) * (iH - tilt.atBaffle - tilt.perMm * z),
  }
}

/**
 * What a taper takes from the distance of two opposite walls. The outer size shrinks by tan(angle) per mm of depth,
 * from the front face on, so one wall thickness has gone by before the inside begins. A sloping wall is also thicker
 * when it is measured square to the front.
 */
function slope(angleDeg = 0, wall = 0) {
  const perMm = Math.tan((angleDeg * Math.PI) / 180)
  return { perMm, atBaffle: wall * perMm + 2 * wall * (Math.hypot(1, perMm / 2) - 1) }
}

import type { InternalPanelsRequest } from '../../contract/cad'
import type { Edge } from '../../core/geometry/outline'
import { clearAt, HAIR, innerFaces } from '../../core/geometry/shell/walls'
import { requestedShell } from './shell/requested-shell'

/** The inside of the cabinet, in mm: x from the front's left wall, y from the floor, z from the baffle's inner face. */
export interface Cavity {
  /** What the elements' shares refer to. */
  iW: number
  iH: number
  iD: number
  /** Its upright walls as seen in plan, with depth as the drawing's y. */
  walls: Edge[]
  /** How far each side wall stands outside the width `iW` at this depth; 0 unless the box widens. */
  overhangAt(z: number): number
  /** Where a share of the inner height lies at this depth. Floor and ceiling of a wedge slope alike. */
  heightAt(share: number, z: number): number
}

/** A box whose walls are all square has the same inside whatever their thickness. */
const SQUARE = { T: 18, tiltDeg: 0, taperDeg: 0, noseWidthMm: 0, noseLengthMm: 0 }

/** Read off the same shell as the cabinet's own panels, so that what is cut for the inside fits between them. */
export function cavityOf({ iW, iH, iD, taper: shape = SQUARE }: InternalPanelsRequest): Cavity {
  const { T } = shape
  const shell = requestedShell({
    W: iW + 2 * T,
    H: iH + 2 * T,
    D: iD + 2 * T,
    T,
    tilt: shape.tiltDeg,
    taper: shape.taperDeg,
    noseW: shape.noseWidthMm,
    noseLen: shape.noseLengthMm,
  })
  // The shell counts from the middle of the front's outer face.
  const walls = innerFaces(shell)
    .filter(({ normal }) => normal.y === 0)
    .map(({ normal: { x, z }, limit }) => ({ x, y: z, limit: limit + (x * iW) / 2 - z * T }))
  return {
    iW,
    iH,
    iD,
    walls,
    overhangAt(z) {
      const overhang = (clearAt(shell, z + T).width - iW) / 2
      // A hair more, so that the wall trims an edge cleanly and rounding puts no corner into it.
      return overhang > HAIR ? overhang + HAIR : 0
    },
    heightAt: (share, z) => iH / 2 + (share - 0.5) * clearAt(shell, z + T).height,
  }
}

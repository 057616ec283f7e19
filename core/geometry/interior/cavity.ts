import type { BoxDims } from '../../../contract/box-dims'
import type { Edge } from '../outline'
import { clearAt, HAIR, innerFaces, type Shell } from '../shell/walls'
import type { HalfSpace } from '../space'

/** The inside of the cabinet, in mm: x from the front's left wall, y from the floor, z from the baffle's inner face. */
export interface Cavity {
  /** What the elements' shares refer to. */
  iW: number
  iH: number
  iD: number
  /** Its upright walls as seen in plan, with depth as the drawing's y. */
  walls: Edge[]
  /** Floor and ceiling as seen from the side, with depth as the drawing's x. */
  lids: Edge[]
  /** How far each side wall stands outside the width `iW` at this depth; 0 unless the box widens. */
  overhangAt(z: number): number
  /** Where a share of the inner height lies at this depth. Floor and ceiling of a wedge slope alike. */
  heightAt(share: number, z: number): number
}

/** Read off the same shell as the cabinet's own panels, so that what is cut for the inside fits between them. */
export function cavityIn(shell: Shell, { iW, iH, iD }: Pick<BoxDims, 'iW' | 'iH' | 'iD'>): Cavity {
  const { T } = shell
  // The shell counts from the middle of the front's outer face.
  const faces = innerFaces(shell).map(({ normal: { x, y, z }, limit }) => ({
    x,
    y,
    z,
    limit: limit + (x * iW) / 2 + (y * iH) / 2 - z * T,
  }))
  return {
    iW,
    iH,
    iD,
    walls: faces.filter(({ y }) => y === 0).map(({ x, z, limit }) => ({ x, y: z, limit })),
    lids: faces.filter(({ y }) => y !== 0).map(({ y, z, limit }) => ({ x: z, y, limit })),
    overhangAt(z) {
      const overhang = (clearAt(shell, z + T).width - iW) / 2
      // A hair more, so that the wall trims an edge cleanly and rounding puts no corner into it.
      return overhang > HAIR ? overhang + HAIR : 0
    },
    heightAt: (share, z) => iH / 2 + (share - 0.5) * clearAt(shell, z + T).height,
  }
}

/** The half-spaces whose common part is the cavity. */
export const facesOf = ({ walls, lids }: Cavity): HalfSpace[] => [
  ...walls.map(({ x, y, limit }) => ({ normal: { x, y: 0, z: y }, limit })),
  ...lids.map(({ x, y, limit }) => ({ normal: { x: 0, y, z: x }, limit })),
]

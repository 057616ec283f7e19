import { CircleGeometry, CylinderGeometry, type Mesh, TorusGeometry } from 'three'
import { keep } from '../../../../display/disposal'
import type { Frame } from '../../frame'
import { insideOut, solid } from '../../solids'
import { MATERIALS } from './materials'

// Unit shapes about the depth axis: radius 1 at the front, length 1.

export const ring = (tubeRadius: number, around: number, along: number) =>
  keep(new TorusGeometry(1, tubeRadius, around, along))

export const tube = (segments: number, backRadius = 1) =>
  new CylinderGeometry(1, backRadius, 1, segments, 1, true).rotateX(Math.PI / 2)

export const rod = (segments: number) => keep(new CylinderGeometry(1, 1, 1, segments).rotateX(Math.PI / 2))

/** Whether something at this depth is mounted in the baffle. The designer keeps a marker 2 % off the wall. */
export const isAtBaffle = ({ D, T, d }: Frame, z: number) => d - T - z <= 0.03 * D

const DISC = keep(new CircleGeometry(1, 48))
const BORE = keep(insideOut(tube(48)))

/**
 * A cut-out in the baffle with these half axes. It is a mask and no real hole, which couldn't be made where drivers
 * overlap or reach past the edge.
 */
export function opening({ T, d }: Frame, x: number, y: number, across: number, up = across): Mesh[] {
  const mask = solid(DISC, [across, up, 1], [x, y, d], MATERIALS.opening)
  mask.userData.skipWireframeOutline = true
  return [mask, solid(BORE, [across, up, T], [x, y, d - T / 2], MATERIALS.bore)]
}

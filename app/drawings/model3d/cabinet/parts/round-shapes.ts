import { type BufferGeometry, CircleGeometry, CylinderGeometry, type Mesh, TorusGeometry } from 'three'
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

/** With four segments, a square of half side 1 in place of a circle. */
export const squared = <Shape extends BufferGeometry>(shape: Shape): Shape =>
  keep(shape.rotateZ(Math.PI / 4).scale(Math.SQRT2, Math.SQRT2, 1))

const ROUND = { mask: keep(new CircleGeometry(1, 48)), bore: keep(insideOut(tube(48))) }
const SQUARE = { mask: squared(new CircleGeometry(1, 4)), bore: squared(insideOut(tube(4))) }

/**
 * A cut-out in the baffle with these half axes. It is a mask and no real hole, which couldn't be made where drivers
 * overlap or reach past the edge.
 */
export function opening(
  { T, d }: Frame,
  x: number,
  y: number,
  across: number,
  up = across,
  isSquare = false,
): Mesh[] {
  const shapes = isSquare ? SQUARE : ROUND
  const mask = solid(shapes.mask, [across, up, 1], [x, y, d], MATERIALS.opening)
  mask.userData.skipWireframeOutline = true
  return [mask, solid(shapes.bore, [across, up, T], [x, y, d - T / 2], MATERIALS.bore)]
}

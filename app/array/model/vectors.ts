import { D2R } from '../../../core/geometry/angles'

/** Metres or a direction, in the venue's frame. */
export type Vector = readonly [x: number, y: number, z: number]

export const sub3 = (a: Vector, b: Vector): Vector => [a[0] - b[0], a[1] - b[1], a[2] - b[2]]

export const dot = (a: Vector, b: Vector) => a[0] * b[0] + a[1] * b[1] + a[2] * b[2]

const cross = (a: Vector, b: Vector): Vector => [
  a[1] * b[2] - a[2] * b[1],
  a[2] * b[0] - a[0] * b[2],
  a[0] * b[1] - a[1] * b[0],
]

/** A zero vector stays one. */
function norm(a: Vector): Vector {
  const length = Math.hypot(...a) || 1
  return [a[0] / length, a[1] / length, a[2] / length]
}

/** `a` + `b` × `factor` */
export const along = (a: Vector, b: Vector, factor: number): Vector => [
  a[0] + b[0] * factor,
  a[1] + b[1] * factor,
  a[2] + b[2] * factor,
]

/** Unit vectors of a cabinet: forward, its own right-hand side seen from behind, and up. */
export interface AimFrame {
  f: Vector
  r: Vector
  u: Vector
}

/** Azimuth 0 aims along +z and turns toward +x, a positive tilt raises the aim. Degrees. */
export function basis(az: number, tilt: number): AimFrame {
  const [sinAz, cosAz] = [Math.sin(az * D2R), Math.cos(az * D2R)]
  const [sinTilt, cosTilt] = [Math.sin(tilt * D2R), Math.cos(tilt * D2R)]
  const f: Vector = [sinAz * cosTilt, sinTilt, cosAz * cosTilt]
  const r = norm(cross(f, [0, 1, 0]))
  return { f, r, u: cross(r, f) }
}

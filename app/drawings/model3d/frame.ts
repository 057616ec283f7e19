import type { BoxDims } from '../../../contract/box-dims'

/** The box in centimetres from its centre, +z toward the baffle. */
export interface Frame {
  W: number
  H: number
  D: number
  T: number
  /** Half of `W`, `H` and `D`. */
  w: number
  h: number
  d: number
  /** Half the back's height, of a wedge only. */
  hb?: number
  /** Half the back's width, of a tapered box only. */
  wb?: number
}

export function frameOf(box: BoxDims): Frame {
  const [W, H, D, T] = [box.W, box.H, box.D, box.T].map(mm => mm / 10)
  const hb = box.tiltDeg ? box.backH / 20 : undefined
  const wb = box.taperDeg ? box.backW / 20 : undefined
  return { W, H, D, T, w: W / 2, h: H / 2, d: D / 2, hb, wb }
}

/** The scale at which the largest outer size is `span` scene units. */
export const scaleToSpan = ({ W, H, D }: Frame, span: number) => span / Math.max(W, H, D, 0.1)

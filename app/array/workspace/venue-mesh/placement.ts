import { Matrix4, Vector3 } from 'three'
import { D2R } from '../../../../core/geometry/angles'
import { clamp } from '../../../../core/numbers'
import type { Room } from '../../model/array-project'

/** How the model of the venue stands in the room. */
export interface Placement {
  /** Metres per unit of the model. */
  scale: number
  /** From the room's centre line to the middle of the footprint, m. */
  offsetX: number
  /** From the floor up to the model's lowest point, m. */
  offsetY: number
  /** From `middleZ`, m. */
  offsetZ: number
  /** Where the middle of the room's length lay when the model came, m. Another length leaves the model in place. */
  middleZ: number
  /** Degrees about the middle of the footprint; positive turns +z toward +x. */
  rotationY: number
}

const SMALLEST_SCALE = 0.001
const LARGEST_FITTED_SCALE = 1000

/** Makes the longer side of the footprint as long as the room's. */
export function fittedScale(footprint: { x: number; z: number }, { w, l }: Room): number {
  const scale = Math.max(w, l) / (Math.max(footprint.x, footprint.z) || 1)
  if (!Number.isFinite(scale) || scale <= 0) return 1
  return clamp(scale, SMALLEST_SCALE, LARGEST_FITTED_SCALE)
}

/** What a typed scale counts as. There is no upper end. */
export const typedScale = (text: string) => Math.max(SMALLEST_SCALE, Number(text) || 1)

/** Of the room's length, stage included. */
export const middleOf = ({ l, stage }: Room) => (l - stage) / 2

/** Takes the model, which stands around the origin, to its place. */
export function poseOf({ scale, offsetX, offsetY, offsetZ, middleZ, rotationY }: Placement): Matrix4 {
  return new Matrix4()
    .makeRotationY(rotationY * D2R)
    .scale(new Vector3(scale, scale, scale))
    .setPosition(offsetX, offsetY, middleZ + offsetZ)
}

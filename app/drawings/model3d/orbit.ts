import { Vector3 } from 'three'
import { clamp } from '../../../core/numbers'

/** A camera that circles the upright axis. Angles in radians, lengths in scene units. */
export interface Orbit {
  yaw: number
  /** Below 0 the camera looks up. */
  pitch: number
  distance: number
  /** How far a mouse may tilt it. */
  readonly steepest: number
  /** Outside the model, and near enough to see it. */
  readonly distances: readonly [least: number, most: number]
  /** Heights of the orbit's centre and of the point that the camera looks at. */
  readonly centreY: number
  readonly targetY: number
}

const RADIANS_PER_PIXEL = 0.006

export function turn(orbit: Orbit, rightPx: number, downPx: number, steepest = orbit.steepest): void {
  orbit.yaw += rightPx * RADIANS_PER_PIXEL
  orbit.pitch = clamp(orbit.pitch + downPx * RADIANS_PER_PIXEL, -steepest, steepest)
}

export function zoom(orbit: Orbit, wheelDelta: number): void {
  orbit.distance = clamp(orbit.distance * (1 + 0.001 * wheelDelta), ...orbit.distances)
}

export const eyeOf = ({ yaw, pitch, distance, centreY }: Orbit) =>
  new Vector3(
    distance * Math.sin(yaw) * Math.cos(pitch),
    distance * Math.sin(pitch) + centreY,
    distance * Math.cos(yaw) * Math.cos(pitch),
  )

import { type ColorRepresentation, DirectionalLight } from 'three'
import type { Triple } from './solids'

export function lightFrom(place: Triple, color: ColorRepresentation, intensity: number): DirectionalLight {
  const light = new DirectionalLight(color, intensity)
  light.position.set(...place)
  return light
}

/** A white light that casts the shadows of everything within `reach` of the origin. */
export function keyLight(place: Triple, intensity: number, reach: number): DirectionalLight {
  const light = lightFrom(place, 0xffffff, intensity)
  light.castShadow = true
  Object.assign(light.shadow.camera, { left: -reach, right: reach, top: reach, bottom: -reach })
  light.shadow.mapSize.set(1024, 1024)
  light.shadow.radius = 3
  // Without it a face stripes itself with its own shadow.
  light.shadow.normalBias = 0.4
  return light
}

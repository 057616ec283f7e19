import { type BufferGeometry, type Material, type Mesh, SphereGeometry } from 'three'
import type { HornConfig } from '../../../../../contract/driver-group'
import type { DriverPlacement } from '../../../../../contract/geometry-model'
import { storedSize } from '../../../../../core/numbers'
import { keep } from '../../../../display/disposal'
import type { Frame } from '../../frame'
import { shadowed, solid } from '../../solids'
import { MATERIALS } from './materials'
import { isAtBaffle, opening, ring, rod, tube } from './round-shapes'

const DOME = keep(new SphereGeometry(1, 12, 8, 0, 2 * Math.PI, 0, Math.PI / 2).rotateX(Math.PI / 2))
const ROD = rod(24)

/** A driver of radius 1 whose flange lies at 0. `z` is a part's centre, for the dust cap its flat face. */
const DRIVER_PARTS: {
  shape: BufferGeometry
  radius: number
  length?: number
  z: number
  material: Material
}[] = [
  { shape: ring(0.06, 12, 48), radius: 1, z: 0, material: MATERIALS.basket },
  { shape: ring(0.1 / 0.86, 8, 48), radius: 0.86, z: 0.02, material: MATERIALS.surround },
  { shape: keep(tube(32, 0)), radius: 0.78, length: 0.6, z: -0.3, material: MATERIALS.cone },
  { shape: DOME, radius: 0.2, z: -0.45, material: MATERIALS.cone },
  { shape: keep(tube(24)), radius: 0.22, length: 0.25, z: -0.57, material: MATERIALS.voiceCoil },
  { shape: ROD, radius: 0.35, length: 0.8, z: -1.05, material: MATERIALS.magnet },
]

/** At the baffle a driver sits in its cut-out, with the flange on the outer face. */
export function buildDriver(frame: Frame, { x, y, z, r }: DriverPlacement): Mesh[] {
  const isMounted = isAtBaffle(frame, z)
  const flange = isMounted ? frame.d : z
  const parts = DRIVER_PARTS.map(({ shape, radius, length = radius, z, material }) =>
    solid(shape, [radius * r, radius * r, length * r], [x, y, flange + z * r], material),
  )
  return isMounted ? [...parts, ...opening(frame, x, y, 0.86 * r)] : parts
}

/** An elliptic flare with its compression driver: centred on its place, or at the baffle with the mouth in it. */
export function buildHorn3D(frame: Frame, horn: HornConfig, { x, y, z }: DriverPlacement): Mesh[] {
  const [across, up] = [storedSize(horn.mouthWidth, 250) / 20, storedSize(horn.mouthHeight, 150) / 20]
  const mouth = Math.max(0.5, (across + up) / 2)
  const throat = Math.max(0.5, 0.22 * mouth)
  const length = Math.max(3, 1.3 * mouth)
  const isMounted = isAtBaffle(frame, z)
  const middle = isMounted ? frame.d - length / 2 : z
  return [
    shadowed(solid(tube(28, throat / mouth), [across, up, length], [x, y, middle], MATERIALS.flare)),
    solid(ROD, [throat, throat, 0.4 * mouth], [x, y, middle - length / 2 - 0.2 * mouth], MATERIALS.magnet),
    ...(isMounted ? opening(frame, x, y, across, up) : []),
  ]
}

import { CanvasTexture, DoubleSide, type Matrix4, type Mesh, MeshBasicMaterial, SRGBColorSpace } from 'three'
import { disposeMaterial, keep } from '../../../display/disposal'
import type { PlaneKey } from '../../model/maps/coverage-planes'
import { planeCanvas } from '../maps/map-planes'
import { provide, redraw } from '../redraw'
import { FLOOR, placed } from './shapes'

/** The look of each plane with its last map: a rebuild of the room shows it again at once. */
const looks = new Map<PlaneKey, MeshBasicMaterial>()

export function mapLook(plane: PlaneKey): MeshBasicMaterial {
  const look = looks.get(plane) ?? createLook(plane)
  if (look.map && look.map.image !== planeCanvas(plane)) showMap(plane)
  return look
}

function createLook(plane: PlaneKey): MeshBasicMaterial {
  const map = new CanvasTexture(planeCanvas(plane))
  map.colorSpace = SRGBColorSpace
  const look = keep(
    new MeshBasicMaterial({
      map,
      transparent: true,
      opacity: 0.88,
      depthWrite: false,
      side: DoubleSide,
      forceSinglePass: true,
    }),
  )
  looks.set(plane, look)
  return look
}

/** A plane's canvas has been painted anew, most often in another size, which a texture can't change. */
function showMap(plane: PlaneKey): void {
  const map = looks.get(plane)?.map
  if (!map) return
  map.dispose()
  map.image = planeCanvas(plane)
  map.needsUpdate = true
  redraw.requestRender()
}

/** Lets the looks of deleted areas go. */
export function keepMapLooks(planes: readonly PlaneKey[]): void {
  for (const [plane, look] of looks) {
    if (planes.includes(plane)) continue
    disposeMaterial(look)
    looks.delete(plane)
  }
}

/** The map lies this far over its plane, so that it never fights the slab for depth. Predictions don't know of it. */
export const LIFT = 0.01

/** The rectangle with a plane's map; `pose` places the unit floor square. */
export function mapSurface(plane: PlaneKey, pose: Matrix4, order: number): Mesh {
  const surface = placed(FLOOR, mapLook(plane), pose)
  surface.renderOrder = order
  return surface
}

provide({ showMap })

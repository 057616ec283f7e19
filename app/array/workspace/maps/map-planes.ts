import { KEPT_PICTURE } from '../../../display/surface'
import type { PlaneKey } from '../../model/maps/coverage-planes'
import type { MapPicture } from '../../model/maps/map-picture'

const canvases = new Map<PlaneKey, HTMLCanvasElement>()

/**
 * The canvas with a plane's last coverage map, for as long as the plane exists: it outlives every rebuild of the
 * scene. Its bottom row shows the near edge `z0`, its left column the smallest x. It starts blank.
 */
export function planeCanvas(key: PlaneKey): HTMLCanvasElement {
  let canvas = canvases.get(key)
  if (!canvas) {
    canvas = document.createElement('canvas')
    canvas.width = canvas.height = 4
    canvases.set(key, canvas)
  }
  return canvas
}

export function showPicture(key: PlaneKey, { width, height, pixels }: MapPicture): void {
  const canvas = planeCanvas(key)
  canvas.width = width
  canvas.height = height
  canvas.getContext('2d', KEPT_PICTURE)?.putImageData(new ImageData(pixels, width, height), 0, 0)
}

/** Lets the canvases of deleted areas go. */
export function keepPlaneCanvases(planes: readonly { key: PlaneKey }[]): void {
  for (const key of canvases.keys()) if (!planes.some(plane => plane.key === key)) canvases.delete(key)
}

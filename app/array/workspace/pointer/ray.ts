import { Plane, Raycaster, Vector2, Vector3 } from 'three'
import { activeCamera } from '../scene/cameras'
import { viewportCanvas } from '../viewport-canvas'

const { canvas } = viewportCanvas!

/** Where a pointer is on the page, px. */
export type PagePoint = Pick<PointerEvent, 'clientX' | 'clientY'>

const ray = new Raycaster()
const mouse = new Vector2()
const level = new Plane(new Vector3(0, 1, 0))
const meeting = new Vector3()

/** The ray from the eye through the pointer. There is one: it holds until the next call. */
export function rayAt({ clientX, clientY }: PagePoint): Raycaster {
  const { left, top, width, height } = canvas.getBoundingClientRect()
  mouse.set(((clientX - left) / width) * 2 - 1, 1 - ((clientY - top) / height) * 2)
  ray.setFromCamera(mouse, activeCamera)
  return ray
}

/**
 * Where the pointer meets the horizontal plane at a height, m. There is no such place in the sky, nor beyond the
 * camera's sight: near the horizon, and all over the side view, it would be kilometres away.
 */
export function pointAtHeight(pointer: PagePoint, height: number): { x: number; z: number } | null {
  level.constant = -height
  const { origin } = rayAt(pointer).ray
  if (!ray.ray.intersectPlane(level, meeting) || meeting.distanceTo(origin) > activeCamera.far) return null
  return { x: meeting.x, z: meeting.z }
}

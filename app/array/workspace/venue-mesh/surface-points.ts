import { type BufferGeometry, type Matrix4, Triangle, Vector3 } from 'three'
import type { ListeningPoints } from '../../model/prediction/prepared-prediction'
import type { Vector } from '../../model/vectors'

/** So far off the surface the points lie, on the side that their triangle faces, m. */
export const LIFT = 0.03

export interface SurfacePoints extends ListeningPoints {
  /** Where each lies on its triangle, before it was lifted. */
  feet: Vector[]
}

/**
 * Scatters points over a surface, equally dense everywhere. `pose` takes the surface to the room, where the points
 * are. None when the surface has no area.
 */
export function sampleVenueMeshSurface(surface: BufferGeometry, pose: Matrix4, count: number): SurfacePoints {
  const index = surface.index!
  const triangle = new Triangle()
  const take = (i: number) => {
    const [a, b, c] = [index.getX(3 * i), index.getX(3 * i + 1), index.getX(3 * i + 2)]
    return triangle.setFromAttributeAndIndices(surface.attributes.position, a, b, c)
  }
  // The share of each triangle ends at the sum of all areas up to its own.
  const ends = new Float64Array(index.count / 3)
  let area = 0
  for (let i = 0; i < ends.length; i++) {
    area += take(i).getArea() || 0
    ends[i] = area
  }

  const size = area > 0 ? count : 0
  const points = { x: new Float64Array(size), y: new Float64Array(size), z: new Float64Array(size) }
  const feet: Vector[] = []
  const [point, normal] = [new Vector3(), new Vector3()]
  for (let i = 0; i < size; i++) {
    take(firstBeyond(ends, Math.random() * area)).getNormal(normal)
    feet.push(pointOn(triangle, point).applyMatrix4(pose).toArray())
    point.addScaledVector(normal.transformDirection(pose), LIFT)
    points.x[i] = point.x
    points.y[i] = point.y
    points.z[i] = point.z
  }
  return { ...points, feet }
}

function pointOn({ a, b, c }: Triangle, point: Vector3): Vector3 {
  let [u, v] = [Math.random(), Math.random()]
  // The other half of the parallelogram, folded back.
  if (u + v > 1) [u, v] = [1 - u, 1 - v]
  return point
    .copy(a)
    .multiplyScalar(1 - u - v)
    .addScaledVector(b, u)
    .addScaledVector(c, v)
}

/** Index of the first of the ascending `ends` that lies beyond `value`. */
function firstBeyond(ends: Float64Array, value: number): number {
  let [low, high] = [0, ends.length - 1]
  while (low < high) {
    const middle = (low + high) >> 1
    if (ends[middle] > value) high = middle
    else low = middle + 1
  }
  return low
}

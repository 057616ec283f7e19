import { DoubleSide, Ray, Vector3 } from 'three'
import { codeForLater } from '../../../shell/server/fetched-code'
import type { Vector } from '../../model/vectors'
import { LIFT } from './surface-points'
import type { VenueMesh } from './venue-mesh'

const library = () => import('three-mesh-bvh')
const libraryForLater = codeForLater(library)

/** The library comes with the first heatmap, which asks this first. */
export const meshHeatmapSupported = () =>
  libraryForLater().then(
    () => true,
    () => false,
  )

/** A surface this near to a source is the source's own, m. */
const AT_SOURCE = 0.05

/** Gives the test whether the mesh stands between a source and a point on its surface. */
export async function occlusionBy({ tree, object3d, pose }: Pick<VenueMesh, 'tree' | 'object3d' | 'pose'>) {
  const { MeshBVH } = await library()
  const surface = MeshBVH.deserialize(tree, object3d.geometry, { setIndex: false })
  const toSurface = pose.clone().invert()
  const scale = pose.getMaxScaleOnAxis()
  const ray = new Ray()
  const target = new Vector3()
  return (source: Vector, point: Vector): boolean => {
    ray.origin.set(...source)
    target.set(...point)
    const distance = ray.origin.distanceTo(target)
    if (distance < AT_SOURCE) return false
    ray.origin.applyMatrix4(toSurface)
    ray.direction.copy(target.applyMatrix4(toSurface)).sub(ray.origin).normalize()
    // The ray ends before the point, whose own triangle doesn't count.
    return surface.raycastFirst(ray, DoubleSide, AT_SOURCE / scale, (distance - LIFT) / scale) !== null
  }
}

import { Vector3 } from 'three'
import { D2R } from '../../../../core/geometry/angles'
import type { ArrayProject, AudiencePlane } from '../../model/array-project'
import { along } from '../../model/vectors'
import type { Cabinet } from './cabinets'

/** Where a cabinet aims: as far as the last row, when it aims at the audience at all. */
export function aimRay({ element: { p, b } }: Cabinet, aud: AudiencePlane): [from: Vector3, to: Vector3] {
  const length = Math.max(10, (aud.z1 - p[2]) / Math.max(0.2, b.f[2]))
  return [new Vector3(...p), new Vector3(...along(p, b.f, length))]
}

/** The point where a ray meets the ears on the main floor; its end when it meets none. */
export function arrival([from, to]: [Vector3, Vector3], { ear, rake, z0 }: ArrayProject['aud']): Vector3 {
  const over = ({ y, z }: Vector3) => y - ear - (z - z0) * Math.tan(rake * D2R)
  const [start, end] = [over(from), over(to)]
  return start > 0 && end < 0 ? from.clone().lerp(to, start / (start - end)) : to
}

import { D2R } from '../../../core/geometry/angles'
import { clamp } from '../../../core/numbers'
import { type ArrayProject, type ArraySpeaker, earAt } from './array-project'
import { type CoveragePlane, coveragePlanes } from './maps/coverage-planes'

/** The most that two neighbouring cabinets can be angled, degrees. */
export const MAX_SPLAY = 10
/** Above 1 the joints open toward the bottom, where the audience is near and wide angles cover little depth. */
const SPREAD_EXPONENT = 1.8
/** Listeners closer in front of the rigging point than this don't count, m. */
const NEAREST_IN_FRONT = 0.5
/** Listeners along a plane's depth stand no closer than this, m. */
const SMALLEST_STEP = 0.5

/**
 * Aims a flown array at the audience: its top cabinet at the farthest listener, the others ever steeper. Writes
 * `tilt` and `splays`; an array without a listener in front of it, or without cabinets, stays as it is: false.
 */
export function autoSplay(s: ArraySpeaker, project: ArrayProject): boolean {
  const cabinets = s.n ?? 0
  const angles = coveragePlanes(project)
    .filter(plane => plane.key !== 'stage')
    .flatMap(plane => anglesToListeners(s, plane))
  if (!Number.isInteger(cabinets) || cabinets < 1 || !angles.length || !angles.every(Number.isFinite))
    return false
  const [shallow, steep] = [Math.max(...angles), Math.min(...angles)]
  const joints = cabinets - 1
  const span = Math.min(shallow - steep, MAX_SPLAY * joints)
  const aim = (i: number) => shallow - span * (i / joints) ** SPREAD_EXPONENT
  s.tilt = tenths(shallow)
  s.splays = Array.from({ length: joints }, (_, i) => tenths(clamp(aim(i) - aim(i + 1), 0, MAX_SPLAY)))
  return true
}

/**
 * Whether the angles of a flown array are exactly those of `autoSplay`. Then they follow its place and its count; angles
 * that someone has set stay.
 */
export function isAimed(s: ArraySpeaker, project: ArrayProject): boolean {
  const aimed = { ...s }
  const angles = ({ tilt, splays }: ArraySpeaker) => [tilt, ...(splays ?? [])].join()
  return autoSplay(aimed, project) && angles(aimed) === angles(s)
}

/** To one decimal, halves away from zero. */
const tenths = (value: number) => (Math.sign(value) * Math.round(Math.abs(value) * 10)) / 10

/** Elevation angles in degrees from the rigging point to ears spread over a plane's depth. */
function anglesToListeners(s: ArraySpeaker, plane: CoveragePlane): number[] {
  const { z0, z1, elev = 0 } = plane
  const depth = z1 - z0
  if (!(Number.isFinite(z0) && Number.isFinite(z1) && depth > 0)) return []
  const intervals = Math.max(2, Math.ceil(depth / Math.max(SMALLEST_STEP, depth / 80)))
  return Array.from({ length: intervals + 1 }, (_, j) => z0 + (depth * j) / intervals)
    .filter(z => z > s.z + NEAREST_IN_FRONT)
    .map(z => Math.atan2(elev + earAt(plane, z) - s.y, z - s.z) / D2R)
}

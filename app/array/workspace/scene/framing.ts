import { D2R } from '../../../../core/geometry/angles'
import { type ArrayProject, earAt } from '../../model/array-project'
import type { Catalogue } from '../../model/loudspeakers/loudspeaker-catalogue'
import { coveragePlanes } from '../../model/maps/coverage-planes'
import { along, dot, sub3, type Vector } from '../../model/vectors'

/** Vertical field of view of the perspective camera, degrees. */
export const FIELD_OF_VIEW = 45
const HALF_FIELD = (FIELD_OF_VIEW / 2) * D2R

/** What every view shows: everything from the first array (or the stage's back) to the last row of any tier. Metres. */
interface Framing {
  targetX: number
  midY: number
  midZ: number
  /** Half the height and half the depth of what is framed. */
  spanY: number
  spanZ: number
  /** Distance from which the perspective camera sees all of it. */
  fitDist: number
  /** The corners of the planes that hang over the floor, at the height of their highest ears. */
  tiers: Vector[]
}

type Plane = ReturnType<typeof coveragePlanes>[number]

function cornersOf(plane: Plane): Vector[] {
  const { w, xOffset = 0, z0, z1, elev } = plane
  const y = elev + earAt(plane, z1)
  return [z0, z1].flatMap(z => [-w / 2, w / 2].map((x): Vector => [xOffset + x, y, z]))
}

export function arrayFrameParams(project: ArrayProject, models: Catalogue): Framing {
  const { spk, room, aud } = project
  const tiers = coveragePlanes(project)
    .filter(({ key }) => typeof key === 'number')
    .flatMap(cornersOf)
  const depths = tiers.map(([, , z]) => z)
  const anchor = spk.find(speaker => models.get(speaker.model)?.kind === 'array') ?? spk.at(0)
  const near = Math.min(anchor?.z ?? 0, -room.stage, ...depths)
  const far = Math.max(aud.z1, near + 10, ...depths)
  const height = Math.max(anchor ? anchor.y + 2 : 4, 0.4 * room.h, 6, ...tiers.map(([, y]) => y))
  const [spanY, spanZ] = [height / 2, (far - near) / 2]
  const radius = Math.max(spanZ, spanY, 4) * 1.15
  return {
    targetX: anchor?.x ?? 0,
    midY: spanY,
    midZ: (near + far) / 2,
    spanY,
    spanZ,
    fitDist: radius / Math.sin(HALF_FIELD),
    tiers,
  }
}

/** From the target to the camera of the 3-D view, per metre of `fitDist`: above, behind the stage and out to the left. */
const TO_CAMERA: Vector = [-0.6, 0.5, -0.55]

/** Where the camera of the 3-D view stands, and what it looks at. */
export function overview(
  framing: Framing,
  project: ArrayProject,
  aspect: number,
): { target: Vector; position: Vector } {
  const { targetX, midY, midZ, fitDist } = framing
  // An upright viewport, such as a phone's, sees little to the sides: it looks at the middle and steps back.
  const isUpright = aspect < 1
  const target: Vector = [isUpright ? 0 : targetX, midY, midZ]
  const away = Math.max(fitDist, isUpright ? distanceForWidth(target, project, aspect) : 0)
  return { target, position: along(target, TO_CAMERA, away) }
}

/** The least multiple of `TO_CAMERA` from which the corners of stage and audience lie between the screen's sides. */
function distanceForWidth(target: Vector, project: ArrayProject, aspect: number): number {
  const [x, , z] = TO_CAMERA
  const toSide: Vector = [z / Math.hypot(x, z), 0, -x / Math.hypot(x, z)]
  const length = Math.hypot(...TO_CAMERA)
  const halfWidth = (Math.tan(HALF_FIELD) * aspect) / 1.05
  const corners = coveragePlanes(project).flatMap(plane =>
    // Of the floor and the stage the edge counts, which lies lower than their ears.
    cornersOf(typeof plane.key === 'number' ? plane : { ...plane, ear: 0, rake: 0 }).map(corner =>
      sub3(corner, target),
    ),
  )
  const needed = (corner: Vector) =>
    Math.abs(dot(corner, toSide)) / halfWidth + dot(corner, TO_CAMERA) / length
  return Math.max(...corners.map(needed)) / length
}

/** Height of the camera that sees the venue from above, its depth running across the screen. */
export function heightOverVenue(
  { spanZ, midZ, tiers }: Framing,
  audienceWidth: number,
  aspect: number,
): number {
  const heightFor = (halfX: number, halfZ: number) =>
    (1.15 / Math.tan(HALF_FIELD)) * Math.max(halfX, halfZ / aspect)
  // The nearer to the camera, the less of a tier there is room for.
  const overTiers = tiers.map(([x, y, z]) => y + heightFor(Math.abs(x), Math.abs(z - midZ)))
  return Math.max(heightFor(audienceWidth / 2, spanZ), 4 / Math.tan(HALF_FIELD), 4, ...overTiers)
}

/** Half the width and half the height of the flat side view, in the screen's proportions. */
export function sideExtent({ spanY, spanZ }: Framing, aspect: number): { halfW: number; halfH: number } {
  const halfH = Math.max(spanY * 1.3, (spanZ * 1.15) / aspect)
  return { halfW: halfH * aspect, halfH }
}

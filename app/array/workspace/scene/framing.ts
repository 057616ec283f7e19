import { D2R } from '../../../../core/geometry/angles'
import type { ArrayProject } from '../../model/array-project'
import type { Catalogue } from '../../model/loudspeakers/loudspeaker-catalogue'
import { stageAreaDescriptor } from '../../model/maps/coverage-planes'
import { along, dot, sub3, type Vector } from '../../model/vectors'

/** Vertical field of view of the perspective camera, degrees. */
export const FIELD_OF_VIEW = 45
const HALF_FIELD = (FIELD_OF_VIEW / 2) * D2R

/** What every view shows: everything from the first array (or the stage's back) to the last row. Metres. */
interface Framing {
  targetX: number
  midY: number
  midZ: number
  /** Half the height and half the depth of what is framed. */
  spanY: number
  spanZ: number
  /** Distance from which the perspective camera sees all of it. */
  fitDist: number
}

export function arrayFrameParams({ spk, room, aud }: ArrayProject, models: Catalogue): Framing {
  const anchor = spk.find(speaker => models.get(speaker.model)?.kind === 'array') ?? spk.at(0)
  const near = Math.min(anchor?.z ?? 0, -room.stage)
  const far = Math.max(aud.z1, near + 10)
  const height = Math.max(anchor ? anchor.y + 2 : 4, 0.4 * room.h, 6)
  const [spanY, spanZ] = [height / 2, (far - near) / 2]
  const radius = Math.max(spanZ, spanY, 4) * 1.15
  return {
    targetX: anchor?.x ?? 0,
    midY: spanY,
    midZ: (near + far) / 2,
    spanY,
    spanZ,
    fitDist: radius / Math.sin(HALF_FIELD),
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
function distanceForWidth(target: Vector, { room, aud }: ArrayProject, aspect: number): number {
  const [x, , z] = TO_CAMERA
  const toSide: Vector = [z / Math.hypot(x, z), 0, -x / Math.hypot(x, z)]
  const length = Math.hypot(...TO_CAMERA)
  const halfWidth = (Math.tan(HALF_FIELD) * aspect) / 1.05
  const corners = [stageAreaDescriptor(room), aud].flatMap(({ w, z0, z1 }) =>
    [z0, z1].flatMap(depth => [-w / 2, w / 2].map(across => sub3([across, 0, depth], target))),
  )
  const needed = (corner: Vector) =>
    Math.abs(dot(corner, toSide)) / halfWidth + dot(corner, TO_CAMERA) / length
  return Math.max(...corners.map(needed)) / length
}

/** Height of the camera that sees the venue from above, its depth running across the screen. */
export function heightOverVenue({ spanZ }: Framing, audienceWidth: number, aspect: number): number {
  const halfX = Math.max((audienceWidth / 2) * 1.15, 4)
  const halfZ = spanZ * 1.15
  return Math.max(halfX / Math.tan(HALF_FIELD), halfZ / (Math.tan(HALF_FIELD) * aspect), 4)
}

/** Half the width and half the height of the flat side view, in the screen's proportions. */
export function sideExtent({ spanY, spanZ }: Framing, aspect: number): { halfW: number; halfH: number } {
  const halfH = Math.max(spanY * 1.3, (spanZ * 1.15) / aspect)
  return { halfW: halfH * aspect, halfH }
}

import type { ArrayProject } from '../../model/array-project'
import type { Catalogue } from '../../model/loudspeakers/loudspeaker-catalogue'
import { D2R } from '../../model/prediction/propagation'

/** Vertical field of view of the perspective camera, degrees. */
export const FIELD_OF_VIEW = 45
const HALF_FIELD = (FIELD_OF_VIEW / 2) * D2R

/** What every view shows: everything from the first array (or the stage's back) to the last row. Metres. */
export interface Framing {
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

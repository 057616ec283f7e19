import { rounded } from '../../../core/numbers'
import { type ArrayMic, type AudiencePlane, earAt } from './array-project'

/** Heights are rounded to 1 cm, m. */
const ROUNDED = 0.0051

/**
 * For a microphone that stands at another depth than `former.z` now, or on another floor than `former.aud`. One at the
 * ears of the audience stays at them, and none is left under the floor. Any other height was chosen, and stays. With
 * `former.y` it goes by that height, whatever the first digits of the same entry have made of it.
 */
export function followEars(
  mic: ArrayMic,
  aud: AudiencePlane,
  former: { y?: number; z?: number; aud?: AudiencePlane },
): void {
  mic.y = former.y ?? mic.y
  const floor = former.aud ?? aud
  const before = earAt(floor, former.z ?? mic.z)
  const ear = earAt(aud, mic.z)
  if (ear === before) return
  // The example's microphones are all as high as the ears of the first row.
  const isAtEars = [before, floor.ear].some(height => Math.abs(mic.y - height) < ROUNDED)
  // One in a pit, below 0 m, is under no floor.
  const isCovered = mic.y >= 0 && mic.y < ear - aud.ear
  if (isAtEars || isCovered) mic.y = rounded(ear, 2)
}

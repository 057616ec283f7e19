import { Matrix4, Vector3 } from 'three'
import { type ArraySpeaker, isSubGroup } from '../../model/array-project'
import type { LoudspeakerModel } from '../../model/loudspeakers/loudspeaker-model'
import { type AcousticElement, elementsOf } from '../../model/prediction/elements'
import { along } from '../../model/vectors'
import { acousticScene } from '../active-speakers'
import { sized } from './shapes'

/** One box as it hangs or stands in the venue. */
export interface Cabinet {
  element: AcousticElement
  /** The cabinet's own frame around the middle of its box, in metres: z runs along its aim, y up. */
  frame: Matrix4
  w: number
  h: number
  d: number
  /** The unit box in its place. */
  box: Matrix4
}

/** Cabinets of an array are drawn a little lower than their pitch, so that they read as separate boxes. */
const GAP = 0.96
/** For a model that doesn't tell its height, m. */
const USUAL_HEIGHT = 0.55

const heightOf = ({ kind, h, elH }: LoudspeakerModel) =>
  kind === 'array' && elH ? GAP * elH : (h ?? elH ?? USUAL_HEIGHT)

/** The cabinets that aren't muted one by one. */
export function cabinetsOf(speaker: ArraySpeaker, model: LoudspeakerModel): Cabinet[] {
  const [w, h, d] = [model.w, heightOf(model), model.d]
  return elementsOf(speaker, acousticScene()).map(element => {
    const { f, r, u } = element.b
    // A hanging or single box is known by its front face, a sub group's by its middle.
    const middle = isSubGroup(speaker) ? element.p : along(element.p, f, -d / 2)
    const frame = new Matrix4()
      .makeBasis(new Vector3(...r).negate(), new Vector3(...u), new Vector3(...f))
      .setPosition(...middle)
    return { element, frame, w, h, d, box: frame.clone().multiply(sized(w, h, d)) }
  })
}

import { earliestArrivalAt, elementsOf } from '../../model/prediction/elements'
import { bandFreqs, predict } from '../../model/prediction/prediction'
import type { Vector } from '../../model/vectors'
import { acousticScene, audibleSpeakers } from '../active-speakers'
import { P } from '../project-store'

const KHZ = bandFreqs(1000)

/** When and how loud each speaker arrives at a point on its own, the earliest first. Solo plays no part. */
export function arrivalsAt(point: Vector) {
  const now = acousticScene()
  return audibleSpeakers()
    .filter(({ id }) => !now.dspProfile?.(id)?.mute)
    .map(speaker => {
      const elements = elementsOf(speaker, now)
      // A speaker whose cabinets are all muted never arrives.
      const { distanceM, arrivalMs } = earliestArrivalAt(elements, point) ?? NEVER
      const levelDb = predict(point, KHZ, false, elements, { walls: P.walls })
      return { name: speaker.name, distanceM, arrivalMs, levelDb }
    })
    .sort((a, b) => (a.arrivalMs === b.arrivalMs ? 0 : a.arrivalMs - b.arrivalMs))
}

const NEVER = { distanceM: Number.POSITIVE_INFINITY, arrivalMs: Number.POSITIVE_INFINITY }

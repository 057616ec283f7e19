import { rounded } from '../../../../core/numbers'
import type { TestSignal } from '../../model/array-project'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import { elementsOf } from '../../model/prediction/elements'
import { bandFreqs, predict } from '../../model/prediction/prediction'
import type { Vector } from '../../model/vectors'
import { acousticScene, audibleSpeakers, ELS } from '../active-speakers'
import { P } from '../project-store'

/** How far a signal's peaks stand over its average, dB. */
export const TEST_SIGNALS: Record<TestSignal, { name: string; crestDb: number }> = {
  pink: { name: 'Pink Noise', crestDb: 12 },
  mnoise: { name: 'M-Noise', crestDb: 12 },
  bnoise: { name: 'B-Noise', crestDb: 9 },
  sine: { name: 'Sine (test tone)', crestDb: 3 },
}

/** What the system reaches at a point as it is set now, and what that leaves below the target's peaks. */
export function headroomAt(point: Vector) {
  const { targetSpl, signal } = P.headroom
  // A project file may name a signal that we don't know.
  const crestDb = TEST_SIGNALS[signal]?.crestDb ?? 12
  const averageDb = predict(point, bandFreqs('bb'), false, ELS, { walls: P.walls })
  const peakDb = averageDb + crestDb
  return { crestDb, averageDb, peakDb, headroomDb: targetSpl - peakDb }
}

interface SpeakerHeadroom {
  name: string
  /** The model's display name. */
  model: string
  /** Rated level at 1 m, dB SPL. */
  maxSpl: number
  gain: number
  headroomDb: number
}

/** How far each speaker stands below its rating with every gain that the map plays, the tightest first. */
export function speakerHeadroomRows(): SpeakerHeadroom[] {
  const now = acousticScene()
  return audibleSpeakers()
    .map(speaker => {
      const { name: model, spl } = MODELS.get(speaker.model)!
      // The loudest cabinet reaches its limit first.
      const loudest = Math.max(...elementsOf(speaker, now).map(({ lvl }) => lvl))
      const { name, gain } = speaker
      return { name, model, maxSpl: spl, gain, headroomDb: rounded(spl - loudest, 2) }
    })
    .sort((a, b) => (a.headroomDb === b.headroomDb ? 0 : a.headroomDb - b.headroomDb))
}

import { rounded } from '../../../../core/numbers'
import { MODELS } from '../../model/loudspeakers/loudspeaker-catalogue'
import { type AcousticElement, elementsOf, sourceOf } from '../../model/prediction/elements'
import { bandFreqs, predict } from '../../model/prediction/prediction'
import { C } from '../../model/prediction/propagation'
import { sub3, type Vector } from '../../model/vectors'
import { acousticScene, audibleSpeakers, ELS, rebuildEls } from '../active-speakers'
import { P } from '../project-store'

/**
 * The level in dB SPL at a point in metres, unweighted; −Infinity when nothing sounds. `band` is a centre frequency
 * in Hz, "subbb" (20 to 120 Hz) or "bb" (30 Hz to 16 kHz).
 */
export const predictAt = (x: number, y: number, z: number, band?: string | number, coherent?: boolean) =>
  levelAt([x, y, z], bandFreqs(band || '1000', 5), coherent)

/** The same, averaged over frequencies in Hz; 1 kHz without any. */
export const predictAtFreqs = (x: number, y: number, z: number, freqsHz?: number[], coherent?: boolean) =>
  levelAt([x, y, z], Array.isArray(freqsHz) && freqsHz.length ? freqsHz : [1000], coherent)

function levelAt(point: Vector, freqs: readonly number[], coherent = true): number {
  rebuildEls()
  return predict(point, freqs, coherent !== false, ELS, { walls: P.walls })
}

/** One cabinet as Audio Sim plays it. */
interface AudioSimSource {
  speaker: string
  dB: number
  /** null without a microphone, where the speakers' own settings are all that is known. */
  distanceM: number | null
  arrivalMs: number
  polarityInverted: boolean
  /** After the first arrival of all. */
  delayMs: number
}

/** Closer than this a cabinet gets no louder, m. */
const NEAREST = 0.1

/** What the first microphone hears of every cabinet. */
export function getAudioSimSources(): AudioSimSource[] {
  const mic = P.mic.at(0)
  const sources = audibleSpeakers().flatMap(speaker => {
    if (mic) {
      const point: Vector = [mic.x, mic.y, mic.z]
      return elementsOf(speaker, acousticScene()).map(element => heard(element, speaker.name, point))
    }
    const dB = MODELS.get(speaker.model)!.spl + speaker.gain
    return {
      speaker: speaker.name,
      dB,
      distanceM: null,
      arrivalMs: speaker.delay,
      polarityInverted: speaker.pol,
    }
  })
  const first = Math.min(...sources.map(({ arrivalMs }) => arrivalMs))
  return sources.map(source => ({ ...source, delayMs: rounded(source.arrivalMs - first, 3) }))
}

function heard(element: AcousticElement, speaker: string, point: Vector): Omit<AudioSimSource, 'delayMs'> {
  const distanceM = Math.max(NEAREST, Math.hypot(...sub3(point, sourceOf(element))))
  return {
    speaker,
    dB: element.lvl - 20 * Math.log10(distanceM),
    distanceM,
    arrivalMs: (distanceM / C + element.delay) * 1000,
    polarityInverted: element.pol,
  }
}

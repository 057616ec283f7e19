// In which direction a loudspeaker pushes.
import { atLag } from './impulse-response'

export type Polarity = 'normal' | 'inverted'
/** As a measurement tells it: some loudspeakers push both ways. */
export type HeardPolarity = Polarity | 'unknown'

export const isPolarity = (value: unknown): value is HeardPolarity =>
  value === 'normal' || value === 'inverted' || value === 'unknown'

/** How far around a lag the smoothing looks, and how far around the arrival the push may lie, s. */
const SMOOTHED = 0.001
const AT_ARRIVAL = 0.0002
/** From this share of the strongest push on, one the other way leaves the direction in doubt. */
const DOUBTFUL = 0.7

/** Where a top's bass and treble lie, Hz, and how far around a moment they are heard, s: most reflections come later. */
const BASS = { hertz: 300, around: 0.0015 }
const TREBLE = { hertz: 14_000, around: 0.00015 }
/** How far from the arrival the treble may be strongest, s, and the steps in which it is sought, in samples. */
const TREBLE_NEAR = 0.0001
const TREBLE_STEP = 0.25
/** The cosine of a phase that is too near to 90° to tell a direction. */
const SIDEWAYS = Math.cos((75 * Math.PI) / 180)

const directionOf = (push: number) => (push > 0 ? 'normal' : 'inverted')

/** The direction of what a whitened correlation holds below some 1 kHz. */
function pushBelow1k(correlation: Float64Array, arrival: number, sampleRate: number): HeardPolarity {
  const width = Math.round(SMOOTHED * sampleRate)
  const near = Math.round(AT_ARRIVAL * sampleRate)
  let forward = 0
  let backward = 0
  for (let lag = arrival - near; lag <= arrival + near; lag++) {
    let push = 0
    for (let i = -width; i <= width; i++)
      push += atLag(correlation, lag + i) * Math.exp((-2 * Math.PI * 1000 * Math.abs(i)) / sampleRate)
    forward = Math.max(forward, push)
    backward = Math.max(backward, -push)
  }
  const isInDoubt = Math.min(forward, backward) >= DOUBTFUL * Math.max(forward, backward)
  return isInDoubt ? 'unknown' : directionOf(forward - backward)
}

/** How strong a band is at a moment, which may lie between two lags, and how much of that pushes forward. */
function bandAt(correlation: Float64Array, at: number, { hertz, around }: typeof BASS, sampleRate: number) {
  const width = around * sampleRate
  let forward = 0
  let sideways = 0
  for (let lag = Math.ceil(at - width); lag <= at + width; lag++) {
    const heard = atLag(correlation, lag) * Math.cos((Math.PI * (lag - at)) / (2 * width)) ** 2
    const angle = (2 * Math.PI * hertz * (lag - at)) / sampleRate
    forward += heard * Math.cos(angle)
    sideways += heard * Math.sin(angle)
  }
  return { forward, size: Math.hypot(forward, sideways) }
}

function bassPush(correlation: Float64Array, arrival: number, sampleRate: number): HeardPolarity {
  const { forward, size } = bandAt(correlation, arrival, BASS, sampleRate)
  return Math.abs(forward) <= SIDEWAYS * size ? 'unknown' : directionOf(forward)
}

/** Where it is strongest, between the samples too: these lie too far apart for its sign. */
function treblePush(correlation: Float64Array, arrival: number, sampleRate: number): Polarity {
  const near = TREBLE_NEAR * sampleRate
  let strongest = { forward: 0, size: 0 }
  for (let at = arrival - near; at <= arrival + near; at += TREBLE_STEP) {
    const band = bandAt(correlation, at, TREBLE, sampleRate)
    if (band.size > strongest.size) strongest = band
  }
  return directionOf(strongest.forward)
}

/**
 * The peak of a whitened correlation is made of treble, where a crossover may have turned the phase. What adds up or
 * cancels beside another loudspeaker is the push below some 1 kHz.
 *
 * A crossover at 1 kHz turns that as well, and some midranges are reversed by design. Then bass and treble push the other
 * way, and a good loudspeaker would be turned over: the push counts with one of them on its side.
 */
export function polarityAt(correlation: Float64Array, arrival: number, sampleRate: number): HeardPolarity {
  const push = pushBelow1k(correlation, arrival, sampleRate)
  const others = [bassPush, treblePush].map(pushOf => pushOf(correlation, arrival, sampleRate))
  return others.includes(push) ? push : 'unknown'
}

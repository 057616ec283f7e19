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

/** The strongest push either way at an arrival, of what a whitened correlation holds below some `hertz`. */
function pushesBelow(
  hertz: number,
  correlation: Float64Array,
  arrival: number,
  sampleRate: number,
): { forward: number; backward: number } {
  const width = Math.round(SMOOTHED * sampleRate)
  const near = Math.round(AT_ARRIVAL * sampleRate)
  let forward = 0
  let backward = 0
  for (let lag = arrival - near; lag <= arrival + near; lag++) {
    let push = 0
    for (let i = -width; i <= width; i++)
      push += atLag(correlation, lag + i) * Math.exp((-2 * Math.PI * hertz * Math.abs(i)) / sampleRate)
    forward = Math.max(forward, push)
    backward = Math.max(backward, -push)
  }
  return { forward, backward }
}

/**
 * The peak of a whitened correlation is made of treble, where a crossover may have turned the phase. What adds up or
 * cancels beside another loudspeaker is the push below some 1 kHz.
 */
export function polarityAt(correlation: Float64Array, arrival: number, sampleRate: number): HeardPolarity {
  const { forward, backward } = pushesBelow(1000, correlation, arrival, sampleRate)
  const isForward = forward > backward
  const isInDoubt = Math.min(forward, backward) >= DOUBTFUL * Math.max(forward, backward)
  // A steep crossover at 1 kHz turns the phase even there, and an octave lower no more.
  const lower = pushesBelow(500, correlation, arrival, sampleRate)
  if (isInDoubt || isForward !== lower.forward > lower.backward) return 'unknown'
  return isForward ? 'normal' : 'inverted'
}

// A trace for the tests and benchmarks.
import { cascadeResponseAt, type EqFilter } from '../../../core/signal/filter-response'
import { phaseOfDelay, wrapBelow180 } from '../../../core/signal/phase'
import { binFrequencies } from '../dsp/transform'
import type { MeasTrace } from './trace'

/** One side of a fourth-order Linkwitz-Riley crossover. */
export const linkwitzRiley = (type: 'lowpass' | 'highpass', freq = 100): EqFilter[] =>
  Array(2).fill({ type, freq, gainDb: 0, q: Math.SQRT1_2, bypass: false })

/** What a capture at `sampleRate` gives for a loudspeaker that is these filters, with the given delay and polarity. */
export function exampleTrace(
  given: Partial<MeasTrace> = {},
  filters: EqFilter[] = [],
  sampleRate = 48_000,
): MeasTrace {
  const { delayMs = 0, polarity = 'normal', freqs = [...binFrequencies(2049, sampleRate, 4096)] } = given
  const response = freqs.map(hertz => cascadeResponseAt(filters, hertz, 48_000))
  const turn = (hertz: number) => phaseOfDelay(hertz, delayMs) + (polarity === 'normal' ? 0 : 180)
  return {
    id: 1,
    label: 'Top',
    micLabel: 'Mic 1',
    freqs,
    magDb: response.map(({ db }) => db),
    phaseDeg: response.map(({ deg }, i) => wrapBelow180(deg + turn(freqs[i]))),
    coherence: freqs.map(() => 1),
    delayMs,
    polarity,
    distanceM: 0,
    ...given,
  }
}

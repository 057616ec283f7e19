import type { AcousticElement } from './elements'
import { type Obstacles, predict } from './prediction'
import type { Vector } from './vectors'

/** The frequencies of every response plot and trace: 1/12 octave apart, 25 Hz to about 19.18 kHz. */
export const RF: readonly number[] = responseFrequencies()

function responseFrequencies(): number[] {
  const freqs: number[] = []
  for (let f = 25; f <= 20000; f *= 2 ** (1 / 12)) freqs.push(f)
  return freqs
}

/** Coherent level at each frequency of `RF`, the energy average of three frequencies 1.5 % apart. */
export const coherentResponse = (pt: Vector, els: readonly AcousticElement[], obstacles?: Obstacles) =>
  RF.map(f => predict(pt, [0.985 * f, f, 1.015 * f], true, els, obstacles))

/** Power sum at each frequency of `RF`. */
export const powerResponse = (pt: Vector, els: readonly AcousticElement[], obstacles?: Obstacles) =>
  RF.map(f => predict(pt, [f], false, els, obstacles))

import type { Vector } from '../vectors'
import type { AcousticElement } from './elements'
import type { Obstacles } from './prediction'
import { PreparedPrediction } from './prepared-prediction'

/** The frequencies of every response plot and trace: 1/12 octave apart, 25 Hz to about 19.18 kHz. */
export const RF: readonly number[] = responseFrequencies()

function responseFrequencies(): number[] {
  const freqs: number[] = []
  for (let f = 25; f <= 20000; f *= 2 ** (1 / 12)) freqs.push(f)
  return freqs
}

/** Three frequencies 1.5 % apart make one value of a coherent curve, which is jagged otherwise. */
const SPREAD = [0.985, 1, 1.015]

type Response = (els: readonly AcousticElement[]) => number[]

/** The coherent response at one point, dB SPL at each of `RF`, for elements that change between the calls. */
export function preparedResponse(pt: Vector, obstacles?: Obstacles): Response {
  const freqs = RF.flatMap(f => SPREAD.map(factor => factor * f))
  return response(pt, freqs, true, obstacles)
}

export const coherentResponse = (pt: Vector, els: readonly AcousticElement[], obstacles?: Obstacles) =>
  preparedResponse(pt, obstacles)(els)

/** The same for the power sum. */
export const preparedPowerResponse = (pt: Vector, obstacles?: Obstacles): Response =>
  response(pt, RF, false, obstacles)

/** The energy average over neighbouring frequencies, as many for each value. */
function response(pt: Vector, freqs: readonly number[], coherent: boolean, obstacles?: Obstacles): Response {
  const [x, y, z] = pt.map(coordinate => Float64Array.of(coordinate))
  const prediction = new PreparedPrediction({ points: { x, y, z }, freqs, coherent, obstacles })
  const together = freqs.length / RF.length
  return els => {
    prediction.play(els)
    const powers = prediction.spectrum(0)
    return RF.map((_, i) => {
      let energy = 0
      for (let j = 0; j < together; j++) energy += powers[i * together + j]
      return 10 * Math.log10(energy / together)
    })
  }
}

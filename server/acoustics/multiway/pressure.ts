import type { Pressure } from '../loudspeaker'

// Arithmetic on complex curves. A factor has the form of a pressure, too.

export const silence = (length: number): Pressure => ({
  pressureRe: new Float64Array(length),
  pressureIm: new Float64Array(length),
})

export function sum(pressures: readonly Pressure[]): Pressure {
  const total = silence(pressures[0].pressureRe.length)
  for (const { pressureRe, pressureIm } of pressures) {
    for (let i = 0; i < pressureRe.length; i++) {
      total.pressureRe[i] += pressureRe[i]
      total.pressureIm[i] += pressureIm[i]
    }
  }
  return total
}

export function product({ pressureRe, pressureIm }: Pressure, factor: Pressure): Pressure {
  const result = silence(pressureRe.length)
  for (let i = 0; i < pressureRe.length; i++) {
    result.pressureRe[i] = pressureRe[i] * factor.pressureRe[i] - pressureIm[i] * factor.pressureIm[i]
    result.pressureIm[i] = pressureRe[i] * factor.pressureIm[i] + pressureIm[i] * factor.pressureRe[i]
  }
  return result
}

export const scaled = ({ pressureRe, pressureIm }: Pressure, factors: ArrayLike<number>): Pressure => ({
  pressureRe: pressureRe.map((value, i) => value * factors[i]),
  pressureIm: pressureIm.map((value, i) => value * factors[i]),
})

/** The factor of a sound that arrives in equal shares after each of the `delays` (s): the mean of e^(−jωτ). */
export function arriving(frequencies: Float64Array, delays: readonly number[]): Pressure {
  const factor = silence(frequencies.length)
  for (const delay of delays) {
    for (let i = 0; i < frequencies.length; i++) {
      const angle = -2 * Math.PI * frequencies[i] * delay
      factor.pressureRe[i] += Math.cos(angle) / delays.length
      factor.pressureIm[i] += Math.sin(angle) / delays.length
    }
  }
  return factor
}

/** Group delay of that factor, s: Re(Σ τ e^(−jωτ) / Σ e^(−jωτ)). In a null it has none of its own, and gets the mean. */
export function arrivalDelay(frequency: number, delays: readonly number[]): number {
  if (delays.length === 1) return delays[0]
  let [re, im, weightedRe, weightedIm, total] = [0, 0, 0, 0, 0]
  for (const delay of delays) {
    const angle = -2 * Math.PI * frequency * delay
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
    re += cos
    im += sin
    weightedRe += delay * cos
    weightedIm += delay * sin
    total += delay
  }
  const square = re * re + im * im
  return square < 1e-12 ? total / delays.length : (weightedRe * re + weightedIm * im) / square
}

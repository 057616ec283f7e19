import { REFERENCE_PRESSURE } from '../../../core/air'
import { toDegrees } from '../../../core/geometry/angles'
import type { Pressure, Response } from '../loudspeaker'

export const roundedHalfUp = (value: number, decimals: number): number => {
  const unit = 10 ** decimals
  // Adding 0 turns −0 into 0.
  return Math.round(value * unit) / unit + 0
}

/** 400 steps of equal ratio from 10 Hz to 20 kHz, each a frequency with one decimal that is then really computed. */
export const FREQUENCIES = Float64Array.from({ length: 400 }, (_, i) =>
  roundedHalfUp(10 * 2000 ** (i / 399), 1),
)

/** Nothing that is left of a sound below this level means anything, dB. */
const SILENCE = -200

/** dB SPL */
export function levelAt({ pressureRe, pressureIm }: Pressure, i: number): number {
  const square = pressureRe[i] ** 2 + pressureIm[i] ** 2
  return Math.max(SILENCE, 10 * Math.log10(square / REFERENCE_PRESSURE ** 2))
}

/** Degrees, −180 to 180 */
export function phaseAt({ pressureRe, pressureIm }: Pressure, i: number): number {
  return toDegrees(Math.atan2(pressureIm[i], pressureRe[i]))
}

/** A list of `length` values. `Array.from` takes several times as long, and a reply holds dozens of curves. */
export function curveOf(length: number, valueAt: (i: number) => number): number[] {
  const curve = new Array<number>(length)
  for (let i = 0; i < length; i++) curve[i] = valueAt(i)
  return curve
}

export const levels = (pressure: Pressure): number[] =>
  curveOf(pressure.pressureRe.length, i => levelAt(pressure, i))

/** dB SPL, as a reply holds them. */
export const roundedLevels = (pressure: Pressure): number[] =>
  curveOf(pressure.pressureRe.length, i => roundedHalfUp(levelAt(pressure, i), 2))

/** The five curves of a reply, in its units. */
export function replyCurves(response: Omit<Response, 'rearMouth' | 'frontMouth'>) {
  const { frequencies, impedanceRe, impedanceIm, groupDelay, excursion } = response
  const curve = (decimals: number, valueAt: (i: number) => number) =>
    curveOf(frequencies.length, i => roundedHalfUp(valueAt(i), decimals))
  return {
    spl: roundedLevels(response),
    phase: curve(1, i => phaseAt(response, i)),
    impedance: curve(2, i => Math.sqrt(impedanceRe[i] ** 2 + impedanceIm[i] ** 2)),
    groupDelay: curve(3, i => groupDelay[i] * 1000),
    excursion: curve(4, i => excursion[i] * 1000),
  }
}

/** Lowest frequency at which the curve comes up to a level; between two points the curve is a straight line. */
export function reaches(frequencies: Float64Array, curve: number[], level: number): number {
  const i = curve.findIndex(value => value >= level)
  if (i <= 0) return frequencies[Math.max(0, i)]
  const share = (level - curve[i - 1]) / (curve[i] - curve[i - 1])
  return frequencies[i - 1] * (frequencies[i] / frequencies[i - 1]) ** share
}

/** Half an octave on the frequency grid. */
const WINDOW = 18

/** The highest level that the curve keeps for half an octave on average: a single resonance is no passband. */
export function passbandLevel(levels: readonly number[]): number {
  let sum = 0
  let highest = Number.NEGATIVE_INFINITY
  levels.forEach((level, i) => {
    sum += level - (i < WINDOW ? 0 : levels[i - WINDOW])
    if (i >= WINDOW - 1) highest = Math.max(highest, sum / WINDOW)
  })
  return highest
}

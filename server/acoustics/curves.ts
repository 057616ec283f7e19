import { REFERENCE_PRESSURE } from './driver'
import type { Response } from './loudspeaker'

export const rounded = (value: number, decimals: number): number => {
  const unit = 10 ** decimals
  // Adding 0 turns −0 into 0.
  return Math.round(value * unit) / unit + 0
}

/** 400 steps of equal ratio from 10 Hz to 20 kHz, each a frequency with one decimal that is then really computed. */
export const FREQUENCIES = Float64Array.from({ length: 400 }, (_, i) => rounded(10 * 2000 ** (i / 399), 1))

/** Nothing that is left of a sound below this level means anything, dB. */
const SILENCE = -200

export function levels({ pressureRe, pressureIm }: Response): number[] {
  return Array.from(pressureRe, (re, i) => {
    const pressure = Math.hypot(re, pressureIm[i])
    return Math.max(SILENCE, 20 * Math.log10(pressure / REFERENCE_PRESSURE))
  })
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

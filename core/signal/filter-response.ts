// Second-order EQ sections after R. Bristow-Johnson's Audio EQ Cookbook.

import { toDegrees } from '../geometry/angles'
import { magnitudeDb } from './decibels'
import { wrapBelow180 } from './phase'

/** One parametric filter of a loudspeaker's processing. */
export interface EqFilter {
  type: 'peaking' | 'lowshelf' | 'highshelf' | 'lowpass' | 'highpass'
  /** Centre or corner frequency, Hz. */
  freq: number
  /** Read by the peaking and shelf types. */
  gainDb: number
  q: number
  bypass: boolean
}

/** A second-order section, normalised so that a0 = 1. */
interface BiquadCoefficients {
  b0: number
  b1: number
  b2: number
  a1: number
  a2: number
}

/** Magnitude in dB and phase in degrees at one frequency. */
export interface FilterResponse {
  db: number
  deg: number
}

const SMALLEST_Q = 1e-6

/** The section for one filter. The high- and low-pass ignore the gain; an unknown type counts as a low-pass. */
export function rbjBiquad(
  type: string,
  freq: number,
  gainDb: number,
  Q: number,
  sampleRate: number,
): BiquadCoefficients {
  const A = 10 ** (gainDb / 40)
  const w0 = (2 * Math.PI * freq) / sampleRate
  const cos = Math.cos(w0)
  const alpha = Math.sin(w0) / (2 * Math.max(SMALLEST_Q, Q))
  const slope = 2 * Math.sqrt(A) * alpha
  const normalised = (b0: number, b1: number, b2: number, a0: number, a1: number, a2: number) => ({
    b0: b0 / a0,
    b1: b1 / a0,
    b2: b2 / a0,
    a1: a1 / a0,
    a2: a2 / a0,
  })
  switch (type) {
    case 'peaking':
      return normalised(1 + alpha * A, -2 * cos, 1 - alpha * A, 1 + alpha / A, -2 * cos, 1 - alpha / A)
    case 'lowshelf':
      return normalised(
        A * (A + 1 - (A - 1) * cos + slope),
        2 * A * (A - 1 - (A + 1) * cos),
        A * (A + 1 - (A - 1) * cos - slope),
        A + 1 + (A - 1) * cos + slope,
        -2 * (A - 1 + (A + 1) * cos),
        A + 1 + (A - 1) * cos - slope,
      )
    case 'highshelf':
      return normalised(
        A * (A + 1 + (A - 1) * cos + slope),
        -2 * A * (A - 1 + (A + 1) * cos),
        A * (A + 1 + (A - 1) * cos - slope),
        A + 1 - (A - 1) * cos + slope,
        2 * (A - 1 - (A + 1) * cos),
        A + 1 - (A - 1) * cos - slope,
      )
    case 'highpass':
      return normalised((1 + cos) / 2, -(1 + cos), (1 + cos) / 2, 1 + alpha, -2 * cos, 1 - alpha)
    default:
      return normalised((1 - cos) / 2, 1 - cos, (1 - cos) / 2, 1 + alpha, -2 * cos, 1 - alpha)
  }
}

/** H(z) = (b0 + b1·z⁻¹ + b2·z⁻²) / (1 + a1·z⁻¹ + a2·z⁻²) at z = e^(iω). */
export function biquadResponseAt(coef: BiquadCoefficients, freq: number, sampleRate: number): FilterResponse {
  const w = (2 * Math.PI * freq) / sampleRate
  const [cos1, sin1, cos2, sin2] = [Math.cos(w), Math.sin(w), Math.cos(2 * w), Math.sin(2 * w)]
  const zeroRe = coef.b0 + coef.b1 * cos1 + coef.b2 * cos2
  const zeroIm = -coef.b1 * sin1 - coef.b2 * sin2
  const poleRe = 1 + coef.a1 * cos1 + coef.a2 * cos2
  const poleIm = -coef.a1 * sin1 - coef.a2 * sin2
  const pole2 = poleRe * poleRe + poleIm * poleIm
  const re = (zeroRe * poleRe + zeroIm * poleIm) / pole2
  const im = (zeroIm * poleRe - zeroRe * poleIm) / pole2
  return {
    db: magnitudeDb(Math.hypot(re, im)),
    deg: toDegrees(Math.atan2(im, re)),
  }
}

/** The sections of those filters that aren't bypassed. A Q of 0 counts as 1. */
export const sectionsOf = (filters: readonly EqFilter[], sampleRate: number) =>
  filters
    .filter(({ bypass }) => !bypass)
    .map(({ type, freq, gainDb, q }) => rbjBiquad(type, freq, gainDb || 0, q || 1, sampleRate))

/** Filters in series. The phase is wrapped to −180 … 180 degrees, 180 itself reads −180. */
export function cascadeResponseAt(
  filters: readonly EqFilter[],
  freq: number,
  sampleRate: number,
): FilterResponse {
  let [db, deg] = [0, 0]
  for (const section of sectionsOf(filters, sampleRate)) {
    const response = biquadResponseAt(section, freq, sampleRate)
    db += response.db
    deg += response.deg
  }
  return { db, deg: wrapBelow180(deg) }
}

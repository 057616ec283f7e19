import { powerDb, powerOfDb } from '../../../core/signal/decibels'
import { firstFrom, nearestInPitch } from './frequency-search'

/** Centre and edges, Hz. A frequency on the upper edge belongs to the next band. */
export interface OctaveBand {
  fc: number
  fLo: number
  fHi: number
}

export interface BandLevel {
  fc: number
  /** −Infinity for a band that holds no bin. */
  db: number
}

/** Bands 1/`fracOct` octave wide with their centres at 1 kHz · 2^(n/`fracOct`), by default from 20 Hz to 20 kHz. */
export function octaveBands(fracOct: number, fMin?: number, fMax?: number): OctaveBand[] {
  const first = Math.ceil(fracOct * Math.log2((fMin || 20) / 1000))
  const last = Math.floor(fracOct * Math.log2((fMax || 20_000) / 1000))
  const at = (n: number) => 1000 * 2 ** (n / fracOct)
  return Array.from({ length: last - first + 1 }, (_, i) => first + i).map(n => ({
    fc: at(n),
    fLo: at(n - 0.5),
    fHi: at(n + 0.5),
  }))
}

export function powersOf(magDb: ArrayLike<number>): Float64Array {
  const powers = new Float64Array(magDb.length)
  for (let i = 0; i < powers.length; i++) powers[i] = powerOfDb(magDb[i])
  return powers
}

/** The level of each band's bins, summed or averaged. `freqs` ascend, so a band's bins stand together. */
export function bandLevels(
  powers: Float64Array,
  freqs: ArrayLike<number>,
  bands: readonly OctaveBand[],
  combine: 'sum' | 'mean',
): BandLevel[] {
  return bands.map(({ fc, fLo, fHi }) => {
    const [from, to] = [firstFrom(freqs, fLo), firstFrom(freqs, fHi)]
    if (to <= from) return { fc, db: Number.NEGATIVE_INFINITY }
    let sum = 0
    for (let i = from; i < to; i++) sum += powers[i]
    return { fc, db: powerDb(combine === 'sum' ? sum : sum / (to - from)) }
  })
}

/** The power within each band: what an analyser shows. */
export const bandEnergyFromSpectrum = (
  magDb: ArrayLike<number>,
  freqs: ArrayLike<number>,
  bands: readonly OctaveBand[],
) => bandLevels(powersOf(magDb), freqs, bands, 'sum')

/** The mean power of each band's bins: a flat response stays flat. */
export const bandAverageFromSpectrum = (
  magDb: ArrayLike<number>,
  freqs: ArrayLike<number>,
  bands: readonly OctaveBand[],
) => bandLevels(powersOf(magDb), freqs, bands, 'mean')

/** A step curve: each point takes the average of the nearest band, or keeps its own level where that is empty. */
export function smoothedMagDb(
  freqs: ArrayLike<number>,
  magDb: ArrayLike<number>,
  fracOct?: number,
): Float64Array {
  const levels = bandAverageFromSpectrum(magDb, freqs, octaveBands(fracOct || 3))
  const centres = levels.map(({ fc }) => fc)
  return Float64Array.from(magDb).map((own, i) => {
    const { db } = levels[nearestInPitch(centres, freqs[i])]
    return Number.isFinite(db) ? db : own
  })
}

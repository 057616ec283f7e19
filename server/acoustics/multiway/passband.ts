import type { Rejections } from '../../../contract/multiway-request'
import { clamp } from '../../../core/numbers'
import { magnitudeOfDb } from '../../../core/signal/decibels'
import type { Pressure } from '../loudspeaker'
import { FREQUENCIES, levelAt, levels, passbandLevel, reaches, roundedHalfUp } from '../results/curves'
import type { Band, Sound } from './band'
import { sum } from './pressure'

/** Where the system plays: from F3 up to its highest low-pass corner. */
export interface Passband {
  /** Hz */
  f3: number
  f10: number
  /** Its first and last place in `FREQUENCIES`. It holds at least one frequency. */
  first: number
  last: number
}

/** Bands that begin within half an octave of the lowest play the bass with it, as two subwoofers do. */
const SAME_BASS = Math.SQRT2

/** dB by which the bass bands may cancel each other before what is left no longer counts as a passband. */
const CANCELLED = 40

/** dB: a null in one direction says nothing more for being deeper than this. */
const GREATEST_REJECTION = 40

/** The level that −3 dB counts from, as for one driver: the sensitivity, unless the curve stays below it. */
function referenceLevel(bands: readonly Band[], spl: readonly number[]): number {
  const inPhase = bands.reduce(
    (total, { gain, box }) => total + gain * magnitudeOfDb(box.driver.sensitivity),
    0,
  )
  return Math.min(20 * Math.log10(inPhase), passbandLevel(spl))
}

/** Prepares the search for the passband of these bands, which then takes them with any delays. */
export function passbandFinder(bands: readonly Band[]): (bands: readonly Band[], spl: number[]) => Passband {
  const alone = bands.map(band => {
    const spl = levels(band.undelayed.front)
    const reference = referenceLevel([band], spl)
    return { spl, reference, f3: reaches(FREQUENCIES, spl, reference - 3) }
  })
  const lowest = alone.reduce((lower, band) => (band.f3 < lower.f3 ? band : lower))
  const top = Math.max(...bands.map(({ group }) => group.crossoverHigh || Number.POSITIVE_INFINITY))

  return (delayedBands, spl) => {
    const bass = delayedBands.filter((_, i) => alone[i].f3 <= lowest.f3 * SAME_BASS)
    const reference =
      bass.length === 1
        ? lowest.reference
        : referenceLevel(bass, levels(sum(bass.map(band => band.sound.front))))
    // Of a system that cancels itself, the limits of its lowest band are all that can be said.
    const isHeard = reference > lowest.reference - CANCELLED && spl.some(level => level >= reference - 3)
    const edges = isHeard ? { spl, reference } : lowest
    const [f3, f10] = [3, 10].map(drop =>
      roundedHalfUp(reaches(FREQUENCIES, edges.spl, edges.reference - drop), 1),
    )
    const first = FREQUENCIES.findIndex(frequency => frequency >= f3)
    const last = FREQUENCIES.findLastIndex(frequency => frequency <= top)
    return { f3, f10, first, last: Math.max(first, last) }
  }
}

/** By how much the front is louder than each other side, as the mean over the passband. */
export function rejections(sound: Sound, front: readonly number[], { first, last }: Passband): Rejections {
  const rejection = (other: Pressure) => {
    let total = 0
    for (let i = first; i <= last; i++) {
      total += clamp(front[i] - levelAt(other, i), -GREATEST_REJECTION, GREATEST_REJECTION)
    }
    return roundedHalfUp(total / (last - first + 1), 1)
  }
  return {
    avgFrontToBackRejection_dB: rejection(sound.rear),
    avgFrontToLeftRejection_dB: rejection(sound.left),
    avgFrontToRightRejection_dB: rejection(sound.right),
  }
}

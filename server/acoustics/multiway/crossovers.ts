import { inLanguage } from '../../language'
import { phaseAt, roundedHalfUp } from '../results/curves'
import { type Band, undelayedAt } from './band'
import type { Group } from './checked-groups'

/** Where one band hands over to a higher one. */
export interface Crossover {
  /** Places of the two in the list of bands. */
  lower: number
  upper: number
  /** Hz, midway between the two corners */
  frequency: number
  /** Degrees by which the lower band is ahead there on the front axis, without the delays of the two. */
  lead: number
}

/** Octaves: corners further apart than this leave a hole or a shared range, not a crossover. */
const WIDEST_GAP = 1

/** Octaves between the low-pass of one group and the high-pass of another; infinite unless that one lies above it. */
function gap(lower: Group, upper: Group): number {
  const endsHigher = !upper.crossoverHigh || upper.crossoverHigh > lower.crossoverHigh
  const isAbove = lower.crossoverHigh > 0 && upper.crossoverLow > lower.crossoverLow && endsHigher
  return isAbove ? Math.abs(Math.log2(upper.crossoverLow / lower.crossoverHigh)) : Number.POSITIVE_INFINITY
}

/** Lowest first. Two bands with a narrow one between them don't meet: each has a nearer neighbour. */
export function crossoversOf(bands: readonly Band[]): Crossover[] {
  const gaps = bands.map(lower => bands.map(upper => gap(lower.group, upper.group)))
  const meet = (lower: number, upper: number) => {
    const octaves = gaps[lower][upper]
    const nearest = [Math.min(...gaps[lower]), Math.min(...gaps.map(row => row[upper]))]
    return octaves <= WIDEST_GAP && nearest.includes(octaves)
  }
  return bands
    .flatMap((_, lower) =>
      bands.flatMap((_, upper) => (meet(lower, upper) ? crossover(bands, lower, upper) : [])),
    )
    .sort((a, b) => a.frequency - b.frequency)
}

function crossover(bands: readonly Band[], lower: number, upper: number): Crossover {
  const frequency = Math.sqrt(bands[lower].group.crossoverHigh * bands[upper].group.crossoverLow)
  const phaseOf = (band: Band) => phaseAt(undelayedAt(band, Float64Array.of(frequency)).front, 0)
  return { lower, upper, frequency, lead: phaseOf(bands[lower]) - phaseOf(bands[upper]) }
}

/** One text for each crossover at which the two bands, with the delays that they have now, are more than 90° apart. */
export function alignmentWarnings(crossovers: readonly Crossover[], bands: readonly Band[]): string[] {
  return crossovers.flatMap(({ frequency, lead, ...places }) => {
    const [lower, upper] = [bands[places.lower], bands[places.upper]]
    const degreesPerMs = (360 * frequency) / 1000
    const turned = lead - degreesPerMs * (lower.group.delayMs - upper.group.delayMs)
    const ahead = turned - 360 * Math.round(turned / 360)
    const apart = Math.abs(ahead)
    if (apart <= 90) return []
    const early = ahead > 0 ? lower : upper
    // In the treble a hundredth of a millisecond is tens of degrees.
    const delayMs = roundedHalfUp(early.group.delayMs + apart / degreesPerMs, 3)
    const [angle, left, corner] = [
      roundedHalfUp(apart, 0),
      roundedHalfUp(180 - apart, 0),
      roundedHalfUp(frequency, 1),
    ]
    return inLanguage({
      id:
        `${lower.name} dan ${upper.name} berbeda fase ${angle}° di crossover ${corner} Hz dan saling melemahkan. ` +
        `Balik polaritas ${upper.name}, sisanya ${left}°, atau atur delay ${early.name} ke ${delayMs} ms.`,
      en:
        `${lower.name} and ${upper.name} are ${angle}° apart at their crossover, ${corner} Hz, and weaken each other. ` +
        `Reverse the polarity of ${upper.name}, which leaves ${left}°, or set the delay of ${early.name} to ${delayMs} ms.`,
    })
  })
}

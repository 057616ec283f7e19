import { HIGHEST_WOOFER_FS } from '../../../core/limits'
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

/** Whether a group's high-pass lies above its own low-pass, so that little gets through. */
export const isShut = ({ crossoverLow, crossoverHigh }: Group) =>
  crossoverHigh > 0 && crossoverLow > crossoverHigh

/** Hz that a tweeter should reach. */
export const TREBLE = 10_000

const endOf = ({ group }: Band) => group.crossoverHigh || Number.POSITIVE_INFINITY

/** What the corners leave to no group at all. A muted one belongs to the design all the same. */
export function rangeWarnings(bands: readonly Band[]): string[] {
  const open = bands.filter(({ group }) => !isShut(group))
  const tweeters = open.filter(({ group }) => group.driver.Fs > HIGHEST_WOOFER_FS)
  return [...holes(open), ...missingTreble(tweeters)]
}

function holes(bands: readonly Band[]): string[] {
  const [first, ...others] = bands.toSorted((a, b) => a.group.crossoverLow - b.group.crossoverLow)
  let lower = first
  return others.flatMap(upper => {
    const [from, to, below] = [endOf(lower), upper.group.crossoverLow, lower.name]
    if (endOf(upper) > from) lower = upper
    if (to <= from * 2 ** WIDEST_GAP) return []
    return inLanguage({
      id:
        `Tidak ada grup yang bermain di antara ${from} dan ${to} Hz: ` +
        `samakan XO High ${below} dan XO Low ${upper.name}, atau tambahkan grup di antaranya.`,
      en:
        `No group plays between ${from} and ${to} Hz: ` +
        `set XO High of ${below} and XO Low of ${upper.name} to one frequency, or add a group in between.`,
    })
  })
}

function missingTreble(tweeters: readonly Band[]): string[] {
  const [highest] = tweeters.toSorted((a, b) => endOf(b) - endOf(a))
  if (!highest || endOf(highest) >= TREBLE) return []
  const [end, { name }] = [endOf(highest), highest]
  return [
    inLanguage({
      id: `Treble berhenti di ${end} Hz: kosongkan XO High ${name}, atau tambahkan tweeter di atasnya.`,
      en: `The treble ends at ${end} Hz: empty XO High of ${name}, or add a tweeter above it.`,
    }),
  ]
}

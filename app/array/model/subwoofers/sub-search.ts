import type { SubLevels, SubSound, SubState } from './sub-sound'
import { acousticDepth, facesBack, type Sub } from './sub-speakers'

/** Step of the delays that are tried, ms. */
export const STEP_MS = 0.5
/** What a delay costs that departs from the textbook otherwise than its neighbour's, dB per ms. Even patterns win. */
const CONT_WEIGHT = 0.4
/** What a polarity costs that does so, dB. */
const POLARITY_PENALTY = 0.01
const REFINE_PASSES = 3
/** Columns this close count as one, and so do places, m. */
const ONE_COLUMN = 0.01

interface SearchSetup {
  subs: readonly Sub[]
  /** The pattern to begin with. */
  seed: readonly SubState[]
  /** They keep their setting. Positions in `subs`, and so is everything below. */
  references: readonly number[]
  /** Delays go from 0 ms to below this one. */
  limitMs: number
  sound: SubSound
  /** Added to each subwoofer while it is heard, ms. */
  arc: readonly number[]
  score(levels: SubLevels): number
  /** Otherwise delays alone are searched, and the seed inverts nothing. */
  inverts: boolean
}

/**
 * Takes the subwoofers in turn and gives each, with those that mirror it, the delay and polarity that sound best beside
 * the others, a little in favour of a pattern that changes evenly from one to the next.
 */
export function coordinateSearch({
  subs,
  seed,
  references,
  limitMs,
  sound,
  arc,
  score,
  inverts,
}: SearchSetup): SubState[] {
  const states = [...seed]
  const heard = () => states.map(({ delay, pol }, i) => ({ delay: delay + arc[i], pol }))
  const steps = Array.from({ length: Math.round(limitMs / STEP_MS) }, (_, k) => k * STEP_MS)
  const sets = mirroredSets(subs, references)
  /** How the last choice departs from the seed. */
  const before = { delay: 0, pol: false }

  for (let pass = 0, hasChanged = true; hasChanged && pass < REFINE_PASSES; pass++) {
    hasChanged = false
    for (const set of sets) {
      const [first] = set
      const start = seed[first]
      const hear = sound.trying(heard(), set)
      const best = bestOf([states[first].delay, ...steps], delay => {
        const unlike = CONT_WEIGHT * Math.abs(delay - start.delay - before.delay)
        const [normal, inverted] = hear(delay + arc[first])
        return [
          score(normal) - unlike - (start.pol !== before.pol ? POLARITY_PENALTY : 0),
          inverts
            ? score(inverted) - unlike - (start.pol !== before.pol ? 0 : POLARITY_PENALTY)
            : Number.NEGATIVE_INFINITY,
        ]
      })
      before.delay = best.delay - start.delay
      before.pol = best.pol !== start.pol
      hasChanged ||= best.delay !== states[first].delay || best.pol !== states[first].pol
      for (const i of set) states[i] = best
    }
  }
  return states
}

/** All but the references, those together that stand and face alike on either side of the middle. */
function mirroredSets(subs: readonly Sub[], references: readonly number[]): number[][] {
  const xs = subs.map(({ x }) => x)
  const middle = (Math.min(...xs) + Math.max(...xs)) / 2
  const isNear = (a: number, b: number) => Math.abs(a - b) < ONE_COLUMN
  const mirrors = (a: Sub, b: Sub) =>
    isNear(a.x - middle, middle - b.x) &&
    isNear(a.y, b.y) &&
    isNear(acousticDepth(a), acousticDepth(b)) &&
    facesBack(a) === facesBack(b) &&
    a.model === b.model
  const sets: number[][] = []
  for (const i of subs.keys()) {
    if (references.includes(i)) continue
    const other = sets.find(([first]) => mirrors(subs[first], subs[i]))
    if (other) other.push(i)
    else sets.push([i])
  }
  return sets
}

/**
 * The best delay and polarity. `worthOf` tells what a delay is worth with normal and with inverted polarity. The first
 * of equals wins, normal before inverted, and what has no finite worth never does.
 */
function bestOf(
  delays: readonly number[],
  worthOf: (delay: number) => [normal: number, inverted: number],
): SubState {
  const [normal, inverted] = [false, true].map(pol => ({ delay: 0, pol, worth: Number.NEGATIVE_INFINITY }))
  for (const delay of delays) {
    const [worth, worthInverted] = worthOf(delay)
    if (worth > normal.worth) Object.assign(normal, { delay, worth })
    if (worthInverted > inverted.worth) Object.assign(inverted, { delay, worth: worthInverted })
  }
  const { delay, pol } = inverted.worth > normal.worth ? inverted : normal
  return { delay, pol }
}

/**
 * The subwoofers that the others are matched to: the frontmost one of the middle column, or of the two columns beside
 * the middle. Those that face back only count where none faces the audience.
 */
export function subCenterReferenceIndices(subs: readonly Sub[]): number[] {
  const xs = subs.map(({ x }) => x)
  const middle = (Math.min(...xs) + Math.max(...xs)) / 2
  const facingFront = [...subs.keys()].filter(i => !facesBack(subs[i]))
  const eligible = facingFront.length ? facingFront : [...subs.keys()]
  const offset = (i: number) => subs[i].x - middle
  const nearest = Math.min(...eligible.map(i => Math.abs(offset(i))))
  const central = eligible.filter(i => Math.abs(offset(i)) < nearest + ONE_COLUMN)
  const side = (i: number) => (Math.abs(offset(i)) < ONE_COLUMN ? 0 : Math.sign(offset(i)))
  const isFrontmost = (i: number) =>
    !central.some(other => side(other) === side(i) && isBefore(subs[other], subs[i], other < i))
  const references = central.filter(isFrontmost)
  return references.length < subs.length ? references : references.slice(0, 1)
}

/** Of two at the same depth the first in the list counts as the one in front. */
const isBefore = (a: Sub, b: Sub, isFirst: boolean) =>
  acousticDepth(a) > acousticDepth(b) || (isFirst && acousticDepth(a) === acousticDepth(b))

import type { SubLevels, SubSound, SubState } from './sub-sound'
import { acousticDepth, facesBack, type Sub } from './sub-speakers'

/** Step of the delays that are tried, ms. */
export const STEP_MS = 0.5
/** What a delay costs that differs from its neighbour's: an even pattern is worth a little level. dB per ms */
const CONT_WEIGHT = 0.4
/** What a polarity costs that differs from its neighbour's, dB. */
const POLARITY_PENALTY = 0.01
const REFINE_PASSES = 3
/** Closer than this in x, a front and a back cabinet work as a pair, m. */
const PAIR_WIDTH = 0.3
/** Columns this close count as one, m. */
const ONE_COLUMN = 0.01

interface SearchSetup {
  subs: readonly Sub[]
  /** They keep 0 ms. Positions in `subs`, and so is everything below. */
  references: readonly number[]
  /** The partners of the back-facing subwoofers that follow one in front. */
  partners: ReadonlyMap<number, number>
  isCardioid: boolean
  /** Delays go from 0 ms up to and including this one. */
  limitMs: number
  sound: SubSound
  /** Added to each subwoofer while it is heard, ms. */
  arc: readonly number[]
  score(levels: SubLevels): number
}

interface SearchResult {
  /** Levels of the pattern that was found. */
  values: SubLevels
  states: SubState[]
  /** Positions in `subs` as the search went through them, the references first. */
  order: number[]
}

/**
 * Takes the subwoofers in turn and gives each the delay and polarity that sound best beside the others, a little in
 * favour of those of the one before. Begins at `seed`.
 */
export function coordinateSearch(setup: SearchSetup, seed: readonly SubState[]): SearchResult {
  const { subs, references, partners, isCardioid, limitMs, sound, arc, score } = setup
  const states = seed.map(state => ({ ...state }))
  for (const i of references) states[i] = { delay: 0, pol: isCardioid && facesBack(subs[i]) }
  const heard = () => states.map(({ delay, pol }, i) => ({ delay: delay + arc[i], pol }))

  const order = searchOrder(setup)
  const steps = Array.from({ length: Math.round(limitMs / STEP_MS) + 1 }, (_, k) => k * STEP_MS)
  // What the choices so far suggest for the next subwoofer. Pairs go on from pair to pair with their difference.
  const before = { delay: 0, pol: references.length > 0 && states[references[0]].pol }
  const pairBefore = { delay: 0, pol: false }

  for (let pass = 0, hasChanged = true; hasChanged && pass < REFINE_PASSES; pass++) {
    hasChanged = false
    for (const i of order) {
      const partner = partners.get(i)
      const start = partner === undefined ? 0 : states[partner].delay
      const previous = partner === undefined ? before : pairBefore
      const hear = sound.trying(heard(), i)
      const best = bestOf(steps, delay => {
        const unlike = CONT_WEIGHT * Math.abs(delay - previous.delay)
        const [normal, inverted] = hear(start + delay + arc[i])
        return [
          score(normal) - unlike - (previous.pol ? POLARITY_PENALTY : 0),
          score(inverted) - unlike - (previous.pol ? 0 : POLARITY_PENALTY),
        ]
      })
      Object.assign(previous, best)
      const found = { delay: start + best.delay, pol: best.pol }
      hasChanged ||= found.delay !== states[i].delay || found.pol !== states[i].pol
      states[i] = found
    }
  }
  return { values: sound.scoreAt(heard()), states, order: [...references, ...order] }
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

/** Each back-facing subwoofer comes directly after its partner, or where the list has it when that is placed. */
function searchOrder({ subs, references, partners }: SearchSetup): number[] {
  const order = new Set<number>()
  const backs = new Map([...partners].map(([back, front]) => [front, back]))
  for (const i of subs.keys()) {
    if (references.includes(i)) continue
    order.add(i)
    const back = backs.get(i)
    if (back !== undefined) order.add(back)
  }
  return [...order]
}

/** Gives every front-facing subwoofer the nearest back-facing one of its column: back → front. */
export function pairFrontAndBack(subs: readonly Sub[]): Map<number, number> {
  const partners = new Map<number, number>()
  for (const [front, { x }] of subs.entries()) {
    if (facesBack(subs[front])) continue
    const free = [...subs.keys()].filter(i => facesBack(subs[i]) && !partners.has(i))
    const distance = (i: number) => Math.abs(subs[i].x - x)
    const nearest = free.reduce((best, i) => (distance(i) < distance(best) ? i : best), free[0])
    if (nearest !== undefined && distance(nearest) < PAIR_WIDTH) partners.set(nearest, front)
  }
  return partners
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

import { clamp, mean } from '../../../../core/numbers'
import type { ArraySpeaker } from '../array-project'
import { sub3, type Vector } from '../vectors'
import { ONE_ROW } from './sub-alignment'
import { type Direction, travelMs } from './sub-delay-laws'
import { coordinateSearch, STEP_MS, subCenterReferenceIndices } from './sub-search'
import type { SubLevels, SubSound, SubState } from './sub-sound'
import { acousticDepth, type Sub } from './sub-speakers'

/** What a cardioid has to keep beside the textbook's, dB. */
const PROMISED_REJECTION = 10
const MOST_LOSS = 4
/** What the seats may lose to a pattern that stands already: another goal's may be quieter behind, dB. */
const LEAST_LOSS = 1
const MOST_SLANT = 1
/** The textbook's pattern needs one setting for each row, a found one for each cabinet: it is taken from this gain on, dB. */
const WORTH_IT = { cardioid: 3, maxout: 0.5 }
// A mistyped spacing would be searched for hours, and the page stands still meanwhile.
/** No venue is so long that a later sound would still belong to it, ms. */
const LONGEST_DELAY = 1000
/** Delays that are tried in one pass, over all subwoofers. */
const MOST_TRIALS = 300_000
/** Patterns that sound the same differ by less, dB. */
const ROUNDING_DB = 1e-9
const MANY_ROWS = 4

interface PatternTask {
  subs: readonly Sub[]
  sound: SubSound
  start: readonly SubState[]
  /** The middle of the audience. */
  listener: Vector
  toward: Direction
  /** Added to the textbook's delays, ms. */
  waits: readonly number[]
  isCardioid: boolean
  /** Sounds along during the search, ms for each subwoofer. */
  arc: readonly number[] | null
  /** Set when the subwoofers are matched to them: then each one is searched, over a longer range. */
  tops: readonly ArraySpeaker[] | null
}

export interface Pattern {
  states: SubState[]
  /** Positions in `subs` as the search took them. */
  order: number[]
  /** The longest delay that was tried, ms; null without a search. */
  limitMs: number | null
  hitLimit: boolean
}

/** Begins with the textbook's pattern and keeps it, unless the search finds a better one or there is one already. */
export function searchPattern(task: PatternTask): Pattern {
  const { subs, sound, start, isCardioid, tops, toward, listener, waits } = task
  const ideals = (isCardioid ? gradients(subs, toward) : [inStep(subs, listener)]).map(states =>
    states.map(({ delay, pol }, i) => ({ delay: delay + waits[i], pol })),
  )
  const wanted = Math.max(searchRange(task), ...ideals.flat().map(({ delay }) => delay + STEP_MS))
  const range = Math.min(wanted, LONGEST_DELAY, (MOST_TRIALS / subs.length) * STEP_MS)
  const limitMs = Math.ceil(range / STEP_MS) * STEP_MS
  const references = tops ? [] : subCenterReferenceIndices(subs)
  const order = [...new Set([...references, ...subs.keys()])]
  const arc = task.arc ?? subs.map(() => 0)
  const hear = (states: readonly SubState[]) =>
    sound.scoreAt(states.map(({ delay, pol }, i) => ({ delay: delay + arc[i], pol })))

  const [{ states: textbook, levels: known }] = ideals
    .map(ideal => ideal.map(({ delay, pol }) => ({ delay: Math.min(delay, limitMs), pol })))
    .map(states => ({ states, levels: hear(states) }))
    .sort((a, b) => b.levels.front - b.levels.behind - (a.levels.front - a.levels.behind))
  if (known.front === Number.NEGATIVE_INFINITY) {
    return { states: subs.map(() => ({ delay: 0, pol: false })), order, limitMs, hitLimit: false }
  }
  const score = isCardioid
    ? (levels: SubLevels) => cardioidGain(levels, known)
    : ({ front }: SubLevels) => front - known.front
  const isBetter = (states: readonly SubState[], than: readonly SubState[], by: number) => {
    const levels = hear(states)
    return score(levels) > score(hear(than)) + by && (!isCardioid || keepsPromise(levels, known))
  }
  // Loud by themselves, inverted ones would still play against the TOP speakers.
  const inverts = isCardioid || !tops
  const found = coordinateSearch({ subs, seed: textbook, references, limitMs, sound, arc, score, inverts })
  const isWorthIt =
    isBetter(found, textbook, WORTH_IT[isCardioid ? 'cardioid' : 'maxout']) &&
    // The search has heard the middle alone.
    (isCardioid || mean(hear(found).seats) >= mean(known.seats))
  const best = isWorthIt ? found : textbook
  // What stands already may have no arc.
  const isAsLoud = () => lossOf(hear(start), hear(best)) <= LEAST_LOSS
  const mayStay = !task.arc && (inverts || !start.some(({ pol }) => pol))
  const stays = mayStay && isBetter(start, best, ROUNDING_DB) && isAsLoud()
  const hitLimit = !stays && best.some(({ delay }) => delay >= limitMs - 1e-9)
  return { states: [...(stays ? start : best)], order, limitMs, hitLimit }
}

/** What a cardioid wins behind and on the stage against the textbook's, less what the worst seat loses. dB */
const cardioidGain = (levels: SubLevels, known: SubLevels): number =>
  (known.behind - levels.behind + known.acrossStage - levels.acrossStage) / 2 - lossOf(levels, known)

const lossOf = ({ seats }: SubLevels, known: SubLevels) =>
  Math.max(0, ...seats.map((level, i) => known.seats[i] - level))

function keepsPromise(levels: SubLevels, known: SubLevels): boolean {
  const rejection = ({ front, rear }: SubLevels) => front - rear
  const slant = ({ seats: [, left, right] }: SubLevels) => Math.abs(left - right)
  return (
    rejection(levels) >= Math.min(PROMISED_REJECTION, rejection(known)) &&
    slant(levels) <= Math.max(MOST_SLANT, slant(known)) &&
    lossOf(levels, known) <= MOST_LOSS
  )
}

/**
 * The textbook's cardioids. The rear half is inverted and waits, so that behind it takes away what the front half sends.
 * Of many rows the halves would be too far apart: there each row does so for the one before it, and the pairs play in step.
 */
function gradients(subs: readonly Sub[], toward: Direction): SubState[][] {
  const depths = subs.map(sub => toward * acousticDepth(sub))
  const rows = depths.toSorted((a, b) => a - b).filter((depth, i, all) => !i || depth - all[i - 1] > ONE_ROW)
  const [rear, front] = [rows[0], Math.max(...depths)]
  const halves = depths.map(depth => ({ delay: travelMs(front - depth), pol: depth < (rear + front) / 2 }))
  if (rows.length < MANY_ROWS) return [halves]
  const pairs = depths.map(depth => {
    const row = rows.findLastIndex(first => first <= depth)
    // The foremost of an odd number has no partner.
    const pol = row % 2 === 0 && row + 1 < rows.length
    return { delay: travelMs((pol ? 2 * rows[row + 1] - depth : depth) - rows[1]), pol }
  })
  return [halves, pairs]
}

/** Most level in the audience: every row, before its middle or beyond it, arrives there with the farthest one. */
function inStep(subs: readonly Sub[], [, , middle]: Vector): SubState[] {
  const ways = subs.map(sub => Math.abs(middle - acousticDepth(sub)))
  const longest = Math.max(...ways)
  return ways.map(way => ({ delay: travelMs(longest - way), pol: false }))
}

/** Delays beyond this one can't help, ms. */
function searchRange({ subs, tops, isCardioid, listener }: PatternTask): number {
  const distance = (a: Vector, b: Vector) => Math.hypot(...sub3(a, b))
  if (tops) {
    const middle: Vector = [mean(subs.map(sub => sub.x)), 0.3, mean(subs.map(sub => sub.z))]
    const nearest = Math.min(...tops.map(({ x, y, z }) => distance([x, y, z], middle)))
    return clamp(Math.ceil(travelMs(nearest)) + 5, 20, 60)
  }
  const ways = subs.map(sub => {
    const depth = acousticDepth(sub)
    return isCardioid ? depth : distance([sub.x, sub.y, depth], listener)
  })
  return Math.max(1, travelMs(Math.max(...ways) - Math.min(...ways)) + STEP_MS)
}

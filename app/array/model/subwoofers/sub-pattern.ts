import { clamp, mean } from '../../../../core/numbers'
import type { ArraySpeaker } from '../array-project'
import type { Catalogue } from '../loudspeakers/loudspeaker-catalogue'
import { sub3, type Vector } from '../vectors'
import { travelMs } from './sub-delay-laws'
import { subModelOf } from './sub-model'
import { coordinateSearch, pairFrontAndBack, STEP_MS, subCenterReferenceIndices } from './sub-search'
import type { SubLevels, SubSound, SubState } from './sub-sound'
import { acousticDepth, facesBack, type Sub } from './sub-speakers'

/** A cardioid may cost so much level toward the audience, dB. */
const FRONT_FLOOR_DB = 12
/** What each dB of it weighs beside a dB of silence behind. */
const FRONT_LOSS_WEIGHT = 0.01
const BELOW_FLOOR = -1_000_000
// A mistyped spacing would be searched for hours, and the page stands still meanwhile.
/** No venue is so long that a later sound would still belong to it, ms. */
const LONGEST_DELAY = 1000
/** Delays that are tried in one pass, over all subwoofers. */
const MOST_TRIALS = 300_000
/** Patterns that sound the same differ by less, dB. */
const ROUNDING_DB = 1e-9

interface PatternTask {
  subs: readonly Sub[]
  sound: SubSound
  start: readonly SubState[]
  /** The middle of the audience. */
  listener: Vector
  isCardioid: boolean
  /** Sounds along during the search, ms for each subwoofer. */
  arc: readonly number[] | null
  /** Set when the subwoofers are matched to them: then each one is searched, over a longer range. */
  tops: readonly ArraySpeaker[] | null
  models: Catalogue
}

export interface Pattern {
  states: SubState[]
  /** Positions in `subs` as the search took them. */
  order: number[]
  /** The longest delay that was tried, ms; null without a search. */
  limitMs: number | null
}

export function searchPattern(task: PatternTask): Pattern {
  const { subs, sound, start, isCardioid, arc, tops, models } = task
  const range = Math.min(searchRange(task), LONGEST_DELAY, (MOST_TRIALS / subs.length) * STEP_MS)
  const limitMs = Math.ceil(range / STEP_MS) * STEP_MS
  const { front } = sound.scoreAt(start)
  const score = isCardioid
    ? (levels: SubLevels) => cardioidScore(levels, front)
    : ({ front }: SubLevels) => front
  const setup = {
    subs,
    references: tops ? [] : subCenterReferenceIndices(subs),
    partners: isCardioid ? pairFrontAndBack(subs) : new Map<number, number>(),
    isCardioid,
    limitMs,
    sound,
    arc: arc ?? subs.map(() => 0),
    score,
  }
  const seeds = isCardioid ? [start, rearSeed(subs, models)] : [start]
  const best = seeds
    .map(seed => coordinateSearch(setup, seed))
    .reduce((first, second) => (score(second.values) > score(first.values) + ROUNDING_DB ? second : first))
  return { ...best, limitMs }
}

/** The louder of rear and stage counts, and a little what the audience loses against `before`. dB */
function cardioidScore({ front, rear, stage }: SubLevels, before: number): number {
  const shortfall = before - FRONT_FLOOR_DB - front
  if (shortfall > 0) return BELOW_FLOOR - shortfall
  return -Math.max(rear, stage) - FRONT_LOSS_WEIGHT * Math.max(0, before - front)
}

/** The textbook cardioid: what faces back is inverted and waits for the sound to pass its box. */
const rearSeed = (subs: readonly Sub[], models: Catalogue): SubState[] =>
  subs.map(sub =>
    facesBack(sub)
      ? { delay: travelMs(subModelOf(sub, models)?.d || 0), pol: true }
      : { delay: 0, pol: false },
  )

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

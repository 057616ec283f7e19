import type { ArrayWall, SubGroup } from '../array-project'
import type { AcousticScene } from '../prediction/acoustic-scene'
import { type AcousticElement, elementsOf } from '../prediction/elements'
import { pathsTo, pressureOf } from '../prediction/prediction'
import type { Vector } from '../vectors'
import { elementsOfSubs, type Sub } from './sub-speakers'
import { SubgridUnit } from './subgrid-unit'

/** How a subwoofer sounds: by its own settings and those of its DSP profile. */
export interface SubState {
  /** ms */
  delay: number
  /** Polarity inverted. */
  pol: boolean
}

const NEUTRAL: SubState = { delay: 0, pol: false }

/** Where a design is heard. The first seat and the first place behind are those on the subwoofers' axis. */
export interface SubPoints {
  seats: readonly Vector[]
  behind: readonly Vector[]
  stage: readonly Vector[]
}

/** Levels that a design is judged by, dB SPL. */
export interface SubLevels {
  /** On the axis: in the audience, and as far behind. */
  front: number
  rear: number
  /** The loudest place of the stage. */
  stage: number
  seats: readonly number[]
  /** Energy averages: a pattern that is quiet in one place alone gains little. */
  behind: number
  acrossStage: number
}

/**
 * What the chosen subwoofers alone sound like with other delays and polarities than they have. The sound of each is
 * predicted once; another delay only turns its phase.
 *
 * Complex pressures stand in arrays point after point, each with the real and imaginary part of every frequency.
 */
export class SubSound {
  readonly #freqs: readonly number[]
  readonly #points: SubPoints
  /** Each subwoofer at 0 ms with normal polarity. */
  readonly #fields: Float64Array[]
  /** All cabinets as they were last asked for, with the others of their groups, which stay as they are. */
  readonly #sum: Float64Array
  readonly #summed: SubState[] = []
  readonly #turns = new Map<number, Float64Array>()

  constructor(subs: readonly Sub[], scene: AcousticScene, points: SubPoints, freqs: readonly number[]) {
    this.#freqs = freqs
    this.#points = points
    const places = [...points.seats, ...points.behind, ...points.stage]
    const soundOf = (elements: readonly AcousticElement[]) =>
      fieldOf(elements, places, freqs, scene.project.walls)
    this.#fields = elementsOfSubs(subs, scene).map(elements =>
      soundOf(elements.map(element => ({ ...element, delay: 0, pol: false }))),
    )
    const chosen = new Map<SubGroup, Set<number>>()
    for (const sub of subs) {
      if (!(sub instanceof SubgridUnit)) continue
      chosen.set(sub.group, (chosen.get(sub.group) ?? new Set()).add(sub.index))
    }
    const others = [...chosen].flatMap(([group, indices]) =>
      elementsOf(group, scene).filter(({ elementIndex }) => !indices.has(elementIndex)),
    )
    this.#sum = soundOf(others)
  }

  scoreAt(states: readonly SubState[]): SubLevels {
    return this.#levelsOf(this.#powers(this.#sumOf(states)))
  }

  /**
   * Hears some subwoofers with any common delay while the others have those of `states`: the levels with normal and
   * with inverted polarity.
   */
  trying(
    states: readonly SubState[],
    targets: readonly number[],
  ): (delay: number) => [normal: SubLevels, inverted: SubLevels] {
    const rest = this.#sumOf(states).slice()
    const own = new Float64Array(rest.length)
    for (const target of targets) {
      this.#add(rest, target, states[target], -1)
      this.#add(own, target, NEUTRAL, 1)
    }
    // |rest ± own·turn|² = |rest|² + |own|² ± 2·Re(conj(rest)·own·turn), where only the last term knows the delay.
    const [restAlone, ownAlone] = [this.#powers(rest), this.#powers(own)]
    const common = new Float64Array(rest.length)
    for (let i = 0; i < rest.length; i += 2) {
      common[i] = 2 * (rest[i] * own[i] + rest[i + 1] * own[i + 1])
      common[i + 1] = 2 * (rest[i] * own[i + 1] - rest[i + 1] * own[i])
    }
    const normal = new Float64Array(restAlone.length)
    const inverted = new Float64Array(restAlone.length)
    return delay => {
      const turns = this.#turnsFor(delay)
      for (let point = 0, at = 0; point < normal.length; point++) {
        let sum = 0
        for (let i = 0; i < turns.length; i += 2, at += 2) {
          sum += common[at] * turns[i] - common[at + 1] * turns[i + 1]
        }
        const apart = restAlone[point] + ownAlone[point]
        normal[point] = Math.max(0, apart + sum)
        inverted[point] = Math.max(0, apart - sum)
      }
      return [this.#levelsOf(normal), this.#levelsOf(inverted)]
    }
  }

  /** The power at each point, summed over the frequencies. */
  #powers(field: Float64Array): Float64Array {
    const size = 2 * this.#freqs.length
    const powers = new Float64Array(field.length / size)
    for (let i = 0; i < field.length; i++) powers[Math.floor(i / size)] += field[i] * field[i]
    return powers
  }

  #levelsOf(powers: Float64Array): SubLevels {
    const levelOf = (power: number) => 10 * Math.log10(power / this.#freqs.length)
    const seats = this.#points.seats.length
    const stage = seats + this.#points.behind.length
    const levels = Array.from(powers.subarray(0, seats), levelOf)
    const average = (from: number, to: number) => {
      let total = 0
      for (let point = from; point < to; point++) total += powers[point]
      return levelOf(total / (to - from))
    }
    return {
      front: levels[0],
      rear: levelOf(powers[seats]),
      stage: levelOf(Math.max(...powers.subarray(stage))),
      seats: levels,
      behind: average(seats, stage),
      acrossStage: average(stage, powers.length),
    }
  }

  /** The pressure of all cabinets. Sums anew only what changed since the last call. */
  #sumOf(states: readonly SubState[]): Float64Array {
    for (const [sub, state] of states.entries()) {
      const before = this.#summed[sub]
      if (before?.delay === state.delay && before.pol === state.pol) continue
      if (before) this.#add(this.#sum, sub, before, -1)
      this.#add(this.#sum, sub, state, 1)
      this.#summed[sub] = { ...state }
    }
    return this.#sum
  }

  #add(sum: Float64Array, sub: number, { delay, pol }: SubState, factor: 1 | -1): void {
    const field = this.#fields[sub]
    const turns = this.#turnsFor(delay)
    const sign = pol ? -factor : factor
    for (let at = 0; at < sum.length; ) {
      for (let i = 0; i < turns.length; i += 2, at += 2) {
        sum[at] += sign * (field[at] * turns[i] - field[at + 1] * turns[i + 1])
        sum[at + 1] += sign * (field[at] * turns[i + 1] + field[at + 1] * turns[i])
      }
    }
  }

  /** What a delay makes of each frequency: e^−iωt. */
  #turnsFor(delayMs: number): Float64Array {
    const known = this.#turns.get(delayMs)
    if (known) return known
    const phases = this.#freqs.map(f => (-2 * Math.PI * f * delayMs) / 1000)
    const turns = Float64Array.from(phases.flatMap(phase => [Math.cos(phase), Math.sin(phase)]))
    this.#turns.set(delayMs, turns)
    return turns
  }
}

/** The common pressure of some cabinets at each point and frequency. */
function fieldOf(
  elements: readonly AcousticElement[],
  points: readonly Vector[],
  freqs: readonly number[],
  walls: readonly ArrayWall[],
): Float64Array {
  const field = new Float64Array(2 * points.length * freqs.length)
  for (const [index, element] of elements.entries()) {
    let at = 0
    for (const point of points) {
      const paths = pathsTo(point, element, index, { walls })
      for (const f of freqs) {
        const { re, im } = pressureOf(element, paths, f)
        field[at++] += re
        field[at++] += im
      }
    }
  }
  return field
}

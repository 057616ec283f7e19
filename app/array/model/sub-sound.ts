import type { ArrayWall, SubGroup } from './array-project'
import { type AcousticElement, elementsOf } from './elements'
import { pathsTo, pressureOf } from './prediction'
import type { Scene } from './scene'
import type { Sub } from './sub-speakers'
import { SubgridUnit } from './subgrid-unit'
import type { Vector } from './vectors'

/** What a search may change on a subwoofer. */
export interface SubState {
  /** ms */
  delay: number
  /** Polarity inverted. */
  pol: boolean
}

/** Where a design is heard: one point in front, one behind, then those on the stage. */
export type SubPoints = readonly [front: Vector, rear: Vector, ...stage: Vector[]]

/** Levels that a design is judged by, dB SPL. */
export interface SubLevels {
  front: number
  rear: number
  /** The loudest point of the stage. */
  stage: number
}

/**
 * What the chosen subwoofers alone sound like with other delays and polarities than they have. The sound of each is
 * predicted once; another delay only turns its phase.
 *
 * Complex pressures stand in arrays point after point, each with the real and imaginary part of every frequency.
 */
export class SubSound {
  readonly #freqs: readonly number[]
  /** Each subwoofer at 0 ms with normal polarity. */
  readonly #fields: Float64Array[]
  /** The other cabinets of their groups. They sound along and stay as they are. */
  readonly #others: Float64Array
  readonly #turns = new Map<number, Float64Array>()

  constructor(subs: readonly Sub[], scene: Scene, points: SubPoints, freqs: readonly number[]) {
    this.#freqs = freqs
    const soundOf = (elements: readonly AcousticElement[]) =>
      fieldOf(elements, points, freqs, scene.project.walls)
    const groups = new Map<SubGroup, AcousticElement[]>()
    for (const sub of subs) {
      if (sub instanceof SubgridUnit && !groups.has(sub.group)) {
        groups.set(sub.group, elementsOf(sub.group, scene))
      }
    }
    const taken = new Set<AcousticElement>()
    this.#fields = subs.map(sub => {
      const elements =
        sub instanceof SubgridUnit
          ? groups.get(sub.group)!.filter(({ elementIndex }) => elementIndex === sub.index)
          : elementsOf(sub, scene)
      for (const element of elements) taken.add(element)
      return soundOf(elements.map(element => atNeutral(element, sub)))
    })
    this.#others = soundOf([...groups.values()].flat().filter(element => !taken.has(element)))
  }

  scoreAt(states: readonly SubState[]): SubLevels {
    const sum = this.#sumOf(states)
    return this.#levelsOf(point => power(sum, point, this.#size))
  }

  /** Hears one subwoofer with any delay and polarity while the others have those of `states`. */
  trying(states: readonly SubState[], target: number): (state: SubState) => SubLevels {
    const size = this.#size
    const rest = this.#sumOf(states, target)
    const own = this.#fields[target]
    // |rest ± own·turn|² = |rest|² + |own|² ± 2·Re(conj(rest)·own·turn), where only the last term knows the delay.
    const apart = Float64Array.from(
      { length: rest.length / size },
      (_, point) => power(rest, point, size) + power(own, point, size),
    )
    const common = new Float64Array(rest.length)
    for (let i = 0; i < rest.length; i += 2) {
      common[i] = 2 * (rest[i] * own[i] + rest[i + 1] * own[i + 1])
      common[i + 1] = 2 * (rest[i] * own[i + 1] - rest[i + 1] * own[i])
    }
    return ({ delay, pol }) => {
      const turns = this.#turnsFor(delay)
      return this.#levelsOf(point => {
        let sum = 0
        for (let i = 0, at = point * size; i < size; i += 2, at += 2) {
          sum += common[at] * turns[i] - common[at + 1] * turns[i + 1]
        }
        return Math.max(0, apart[point] + (pol ? -sum : sum))
      })
    }
  }

  /** Numbers per point. */
  get #size(): number {
    return 2 * this.#freqs.length
  }

  #levelsOf(powerAt: (point: number) => number): SubLevels {
    const count = this.#others.length / this.#size
    let loudest = 0
    for (let point = 2; point < count; point++) loudest = Math.max(loudest, powerAt(point))
    const level = (sum: number) => 10 * Math.log10(sum / this.#freqs.length)
    return { front: level(powerAt(0)), rear: level(powerAt(1)), stage: level(loudest) }
  }

  /** The pressure of all cabinets but the subwoofer `without`. */
  #sumOf(states: readonly SubState[], without?: number): Float64Array {
    const sum = this.#others.slice()
    for (const [sub, { delay, pol }] of states.entries()) {
      if (sub === without) continue
      const field = this.#fields[sub]
      const turns = this.#turnsFor(delay)
      const sign = pol ? -1 : 1
      for (let i = 0, turn = 0; i < sum.length; i += 2, turn = (turn + 2) % turns.length) {
        sum[i] += sign * (field[i] * turns[turn] - field[i + 1] * turns[turn + 1])
        sum[i + 1] += sign * (field[i] * turns[turn + 1] + field[i + 1] * turns[turn])
      }
    }
    return sum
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

/** The element as if the subwoofer had no delay and normal polarity. What its DSP profile adds stays. */
const atNeutral = (element: AcousticElement, { delay, pol }: Sub): AcousticElement => ({
  ...element,
  delay: element.delay - delay / 1000,
  pol: element.pol !== Boolean(pol),
})

/** The common pressure of some cabinets at each point and frequency. */
function fieldOf(
  elements: readonly AcousticElement[],
  points: SubPoints,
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

function power(field: Float64Array, point: number, size: number): number {
  let sum = 0
  for (let i = point * size; i < (point + 1) * size; i++) sum += field[i] * field[i]
  return sum
}

import { type AcousticElement, sourceOf } from './elements'
import { cascadeResponseAt } from './filter-response'
import type { LoudspeakerModel } from './loudspeaker-model'
import { EQ_SAMPLE_RATE, type OcclusionCheck } from './prediction'
import { WALL_BLOCK_DB } from './propagation'
import { type Air, addPressure, type Radiation, radiatesLike, radiationOf } from './radiation'
import { mirrored, soundPath } from './sound-path'
import type { Vector } from './vectors'
import { blocks, type WallBox } from './wall-occlusion'

/** Coordinates of listening points, m. */
export interface ListeningPoints {
  x: Float64Array
  y: Float64Array
  z: Float64Array
}

/** What all cabinets of a prediction have in common. */
export interface Listening {
  points: ListeningPoints
  freqs: readonly number[]
  air: Air
  walls: readonly WallBox[]
  meshOcclusionCheck?: OcclusionCheck | null
  /** The cabinets of a speaker share one. */
  radiations: WeakMap<LoudspeakerModel, Radiation>
}

const BLOCKED = 10 ** (-WALL_BLOCK_DB / 20)

/**
 * The sound of one cabinet at the points of a prediction, in two factors. The field depends on where things stand and
 * is expensive: the complex pressure at each point and frequency as if the cabinet played at 0 dB without delay. The
 * drive is cheap: level, EQ, the model's response, delay and polarity as one complex number for each frequency.
 */
export class CabinetSound {
  readonly #listening: Listening
  readonly #drive: Float64Array
  #element: AcousticElement
  /** The cabinet's place in the list that plays. */
  #index: number
  #radiation: Radiation
  #field: Float64Array | null = null
  /** So many points of the field are ready, from the first on. */
  #ready = 0

  constructor(listening: Listening, element: AcousticElement, index: number) {
    this.#listening = listening
    this.#drive = new Float64Array(2 * listening.freqs.length)
    this.#element = element
    this.#index = index
    this.#radiation = this.#radiationOf(element.m)
    this.#updateDrive()
  }

  /** The cabinet as it is now. */
  become(element: AcousticElement, index: number): void {
    const before = this.#element
    this.#element = element
    this.#index = index
    const sameModel = radiatesLike(this.#radiation, element.m)
    if (!sameModel) this.#radiation = this.#radiationOf(element.m)
    if (!sameModel || !standsLike(before, element)) this.#ready = 0
    if (!sameModel || !isDrivenLike(before, element)) this.#updateDrive()
  }

  #radiationOf(m: LoudspeakerModel): Radiation {
    const { radiations, freqs } = this.#listening
    const known = radiations.get(m)
    if (known && radiatesLike(known, m)) return known
    const radiation = radiationOf(m, freqs)
    radiations.set(m, radiation)
    return radiation
  }

  #updateDrive(): void {
    const { lvl, eq, delay, pol } = this.#element
    for (const [i, f] of this.#listening.freqs.entries()) {
      const eqDb = eq.length ? cascadeResponseAt(eq, f, EQ_SAMPLE_RATE).db : 0
      const amplitude = (pol ? -1 : 1) * 10 ** ((lvl + eqDb + this.#radiation.roll[i]) / 20)
      const phase = -2 * Math.PI * f * delay
      this.#drive[2 * i] = amplitude * Math.cos(phase)
      this.#drive[2 * i + 1] = amplitude * Math.sin(phase)
    }
  }

  /** Keeps the field from now on, or gives its memory back. */
  keep(field: boolean): void {
    if (field === (this.#field !== null)) return
    this.#field = field ? new Float64Array(this.#listening.points.x.length * this.#drive.length) : null
    this.#ready = 0
  }

  /** The field at points `from` … `to` − 1; `spare` serves when it isn't kept. */
  #fieldAt(from: number, to: number, spare: Float64Array): Float64Array {
    const size = this.#drive.length
    if (!this.#field) {
      this.#radiate(spare, 0, from, to)
      return spare
    }
    if (to > this.#ready) {
      this.#radiate(this.#field, this.#ready * size, this.#ready, to)
      this.#ready = to
    }
    return this.#field.subarray(from * size, to * size)
  }

  /** Writes the field of points `from` … `to` − 1 from `at` on. */
  #radiate(field: Float64Array, at: number, from: number, to: number): void {
    const { points, air } = this.#listening
    const { b, groundReflection } = this.#element
    const source = sourceOf(this.#element)
    const image = mirrored(source)
    const size = this.#drive.length
    field.fill(0, at, at + (to - from) * size)
    for (let p = from, place = at; p < to; p++, place += size) {
      const x = points.x[p]
      const y = points.y[p]
      const z = points.z[p]
      const gain = this.#isBlocked(source, x, y, z) ? BLOCKED : 1
      addPressure(field, place, soundPath(source, b, x, y, z), gain, this.#radiation, air)
      if (groundReflection) addPressure(field, place, soundPath(image, b, x, y, z), 1, this.#radiation, air)
    }
  }

  #isBlocked(source: Vector, x: number, y: number, z: number): boolean {
    const { walls, meshOcclusionCheck } = this.#listening
    for (const wall of walls) if (blocks(wall, source, x, y, z)) return true
    return meshOcclusionCheck?.(source, [x, y, z], this.#index) ?? false
  }

  /** Adds the complex pressure at points `from` … `to` − 1, real and imaginary part of each frequency in turn. */
  addPressureTo(sum: Float64Array, from: number, to: number, spare: Float64Array): void {
    const drive = this.#drive
    const field = this.#fieldAt(from, to, spare)
    const size = drive.length
    for (let at = 0; at < (to - from) * size; at += size) {
      for (let i = 0; i < size; i += 2) {
        const re = field[at + i]
        const im = field[at + i + 1]
        sum[at + i] += drive[i] * re - drive[i + 1] * im
        sum[at + i + 1] += drive[i] * im + drive[i + 1] * re
      }
    }
  }

  /** Adds the power at points `from` … `to` − 1, one number for each frequency. */
  addPowerTo(sum: Float64Array, from: number, to: number, spare: Float64Array): void {
    const drive = this.#drive
    const field = this.#fieldAt(from, to, spare)
    const size = drive.length
    for (let at = 0; at < (to - from) * size; at += size) {
      for (let i = 0; i < size; i += 2) {
        const amplified = drive[i] ** 2 + drive[i + 1] ** 2
        sum[(at + i) / 2] += amplified * (field[at + i] ** 2 + field[at + i + 1] ** 2)
      }
    }
  }
}

const sameVector = (a: Vector, b: Vector) => a[0] === b[0] && a[1] === b[1] && a[2] === b[2]

const standsLike = (a: AcousticElement, b: AcousticElement) =>
  sameVector(sourceOf(a), sourceOf(b)) &&
  sameVector(a.b.f, b.b.f) &&
  sameVector(a.b.u, b.b.u) &&
  a.groundReflection === b.groundReflection

/** Another list of filters counts as another EQ: the profiles come as copies. */
const isDrivenLike = (a: AcousticElement, b: AcousticElement) =>
  a.lvl === b.lvl &&
  a.delay === b.delay &&
  a.pol === b.pol &&
  (a.eq === b.eq || a.eq.length + b.eq.length === 0)

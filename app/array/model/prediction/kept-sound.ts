import { cascadeResponseAt } from '../../../../core/signal/filter-response'
import type { LoudspeakerModel } from '../loudspeakers/loudspeaker-model'
import type { Vector } from '../vectors'
import { type AcousticElement, sourceOf } from './elements'
import { EQ_SAMPLE_RATE, type OcclusionCheck } from './prediction'
import { WALL_BLOCK_DB } from './propagation'
import { type Air, addPressure, type Radiation, radiatesLike, radiationOf } from './radiation'
import { floorImage, soundPath } from './sound-path'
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
  coherent: boolean
  /** Numbers for each point: one per frequency for a power, two for a complex pressure. */
  size: number
  air: Air
  walls: readonly WallBox[]
  meshOcclusionCheck?: OcclusionCheck | null
  /** The cabinets of a speaker share one. */
  radiations: WeakMap<LoudspeakerModel, Radiation>
}

/** A cabinet and its place in the list that plays. */
export interface Cabinet {
  element: AcousticElement
  index: number
}

const BLOCKED = 10 ** (-WALL_BLOCK_DB / 20)

/**
 * The sound of one cabinet, or of several that are driven alike, at the points of a prediction, in two factors. The
 * field depends on where things stand and is expensive: the pressure (or power) at each point and frequency, as if
 * the cabinets played at 0 dB without delay. The drive is cheap: level, EQ, the model's response, delay and polarity
 * as one factor for each frequency.
 */
export class KeptSound {
  readonly #listening: Listening
  readonly #drive: Float64Array
  /** What one cabinet brings to one point, where powers are summed. */
  readonly #pressure: Float64Array
  #cabinets: readonly Cabinet[]
  #radiation: Radiation
  #field: Float64Array | null = null
  /** So many points of the field are ready, from the first on. */
  #ready = 0

  constructor(listening: Listening, cabinets: readonly Cabinet[]) {
    this.#listening = listening
    this.#drive = new Float64Array(listening.size)
    this.#pressure = new Float64Array(2 * listening.freqs.length)
    this.#cabinets = cabinets
    this.#radiation = this.#radiationOf(cabinets[0].element.m)
    this.#updateDrive()
  }

  /** The cabinets as they are now. */
  become(cabinets: readonly Cabinet[]): void {
    const before = this.#cabinets
    this.#cabinets = cabinets
    const { element } = cabinets[0]
    const sameModel = radiatesLike(this.#radiation, element.m)
    if (!sameModel) this.#radiation = this.#radiationOf(element.m)
    if (!sameModel || !standLike(before, cabinets)) this.#ready = 0
    if (!sameModel || !isDrivenLike(before[0].element, element)) this.#updateDrive()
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
    const { lvl, eq, delay, pol } = this.#cabinets[0].element
    for (const [i, f] of this.#listening.freqs.entries()) {
      const eqDb = eq.length ? cascadeResponseAt(eq, f, EQ_SAMPLE_RATE).db : 0
      const amplitude = 10 ** ((lvl + eqDb + this.#radiation.roll[i]) / 20)
      if (this.#listening.coherent) {
        const phase = -2 * Math.PI * f * delay
        this.#drive[2 * i] = (pol ? -amplitude : amplitude) * Math.cos(phase)
        this.#drive[2 * i + 1] = (pol ? -amplitude : amplitude) * Math.sin(phase)
      } else this.#drive[i] = amplitude ** 2
    }
  }

  /** Keeps the field from now on, or gives its memory back. */
  keep(field: boolean): void {
    if (field === (this.#field !== null)) return
    const { points, size } = this.#listening
    this.#field = field ? new Float64Array(points.x.length * size) : null
    this.#ready = 0
  }

  /** Adds the sound at points `from` … `to` − 1 to `sum`. `spare` holds the field when it isn't kept. */
  addTo(sum: Float64Array, from: number, to: number, spare: Float64Array): void {
    const field = this.#fieldAt(from, to, spare)
    const drive = this.#drive
    const { size, coherent } = this.#listening
    for (let at = 0; at < (to - from) * size; at += size) {
      if (coherent) addPressures(sum, field, drive, at)
      else for (let i = 0; i < size; i++) sum[at + i] += drive[i] * field[at + i]
    }
  }

  #fieldAt(from: number, to: number, spare: Float64Array): Float64Array {
    const { size } = this.#listening
    if (!this.#field) {
      this.#radiate(spare, from, to)
      return spare
    }
    if (to > this.#ready) {
      this.#radiate(this.#field.subarray(this.#ready * size, to * size), this.#ready, to)
      this.#ready = to
    }
    return this.#field.subarray(from * size, to * size)
  }

  #radiate(field: Float64Array, from: number, to: number): void {
    const { size, coherent } = this.#listening
    field.fill(0, 0, (to - from) * size)
    for (const cabinet of this.#cabinets) {
      if (coherent) this.#addPressure(field, cabinet, from, to)
      else this.#addPower(field, cabinet, from, to)
    }
  }

  #addPressure(field: Float64Array, { element, index }: Cabinet, from: number, to: number): void {
    const { points, air, freqs } = this.#listening
    const { b, groundReflection } = element
    const source = sourceOf(element)
    const image = floorImage(source)
    for (let p = from, at = 0; p < to; p++, at += 2 * freqs.length) {
      const x = points.x[p]
      const y = points.y[p]
      const z = points.z[p]
      const gain = this.#isBlocked(source, x, y, z, index) ? BLOCKED : 1
      addPressure(field, at, soundPath(source, b, x, y, z), gain, this.#radiation, air)
      if (groundReflection) addPressure(field, at, soundPath(image, b, x, y, z), 1, this.#radiation, air)
    }
  }

  /** A cabinet's direct sound and its floor image interfere also where powers are summed. */
  #addPower(field: Float64Array, cabinet: Cabinet, from: number, to: number): void {
    const pressure = this.#pressure
    for (let p = from, at = 0; p < to; p++) {
      pressure.fill(0)
      this.#addPressure(pressure, cabinet, p, p + 1)
      for (let i = 0; i < pressure.length; i += 2, at++) field[at] += pressure[i] ** 2 + pressure[i + 1] ** 2
    }
  }

  #isBlocked(source: Vector, x: number, y: number, z: number, index: number): boolean {
    const { walls, meshOcclusionCheck } = this.#listening
    for (const wall of walls) if (blocks(wall, source, x, y, z)) return true
    return meshOcclusionCheck?.(source, [x, y, z], index) ?? false
  }
}

/** Complex: sum += drive × field, for the frequencies of one point. */
function addPressures(sum: Float64Array, field: Float64Array, drive: Float64Array, at: number): void {
  for (let i = 0; i < drive.length; i += 2) {
    const re = field[at + i]
    const im = field[at + i + 1]
    sum[at + i] += drive[i] * re - drive[i + 1] * im
    sum[at + i + 1] += drive[i] * im + drive[i + 1] * re
  }
}

const sameVector = (a: Vector, b: Vector) => a[0] === b[0] && a[1] === b[1] && a[2] === b[2]

const standLike = (before: readonly Cabinet[], now: readonly Cabinet[]) =>
  before.length === now.length && before.every(({ element }, i) => standsLike(element, now[i].element))

const standsLike = (a: AcousticElement, b: AcousticElement) =>
  sameVector(sourceOf(a), sourceOf(b)) &&
  sameVector(a.b.f, b.b.f) &&
  sameVector(a.b.u, b.b.u) &&
  a.groundReflection === b.groundReflection

/** Another list of filters counts as another EQ: the profiles come as copies. */
export const isDrivenLike = (a: AcousticElement, b: AcousticElement) =>
  a.lvl === b.lvl &&
  a.delay === b.delay &&
  a.pol === b.pol &&
  (a.eq === b.eq || a.eq.length + b.eq.length === 0)

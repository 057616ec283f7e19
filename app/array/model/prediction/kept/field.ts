import { magnitudeOfDb } from '../../../../../core/signal/decibels'
import type { LoudspeakerModel } from '../../loudspeakers/loudspeaker-model'
import type { Vector } from '../../vectors'
import { type AcousticElement, sourceOf } from '../elements'
import type { OcclusionCheck } from '../prediction'
import { WALL_BLOCK_DB } from '../propagation'
import { type Air, addPressure, type Radiation, radiatesLike, radiationOf } from '../radiation'
import { floorImage, soundPath } from '../sound-path'
import { blocks, type WallBox } from '../wall-occlusion'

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
  /** Room for what one cabinet brings to one point, where powers are summed. */
  pressure: Float64Array
}

/** A cabinet and its place in the list that plays. */
export interface Cabinet {
  element: AcousticElement
  index: number
}

const BLOCKED = magnitudeOfDb(-WALL_BLOCK_DB)

let fieldsMade = 0

/**
 * The pressure (or power) that cabinets of one model bring to each point at each frequency, as if they played at 0 dB
 * without delay. It never changes, so it can be computed again to the last bit after its cabinets have moved on.
 */
export class Field {
  /** Tells it from every other; never 0. */
  readonly serial = ++fieldsMade
  readonly cabinets: readonly Cabinet[]
  readonly radiation: Radiation
  readonly #listening: Listening

  constructor(listening: Listening, cabinets: readonly Cabinet[]) {
    const { m } = cabinets[0].element
    const known = listening.radiations.get(m)
    this.radiation = known && radiatesLike(known, m) ? known : radiationOf(m, listening.freqs)
    listening.radiations.set(m, this.radiation)
    this.cabinets = cabinets
    this.#listening = listening
  }

  /** Whether these cabinets have this very field. */
  isOf(cabinets: readonly Cabinet[]): boolean {
    return (
      cabinets.length === this.cabinets.length &&
      cabinets.every(({ element }, i) => standsLike(element, this.cabinets[i].element)) &&
      radiatesLike(this.radiation, cabinets[0].element.m)
    )
  }

  /** Computes the points `from` … `to` − 1 into the beginning of `values`. */
  radiate(values: Float64Array, from: number, to: number): void {
    const { size, coherent } = this.#listening
    values.fill(0, 0, (to - from) * size)
    for (const cabinet of this.cabinets) {
      if (coherent) this.#addPressure(values, cabinet, from, to)
      else this.#addPower(values, cabinet, from, to)
    }
  }

  #addPressure(values: Float64Array, { element, index }: Cabinet, from: number, to: number): void {
    const { points, air, freqs } = this.#listening
    const { b, groundReflection } = element
    const source = sourceOf(element)
    const image = floorImage(source)
    for (let p = from, at = 0; p < to; p++, at += 2 * freqs.length) {
      const x = points.x[p]
      const y = points.y[p]
      const z = points.z[p]
      const gain = this.#isBlocked(source, x, y, z, index) ? BLOCKED : 1
      addPressure(values, at, soundPath(source, b, x, y, z), gain, this.radiation, air)
      if (groundReflection) addPressure(values, at, soundPath(image, b, x, y, z), 1, this.radiation, air)
    }
  }

  /** A cabinet's direct sound and its floor image interfere also where powers are summed. */
  #addPower(values: Float64Array, cabinet: Cabinet, from: number, to: number): void {
    const { pressure } = this.#listening
    for (let p = from, at = 0; p < to; p++) {
      pressure.fill(0)
      this.#addPressure(pressure, cabinet, p, p + 1)
      for (let i = 0; i < pressure.length; i += 2, at++) values[at] += pressure[i] ** 2 + pressure[i + 1] ** 2
    }
  }

  #isBlocked(source: Vector, x: number, y: number, z: number, index: number): boolean {
    const { walls, meshOcclusionCheck } = this.#listening
    for (const wall of walls) if (blocks(wall, source, x, y, z)) return true
    return meshOcclusionCheck?.(source, [x, y, z], index) ?? false
  }
}

const sameVector = (a: Vector, b: Vector) => a[0] === b[0] && a[1] === b[1] && a[2] === b[2]

const standsLike = (a: AcousticElement, b: AcousticElement) =>
  sameVector(sourceOf(a), sourceOf(b)) &&
  sameVector(a.b.f, b.b.f) &&
  sameVector(a.b.u, b.b.u) &&
  a.groundReflection === b.groundReflection

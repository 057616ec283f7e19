import type { Listening } from './field'
import { BLOCK, type KeptFields } from './kept-fields'
import { difference, type Sound } from './sound'

/**
 * What is taken out of a sum leaves its rounding error behind, 10⁻¹⁶ of it. A point whose energy has fallen below this
 * share of its highest is summed from nothing, before that error comes near a millionth of a decibel.
 */
const TRUSTED_FALL = { pressures: 1e-14, powers: 1e-7 }

/**
 * The sum of all sounds at each point and frequency. It is brought up to date by taking out what was edited and putting
 * it in again, so an edit costs its own speaker twice at most, however many others play. Every point knows which sounds
 * it holds: a map that was given up half-way leaves nothing wrong behind.
 */
export class KeptSum {
  /** So many points, from the first on, have room; the others are summed from nothing each time. */
  readonly #count: number
  readonly #listening: Listening
  readonly #weights: readonly number[]
  readonly #sums: Float64Array
  readonly #spare: Float64Array
  readonly #holds: (readonly Sound[] | undefined)[]
  /** The highest energy of each point since it was summed from nothing. */
  readonly #peaks: Float64Array
  #playing: readonly Sound[] = []
  /** From what points hold to what plays. */
  readonly #differences = new Map<readonly Sound[], Sound[]>()
  /** Bytes that it has taken of its room. */
  readonly bytes: number

  /** @param weights of each frequency's power; @param room bytes */
  constructor(listening: Listening, weights: readonly number[], room: number) {
    const { size, points } = listening
    const bytesPerPoint = (size + 2) * Float64Array.BYTES_PER_ELEMENT
    this.#count = Math.min(points.x.length, Math.floor(room / bytesPerPoint))
    this.bytes = this.#count * bytesPerPoint
    this.#listening = listening
    this.#weights = weights
    this.#sums = new Float64Array(this.#count * size)
    this.#spare = new Float64Array(Math.min(BLOCK, points.x.length) * size)
    this.#holds = new Array(this.#count)
    this.#peaks = new Float64Array(this.#count)
  }

  play(sounds: readonly Sound[]): void {
    this.#playing = sounds
    this.#differences.clear()
  }

  /** Writes the mean weighted power of points `from` … `to` − 1 to their places in `out`. */
  energies(fields: KeptFields, out: Float64Array, from: number, to: number): void {
    for (let start = from, end = from; start < to; start = end) {
      const last = Math.min(to, start + BLOCK, start < this.#count ? this.#count : to)
      while (end < last && this.#holds[end] === this.#holds[start]) end++
      if (!this.#updated(fields, out, start, end)) this.#sumAnew(fields, out, start, end)
      this.#holds.fill(this.#playing, start, end)
    }
  }

  /** For points that all hold the same. False when summing from nothing is cheaper, or is needed for precision. */
  #updated(fields: KeptFields, out: Float64Array, from: number, to: number): boolean {
    const held = this.#holds[from]
    if (!held) return false
    const changes = this.#differences.get(held) ?? difference(held, this.#playing)
    this.#differences.set(held, changes)
    let saved = -changes.reduce((cost, sound) => cost + fields.cost(sound, from), 0)
    for (let i = 0; i < this.#playing.length && saved <= 0; i++) saved += fields.cost(this.#playing[i], from)
    if (saved <= 0) return false

    const sum = this.#sumAt(from, to)
    fields.add(changes, sum, from, to)
    this.#weigh(sum, out, from, to)
    const trusted = TRUSTED_FALL[this.#listening.coherent ? 'pressures' : 'powers']
    for (let p = from; p < to; p++) {
      // Written so that a sum which is no number fails too.
      if (!(out[p] >= trusted * this.#peaks[p])) return false
      this.#peaks[p] = Math.max(this.#peaks[p], out[p])
    }
    return true
  }

  #sumAnew(fields: KeptFields, out: Float64Array, from: number, to: number): void {
    const sum = this.#sumAt(from, to).fill(0)
    fields.add(this.#playing, sum, from, to)
    this.#weigh(sum, out, from, to)
    if (from < this.#count) this.#peaks.set(out.subarray(from, to), from)
  }

  #sumAt(from: number, to: number): Float64Array {
    const { size } = this.#listening
    return from < this.#count ? this.#sums.subarray(from * size, to * size) : this.#spare
  }

  #weigh(sum: Float64Array, out: Float64Array, from: number, to: number): void {
    const weights = this.#weights
    const { coherent } = this.#listening
    for (let p = from, at = 0; p < to; p++) {
      let energy = 0
      for (let i = 0; i < weights.length; i++, at++) energy += weights[i] * powerAt(sum, at, coherent)
      out[p] = energy / weights.length
    }
  }
}

/** The power at the `i`th frequency of a sum, counted on from point to point. */
export const powerAt = (sum: Float64Array, i: number, coherent: boolean): number =>
  coherent ? sum[2 * i] ** 2 + sum[2 * i + 1] ** 2 : sum[i]

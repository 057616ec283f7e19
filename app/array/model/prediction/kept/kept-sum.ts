import type { Listening } from './field'
import { BLOCK, type KeptFields } from './kept-fields'
import { difference, type Sound } from './sound'

/**
 * What is taken out of a sum leaves its rounding error behind, 10⁻¹⁶ of it. A point whose energy has fallen below this
 * share of its highest is summed from nothing, before that error comes near a millionth of a decibel.
 */
const TRUSTED_FALL = { pressures: 1e-14, powers: 1e-7 }

/** Beside its `size` numbers, a point has its peak and the sounds that it holds. */
const bytesPerPoint = (size: number) => (size + 2) * Float64Array.BYTES_PER_ELEMENT

/** The sums of so many points, of `size` numbers each, fit into so many bytes. */
export const sumsIn = (room: number, size: number): number => Math.floor(room / bytesPerPoint(size))

/**
 * The sum of all sounds at each point and frequency. It is brought up to date by taking out what was edited and putting
 * it in again, so an edit costs its own speaker twice at most, however many others play. Every point knows which sounds
 * it holds: a map that was given up half-way leaves nothing wrong behind.
 */
export class KeptSum {
  /** So many points, from the first on, have room; the others are summed from nothing each time. */
  readonly #count: number
  readonly #listening: Listening
  readonly #weights: Float64Array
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
    this.#count = Math.min(points.x.length, sumsIn(room, size))
    this.bytes = this.#count * bytesPerPoint(size)
    this.#listening = listening
    // The square of a real and that of an imaginary part weigh alike.
    this.#weights = Float64Array.from(listening.coherent ? weights.flatMap(w => [w, w]) : weights)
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
    const { coherent, freqs } = this.#listening
    const size = weights.length
    for (let p = from, at = 0; p < to; p++, at += size) {
      let energy = 0
      if (coherent) for (let i = 0; i < size; i++) energy += weights[i] * sum[at + i] * sum[at + i]
      else for (let i = 0; i < size; i++) energy += weights[i] * sum[at + i]
      out[p] = energy / freqs.length
    }
  }
}

import type { Listening } from './field'
import type { Sound } from './sound'

/** The most points that are worked on at a time. */
export const BLOCK = 64

/** Computing a cabinet's field takes about so many times as long as adding a kept one to a sum. */
const RADIATING = 8

/** The memory of one sound, for the first points or all of them. */
interface Slot {
  values: Float64Array
  /** Whose values each point holds, by `Field.serial`: a field that moved is replaced point by point. */
  serials: Uint32Array
}

/** Adds sounds to a sum, and keeps as many of their fields as its room holds, those of the latest edits first. */
export class KeptFields {
  /** Bytes. Another room counts from the next `prefer` on. */
  room: number
  readonly #listening: Listening
  readonly #spare: Float64Array
  /** By the sound's key, the most wanted first. */
  #slots = new Map<string, Slot>()

  constructor(listening: Listening, room: number) {
    const { size, points } = listening
    this.room = room
    this.#listening = listening
    this.#spare = new Float64Array(Math.min(BLOCK, points.x.length) * size)
  }

  /** So many points of a field can be kept, those of all fields together. */
  get capacity(): number {
    const bytesPerPoint =
      this.#listening.size * Float64Array.BYTES_PER_ELEMENT + Uint32Array.BYTES_PER_ELEMENT
    return Math.max(0, Math.floor(this.room / bytesPerPoint))
  }

  /** Shares out the room anew. Silent sounds stay while there is some left: a mute is often taken back. */
  prefer(edited: readonly string[], playing: ReadonlySet<string>): void {
    const { size, points } = this.#listening
    const before = this.#slots
    const kept = [...before.keys()]
    const counts = new Map<string, number>()
    let left = this.capacity
    for (const key of [...edited, ...kept.filter(key => playing.has(key)), ...playing, ...kept]) {
      if (left === 0 || counts.has(key)) continue
      counts.set(key, Math.min(left, points.x.length))
      left = Math.max(0, left - points.x.length)
    }
    // Memory changes hands as it is: fresh pages cost as much as a cabinet, and the serials say whose values these are.
    const free = [...before].flatMap(([key, slot]) => (slot.serials.length === counts.get(key) ? [] : slot))
    const slotFor = (key: string, count: number): Slot => {
      const own = before.get(key)
      if (own?.serials.length === count) return own
      const i = free.findIndex(slot => slot.serials.length === count)
      if (i >= 0) return free.splice(i, 1)[0]
      return { values: new Float64Array(count * size), serials: new Uint32Array(count) }
    }
    this.#slots = new Map([...counts].map(([key, count]) => [key, slotFor(key, count)]))
  }

  /** Roughly what adding the sound costs at a point; 1 when its field is kept there. */
  cost({ key, field }: Sound, point: number): number {
    return this.#slots.get(key)?.serials[point] === field.serial ? 1 : 1 + RADIATING * field.cabinets.length
  }

  /** Adds the sounds at up to a block of points, `from` … `to` − 1, to the beginning of `sum`. */
  add(sounds: readonly Sound[], sum: Float64Array, from: number, to: number): void {
    const addDriven = this.#listening.coherent ? addPressures : addPowers
    for (const sound of sounds) addDriven(sum, this.#valuesAt(sound, from, to), sound.drive, to - from)
  }

  #valuesAt({ key, field }: Sound, from: number, to: number): Float64Array {
    const slot = this.#slots.get(key)
    if (!slot || to > slot.serials.length) {
      field.radiate(this.#spare, from, to)
      return this.#spare
    }
    const { size } = this.#listening
    const values = slot.values.subarray(from * size, to * size)
    let missing = from
    while (missing < to && slot.serials[missing] === field.serial) missing++
    if (missing < to) {
      field.radiate(values, from, to)
      slot.serials.fill(field.serial, from, to)
    }
    return values
  }
}

/** Complex: sum += drive × field, for the frequencies of each point. */
function addPressures(sum: Float64Array, field: Float64Array, drive: Float64Array, points: number): void {
  for (let point = 0, at = 0; point < points; point++) {
    for (let i = 0; i < drive.length; i += 2, at += 2) {
      const re = field[at]
      const im = field[at + 1]
      sum[at] += drive[i] * re - drive[i + 1] * im
      sum[at + 1] += drive[i] * im + drive[i + 1] * re
    }
  }
}

function addPowers(sum: Float64Array, field: Float64Array, drive: Float64Array, points: number): void {
  for (let point = 0, at = 0; point < points; point++) {
    for (let i = 0; i < drive.length; i++, at++) sum[at] += drive[i] * field[at]
  }
}

import { CabinetSound, type Listening, type ListeningPoints } from './cabinet-sound'
import type { AcousticElement } from './elements'
import { frequencyWeightingDb, type Weighting } from './frequency-weighting'
import type { Obstacles } from './prediction'
import { airAt } from './radiation'
import { wallBoxes } from './wall-occlusion'

export type { ListeningPoints }

export interface PredictionSetup {
  points: ListeningPoints
  freqs: readonly number[]
  coherent: boolean
  weighting?: Weighting
  obstacles?: Obstacles
  /** What the kept sound may take, bytes. Cabinets beyond it are computed anew each time. */
  room?: number
}

const ROOM = 200 * 2 ** 20
/** Points that are summed at a time. */
const BLOCK = 64

/**
 * Levels at fixed points over fixed frequencies, as `predict` gives them, for speakers that change:
 *
 *     const prediction = new PreparedPrediction({ points, freqs, coherent, weighting, obstacles })
 *     prediction.play(elements)               // cheap: says what sounds from now on
 *     prediction.levels(levels, from, to)     // computes points from … to − 1, in chunks of any size
 *
 * Each cabinet's sound is kept until the cabinet moves or its model changes. So an edit costs the cabinets that it
 * moved, and another delay, gain, polarity or EQ costs the sum alone. Other points, frequencies or obstacles need
 * another prediction.
 */
export class PreparedPrediction {
  /** The number of points. */
  readonly count: number
  readonly #listening: Listening
  readonly #coherent: boolean
  readonly #weights: readonly number[]
  /** So many cabinets are kept. */
  readonly #fit: number
  /** Silent cabinets stay here while there is room: a mute is often taken back. */
  readonly #cabinets = new Map<string, CabinetSound>()
  #playing: CabinetSound[] = []
  readonly #pressures: Float64Array
  readonly #powers: Float64Array
  readonly #spare: Float64Array

  constructor({ points, freqs, coherent, weighting = 'Z', obstacles = {}, room = ROOM }: PredictionSetup) {
    this.count = points.x.length
    this.#listening = {
      points,
      freqs,
      air: airAt(freqs),
      walls: wallBoxes(obstacles.walls ?? []),
      meshOcclusionCheck: obstacles.meshOcclusionCheck,
      radiations: new WeakMap(),
    }
    this.#coherent = coherent
    this.#fit = Math.floor(room / (16 * this.count * freqs.length))
    this.#weights = freqs.map(f => 10 ** (frequencyWeightingDb(weighting, f) / 10))
    const block = Math.min(BLOCK, this.count) * freqs.length
    this.#pressures = new Float64Array(2 * block)
    this.#powers = new Float64Array(block)
    this.#spare = new Float64Array(2 * block)
  }

  /** The cabinets that sound from now on. */
  play(elements: readonly AcousticElement[]): void {
    const keys = new Set<string>()
    this.#playing = elements.map((element, index) => {
      let key = `${element.speakerId}:${element.elementIndex}`
      // Two speakers of a damaged project may share an id, and both sound.
      while (keys.has(key)) key += '+'
      keys.add(key)
      const known = this.#cabinets.get(key)
      known?.become(element, index)
      const cabinet = known ?? new CabinetSound(this.#listening, element, index)
      this.#cabinets.set(key, cabinet)
      return cabinet
    })
    this.#makeRoom()
  }

  #makeRoom(): void {
    if (this.#cabinets.size > this.#fit) {
      const playing = new Set(this.#playing)
      for (const [key, cabinet] of this.#cabinets) if (!playing.has(cabinet)) this.#cabinets.delete(key)
    }
    for (const [i, cabinet] of this.#playing.entries()) cabinet.keep(i < this.#fit)
  }

  /** Writes the levels of points `from` … `to` − 1 in dB SPL to their places in `out`. */
  levels(out: Float64Array, from = 0, to = this.count): void {
    const weights = this.#weights
    this.#inBlocks(from, to, (powers, start, end) => {
      for (let p = start, at = 0; p < end; p++) {
        let energy = 0
        for (let i = 0; i < weights.length; i++, at++) energy += weights[i] * powers[at]
        out[p] = 10 * Math.log10(energy / weights.length)
      }
    })
  }

  /** The power at a point for each frequency, without weighting: 1 is 0 dB SPL. */
  spectrum(point: number): Float64Array {
    const spectrum = new Float64Array(this.#weights.length)
    this.#inBlocks(point, point + 1, powers => spectrum.set(powers.subarray(0, spectrum.length)))
    return spectrum
  }

  #inBlocks(from: number, to: number, use: (powers: Float64Array, start: number, end: number) => void): void {
    for (let start = from; start < to; start += BLOCK) {
      const end = Math.min(to, start + BLOCK)
      if (this.#coherent) this.#sumPressures(start, end)
      else this.#sumPowers(start, end)
      use(this.#powers, start, end)
    }
  }

  #sumPressures(from: number, to: number): void {
    const [sum, powers] = [this.#pressures, this.#powers]
    sum.fill(0)
    for (const cabinet of this.#playing) cabinet.addPressureTo(sum, from, to, this.#spare)
    for (let i = 0; i < powers.length; i++) powers[i] = sum[2 * i] ** 2 + sum[2 * i + 1] ** 2
  }

  #sumPowers(from: number, to: number): void {
    this.#powers.fill(0)
    for (const cabinet of this.#playing) cabinet.addPowerTo(this.#powers, from, to, this.#spare)
  }
}

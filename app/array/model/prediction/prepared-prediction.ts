import { frequencyWeightingDb, type Weighting } from '../../../../core/signal/frequency-weighting'
import type { AcousticElement } from './elements'
import type { Listening, ListeningPoints } from './kept/field'
import { KeptFields } from './kept/kept-fields'
import { KeptSum, sumsIn } from './kept/kept-sum'
import { drivenAlike, type Sound, soundOf } from './kept/sound'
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
  /** What the kept sound may take, bytes. */
  room?: number
  /** Keeps the cabinets of a speaker as one even where there is room for each: fewer pages of memory to fill. */
  bySpeaker?: boolean
}

const ROOM = 64 * 2 ** 20

type Summing = Pick<PredictionSetup, 'freqs' | 'coherent'>

const sizeOf = ({ freqs, coherent }: Summing) => (coherent ? 2 * freqs.length : freqs.length)

/** At so many points, from the first on, a prediction with this room keeps its sum: only there is an edit cheap. */
export const keptPoints = (summing: Summing, room: number): number => sumsIn(room, sizeOf(summing))

/**
 * Levels at fixed points over fixed frequencies, as `predict` gives them, for speakers that change:
 *
 *     const prediction = new PreparedPrediction({ points, freqs, coherent, weighting, obstacles })
 *     prediction.play(elements)               // cheap: says what sounds from now on
 *     prediction.levels(levels, from, to)     // computes points from … to − 1, in chunks of any size
 *
 * The room goes first to the sum at each point (`KeptSum`), so that an edit costs the speaker that it changed and no
 * other. What is left goes to the fields of the cabinets (`KeptFields`), with which a move costs half of that, and
 * another delay, gain, polarity or EQ next to nothing. Where there isn't room for every cabinet, those of a speaker that
 * are driven alike are kept as one. Other points, frequencies or obstacles need another prediction.
 */
export class PreparedPrediction {
  /** The number of points. */
  readonly count: number
  readonly #listening: Listening
  readonly #bySpeaker: boolean
  readonly #sum: KeptSum
  readonly #fields: KeptFields
  /** The last sound of every key, also of those that are silent now. */
  readonly #known = new Map<string, Sound>()
  #playing: readonly Sound[] = []

  constructor({
    points,
    freqs,
    coherent,
    weighting = 'Z',
    obstacles = {},
    room = ROOM,
    bySpeaker = false,
  }: PredictionSetup) {
    this.count = points.x.length
    this.#listening = {
      points,
      freqs,
      coherent,
      size: sizeOf({ freqs, coherent }),
      air: airAt(freqs),
      walls: wallBoxes(obstacles.walls ?? []),
      meshOcclusionCheck: obstacles.meshOcclusionCheck,
      radiations: new WeakMap(),
      pressure: new Float64Array(2 * freqs.length),
    }
    this.#bySpeaker = bySpeaker
    const weights = freqs.map(f => 10 ** (frequencyWeightingDb(weighting, f) / 10))
    this.#sum = new KeptSum(this.#listening, weights, room)
    this.#fields = new KeptFields(this.#listening, room - this.#sum.bytes)
  }

  /** Another room from the next `play` on, in bytes. The sum stays as large as it is; the fields give or take. */
  resize(room: number): void {
    this.#fields.room = room - this.#sum.bytes
  }

  /** The cabinets that sound from now on. */
  play(elements: readonly AcousticElement[]): void {
    const cabinets = elements.map((element, index) => ({ element, index }))
    const apart = !this.#bySpeaker && cabinets.length * this.count <= this.#fields.capacity
    const keys = new Set<string>()
    const sounds = (apart ? cabinets.map(cabinet => [cabinet]) : drivenAlike(cabinets)).map(cabinets => {
      let key = `${cabinets[0].element.speakerId}:${cabinets[0].element.elementIndex}`
      // Two speakers of a damaged project may share an id, and both sound.
      while (keys.has(key)) key += '+'
      keys.add(key)
      const sound = soundOf(key, cabinets, this.#listening, this.#known.get(key))
      this.#known.set(key, sound)
      return sound
    })
    const before = new Set(this.#playing)
    const edited = sounds.filter(sound => !before.has(sound)).map(({ key }) => key)
    const silenced = this.#playing.map(({ key }) => key).filter(key => !keys.has(key))
    this.#fields.prefer([...edited, ...silenced], keys)
    this.#sum.play(sounds)
    this.#playing = sounds
  }

  /** Writes the levels of points `from` … `to` − 1 in dB SPL to their places in `out`. */
  levels(out: Float64Array, from = 0, to = this.count): void {
    this.#sum.energies(this.#fields, out, from, to)
    for (let p = from; p < to; p++) out[p] = 10 * Math.log10(out[p])
  }

  /** The power at a point for each frequency, without weighting: 1 is 0 dB SPL. */
  spectrum(point: number): number[] {
    const { size, freqs, coherent } = this.#listening
    const sum = new Float64Array(size)
    this.#fields.add(this.#playing, sum, point, point + 1)
    return freqs.map((_, i) => (coherent ? sum[2 * i] ** 2 + sum[2 * i + 1] ** 2 : sum[i]))
  }
}

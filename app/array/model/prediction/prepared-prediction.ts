import { frequencyWeightingDb, type Weighting } from '../../../../core/signal/frequency-weighting'
import type { AcousticElement } from './elements'
import { type Cabinet, isDrivenLike, KeptSound, type Listening, type ListeningPoints } from './kept-sound'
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
 *
 * Where there isn't room for every cabinet (a fine grid over the whole band), the cabinets of a speaker that are
 * driven alike are kept as one. What doesn't fit even then is computed anew each time.
 */
export class PreparedPrediction {
  /** The number of points. */
  readonly count: number
  readonly #listening: Listening
  readonly #weights: readonly number[]
  readonly #bySpeaker: boolean
  /** So many sounds can be kept. */
  readonly #fit: number
  /** Silent cabinets stay here while there is room: a mute is often taken back. */
  readonly #kept = new Map<string, KeptSound>()
  #playing: KeptSound[] = []
  readonly #sum: Float64Array
  readonly #spare: Float64Array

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
    const size = coherent ? 2 * freqs.length : freqs.length
    this.#listening = {
      points,
      freqs,
      coherent,
      size,
      air: airAt(freqs),
      walls: wallBoxes(obstacles.walls ?? []),
      meshOcclusionCheck: obstacles.meshOcclusionCheck,
      radiations: new WeakMap(),
    }
    this.#weights = freqs.map(f => 10 ** (frequencyWeightingDb(weighting, f) / 10))
    this.#bySpeaker = bySpeaker
    this.#fit = Math.floor(room / (this.count * size * Float64Array.BYTES_PER_ELEMENT))
    this.#sum = new Float64Array(Math.min(BLOCK, this.count) * size)
    this.#spare = new Float64Array(this.#sum.length)
  }

  /** The cabinets that sound from now on. */
  play(elements: readonly AcousticElement[]): void {
    const cabinets = elements.map((element, index) => ({ element, index }))
    const apart = cabinets.length <= this.#fit && !this.#bySpeaker
    const sounds = apart ? cabinets.map(cabinet => [cabinet]) : drivenAlike(cabinets)
    const keys = new Set<string>()
    this.#playing = sounds.map(cabinets => {
      let key = `${cabinets[0].element.speakerId}:${cabinets[0].element.elementIndex}`
      // Two speakers of a damaged project may share an id, and both sound.
      while (keys.has(key)) key += '+'
      keys.add(key)
      const known = this.#kept.get(key)
      known?.become(cabinets)
      const sound = known ?? new KeptSound(this.#listening, cabinets)
      this.#kept.set(key, sound)
      return sound
    })
    if (this.#kept.size > this.#fit) {
      for (const key of this.#kept.keys()) if (!keys.has(key)) this.#kept.delete(key)
    }
    for (const [i, sound] of this.#playing.entries()) sound.keep(i < this.#fit)
  }

  /** Writes the levels of points `from` … `to` − 1 in dB SPL to their places in `out`. */
  levels(out: Float64Array, from = 0, to = this.count): void {
    const weights = this.#weights
    for (let start = from; start < to; start += BLOCK) {
      const end = Math.min(to, start + BLOCK)
      const powers = this.#powers(start, end)
      for (let p = start, at = 0; p < end; p++) {
        let energy = 0
        for (let i = 0; i < weights.length; i++, at++) energy += weights[i] * powers[at]
        out[p] = 10 * Math.log10(energy / weights.length)
      }
    }
  }

  /** The power at a point for each frequency, without weighting: 1 is 0 dB SPL. */
  spectrum(point: number): Float64Array {
    return this.#powers(point, point + 1).slice(0, this.#weights.length)
  }

  /** The powers at up to a block of points, frequency by frequency. The next call overwrites them. */
  #powers(from: number, to: number): Float64Array {
    const sum = this.#sum
    sum.fill(0)
    for (const sound of this.#playing) sound.addTo(sum, from, to, this.#spare)
    if (this.#listening.coherent) {
      for (let i = 0; i < sum.length / 2; i++) sum[i] = sum[2 * i] ** 2 + sum[2 * i + 1] ** 2
    }
    return sum
  }
}

/** Groups neighbours of one speaker that share level, EQ, delay and polarity. */
function drivenAlike(cabinets: readonly Cabinet[]): Cabinet[][] {
  const groups: Cabinet[][] = []
  for (const cabinet of cabinets) {
    const group = groups.at(-1)
    const first = group?.[0].element
    const isAlike = first?.speakerId === cabinet.element.speakerId && isDrivenLike(first, cabinet.element)
    if (group && isAlike) group.push(cabinet)
    else groups.push([cabinet])
  }
  return groups
}

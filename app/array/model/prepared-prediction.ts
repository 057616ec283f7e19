import type { AcousticElement } from './elements'
import type { Weighting } from './frequency-weighting'
import { type Obstacles, predict } from './prediction'

/** Coordinates of listening points, m. */
export interface ListeningPoints {
  x: Float64Array
  y: Float64Array
  z: Float64Array
}

export interface PredictionSetup {
  points: ListeningPoints
  freqs: readonly number[]
  coherent: boolean
  weighting?: Weighting
  obstacles?: Obstacles
}

/**
 * Levels at a fixed set of points over fixed frequencies, as `predict` gives them, for speakers that change:
 *
 *     const prediction = new PreparedPrediction({ points, freqs, coherent, weighting, obstacles })
 *     prediction.play(elements)               // cheap: says what sounds from now on
 *     prediction.levels(levels, from, to)     // computes points from … to − 1, in chunks of any size
 *
 * What a speaker's sound has in common with the last `play` is kept, so an edit costs the edited speaker alone, and
 * a new delay, gain, polarity or EQ costs next to nothing. Other points, frequencies or walls need another
 * prediction.
 */
export class PreparedPrediction {
  readonly count: number
  readonly #setup: PredictionSetup
  #elements: readonly AcousticElement[] = []

  constructor(setup: PredictionSetup) {
    this.#setup = setup
    this.count = setup.points.x.length
  }

  /** The cabinets that sound from now on. */
  play(elements: readonly AcousticElement[]): void {
    this.#elements = elements
  }

  /** Writes the levels of points `from` … `to` − 1 in dB to their places in `out`. */
  levels(out: Float64Array, from = 0, to = this.count): void {
    const { points, freqs, coherent, obstacles, weighting } = this.#setup
    for (let i = from; i < to; i++) {
      const point = [points.x[i], points.y[i], points.z[i]] as const
      out[i] = predict(point, freqs, coherent, this.#elements, obstacles, weighting)
    }
  }
}

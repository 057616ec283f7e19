/** Half the kernel's width in samples of the lower rate. With it the band is flat to 0.9 of its end. */
const HALF_WIDTH = 32
/** Places between two samples for which the weights are worked out beforehand. */
const PHASES = 4096

/** Samples on either side of a point from which its value is made, and for each place between two their weights. */
interface Kernel {
  reach: number
  weights: Float32Array
}

/** A sinc that ends below half of the lower rate, under a Blackman window. */
function kernelFor(ratio: number): Kernel {
  const band = 0.95 * Math.min(1, ratio)
  const reach = Math.ceil(HALF_WIDTH / band)
  const weights = new Float32Array(PHASES * 2 * reach)
  for (let phase = 0; phase < PHASES; phase++) {
    const own = weights.subarray(phase * 2 * reach, (phase + 1) * 2 * reach)
    for (let k = 0; k < own.length; k++) {
      const t = k + 1 - reach - phase / PHASES
      const sinc = t === 0 ? 1 : Math.sin(Math.PI * band * t) / (Math.PI * band * t)
      const turn = (Math.PI * t) / reach
      own[k] = sinc * (0.42 + 0.5 * Math.cos(turn) + 0.08 * Math.cos(2 * turn))
    }
    const sum = own.reduce((total, weight) => total + weight, 0)
    for (let k = 0; k < own.length; k++) own[k] /= sum
  }
  return { reach, weights }
}

/**
 * Takes one channel from one rate to another, block after block: `ratio` is the new rate over the old one. The sound
 * comes out later by the kernel's reach, about 0.7 ms.
 */
export class Resampler {
  readonly ratio: number
  readonly #kernel: Kernel
  /** The end of the former blocks: a kernel's width, and the step by which a value may be due before this block. */
  readonly #tails: Float32Array[]

  constructor(ratio: number, channelCount: number) {
    this.ratio = ratio
    this.#kernel = kernelFor(ratio)
    const length = 2 * this.#kernel.reach + Math.ceil(1 / ratio)
    this.#tails = Array.from({ length: channelCount }, () => new Float32Array(length))
  }

  /** `count` values of a channel's next block, the first one at `from` samples of the block. */
  next(channel: number, block: Float32Array, from: number, count: number): Float32Array {
    const { reach, weights } = this.#kernel
    const tail = this.#tails[channel]
    const heard = new Float32Array(tail.length + block.length)
    heard.set(tail)
    heard.set(block, tail.length)
    tail.set(heard.subarray(-tail.length))
    return new Float32Array(count).map((_, i) => {
      const place = from + i / this.ratio
      const before = Math.floor(place)
      const phase = Math.floor((place - before) * PHASES)
      const first = tail.length - 2 * reach + before + 1
      let value = 0
      for (let k = 0; k < 2 * reach; k++) value += weights[phase * 2 * reach + k] * heard[first + k]
      return value
    })
  }
}

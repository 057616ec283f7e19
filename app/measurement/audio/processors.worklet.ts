// This file runs on the audio thread, which goes on while the page is busy. It is served as a file of its own.

declare class AudioWorkletProcessor {
  readonly port: MessagePort
}
declare function registerProcessor(name: string, processor: new () => AudioWorkletProcessor): void
/** The audio clock, s. */
declare const currentTime: number

const GATHERED_FRAMES = 2048
/** The player starts, also after it has run dry, with one block in reserve: blocks never come quite on time. */
const BLOCKS_TO_START = 2

/**
 * Gathers REF (channel 0) and microphone (channel 1) into blocks for the page, with the time of their end. A late page
 * gets them all, in order.
 */
class BlockGatherer extends AudioWorkletProcessor {
  #ref = new Float32Array(GATHERED_FRAMES)
  #mic = new Float32Array(GATHERED_FRAMES)
  #filled = 0
  #hasEnded = false

  constructor() {
    super()
    this.port.onmessage = () => {
      this.#hasEnded = true
    }
  }

  process([[ref, mic]]: Float32Array[][], [[silence]]: Float32Array[][]): boolean {
    // An input that nothing feeds comes without channels.
    this.#ref.set(ref ?? silence, this.#filled)
    this.#mic.set(mic ?? silence, this.#filled)
    this.#filled += silence.length
    if (this.#filled >= GATHERED_FRAMES) {
      this.port.postMessage({ ref: this.#ref, mic: this.#mic, endMs: 1000 * currentTime })
      this.#filled = 0
    }
    return !this.#hasEnded
  }
}

/** Plays blocks from the page, one array per channel, and tells it of each that it has finished. */
class BlockPlayer extends AudioWorkletProcessor {
  #blocks: Float32Array[][] = []
  #played = 0
  #isPlaying = false
  #hasEnded = false

  constructor() {
    super()
    this.port.onmessage = ({ data }: MessageEvent<Float32Array[] | 'end'>) => {
      if (data === 'end') this.#hasEnded = true
      else this.#blocks.push(data)
    }
  }

  process(_inputs: Float32Array[][], [output]: Float32Array[][]): boolean {
    this.#isPlaying = this.#blocks.length >= (this.#isPlaying ? 1 : BLOCKS_TO_START)
    if (!this.#isPlaying) return !this.#hasEnded
    const [block] = this.#blocks
    const until = this.#played + output[0].length
    for (const [channel, samples] of block.entries())
      output[channel].set(samples.subarray(this.#played, until))
    this.#played = until
    if (until >= block[0].length) {
      this.#blocks.shift()
      this.#played = 0
      this.port.postMessage('played')
    }
    return !this.#hasEnded
  }
}

registerProcessor('block-gatherer', BlockGatherer)
registerProcessor('block-player', BlockPlayer)

export {}

import { joined } from './bytes'
import { type FrameError, tryDecodeFrame, type WireFrame } from './frame'

/** Turns a stream of bytes, however it was cut, into frames. Between two chunks it holds less than one frame. */
export class FrameReader {
  #held: Uint8Array = new Uint8Array()

  push(chunk: Uint8Array): { frames: WireFrame[]; errors: FrameError[] } {
    const bytes = joined(this.#held, chunk)
    const frames: WireFrame[] = []
    const errors: FrameError[] = []
    let start = 0
    for (;;) {
      const { frame, consumed, error } = tryDecodeFrame(bytes, start)
      if (consumed === 0) break
      if (frame) frames.push(frame)
      if (error) errors.push(error)
      start += consumed
    }
    this.#held = bytes.slice(start)
    return { frames, errors }
  }
}

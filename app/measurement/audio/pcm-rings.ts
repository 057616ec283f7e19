// A host's samples wait here for the audio engine.
import { Resampler } from '../dsp/resampler'

/**
 * One ring per channel, with one pair of positions for all: REF and microphone can never slip against each other.
 * The positions only grow.
 */
export interface PcmRings {
  channels: Float32Array[]
  read: number
  write: number
  /** The part of a sample that the blocks so far have left over: dropped, it would shift what comes late against REF. */
  rest: number
  /** None while the blocks come at the rings' rate. */
  resampler: Resampler | null
  /** Up to where the levels have heard the microphone. */
  heard: number
}

/** Two seconds of each channel. */
export const makePcmRings = (channelCount: number, sampleRate: number): PcmRings => ({
  channels: Array.from({ length: channelCount }, () => new Float32Array(Math.max(2 * sampleRate, 32_768))),
  read: 0,
  write: 0,
  rest: 0,
  resampler: null,
  heard: 0,
})

/** Base64 of interleaved signed 16-bit little-endian frames, as one array per channel. Null when it holds no frame. */
export function decodePcm(base64: string, channelCount: number): Float32Array[] | null {
  let bytes: string
  try {
    bytes = atob(base64)
  } catch {
    return null
  }
  const frames = Math.floor(bytes.length / (2 * channelCount))
  if (frames < 1) return null
  return Array.from({ length: channelCount }, (_, channel) =>
    new Float32Array(frames).map((_, frame) => {
      const at = 2 * (frame * channelCount + channel)
      const word = bytes.charCodeAt(at) | (bytes.charCodeAt(at + 1) << 8)
      return (word > 32_767 ? word - 65_536 : word) / 32_768
    }),
  )
}

/**
 * Appends a block; `ratio` is the rings' rate over the block's. A ring whose channel the block lacks gets silence. Full
 * rings lose their oldest samples.
 */
export function writeRings(
  rings: PcmRings,
  block: readonly (Float32Array | undefined)[],
  ratio: number,
): void {
  const { length } = rings.channels[0]
  const frames = block.find(Boolean)?.length ?? 0
  const due = rings.rest + frames * ratio
  const count = Math.floor(due + 1e-9)
  if (ratio === 1) rings.resampler = null
  else if (rings.resampler?.ratio !== ratio) rings.resampler = new Resampler(ratio, rings.channels.length)
  for (const [channel, ring] of rings.channels.entries()) {
    const samples = block[channel] ?? new Float32Array(frames)
    const atRate = rings.resampler?.next(channel, samples, -rings.rest / ratio, count) ?? samples
    for (let i = Math.max(0, count - length); i < count; i++) ring[(rings.write + i) % length] = atRate[i]
  }
  rings.rest = due - count
  rings.write += count
  rings.read = Math.max(rings.read, rings.write - length)
}

/** The next frames of some channels, which must have arrived; null asks for silence. */
export function readRings(
  rings: PcmRings,
  channels: readonly (number | null)[],
  frames: number,
): Float32Array[] {
  const block = channels.map(channel => {
    const samples = new Float32Array(frames)
    const ring = channel === null ? undefined : rings.channels[channel]
    for (let i = 0; ring && i < frames; i++) samples[i] = ring[(rings.read + i) % ring.length]
    return samples
  })
  rings.read += frames
  return block
}

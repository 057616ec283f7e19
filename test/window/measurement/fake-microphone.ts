import { writeFile } from 'node:fs/promises'
import { fillWhiteNoise } from '../../../core/signal/test-signals'

/** What the browser's default microphone plays: noise on the left, and on the right a late, quieter, inverted copy. */
const FAKE_SOUND = { leftPeak: 0.25, rightGain: -0.5, rightDelayMs: 30 }

const RATE = 44_100
const FRAMES = 4 * RATE

/** A 16-bit stereo WAV file that loops without a seam. */
function wavFile(): Buffer {
  const noise = new Float32Array(FRAMES)
  fillWhiteNoise(noise, FAKE_SOUND.leftPeak)
  const delay = (FAKE_SOUND.rightDelayMs * RATE) / 1000
  const file = Buffer.alloc(44 + 4 * FRAMES)
  file.write('RIFF....WAVEfmt ')
  file.writeUInt32LE(file.length - 8, 4)
  // The format's length, PCM in two channels, frames and bytes a second, bytes a frame and bits a sample.
  for (const [i, word] of [16, 0x2_0001, RATE, 4 * RATE, 0x10_0004].entries())
    file.writeUInt32LE(word, 16 + 4 * i)
  file.write('data', 36)
  file.writeUInt32LE(4 * FRAMES, 40)
  for (let i = 0; i < FRAMES; i++) {
    file.writeInt16LE(Math.round(32_767 * noise[i]), 44 + 4 * i)
    file.writeInt16LE(Math.round(32_767 * FAKE_SOUND.rightGain * noise.at(i - delay)!), 46 + 4 * i)
  }
  return file
}

/** Writes the sound to `path` and returns the arguments that make Chromium hear it. */
export async function fakeMicrophone(path: string): Promise<string[]> {
  await writeFile(path, wavFile())
  return [
    '--use-fake-ui-for-media-stream',
    '--use-fake-device-for-media-stream',
    `--use-file-for-fake-audio-capture=${path}`,
  ]
}

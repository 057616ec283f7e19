// Signals for the tests and benchmarks of the measurement's arithmetic.
import { type EqFilter, rbjBiquad } from '../../../core/signal/filter-response'
import { fillWhiteNoise } from '../../../core/signal/test-signals'

/** The same white noise every time. Only seeds far apart give unrelated ones. */
export function noise(length: number, seed = 1): Float32Array {
  let state = seed
  const samples = new Float32Array(length)
  fillWhiteNoise(samples, 0.5, () => {
    state = (state * 48_271) % 2_147_483_647
    return state / 2_147_483_647
  })
  return samples
}

/** A negative delay brings the signal forward. */
export const delayed = (signal: Float32Array, samples: number, gain = 1) =>
  signal.map((_, i) => gain * (signal[i - samples] ?? 0))

/** The signal after filters in series. */
export function filtered(
  signal: Float32Array,
  filters: readonly EqFilter[],
  sampleRate: number,
): Float32Array {
  return filters.reduce((input, { type, freq, gainDb, q }) => {
    const { b0, b1, b2, a1, a2 } = rbjBiquad(type, freq, gainDb, q, sampleRate)
    const output = new Float32Array(input.length)
    for (let i = 2; i < input.length; i++) {
      output[i] =
        b0 * input[i] + b1 * input[i - 1] + b2 * input[i - 2] - a1 * output[i - 1] - a2 * output[i - 2]
    }
    return output
  }, signal)
}

/** What a microphone hears of a sound in a room: late, then louder off the floor and a wall together, then off everything, and in noise. */
export function heardInARoom(
  sound: Float32Array,
  sampleRate: number,
  delayMs: number,
  seed = 1,
): Float32Array {
  const random = noise(600, seed)
  const heard = noise(sound.length, 7919 * seed).map(sample => sample / 20)
  const arrive = (afterMs: number, gain: number) => {
    const late = Math.round(((delayMs + afterMs) * sampleRate) / 1000)
    for (let i = Math.max(0, late); i < Math.min(heard.length, heard.length + late); i++)
      heard[i] += gain * sound[i - late]
  }
  arrive(0, 1)
  arrive(1.6, 1.1)
  for (let i = 0; i < random.length; i += 2) {
    const afterMs = 3 + 800 * (random[i] + 0.5) ** 2
    arrive(afterMs, random[i + 1] * 10 ** (-afterMs / 300))
  }
  return heard
}

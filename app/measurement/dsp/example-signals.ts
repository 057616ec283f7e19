// Signals for the tests and benchmarks of the measurement's arithmetic.
import { fillWhiteNoise } from '../../../core/signal/test-signals'

/** The same white noise every time. */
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

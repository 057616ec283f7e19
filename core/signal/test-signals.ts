// Each fills the samples it is given, such as a channel of an audio buffer.

/** Uniform in [0, 1). */
type Random = () => number

/** Uniform in [−peak, peak). */
export function fillWhiteNoise(samples: Float32Array, peak: number, random: Random = Math.random): void {
  for (let i = 0; i < samples.length; i++) samples[i] = peak * (2 * random() - 1)
}

/** −3 dB per octave, by Paul Kellett's refined filter: six one-pole sections and one sample of delay. */
export function fillPinkNoise(samples: Float32Array, random: Random = Math.random): void {
  let [b0, b1, b2, b3, b4, b5, b6] = [0, 0, 0, 0, 0, 0, 0]
  for (let i = 0; i < samples.length; i++) {
    const white = 2 * random() - 1
    b0 = 0.99886 * b0 + 0.0555179 * white
    b1 = 0.99332 * b1 + 0.0750759 * white
    b2 = 0.969 * b2 + 0.153852 * white
    b3 = 0.8665 * b3 + 0.3104856 * white
    b4 = 0.55 * b4 + 0.5329522 * white
    b5 = -0.7616 * b5 - 0.016898 * white
    samples[i] = 0.11 * (b0 + b1 + b2 + b3 + b4 + b5 + b6 + 0.5362 * white)
    b6 = 0.115926 * white
  }
}

interface Sweep {
  fromHz: number
  toHz: number
  seconds: number
  sampleRate: number
  peak: number
}

/** An exponential sweep: every octave takes the same time. */
export function fillSineSweep(samples: Float32Array, sweep: Sweep): void {
  const { fromHz, toHz, seconds, sampleRate, peak } = sweep
  // The frequency is fromHz · e^(growth · t); the phase is its integral.
  const growth = Math.log(toHz / fromHz) / seconds
  for (let i = 0; i < samples.length; i++) {
    samples[i] = peak * Math.sin((2 * Math.PI * fromHz * Math.expm1((growth * i) / sampleRate)) / growth)
  }
}

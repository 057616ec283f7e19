/*
 * Makes the test signals as one-channel buffers at the context's own sample rate. Each generator
 * gives `monoBuffer` a function that fills the samples in place.
 */
import { fillPinkNoise, fillSineSweep, fillWhiteNoise } from '../../../core/signal/test-signals'

/**
 * For white noise and sweep; the pink filler is given no peak.
 */
const PEAK = 0.5

function monoBuffer(
  context: BaseAudioContext,
  seconds: number,
  fill: (samples: Float32Array) => void,
): AudioBuffer {
  // Whole samples only: 5 s at 48 kHz make 240,000. A length of 0 is refused by `createBuffer`.
  const buffer = context.createBuffer(1, Math.floor(context.sampleRate * seconds), context.sampleRate)
  fill(buffer.getChannelData(0))
  return buffer
}

export const generatePinkNoise = (context: BaseAudioContext, seconds: number) =>
  monoBuffer(context, seconds, fillPinkNoise)

export const generateWhiteNoise = (context: BaseAudioContext, seconds: number) =>
  monoBuffer(context, seconds, samples => fillWhiteNoise(samples, PEAK))

export const generateSineSweep = (context: BaseAudioContext, seconds: number, f1 = 20, f2 = 20_000) =>
  monoBuffer(context, seconds, samples =>
    fillSineSweep(samples, { fromHz: f1, toHz: f2, seconds, sampleRate: context.sampleRate, peak: PEAK }),
  )

export const GENERATED_SIGNALS = new Map([
  ['pink', { name: 'Pink', seconds: 10, loop: true, generate: generatePinkNoise }],
  ['white', { name: 'White', seconds: 10, loop: true, generate: generateWhiteNoise }],
  ['sweep', { name: 'Sweep', seconds: 5, loop: false, generate: generateSineSweep }],
])

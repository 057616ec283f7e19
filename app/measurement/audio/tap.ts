// The analysis taps on the microphones and on REF, and what is read of them.
import { magnitudeDb, powerOfDb } from '../../../core/signal/decibels'
import { BLOCK_FRAMES } from '../dsp/block-levels'
import { binFrequencies } from '../dsp/transform'

const TAP_SIZE = 32_768
/**
 * The platform's bins lack half of the spectrum, and have been through a Blackman window with a mean square of
 * 0.3046: 8.17 dB together. With this factor they add up to the signal's mean square.
 */
const POWER_CORRECTION = 2 / 0.3046

/** Without smoothing of its own: that averages magnitudes, which reads bursts too low. */
export const createTap = (ctx: BaseAudioContext) =>
  new AnalyserNode(ctx, { fftSize: TAP_SIZE, smoothingTimeConstant: 0 })

export interface TapSpectrum {
  freqs: Float64Array
  /** Valid until the tap is read again. */
  powers: Float64Array
}

interface TapWaveform {
  /** dBFS */
  rmsDb: number
  /** The largest sample of the latest block, 1 at full scale: what the capture panel's bars show. */
  latestPeak: number
}

const binsDb = new Float32Array(TAP_SIZE / 2)
const samples = new Float32Array(TAP_SIZE)
const powersByTap = new WeakMap<AnalyserNode, Float64Array>()
/** There is one engine, so one rate. */
let freqs: Float64Array | undefined

function readSpectrum(tap: AnalyserNode): TapSpectrum {
  freqs ??= binFrequencies(binsDb.length, tap.context.sampleRate, TAP_SIZE)
  const powers = powersByTap.get(tap) ?? new Float64Array(binsDb.length)
  powersByTap.set(tap, powers)
  tap.getFloatFrequencyData(binsDb)
  for (let i = 0; i < powers.length; i++) powers[i] = POWER_CORRECTION * powerOfDb(binsDb[i])
  // 0 Hz has no twin in the missing half.
  powers[0] /= 2
  return { freqs, powers }
}

export const largestSample = (block: Float32Array) =>
  block.reduce((largest, sample) => Math.max(largest, Math.abs(sample)), 0)

function readWaveform(tap: AnalyserNode): TapWaveform {
  tap.getFloatTimeDomainData(samples)
  let energy = 0
  for (const sample of samples) energy += sample * sample
  const latestPeak = largestSample(samples.subarray(-BLOCK_FRAMES))
  return { rmsDb: magnitudeDb(Math.sqrt(energy / TAP_SIZE)), latestPeak }
}

/** A tap is read once for each block of sound, however many ask. */
function oncePerBlock<Answer>(read: (tap: AnalyserNode) => Answer) {
  const answers = new WeakMap<AnalyserNode, { block: number; answer: Answer }>()
  return (tap: AnalyserNode): Answer => {
    const { currentTime, sampleRate } = tap.context
    const block = Math.floor((currentTime * sampleRate) / BLOCK_FRAMES)
    const known = answers.get(tap)
    if (known?.block === block) return known.answer
    const answer = read(tap)
    answers.set(tap, { block, answer })
    return answer
  }
}

export const spectrumOf = oncePerBlock(readSpectrum)
export const waveformOf = oncePerBlock(readWaveform)

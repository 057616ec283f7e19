// The analysis taps on the microphones and on REF, and what one frame reads of them.
import { magnitudeDb, powerOfDb } from '../../../core/signal/decibels'
import { binFrequencies } from '../dsp/transform'
import { type WeightedLevels, weightedLevelsOver } from '../dsp/weighted-level'
import { oncePerFrame } from '../once-per-frame'

const TAP_SIZE = 32_768
/** The samples whose peak the capture panel's bars show. */
const LATEST_SAMPLES = 2048
/**
 * The platform's bins lack half of the spectrum, and have been through a Blackman window with a mean square of
 * 0.3046: 8.17 dB together. With this factor they add up to the signal's mean square.
 */
const POWER_CORRECTION = 2 / 0.3046

/** Without smoothing of its own: that averages magnitudes, which reads bursts too low. */
export const createTap = (ctx: BaseAudioContext) =>
  new AnalyserNode(ctx, { fftSize: TAP_SIZE, smoothingTimeConstant: 0 })

/** When a tap that gets its input now will hold nothing else, on the audio clock, ms. */
export const tapFullAtMs = ({ context }: AnalyserNode) =>
  1000 * (context.currentTime + TAP_SIZE / context.sampleRate)

/** dBFS throughout. */
export interface TapSpectrum {
  freqs: Float64Array
  /** Valid until the tap is read again. */
  powers: Float64Array
  levels: WeightedLevels
}

export interface TapWaveform {
  peakDb: number
  rmsDb: number
  /** The largest of the latest samples, 1 at full scale. */
  latestPeak: number
}

const binsDb = new Float32Array(TAP_SIZE / 2)
const samples = new Float32Array(TAP_SIZE)
const powersByTap = new WeakMap<AnalyserNode, Float64Array>()
/** There is one engine, so one rate. */
let bins: { freqs: Float64Array; weigh: (powers: Float64Array) => WeightedLevels } | undefined

export function readSpectrum(tap: AnalyserNode): TapSpectrum {
  if (!bins) {
    const freqs = binFrequencies(binsDb.length, tap.context.sampleRate, TAP_SIZE)
    bins = { freqs, weigh: weightedLevelsOver(freqs) }
  }
  const powers = powersByTap.get(tap) ?? new Float64Array(binsDb.length)
  powersByTap.set(tap, powers)
  tap.getFloatFrequencyData(binsDb)
  for (let i = 0; i < powers.length; i++) powers[i] = POWER_CORRECTION * powerOfDb(binsDb[i])
  // 0 Hz has no twin in the missing half.
  powers[0] /= 2
  return { freqs: bins.freqs, powers, levels: bins.weigh(powers) }
}

function readWaveform(tap: AnalyserNode): TapWaveform {
  tap.getFloatTimeDomainData(samples)
  let peak = 0
  let latestPeak = 0
  let energy = 0
  for (let i = TAP_SIZE - 1; i >= 0; i--) {
    peak = Math.max(peak, Math.abs(samples[i]))
    energy += samples[i] * samples[i]
    if (i === TAP_SIZE - LATEST_SAMPLES) latestPeak = peak
  }
  return { peakDb: magnitudeDb(peak), rmsDb: magnitudeDb(Math.sqrt(energy / TAP_SIZE)), latestPeak }
}

export const spectrumOf = oncePerFrame(readSpectrum)
export const waveformOf = oncePerFrame(readWaveform)

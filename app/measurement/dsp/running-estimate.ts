// What a microphone's blocks do to its transfer function.
import { clamp } from '../../../core/numbers'
import { makeTfState, readDelayedTf, type TfReading, type TfState, updateTf } from './transfer-function'

export const TF_FFT_SIZE = 4096
/** The longest delay by which one signal is held back for the other, s. */
const LONGEST_SHIFT = 0.5

export interface BlockPair {
  ref: Float32Array
  mic: Float32Array
}

export interface RunningEstimate {
  tfState: TfState
  /** Null while there is no valid estimate. */
  tfLastRead: TfReading | null
  /** What the history holds, not shifted, while both signals are heard: what the delay finder searches. */
  tfLastRaw: (BlockPair & { sampleRate: number }) | null
  /** A window and the longest shift of both signals, newest last, and how many samples of them are filled. */
  tfHistory: BlockPair & { filled: number }
  /** The newest window of each history, and how much of it is filled. */
  tfInputRef: Float32Array
  tfInputMic: Float32Array
  tfInputSamples: number
  /** By how many samples REF was held back for the averages in `tfState`; negative: the microphone. */
  tfShiftSamples: number
}

export function emptyEstimate(sampleRate: number): RunningEstimate {
  const length = TF_FFT_SIZE + Math.round(LONGEST_SHIFT * sampleRate)
  const [ref, mic] = [new Float32Array(length), new Float32Array(length)]
  return {
    tfState: makeTfState(TF_FFT_SIZE),
    tfLastRead: null,
    tfLastRaw: null,
    tfHistory: { ref, mic, filled: 0 },
    tfInputRef: ref.subarray(-TF_FFT_SIZE),
    tfInputMic: mic.subarray(-TF_FFT_SIZE),
    tfInputSamples: 0,
    tfShiftSamples: 0,
  }
}

function isSilent(block: Float32Array): boolean {
  let energy = 0
  for (let i = 0; i < block.length; i += 16) energy += block[i] * block[i]
  return energy < 1e-12
}

/** Keeps as much of the latest sound as the history holds. */
export function append(history: Float32Array, block: Float32Array): void {
  history.copyWithin(0, block.length)
  history.set(block, history.length - block.length)
}

const windowBefore = (history: Float32Array, samplesAgo: number) =>
  history.subarray(history.length - TF_FFT_SIZE - samplesAgo)

/**
 * Takes the next block and says whether it gave a new reading. A silent microphone freezes the estimate, a silent
 * REF clears its reading.
 *
 * Both windows must hold the same stretch of sound, so the earlier signal is held back by the delay: ten metres are
 * a third of a window, and would cost 7 dB. The reading is turned back by as much, so its phase holds the delay.
 */
export function feedEstimate(
  estimate: RunningEstimate,
  block: BlockPair,
  { sampleRate, tauSeconds, delayMs }: { sampleRate: number; tauSeconds: number; delayMs: number },
): boolean {
  const history = estimate.tfHistory
  const isMicSilent = isSilent(block.mic)
  if (isMicSilent || isSilent(block.ref)) {
    // The next sound may be another loudspeaker's.
    estimate.tfLastRaw = null
    if (!isMicSilent) estimate.tfLastRead = null
    // Shifted windows would pair the sound before this gap with the sound after it.
    if (estimate.tfShiftSamples !== 0) history.filled = 0
    return false
  }
  append(history.ref, block.ref)
  append(history.mic, block.mic)
  history.filled = Math.min(history.ref.length, history.filled + block.ref.length)
  estimate.tfInputSamples = Math.min(TF_FFT_SIZE, history.filled)

  const longest = history.ref.length - TF_FFT_SIZE
  const shift = clamp(Math.round((delayMs * sampleRate) / 1000), -longest, longest)
  if (history.filled < TF_FFT_SIZE + Math.abs(shift)) return false
  if (shift !== estimate.tfShiftSamples) estimate.tfState = makeTfState(TF_FFT_SIZE)
  estimate.tfShiftSamples = shift

  const ref = windowBefore(history.ref, Math.max(0, shift))
  const mic = windowBefore(history.mic, Math.max(0, -shift))
  updateTf(estimate.tfState, ref, mic, tauSeconds, block.ref.length / sampleRate)
  estimate.tfLastRead = readDelayedTf(estimate.tfState, shift)
  estimate.tfLastRaw = {
    ref: history.ref.subarray(-history.filled),
    mic: history.mic.subarray(-history.filled),
    sampleRate,
  }
  return true
}

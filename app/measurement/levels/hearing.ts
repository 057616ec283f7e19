// The levels follow the audio: every block counts, whatever the window shows and however seldom it draws.
import { powerOfDb } from '../../../core/signal/decibels'
import { audioClockMs, engineRate } from '../audio/engine'
import { largestSample, spectrumOf, type TapSpectrum } from '../audio/tap'
import { blockLevelsAt } from '../dsp/block-levels'
import { append } from '../dsp/running-estimate'
import { isWithheld, type MicSlot } from '../mic-slot'
import { M, PANELS } from '../state'
import { heardInput } from './calibration'
import { advanceLevels, emptyLevels, LATEST_BLOCKS, LONGEST_LEQ_MS, type MetricCode } from './metrics'

/** An input pops as it opens, and a host's first samples come late. */
const SETTLING_MS = 500

/** There is one engine, so one rate. */
let blockLevels: ReturnType<typeof blockLevelsAt> | undefined

/** The input delivers from now on. Neither the wait for it nor another one before it may count. */
export function beginListening(slot: MicSlot): void {
  slot.splStartMs = audioClockMs() + SETTLING_MS
  slot.splRecentPowers = []
  const former = slot.splFormer
  if (!slot.source || former?.input !== heardInput(slot)) return
  slot.splFormer = null
  if (Date.now() - former.endedMs < LONGEST_LEQ_MS) Object.assign(slot, former.levels)
}

/** Call it before the slot lets go of its input. A loose cable mustn't take the evening's levels along. */
export function endListening(slot: MicSlot): void {
  if (slot.source) {
    const { splLeqSamples, splTW, splPeakDb, splPeakHz, splMax, splResetMs } = slot
    const levels = { splLeqSamples, splTW, splPeakDb, splPeakHz, splMax, splResetMs }
    slot.splFormer = { input: heardInput(slot), endedMs: Date.now(), levels }
  }
  Object.assign(slot, emptyLevels())
}

const isChosen = (code: MetricCode) =>
  PANELS.some(p => M.splCardConfig[p].includes(code)) || M.splAlarms.some(({ metric }) => metric === code)

function loudestFrequency({ powers, freqs }: TapSpectrum): number {
  let loudest = 0
  for (let i = 1; i < powers.length; i++) if (powers[i] > powers[loudest]) loudest = i
  return freqs[loudest]
}

const isListening = (slot: MicSlot, startMs: number) =>
  slot.source !== null && !slot.nativePending && !isWithheld(slot) && startMs >= slot.splStartMs

export function hearLevels(slot: MicSlot, samples: Float32Array, endMs: number): void {
  const seconds = samples.length / engineRate()
  append(slot.splWindow, samples)
  if (!isListening(slot, endMs - 1000 * seconds)) return
  blockLevels ??= blockLevelsAt(engineRate())
  // Dear, and the one thing that a block alone doesn't tell.
  if (isChosen('PeakHz')) slot.splPeakHz = loudestFrequency(spectrumOf(slot.analyser))
  const levels = blockLevels(slot.splWindow)
  slot.splRecentPowers = [...slot.splRecentPowers, powerOfDb(levels.Z)].slice(-LATEST_BLOCKS)
  advanceLevels(slot, { endMs, seconds, levels, peak: largestSample(samples) })
}

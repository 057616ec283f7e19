// A microphone's delay against REF: found, or set by hand.
import { clamp, rounded } from '../../../core/numbers'
import { isEnglish } from '../../shell/i18n/tr'
import { field, listen } from '../../shell/input/fields'
import { announce } from '../changes'
import { findArrival } from '../dsp/gcc-phat'
import { TF_FFT_SIZE } from '../dsp/running-estimate'
import { polarityText } from '../figures'
import { onRightDrag } from '../graph/right-drag'
import type { MicSlot } from '../mic-slot'
import { isRefInternal, M, micById } from '../state'
import { showTfStatus, tfMic } from './live-tf'

const NO_PAIR =
  'Belum ada pasangan REF + mic yang valid. Pastikan mic menerima sinyal dan kanal REF menerima sinyal acuan; ' +
  'lalu coba lagi.'

/** The search reaches so far in either direction, ms. */
const REACH_MS = 50

/**
 * A computer needs time of its own to play and to record: 20 ms with a good interface, 100 and more through a sound
 * server. Only the generator as REF lacks it, so the search goes on around these then, ms.
 */
const LATE_COMPUTERS_MS = [100, 200, 300]

const isGeneratorRef = () => isRefInternal() && M.genOn

function wayRound(): string {
  if (isGeneratorRef())
    return isEnglish()
      ? 'The search reaches 350 ms, the computer\'s own time included. Beyond that, type a rough delay and press "Find delay" again.'
      : 'Pencarian mencakup 350 ms, termasuk waktu komputer sendiri. Lebih dari itu, ketik delay kira-kira, lalu tekan "Find delay" lagi.'
  return isEnglish()
    ? 'The search reaches ±50 ms (17 m). Farther away, type a rough delay (3 ms a metre) and press "Find delay" again.'
    : 'Pencarian mencakup ±50 ms (17 m). Lebih jauh dari itu, ketik delay kira-kira (3 ms per meter), lalu tekan "Find delay" lagi.'
}

/** Where to look for the delay, ms. One beyond the reach comes first; the microphone may have come nearer since. */
const searchedPlaces = ({ delayMs }: MicSlot) => [
  ...(Math.abs(delayMs) > REACH_MS ? [delayMs] : []),
  0,
  ...(isGeneratorRef() ? LATE_COMPUTERS_MS : []),
]

/** Says whether it found the delay. If not, the slot keeps its delay and polarity: a subwoofer needs the top's. */
function search(mic: MicSlot): boolean {
  if (!mic.tfLastRaw) return false
  const { ref, mic: heard, sampleRate } = mic.tfLastRaw
  // Little sound is kept right after a start or an unmute.
  const longest = ref.length - TF_FFT_SIZE
  let found: ReturnType<typeof findArrival> = null
  for (const ms of searchedPlaces(mic)) {
    const around = clamp(Math.round((ms * sampleRate) / 1000), -longest, longest)
    found ??= findArrival(ref, heard, sampleRate, around)
  }
  Object.assign(mic, { arrivalUnknown: !found, isDelayFresh: true })
  if (!found) {
    mic.confidence = 0
    return false
  }
  const { delaySamples, polarity, confidence } = found
  Object.assign(mic, { delayMs: (delaySamples / sampleRate) * 1000, polarity, confidence })
  return true
}

function report(text: string): void {
  showTfStatus(text)
  announce('captureRows')
}

export const confidenceText = ({ confidence }: MicSlot) => `keyakinan ${(confidence * 100).toFixed(0)}%`

function findDelayForMic(mic: MicSlot | undefined): void {
  if (!mic?.tfLastRaw) {
    report(NO_PAIR)
    return
  }
  const isFound = search(mic)
  const facts = `delay ${mic.delayMs.toFixed(2)} ms · Polaritas ${polarityText(mic.polarity)}`
  const notFound = isEnglish()
    ? 'delay not found, no peak stands out. Still'
    : 'delay tidak ditemukan, tidak ada puncak yang menonjol. Tetap'
  report(
    isFound
      ? `${mic.label}: ${facts} · ${confidenceText(mic)}`
      : `${mic.label}: ${notFound} ${facts}. ${wayRound()}`,
  )
}

export const measFindDelay = () => findDelayForMic(tfMic())

export const measCaptureFindDelay = (id: number) => findDelayForMic(micById(id))

export function measFindAllDelay(): void {
  const entry = (mic: MicSlot) => {
    const isFound = search(mic)
    const polarity = mic.polarity === 'normal' ? '' : ` (${polarityText(mic.polarity)})`
    return `${mic.label}: ${mic.delayMs.toFixed(2)}ms${polarity}${isFound ? '' : ' (tidak ditemukan, tetap)'}`
  }
  report(M.mics.map(entry).join(' · '))
}

export function tfSetDelay(delayMs: number): void {
  const mic = tfMic()
  if (!mic || !Number.isFinite(delayMs)) return
  Object.assign(mic, { delayMs, arrivalUnknown: false, isDelayFresh: true })
  const delayField = field('meas-tf-delayVal')
  if (delayField) delayField.value = delayMs.toFixed(2)
  report(`${mic.label}: delay ${delayMs.toFixed(2)} ms (manual) · Polaritas ${polarityText(mic.polarity)}`)
}

export const tfStepDelay = (deltaMs: number) => tfSetDelay((tfMic()?.delayMs ?? 0) + deltaMs)

function initTfDelayDrag(): void {
  onRightDrag(field('meas-tf-delayVal'), () => {
    const from = tfMic()?.delayMs
    if (from === undefined) return
    return { move: ({ up, isFine }) => tfSetDelay(rounded(from + up * (isFine ? 0.005 : 0.05), 2)) }
  })
}

export function initDelayControls(): void {
  listen('meas-tf-delayVal', 'change', ({ value }) => tfSetDelay(Number(value)))
  for (const button of document.querySelectorAll<HTMLElement>('#meas-panel-tf [data-step]')) {
    button.addEventListener('click', () => tfStepDelay(Number(button.dataset.step)))
  }
  initTfDelayDrag()
}

// The one spectrum bus of a connection, and the card that says what it hears.
import type { SpectrumSnapshot } from '../../contract/spectrum-snapshot'
import { show, t } from '../shell/page-helpers'
import { createAudioSimBridgeBus, type SpectrumBus } from './spectrum/spectrum-bus'

const LABEL_POLL_MS = 500

let bus: SpectrumBus | undefined
let poll: ReturnType<typeof setInterval> | undefined

function describe(reading: SpectrumSnapshot | null): string {
  if (!reading) return 'Audio Sim tab has no file/noise loaded yet'
  if (!reading.playing) return 'loaded, not playing -- press Play in the Audio Sim tab'
  return reading.label ? `playing: ${reading.label}` : 'playing (noise generator)'
}

const showCard = (isShown: boolean) => show('lc_test_signal_card', isShown)

/** Starts the label's poll anew. Without a connection there is nothing to ask, and no timer. */
export function wireSharedTestSignal(): void {
  clearInterval(poll)
  if (bus) poll = setInterval(() => t('lc_rta_label', describe(bus?.getSnapshot() ?? null)), LABEL_POLL_MS)
}

export function openTestSignal(): SpectrumBus {
  bus = createAudioSimBridgeBus()
  showCard(true)
  wireSharedTestSignal()
  return bus
}

export function closeTestSignal(): void {
  bus?.dispose()
  bus = undefined
  clearInterval(poll)
  showCard(false)
  t('lc_rta_label', 'not playing')
}

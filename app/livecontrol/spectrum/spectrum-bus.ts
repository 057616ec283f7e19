import type { SpectrumSnapshot } from '../../../contract/spectrum-snapshot'
import { page } from '../../shell/page'
import { type Listener, Listeners } from '../listeners'

export const READING_INTERVAL_MS = 1000 / 30

/** Readings of a test signal that plays on this computer. The device's protocol carries no audio. */
export interface SpectrumBus {
  /** Returns what ends the subscription. */
  subscribe(listener: Listener<SpectrumSnapshot>): () => void
  getSnapshot(): SpectrumSnapshot | null
  isReady(): boolean
  isPlaying(): boolean
  getLabel(): string | null
  dispose(): void
}

/** Reads whatever the Audio Sim plays, and only while somebody listens. It never starts or stops the playback. */
export function createAudioSimBridgeBus({ pollMs = READING_INTERVAL_MS } = {}): SpectrumBus {
  const listeners = new Listeners<SpectrumSnapshot>()
  let timer: ReturnType<typeof setInterval> | undefined
  const getSnapshot = () => page.getAudioSimSpectrum?.() ?? null

  function poll(): void {
    const reading = getSnapshot()
    if (reading) listeners.tell(reading)
  }

  function restWhenUnheard(): void {
    if (listeners.size > 0) return
    clearInterval(timer)
    timer = undefined
  }

  return {
    subscribe(listener) {
      listeners.add(listener)
      timer ??= setInterval(poll, pollMs)
      return () => {
        listeners.delete(listener)
        restWhenUnheard()
      }
    },
    getSnapshot,
    isReady: () => getSnapshot() !== null,
    isPlaying: () => getSnapshot()?.playing ?? false,
    getLabel: () => getSnapshot()?.label || null,
    dispose() {
      listeners.clear()
      restWhenUnheard()
    },
  }
}

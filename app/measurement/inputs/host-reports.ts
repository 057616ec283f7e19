// What a capture host tells the page. A report for a slot that has let its capture go changes nothing in the slot.
import { page } from '../../shell/page'
import { audioClockMs } from '../audio/engine'
import { acceptNativePcm } from '../audio/host-graph'
import { belongsTo, desktopHost, type HostCaptureEvent, stopHostCapture } from '../audio/hosts'
import { announce } from '../changes'
import { beginListening } from '../levels/hearing'
import { hasHostCapture, type MicSlot } from '../mic-slot'
import { M, micById } from '../state'
import { showInputLoss, showInputStatus } from './input-status'
import { releaseMicInput } from './mic-input'
import { loseRefInput } from './ref-input'

function startText({ nativeChannels, deviceId }: MicSlot): string {
  if (nativeChannels > 2) {
    return `● Input ${nativeChannels} kanal · pilih kanal mic/REF di "Kanal mic"/"Kanal REF" · TF siap`
  }
  if (nativeChannels === 2) return '● Input stereo · REF ch 1 / Mic ch 2 · TF siap'
  return `● Input · mikrofon ${belongsTo(desktopHost, deviceId) ? 'Mac' : 'Android'} aktif (RTA/SPL)`
}

/** The host's rate is of no use here: each block brings its own, and the rings keep the engine's. */
export function nativeMicStarted(id: number, _sampleRate?: number, channels = 1): void {
  const slot = micById(id)
  if (!slot || !hasHostCapture(slot)) {
    stopHostCapture(id)
    return
  }
  if (slot.nativePending) beginListening(slot)
  slot.nativeArrivedMs = audioClockMs()
  Object.assign(slot, { nativePending: false, nativeActive: true, nativeChannels: Number(channels) || 1 })
  announce('inputs')
  showInputStatus(startText(slot))
}

export function nativeMicError(id: number, message?: string): void {
  const slot = micById(id)
  if (slot && hasHostCapture(slot)) {
    releaseMicInput(slot)
    if (M.refMode === slot.deviceId) loseRefInput()
    announce('inputs')
  }
  showInputLoss(message)
}

function onDesktopEvent(event?: HostCaptureEvent): void {
  if (!event || !Number.isFinite(event.id)) return
  if (event.type === 'started') nativeMicStarted(event.id, event.sampleRate, event.channels)
  else if (event.type === 'pcm') acceptNativePcm(event.id, event.data, event.sampleRate, event.channels)
  else if (event.type === 'error') nativeMicError(event.id, event.message)
}

export function listenToDesktopHost(): void {
  if (desktopHost.isPresent()) page.MacAudioBridge?.onEvent?.(onDesktopEvent)
}

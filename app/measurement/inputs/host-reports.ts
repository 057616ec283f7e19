// What a capture host tells the page. A report for a capture that has ended changes nothing.
import { page } from '../../shell/page'
import { audioClockMs } from '../audio/engine'
import { acceptNativePcm, captureById, listenersOf } from '../audio/host-capture'
import { belongsTo, desktopHost, type HostCaptureEvent, stopHostCapture } from '../audio/hosts'
import { announce } from '../changes'
import { beginListening } from '../levels/hearing'
import type { MicSlot } from '../mic-slot'
import { M } from '../state'
import { showInputLoss, showInputStatus } from './input-status'
import { endHostCapture } from './mic-input'
import { loseRefInput } from './ref-input'

/**
 * Three channels or more leave the roles to the user, two have them fixed, and a single one
 * carries no REF, so its text promises only RTA and SPL.
 */
function startText({ nativeChannels, deviceId }: MicSlot): string {
  if (nativeChannels > 2) {
    return `● Input ${nativeChannels} kanal · pilih kanal mic/REF di "Kanal mic"/"Kanal REF" · TF siap`
  }
  if (nativeChannels === 2) return '● Input stereo · REF ch 1 / Mic ch 2 · TF siap'
  return `● Input · mikrofon ${belongsTo(desktopHost, deviceId) ? 'Mac' : 'Android'} aktif (RTA/SPL)`
}

/** The host's rate is of no use here: each block brings its own, and the rings keep the engine's. */
export function nativeMicStarted(id: number, _sampleRate?: number, channels = 1): void {
  const capture = captureById(id)
  // The slot may have let go while the host was still starting. Nobody listens then, so the host
  // is told to stop, or it would go on capturing.
  if (!capture) {
    stopHostCapture(id)
    return
  }
  const listeners = listenersOf(capture)
  listeners.forEach(beginListening)
  capture.arrivedMs = audioClockMs()
  // Ends the pending state that `startHostCapture` set. A channel count that is missing, zero or
  // not a number becomes 1.
  Object.assign(capture, { isPending: false, isActive: true, channels: Number(channels) || 1 })
  announce('inputs')
  // Comes after the announcement, because a redraw of the lists replaces this line.
  showInputStatus(startText(listeners[0]))
}

export function nativeMicError(id: number, message?: string): void {
  const capture = captureById(id)
  if (capture) {
    endHostCapture(capture)
    // `endHostCapture` clears the capture's id but not its `deviceId`, so this comparison still
    // holds. A REF taken from the same device ends with it.
    if (M.refMode === capture.deviceId) loseRefInput()
  }
  showInputLoss(message)
}

function onDesktopEvent(event?: HostCaptureEvent): void {
  // `Number.isFinite` doesn't convert, so an id that is missing or a string is dropped here too.
  if (!event || !Number.isFinite(event.id)) return
  if (event.type === 'started') nativeMicStarted(event.id, event.sampleRate, event.channels)
  else if (event.type === 'pcm') acceptNativePcm(event.id, event.data, event.sampleRate, event.channels)
  else if (event.type === 'error') nativeMicError(event.id, event.message)
}

export function listenToDesktopHost(): void {
  if (desktopHost.isPresent()) page.MacAudioBridge?.onEvent?.(onDesktopEvent)
}

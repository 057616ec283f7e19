import { messageOf } from '../../shell/message-of'
import { belongsTo, phoneHost } from '../audio/hosts'
import { hasHostCapture } from '../mic-slot'
import { M } from '../state'
import { measRefreshInputs } from './device-list'
import { showEngineFailure, showInputStatus } from './input-status'
import { measSelectMicDevice } from './mic-input'
import { firstSlot } from './mic-slots'

const phoneInputs = () => M.deviceList.filter(({ deviceId }) => belongsTo(phoneHost, deviceId))

/** A mono input by preference: that is the phone's own microphone. */
async function startNativeInput(): Promise<void> {
  const slot = firstSlot()
  if (phoneInputs().length === 0) await measRefreshInputs()
  if (hasHostCapture(slot)) return
  const input = phoneInputs().find(({ channels = 1 }) => channels < 2) ?? phoneInputs().at(0)
  if (input) await measSelectMicDevice(slot.id, input.deviceId)
}

async function startDesktopInput(): Promise<void> {
  const slot = firstSlot()
  // Another microphone's levels would pass for those of the one that has gone.
  if (!slot.deviceId && !slot.hasLostChoice) await measSelectMicDevice(slot.id, 'default')
  // Until the user has allowed a capture, the platform names no device.
  if (slot.stream && M.deviceList.length === 0) await measRefreshInputs()
}

/**
 * Gives the first slot an input, so that the workspace opens on a live picture: unless it has one, or has lost the one
 * that was chosen. Only a phone then takes its own microphone.
 */
export function startFirstInput(): void {
  const onPhoneFailure = (error: unknown) =>
    showInputStatus(`Mikrofon Android gagal dimulai: ${messageOf(error)}`, 'warn')
  if (phoneHost.isPresent()) startNativeInput().catch(onPhoneFailure)
  else startDesktopInput().catch(showEngineFailure)
}

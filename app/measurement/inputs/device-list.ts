import { messageOf } from '../../shell/message-of'
import { stopStream } from '../audio/captures'
import { type InputDevice, presentHosts } from '../audio/hosts'
import { announce } from '../changes'
import { M } from '../state'
import { showInputStatus } from './input-status'

/** Null when the user refuses. */
async function platformInputs(): Promise<InputDevice[] | null> {
  try {
    // The platform names its devices only to a page that has been allowed to capture.
    if (!M.mics.some(({ stream }) => stream))
      stopStream(await navigator.mediaDevices.getUserMedia({ audio: true }))
  } catch {
    return null
  }
  const devices = await navigator.mediaDevices.enumerateDevices()
  return devices
    .filter(({ kind }) => kind === 'audioinput')
    .map(({ deviceId, label }, i) => ({ deviceId: deviceId || 'default', label: label || `Input ${i + 1}` }))
}

/** Lists the inputs of the first host that can, else those of the platform. */
export async function measRefreshInputs(): Promise<void> {
  let devices: InputDevice[] | null = null
  let failure = ''
  for (const host of presentHosts()) {
    try {
      devices ??= await host.list()
    } catch (error) {
      failure = host.listFailure + messageOf(error)
    }
  }
  devices ??= await platformInputs()
  if (devices) {
    M.deviceList = devices
    announce('inputs')
  }
  if (failure) showInputStatus(failure, 'warn')
}

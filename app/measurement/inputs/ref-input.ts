// Where REF comes from: the generator, a channel of a platform input, or a channel of a host's capture on the first
// slot. The newest choice wins, and one that fails ends internal.
import { clamp } from '../../../core/numbers'
import { isEnglish } from '../../shell/i18n/tr'
import { field, listen } from '../../shell/input/fields'
import { show, t } from '../../shell/page-helpers'
import { type CaptureLease, leaseCapture, whyRefused } from '../audio/captures'
import { ensureCtx, wakeEngine } from '../audio/engine'
import { belongsTo, hostOf, type InputDevice, phoneHost } from '../audio/hosts'
import { connectRef, disconnectRefInputRoute, routeRefInput } from '../audio/ref-route'
import { announce } from '../changes'
import { type Choice, channelChoices, fillSelect } from '../form'
import { hasChannelChoice, resetEstimate } from '../mic-slot'
import { deviceById, isRefInternal, M } from '../state'
import { measSelectMicDevice } from './mic-input'
import { firstSlot } from './mic-slots'

/**
 * The capture that REF holds or is waiting for. It also tells which choice is the newest: after a
 * wait, a call whose lease is no longer this one has been overtaken.
 */
let lease: CaptureLease | null = null

/**
 * Leaves REF internal but neither reconnects nor announces it; the caller does that through
 * settle. It keeps refChannel and refChannelCount, which settleOnInternal resets.
 */
function clearRefInput(): void {
  disconnectRefInputRoute()
  M.refGain?.disconnect()
  lease?.release()
  lease = M.refStream = M.refSource = M.refGain = null
  M.refMode = 'internal'
  // Each REF has a delay of its own.
  for (const slot of M.mics) slot.isDelayFresh = false
}

/**
 * The last step of a change of REF. The mode and the nodes must be set before it, as it connects
 * REF and tells the listeners.
 */
function settle(status: string): void {
  connectRef()
  t('meas-refStatus', status)
  announce('inputs')
}

function settleOnInternal(status: string): void {
  clearRefInput()
  M.refChannel = 0
  M.refChannelCount = 1
  settle(status)
}

/** The device that carried it has gone. */
export const loseRefInput = () =>
  settleOnInternal(
    isEnglish()
      ? 'REF disconnected · back to the internal loopback'
      : 'REF terputus · kembali ke loopback internal',
  )

const channelStatus = () =>
  `REF kanal ${M.refChannel + 1}/${M.refChannelCount} · ${deviceById(M.refMode)?.label ?? 'input'}`

async function useInternal(): Promise<void> {
  // REF is internal before the phone's input is selected again, so the input reopens under the new
  // mode.
  settleOnInternal('REF = loopback internal')
  // A phone's input may have been opened with a second channel for REF's sake.
  const slot = M.mics.find(({ nativeActive, deviceId }) => nativeActive && belongsTo(phoneHost, deviceId))
  if (slot) await measSelectMicDevice(slot.id, slot.deviceId)
}

async function useHostInput(deviceId: string): Promise<void> {
  // A device that isn't in the list counts as having one channel, and so ends on the internal REF.
  const { channels = 1, label } = deviceById(deviceId) ?? {}
  if (channels < 2) return settleOnInternal('TF butuh input stereo 2 kanal')
  // The lease stays null here, because the capture belongs to the microphone slot. REF is marked
  // as coming from this device before that slot opens it, and firstSlot adds a slot if there is
  // none.
  M.refMode = deviceId
  settle(`REF ch 1 + Mic ch 2${channels > 2 ? ' · pilih kanal REF/mic' : ''} · ${label || 'Input stereo'}`)
  await measSelectMicDevice(firstSlot().id, deviceId)
}

async function usePlatformInput(deviceId: string): Promise<void> {
  // If the device goes away later, loseRefInput puts REF back to internal.
  const mine = leaseCapture(deviceId, loseRefInput)
  lease = mine
  // clearRefInput has made REF internal, so the internal one is connected while the capture opens.
  connectRef()
  try {
    const { stream, source, channels } = await mine.capture
    // A newer choice ran clearRefInput during the wait, which released this lease. Going on would
    // put the old device over the new one.
    if (lease !== mine) return
    Object.assign(M, { refMode: deviceId, refStream: stream, refSource: source, refChannelCount: channels })
    M.refGain = ensureCtx().createGain()
    routeRefInput()
    settle(channelStatus())
  } catch (error) {
    // The failure of an overtaken choice is dropped, or it would throw out the REF that was chosen
    // after it.
    if (lease === mine) settleOnInternal(`REF gagal dibuka · ${whyRefused(error)}`)
  }
}

/** An empty id is the generator. */
export async function measSelectRefDevice(deviceId: string): Promise<void> {
  wakeEngine()
  // This comes before each of the branches, so the former input is released whatever is chosen,
  // and an answer still under way finds that its lease is no longer current.
  clearRefInput()
  if (!deviceId) await useInternal()
  else if (hostOf(deviceId)) await useHostInput(deviceId)
  else await usePlatformInput(deviceId)
}

/** The channel, from 0, of a platform input. */
export function measSetRefInputChannel(channel: number): void {
  if (!Number.isFinite(channel)) return
  // With two channels, 5.7 becomes 5 and then 1, and -3 becomes 0. After a return to internal the
  // count is 1, so each number gives 0.
  M.refChannel = clamp(Math.floor(channel), 0, M.refChannelCount - 1)
  // Without a gain node no platform input is connected, so there is nothing to route. Drawing the
  // select again makes it show the channel that was kept.
  if (!M.refGain) {
    renderRefChannelSelect()
    return
  }
  routeRefInput()
  // Estimates gathered with the former channel must not be averaged with those of the new one.
  M.mics.forEach(resetEstimate)
  settle(channelStatus())
}

/**
 * A phone's input is offered only if it has a second channel to carry REF; the empty list vanishes
 * in flatMap. With two channels the roles are fixed in the text, with four it reads `4 kanal,
 * pilih peran per kanal`.
 */
function refChoices({ deviceId, label, channels = 1 }: InputDevice): Choice[] {
  if (!belongsTo(phoneHost, deviceId)) return [[deviceId, label]]
  if (channels < 2) return []
  const roles = channels > 2 ? `${channels} kanal, pilih peran per kanal` : 'REF ch1 / Mic ch2'
  return [[deviceId, `${label} · ${roles}`]]
}

export function renderRefSelect(): void {
  const choices: Choice[] = [['', 'Internal (loopback software)'], ...M.deviceList.flatMap(refChoices)]
  // While a platform input is opening, refMode is still internal, so the lease tells which device
  // was chosen. A host's input has no lease and is found by refMode.
  fillSelect('meas-refSel', choices, lease?.deviceId ?? M.refMode)
}

/** One host capture of many channels gives REF and microphone; its REF channel is chosen in the microphone list. */
const isNativeSharedRefMode = () => M.mics.find(hasChannelChoice)?.deviceId === M.refMode

/**
 * The wrapper is hidden when the microphone list offers the REF channel. Otherwise it stays
 * visible, but its select is disabled while REF is internal, and the row is dimmed below two
 * channels.
 */
export function renderRefChannelSelect(): void {
  const count = M.refChannelCount
  show('meas-refChannelWrap', !isNativeSharedRefMode())
  fillSelect('meas-refChannelSel', channelChoices(count), M.refChannel)
  field('meas-refChannelSel')?.toggleAttribute('disabled', isRefInternal())
  t('meas-refChannelCount', `(${count} kanal dari browser)`)
  const row = document.getElementById('meas-refChannelWrap')
  row?.setAttribute('title', `Browser/driver mengekspos ${count} kanal untuk perangkat REF`)
  row?.classList.toggle('meas-dimmed', count < 2)
}

export function initRefControls(): void {
  listen('meas-refSel', 'change', ({ value }) => measSelectRefDevice(value))
  // The value arrives as text; one that isn't a number becomes NaN, which measSetRefInputChannel
  // ignores.
  listen('meas-refChannelSel', 'change', ({ value }) => measSetRefInputChannel(Number(value)))
}

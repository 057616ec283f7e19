// Opening a slot's input, choosing its channels, and letting it go. The newest choice wins.
import { clamp } from '../../../core/numbers'
import { messageOf } from '../../shell/message-of'
import { leaseCapture, refusalOf } from '../audio/captures'
import { ensureCtx, wakeEngine } from '../audio/engine'
import { dropNativeMicGraph, playRings, setupNativeMicGraph } from '../audio/host-graph'
import { type CaptureHost, hostOf, phoneHost, stopHostCapture } from '../audio/hosts'
import { disconnectMicInputRoute, routeMicInput } from '../audio/mic-route'
import { connectRef } from '../audio/ref-route'
import { createTap } from '../audio/tap'
import { announce } from '../changes'
import { applySavedMicCalibration } from '../levels/calibration'
import { beginListening } from '../levels/hearing'
import { emptyLevels } from '../levels/metrics'
import { hasHostCapture, type MicSlot, resetEstimate } from '../mic-slot'
import { deviceById, M, micById } from '../state'
import { showEngineFailure, showInputFailure, showInputLoss, showInputStatus } from './input-status'

/**
 * Its levels end with it, and its reading: a capture would pass that off as new sound. The slot keeps its `deviceId`, so
 * that the list still shows what has failed.
 */
export function releaseMicInput(slot: MicSlot): void {
  const hadHostCapture = hasHostCapture(slot)
  disconnectMicInputRoute(slot)
  dropNativeMicGraph(slot)
  slot.lease?.release()
  slot.lease = slot.stream = slot.source = null
  Object.assign(slot, emptyLevels())
  slot.tfLastRead = slot.tfLastRaw = null
  connectRef()
  if (hadHostCapture) stopHostCapture(slot.id)
}

/** Listens to another device or channel. The tap is replaced: its last 0.7 s would count for the new levels. */
function listenAnew(slot: MicSlot): void {
  disconnectMicInputRoute(slot)
  slot.analyser = createTap(ensureCtx())
  slot.rtaSmoothStates = {}
  applySavedMicCalibration(slot)
  routeMicInput(slot)
  beginListening(slot)
  playRings(slot).catch(showEngineFailure)
}

async function openPlatformInput(slot: MicSlot): Promise<void> {
  const lease = leaseCapture(slot.deviceId, () => {
    closeInput(slot)
    // REF may have shared the device, and its end redraws the lines too.
    queueMicrotask(showInputLoss)
  })
  slot.lease = lease
  listenAnew(slot)
  announce('inputs')
  try {
    const { stream, source, channels } = await lease.capture
    if (slot.lease !== lease) return
    Object.assign(slot, { stream, source, inputChannelCount: channels })
    routeMicInput(slot)
    beginListening(slot)
    announce('inputs')
  } catch (error) {
    if (slot.lease !== lease) return
    closeInput(slot)
    showInputFailure(`Mic gagal dibuka · ${refusalOf(error)}`)
  }
}

async function openHostInput(slot: MicSlot, host: CaptureHost): Promise<void> {
  const { sampleRate } = wakeEngine()
  const fewest = host === phoneHost && M.refMode === slot.deviceId ? 2 : 1
  const channels = Math.max(fewest, deviceById(slot.deviceId)?.channels ?? 1)
  setupNativeMicGraph(slot, channels)
  const rings = slot.nativeRings
  slot.nativePending = true
  listenAnew(slot)
  connectRef()
  announce('inputs')
  try {
    await host.start(slot.id, slot.deviceId.slice(host.prefix.length), sampleRate, channels)
  } catch (error) {
    if (slot.nativeRings !== rings) return
    releaseMicInput(slot)
    announce('inputs')
    showInputStatus(host.startFailure + messageOf(error), 'warn')
  }
}

function chooseDevice(slot: MicSlot, deviceId: string): void {
  releaseMicInput(slot)
  Object.assign(slot, { deviceId, inputChannel: 0, inputChannelCount: 1 })
}

function closeInput(slot: MicSlot): void {
  chooseDevice(slot, '')
  listenAnew(slot)
  announce('inputs')
}

/** An empty id closes the input. The estimate carries over: it settles on the new path within its averaging time. */
export async function measSelectMicDevice(id: number, deviceId: string): Promise<void> {
  const slot = micById(id)
  if (!slot) return
  if (!deviceId) return closeInput(slot)
  chooseDevice(slot, deviceId)
  const host = hostOf(deviceId)
  await (host ? openHostInput(slot, host) : openPlatformInput(slot))
}

const channelWithin = (slot: MicSlot, channel: number) =>
  clamp(Math.floor(channel), 0, slot.inputChannelCount - 1)

/** From 0. A host's capture of one or two channels has its roles fixed. */
export function measSetMicInputChannel(id: number, channel: number): void {
  const slot = micById(id)
  if (!slot || !Number.isFinite(channel) || (hasHostCapture(slot) && !slot.nativeChannelRings)) return
  slot.inputChannel = channelWithin(slot, channel)
  listenAnew(slot)
  resetEstimate(slot)
  announce('inputs')
}

/** The REF channel, from 0, of a host's capture of three channels or more. */
export function measSetNativeRefChannel(id: number, channel: number): void {
  const slot = micById(id)
  if (!slot?.nativeChannelRings || !Number.isFinite(channel)) return
  slot.nativeRefChannel = channelWithin(slot, channel)
  playRings(slot).catch(showEngineFailure)
  resetEstimate(slot)
  announce('inputs')
}

export function measToggleMicMute(id: number, muted: boolean): void {
  const slot = micById(id)
  if (!slot) return
  slot.muted = Boolean(muted)
  announce('inputs')
}

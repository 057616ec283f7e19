// Opening a slot's input, choosing its channels, and letting it go. The newest choice wins.
import { clamp } from '../../../core/numbers'
import { messageOf } from '../../shell/message-of'
import { leaseCapture, whyRefused } from '../audio/captures'
import { ensureCtx, wakeEngine } from '../audio/engine'
import {
  captureOf,
  joinHostCapture,
  listenersOf,
  makeHostCapture,
  playRings,
  quitHostCapture,
} from '../audio/host-capture'
import { type CaptureHost, hostOf, phoneHost, stopHostCapture } from '../audio/hosts'
import { disconnectMicInputRoute, routeMicInput } from '../audio/mic-route'
import { connectRef } from '../audio/ref-route'
import { createTap } from '../audio/tap'
import { announce } from '../changes'
import { applySavedMicCalibration } from '../levels/calibration'
import { beginListening, endListening } from '../levels/hearing'
import { type HostCapture, hasChannelChoice, hasHostCapture, type MicSlot, resetEstimate } from '../mic-slot'
import { deviceById, M, micById } from '../state'
import { showEngineFailure, showInputFailure, showInputLoss, showInputStatus } from './input-status'

/**
 * Its reading ends with it: a capture would pass that off as new sound. The slot keeps its `deviceId`, so that the list
 * still shows what has failed.
 */
export function releaseMicInput(slot: MicSlot): void {
  const { hostCapture } = slot
  endListening(slot)
  disconnectMicInputRoute(slot)
  if (hostCapture) quitHostCapture(hostCapture, slot)
  slot.lease?.release()
  slot.lease = slot.stream = slot.source = null
  slot.tfLastRead = slot.tfLastRaw = null
  connectRef()
  if (hostCapture?.id !== slot.id) return
  stopHostCapture(slot.id)
  // The host knows a capture by a slot's number, so for the others it starts anew under one of theirs.
  if (listenersOf(hostCapture).length > 0) startHostCapture(hostCapture)
}

/** It has failed, for all that listen to it. */
export function endHostCapture(capture: HostCapture): void {
  stopHostCapture(capture.id)
  capture.id = 0
  for (const slot of listenersOf(capture)) releaseMicInput(slot)
  announce('inputs')
}

/** Listens to another device or channel. The tap is replaced: its last 0.7 s would count for the new levels. */
function listenAnew(slot: MicSlot): void {
  disconnectMicInputRoute(slot)
  slot.analyser = createTap(ensureCtx())
  slot.rtaSmoothStates = {}
  applySavedMicCalibration(slot)
  routeMicInput(slot)
  beginListening(slot)
  if (slot.hostCapture) playRings(slot.hostCapture).catch(showEngineFailure)
}

async function openPlatformInput(slot: MicSlot): Promise<void> {
  const lease = leaseCapture(slot.deviceId, () => {
    closeInput(slot, true)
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
    applySavedMicCalibration(slot)
    routeMicInput(slot)
    beginListening(slot)
    announce('inputs')
  } catch (error) {
    if (slot.lease !== lease) return
    closeInput(slot, true)
    showInputFailure(`Mic gagal dibuka · ${whyRefused(error)}`)
  }
}

async function startHostCapture(capture: HostCapture): Promise<void> {
  const { deviceId, channels, rings } = capture
  const host = hostOf(deviceId)!
  const [{ id }] = listenersOf(capture)
  Object.assign(capture, { id, isPending: true, isActive: false })
  rings.read = rings.heard = rings.write
  announce('inputs')
  try {
    await host.start(id, deviceId.slice(host.prefix.length), wakeEngine().sampleRate, channels)
  } catch (error) {
    if (capture.id !== id) return
    endHostCapture(capture)
    showInputStatus(host.startFailure + messageOf(error), 'warn')
  }
}

async function openHostInput(slot: MicSlot, host: CaptureHost, channel: number): Promise<void> {
  const { deviceId } = slot
  const fewest = host === phoneHost && M.refMode === deviceId ? 2 : 1
  const channels = Math.max(fewest, deviceById(deviceId)?.channels ?? 1)
  const running = captureOf(deviceId)
  const capture = running ?? makeHostCapture(deviceId, channels)
  joinHostCapture(capture, slot, channel)
  listenAnew(slot)
  connectRef()
  announce('inputs')
  if (!running) await startHostCapture(capture)
}

function chooseDevice(slot: MicSlot, deviceId: string): void {
  releaseMicInput(slot)
  Object.assign(slot, { deviceId, inputChannel: 0, inputChannelCount: 1, isDelayFresh: false })
  slot.hasLostChoice = false
}

/** @param isLost by itself, or never opened */
function closeInput(slot: MicSlot, isLost = false): void {
  const hasLostChoice = isLost && slot.deviceId !== 'default'
  chooseDevice(slot, '')
  slot.hasLostChoice = hasLostChoice
  listenAnew(slot)
  announce('inputs')
}

/** An empty id closes the input. The estimate carries over: it settles on the new path within its averaging time. */
export async function measSelectMicDevice(id: number, deviceId: string): Promise<void> {
  const slot = micById(id)
  if (!slot) return
  if (!deviceId) return closeInput(slot)
  wakeEngine()
  // Another REF opens its device anew, and the microphone on it stays the same.
  const channel = slot.hostCapture?.deviceId === deviceId ? slot.inputChannel : 1
  chooseDevice(slot, deviceId)
  const host = hostOf(deviceId)
  await (host ? openHostInput(slot, host, channel) : openPlatformInput(slot))
}

const channelWithin = (slot: MicSlot, channel: number) =>
  clamp(Math.floor(channel), 0, slot.inputChannelCount - 1)

/** From 0. A host's capture of one or two channels has its roles fixed. */
export function measSetMicInputChannel(id: number, channel: number): void {
  const slot = micById(id)
  if (!slot || !Number.isFinite(channel) || (hasHostCapture(slot) && !hasChannelChoice(slot))) return
  slot.inputChannel = channelWithin(slot, channel)
  listenAnew(slot)
  resetEstimate(slot)
  announce('inputs')
}

/** The REF channel, from 0, of a host's capture of three channels or more. */
export function measSetNativeRefChannel(id: number, channel: number): void {
  const slot = micById(id)
  if (!slot || !hasChannelChoice(slot) || !Number.isFinite(channel)) return
  const capture = slot.hostCapture!
  for (const listener of listenersOf(capture)) {
    listener.nativeRefChannel = channelWithin(slot, channel)
    resetEstimate(listener)
  }
  playRings(capture).catch(showEngineFailure)
  announce('inputs')
}

export function measToggleMicMute(id: number, muted: boolean): void {
  const slot = micById(id)
  if (!slot) return
  slot.muted = Boolean(muted)
  announce('inputs')
}

// The platform's own captures. A device is opened once, however many slots and REF listen to it.
import { clamp } from '../../../core/numbers'
import { announce } from '../changes'
import { ensureCtx } from './engine'

export interface Capture {
  stream: MediaStream
  source: AudioNode
  channels: number
}

/** One user's hold on a device. */
export interface CaptureLease {
  deviceId: string
  /** Rejects when the platform refuses. */
  capture: Promise<Capture>
  /** The device has gone, by itself. */
  onEnd(): void
  /** The last to let go stops the capture, also one that has yet to arrive. */
  release(): void
}

interface OpenDevice {
  capture: Promise<Capture>
  leases: Set<CaptureLease>
}

const openDevices = new Map<string, OpenDevice>()

export function stopStream(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop()
}

function streamChannelCount(stream: MediaStream, source: AudioNode): number {
  const count = stream.getAudioTracks()[0]?.getSettings().channelCount || source.channelCount || 1
  return clamp(Math.floor(count), 1, 32)
}

async function open(deviceId: string): Promise<Capture> {
  const stream = await navigator.mediaDevices.getUserMedia({
    audio: {
      ...(deviceId !== 'default' && { deviceId: { exact: deviceId } }),
      channelCount: { ideal: 6 },
      // All that helps a voice call ruins a measurement.
      echoCancellation: false,
      noiseSuppression: false,
      autoGainControl: false,
    },
  })
  const source = ensureCtx().createMediaStreamSource(stream)
  return { stream, source, channels: streamChannelCount(stream, source) }
}

function forget(deviceId: string, device: OpenDevice): void {
  if (openDevices.get(deviceId) === device) openDevices.delete(deviceId)
}

function openDevice(deviceId: string): OpenDevice {
  const device = { capture: open(deviceId), leases: new Set<CaptureLease>() }
  openDevices.set(deviceId, device)
  // One that was refused or has been unplugged is asked for anew.
  const isGone = () => {
    forget(deviceId, device)
    for (const lease of device.leases) lease.onEnd()
  }
  const watch = ({ stream }: Capture) => {
    const [track] = stream.getAudioTracks()
    track?.addEventListener('ended', isGone)
    for (const change of ['mute', 'unmute']) track?.addEventListener(change, () => announce('inputs'))
  }
  device.capture.then(watch, () => forget(deviceId, device))
  return device
}

export function leaseCapture(deviceId: string, onEnd: () => void): CaptureLease {
  const device = openDevices.get(deviceId) ?? openDevice(deviceId)
  const lease = {
    deviceId,
    capture: device.capture,
    onEnd,
    release() {
      device.leases.delete(lease)
      if (device.leases.size > 0) return
      forget(deviceId, device)
      device.capture.then(
        ({ stream }) => stopStream(stream),
        () => {},
      )
    },
  }
  device.leases.add(lease)
  return lease
}

/** Why the platform refused, for the user. */
export const whyRefused = (error: unknown) =>
  (error instanceof Error && error.message) || 'periksa izin/perangkat'

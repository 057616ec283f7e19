// The programs around the page that can capture audio for it: the phone build's and the desktop build's on macOS.
// Each installs its object before the page's scripts run. A capture goes by the id of its slot.
import { isRecord } from '../../../core/is-record'
import { page } from '../../shell/page'

/** It reports back through `Meas._nativeMicStarted`, `Meas._acceptNativePcm` and `Meas._nativeMicError`. */
interface PhoneBridge {
  /** JSON: a list of `id`, `label`, `channels` and `isUsb`. */
  listNativeAudioInputs?(): string
  /** Input −1 is the built-in microphone. */
  startNativeMicCapture?(slotId: number, input: number, sampleRate: number, channels: number): void
  stopNativeMicCapture?(slotId: number): void
  getAppVersion?(): string
}

export interface HostCaptureEvent {
  type: 'started' | 'pcm' | 'error'
  id: number
  sampleRate?: number
  channels?: number
  /** Base64 of interleaved signed 16-bit little-endian samples. */
  data?: string
  message?: string
}

interface DesktopBridge {
  /** A list of `uid`, `label` and `channels`. */
  listInputs?(): Promise<unknown>
  startCapture?(request: { id: number; uid: string; channels: number; sampleRate: number }): Promise<unknown>
  stopCapture?(slotId: number): unknown
  onEvent?(handler: (event: HostCaptureEvent) => void): void
}

declare module '../../shell/page' {
  interface Page {
    AndroidBridge: PhoneBridge
    MacAudioBridge: DesktopBridge
  }
}

export interface InputDevice {
  /** A host's prefix and its own id of the input, or the platform's id. */
  deviceId: string
  label: string
  /** Only hosts tell it before the device is open. */
  channels?: number
}

export interface CaptureHost {
  prefix: string
  /** What stands before the reason when listing or starting fails. */
  listFailure: string
  startFailure: string
  isPresent(): boolean
  /** Null when the host has no listing. */
  list(): Promise<InputDevice[] | null>
  start(slotId: number, input: string, sampleRate: number, channels: number): Promise<unknown>
  stop(slotId: number): unknown
}

const areOperations = (...members: unknown[]) => members.every(member => typeof member === 'function')
const recordsIn = (listing: unknown) => (Array.isArray(listing) ? listing.filter(isRecord) : [])
const channelCountOf = (channels: unknown) => Math.max(1, Math.floor(Number(channels)) || 1)

function phoneInputNumber(id: unknown): number {
  const number = Number.parseInt(String(id), 10)
  return Number.isFinite(number) ? number : -1
}

export const phoneHost: CaptureHost = {
  prefix: 'native:',
  listFailure: 'Gagal membaca input Android: ',
  startFailure: 'Mikrofon gagal dibuka: ',
  isPresent: () =>
    areOperations(page.AndroidBridge?.startNativeMicCapture, page.AndroidBridge?.stopNativeMicCapture),
  async list() {
    if (!page.AndroidBridge?.listNativeAudioInputs) return null
    const inputs = recordsIn(JSON.parse(page.AndroidBridge.listNativeAudioInputs()))
    if (inputs.length === 0) return [{ deviceId: 'native:-1', label: 'Mikrofon HP · native' }]
    return inputs.map(({ id, label, channels, isUsb }) => ({
      deviceId: `native:${phoneInputNumber(id)}`,
      label: `${label || 'Input Android'} · ${isUsb ? 'USB' : 'native'}`,
      channels: channelCountOf(channels),
    }))
  },
  start: async (slotId, input, sampleRate, channels) =>
    page.AndroidBridge?.startNativeMicCapture?.(slotId, phoneInputNumber(input), sampleRate, channels),
  stop: slotId => page.AndroidBridge?.stopNativeMicCapture?.(slotId),
}

export const desktopHost: CaptureHost = {
  prefix: 'mac:',
  listFailure: 'Gagal membaca perangkat CoreAudio: ',
  startFailure: 'Mikrofon macOS gagal dibuka: ',
  isPresent: () => areOperations(page.MacAudioBridge?.startCapture, page.MacAudioBridge?.stopCapture),
  async list() {
    if (!page.MacAudioBridge?.listInputs) return null
    return recordsIn(await page.MacAudioBridge.listInputs()).map(({ uid, label, channels }) => ({
      deviceId: `mac:${uid}`,
      label: `${label || 'Input CoreAudio'} · ${channels ?? 1} kanal`,
      channels: channelCountOf(channels),
    }))
  },
  start: async (id, uid, sampleRate, channels) =>
    page.MacAudioBridge?.startCapture?.({ id, uid, channels, sampleRate }),
  stop: slotId => page.MacAudioBridge?.stopCapture?.(slotId),
}

/** In the order in which they are asked for their inputs. */
export const presentHosts = () => [desktopHost, phoneHost].filter(host => host.isPresent())

export const belongsTo = (host: CaptureHost, deviceId: string) => deviceId.startsWith(host.prefix)

/** None for a device of the platform. */
export const hostOf = (deviceId: string) => presentHosts().find(host => belongsTo(host, deviceId))

/** A capture that can't be stopped has nowhere to deliver to any more, so a failure is of no consequence. */
export function stopHostCapture(slotId: number): void {
  Promise.allSettled(presentHosts().map(async host => host.stop(slotId)))
}

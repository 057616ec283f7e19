/*
 * Loads an audio file that was picked or dropped and makes it the signal to simulate. Both ways
 * lead to `load`, which decodes the file and hands the buffer to `adopt`; that stores it in the
 * shared playback state, then updates panel, buttons, waveform and metrics. An error ends up in
 * the upload zone and in a toast.
 */
import { messageOf } from '../../shell/message-of'
import { toast } from '../../shell/page-helpers'
import { newestRequest } from '../../shell/server/newest-request'
import { takePickedFile } from '../../shell/storage/picked-file'
import { computeAudioMetrics } from '../displays/metric-boxes'
import { enableButtons, formatTime, showInUploadZone, showSignalInfo } from '../displays/player-panel'
import { drawWaveform } from '../displays/waveform'
import { audioContext } from './audio-output'
import { playback } from './playback-state'

const newest = newestRequest()

async function decode(file: File): Promise<AudioBuffer> {
  // Waveform and metrics need no output.
  const context = audioContext() ?? new OfflineAudioContext(1, 1, 48_000)
  // Decoding resamples to the rate of the context, so the rate shown later is that one: a 44.1 kHz
  // file decoded offline counts as 48 kHz.
  return context.decodeAudioData(await file.arrayBuffer())
}

/** A running playback is left alone, and so is the former file when this one can't be read. */
async function load(file: File): Promise<void> {
  showInUploadZone('⏳', `Loading ${file.name}…`)
  try {
    const buffer = await newest(() => decode(file))
    // Without a buffer nothing is adopted, and the former file stays.
    if (buffer) adopt(buffer, file.name)
  } catch (error) {
    showInUploadZone('❌', `Error: ${messageOf(error)}`)
    toast(`Error loading audio: ${messageOf(error)}`)
  }
}

function adopt(buffer: AudioBuffer, name: string): void {
  playback.origBuffer = buffer
  const duration = formatTime(buffer.duration)
  const sampleRate = `${buffer.sampleRate.toLocaleString()} Hz`
  showSignalInfo({ name, duration, sampleRate, channels: buffer.numberOfChannels })
  showInUploadZone('✅', name, 'Ready to simulate')
  enableButtons('btnPlayOrig', 'btnPlayFlt', 'btnStop')
  drawWaveform(buffer)
  computeAudioMetrics(buffer)
  toast(`✓ Audio loaded: ${duration}`)
}

export async function loadAudioFile(fileInput: HTMLInputElement): Promise<void> {
  const file = takePickedFile(fileInput)
  if (file) await load(file)
}

/** Left alone, the browser would open a dropped file in place of the unsaved design. */
export function acceptDroppedAudio(zone: HTMLElement): void {
  for (const type of ['dragenter', 'dragover', 'dragleave', 'drop'] as const) {
    zone.addEventListener(type, event => {
      // Needed on `dragover` too, or the browser wouldn't let the zone receive the drop.
      event.preventDefault()
      zone.classList.toggle('active', type === 'dragenter' || type === 'dragover')
      // Takes the first file of several; dragged text brings none.
      const file = type === 'drop' && event.dataTransfer?.files[0]
      if (file) void load(file)
    })
  }
}

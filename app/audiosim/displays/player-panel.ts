// What the card "Input Audio" says about the signal.
import { t } from '../../shell/page-helpers'

/**
 * Callers must name an element that is in the page; a missing one throws at its first use.
 */
const element = (id: string) => document.getElementById(id)!

/** "1:05" */
export const formatTime = (seconds: number) =>
  `${Math.floor(seconds / 60)}:${String(Math.floor(seconds % 60)).padStart(2, '0')}`

/**
 * Leaving out the hint erases the one from before.
 */
export function showInUploadZone(icon: string, text: string, hint = ''): void {
  t('uploadIcon', icon)
  t('uploadText', text)
  t('uploadHint', hint)
}

export function showSignalInfo(info: {
  name: string
  duration: string
  sampleRate: string
  channels: number
}): void {
  t('audioFileName', info.name)
  t('audioDuration', info.duration)
  t('audioSR', info.sampleRate)
  t('audioCh', info.channels === 1 ? 'Mono' : 'Stereo')
  // Revealed last, when its fields are already filled.
  element('audioInfo').hidden = false
}

/** Both in seconds. */
export function showProgress(elapsed: number, duration: number): void {
  element('audioProgress').hidden = false
  // The bar stops at full width while the text counts on: 66 s of 60 give 100% and "1:06 / 1:00".
  element('progressBar').style.width = `${Math.min(100, (100 * elapsed) / duration)}%`
  t('progressTime', `${formatTime(elapsed)} / ${formatTime(duration)}`)
}

export function enableButtons(...ids: string[]): void {
  for (const id of ids) element(id).removeAttribute('disabled')
}

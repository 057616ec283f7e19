import { isEnglish } from '../../shell/i18n/tr'
import { toast } from '../../shell/page-helpers'
import { playback } from './playback-state'

/** null where the browser offers no audio. */
export function audioContext(): AudioContext | null {
  if (playback.audioCtx && playback.audioCtx.state !== 'closed') return playback.audioCtx
  try {
    playback.audioCtx = new AudioContext()
  } catch {
    playback.audioCtx = null
  }
  return playback.audioCtx
}

export const sayThereIsNoOutput = () =>
  toast(isEnglish() ? '⚠ This browser has no audio output.' : '⚠ Output audio tidak tersedia di browser ini.')

/** Without a sound device some browsers neither wake the context nor refuse to. */
const PATIENCE_MS = 3000

/** Resumes a suspended context. False, and a notice, when it can't be. */
export async function wake(context: AudioContext): Promise<boolean> {
  const doubt = setTimeout(sayThereIsNoOutput, PATIENCE_MS)
  try {
    await context.resume()
    return true
  } catch {
    sayThereIsNoOutput()
    return false
  } finally {
    clearTimeout(doubt)
  }
}

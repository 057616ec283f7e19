// At most one playback exists: every play first ends whatever plays or is about to.
import { toast } from '../../shell/page-helpers'
import { startSpectrumAnimation, stopSpectrumAnimation } from '../displays/live-spectrum'
import { enableButtons, showProgress, showSignalInfo } from '../displays/player-panel'
import { connectedSource, disconnectAllGraphNodes } from './audio-graph'
import { audioContext, sayThereIsNoOutput, wake } from './audio-output'
import { GENERATED_SIGNALS } from './generated-signals'
import { playback } from './playback-state'

/** A press that has waited for the context counts only if this hasn't changed meanwhile. */
let stops = 0

/**
 * The count rises even for a null source, because a noise that still waits for the context has no
 * source to stop yet. A source passed in must have been started, or stop() would throw; both
 * players call start() before they store it.
 */
function silence(source: AudioBufferSourceNode | null): void {
  stops++
  source?.stop()
  source?.disconnect()
  disconnectAllGraphNodes()
  stopSpectrumAnimation()
}

/**
 * currentSource is cleared here before the ended event arrives, so fileHasEnded can tell that the
 * event belongs to an old source.
 */
export function stopAudio(): void {
  silence(playback.currentSource)
  playback.currentSource = null
  playback.isPlaying = false
}

export function stopNoiseSource(): void {
  silence(playback.noiseSource)
  playback.noiseSource = null
  playback.noiseIsPlaying = false
}

export function stopAllAudio(): void {
  stopAudio()
  stopNoiseSource()
}

export const playOriginal = () => setupAudioGraph(false)
export const playFiltered = () => setupAudioGraph(true)

/** Plays the loaded file from its beginning. */
export function setupAudioGraph(withFilter: boolean): void {
  if (!playback.origBuffer) return
  stopAllAudio()
  const context = audioContext()
  if (!context) {
    sayThereIsNoOutput()
    return
  }
  const source = connectedSource(context, playback.origBuffer, { voiced: withFilter, smoothing: 0.75 })
  source.onended = () => fileHasEnded(source)
  // The clock of a suspended context stands still, so a file started now begins at its first
  // sample once the context wakes, and playStart stays right.
  source.start()
  playback.currentSource = source
  playback.playStart = context.currentTime
  playback.isPlaying = true
  showProgress(0, playback.origBuffer.duration)
  startSpectrumAnimation(withFilter)
  if (context.state === 'running') return
  void wake(context).then(isAwake => {
    // The wait may outlast this playback. Without the comparison, a failed wake would cut off a
    // newer one.
    if (!isAwake && playback.currentSource === source) stopAudio()
  })
}

/** Also comes, some time later, for a source that was stopped. */
function fileHasEnded(source: AudioBufferSourceNode): void {
  if (playback.currentSource === source) {
    playback.isPlaying = false
    stopSpectrumAnimation()
  }
  // The late event of a stopped file must not reset the progress of the file that replaced it.
  if (!playback.isPlaying) showProgress(0, playback.origBuffer?.duration ?? 0)
}

/** @param type "pink", "white" or "sweep" */
export async function playNoise(type: string): Promise<void> {
  stopAllAudio()
  const signal = GENERATED_SIGNALS.get(type)
  if (!signal) return
  const context = audioContext()
  if (!context) return sayThereIsNoOutput()
  enableButtons('btnStop')
  // Read after this press's own stopAllAudio, which has raised the count by two. A stop or another
  // play during the wait raises it again, and this press then gives up.
  const stopsBefore = stops
  if (context.state !== 'running' && !(await wake(context))) return
  if (stops !== stopsBefore) return

  const source = connectedSource(context, signal.generate(context, signal.seconds), {
    voiced: true,
    smoothing: 0.8,
  })
  source.loop = signal.loop
  source.onended = () => {
    // stopNoiseSource has cleared noiseSource by the time its event comes, so a late event can't
    // mark a newer noise as ended.
    if (playback.noiseSource === source) playback.noiseIsPlaying = false
  }
  source.start()
  playback.noiseSource = source
  playback.noiseIsPlaying = true
  startSpectrumAnimation(true)
  toast(`▶ Playing ${type} noise through speaker model`)
  showSignalInfo({
    name: `${signal.name} Noise (${signal.seconds}s)`,
    duration: `${signal.seconds}s`,
    sampleRate: `${Math.round(context.sampleRate / 1000)} kHz`,
    channels: 1,
  })
}

/*
 * Plays one loaded buffer through an analyser and a gain, and tells its listeners the spectrum at
 * a fixed interval. A buffer must be loaded before playing. Every start builds new nodes, because
 * a source node can be started only once, while the audio context is opened on first need and kept
 * until disposal. Stopping remembers the position for the next start.
 */
import type { SpectrumSnapshot } from '../../../contract/spectrum-snapshot'
import { isEnglish } from '../../shell/i18n/tr'
import { Listeners } from '../listeners'
import { READING_INTERVAL_MS } from './spectrum-bus'

interface Playback {
  source: AudioBufferSourceNode
  analyser: AnalyserNode
  output: GainNode
  /** The context's time at the buffer's beginning, s. */
  startedAt: number
  /**
   * Set when the source ends. The playback itself stays, so snapshots remain available and report
   * `playing` as false.
   */
  hasEnded: boolean
  /** No animation frames: they would stop while the window is hidden. */
  timer: ReturnType<typeof setInterval>
}

/** A spectrum bus that plays a file of its own, for a view that is given none. */
export function createAudioSpectrumBus({ fftSize = 4096, smoothing = 0.75 } = {}) {
  const listeners = new Listeners<SpectrumSnapshot>()
  let context: AudioContext | undefined
  let buffer: AudioBuffer | undefined
  let label: string | null = null
  let playback: Playback | undefined
  /** Where the next playback begins, s. */
  let resumeAt = 0

  const isPlaying = () => playback !== undefined && !playback.hasEnded

  function openContext(): AudioContext {
    context ??= new AudioContext()
    return context
  }

  function loadBuffer(decoded: AudioBuffer, name = 'synthetic test tone'): void {
    buffer = decoded
    label = name
    resumeAt = 0
  }

  function getSnapshot(): SpectrumSnapshot | null {
    if (!playback) return null
    const { analyser } = playback
    const { frequencyBinCount, context } = analyser
    // A new array for each reading, so a listener may keep it. An `fftSize` of 4096 gives 2048
    // bins.
    const magnitudesDb = new Float32Array(frequencyBinCount)
    analyser.getFloatFrequencyData(magnitudesDb)
    return { magnitudesDb, frequencyBinCount, sampleRate: context.sampleRate, label, playing: isPlaying() }
  }

  function push(): void {
    const reading = getSnapshot()
    if (reading) listeners.tell(reading)
  }

  function tearDown(): void {
    if (!playback) return
    clearInterval(playback.timer)
    playback.source.stop()
    for (const node of [playback.source, playback.analyser, playback.output]) node.disconnect()
    playback = undefined
  }

  function stop(): void {
    // A file that was loaded meanwhile begins at its beginning.
    if (playback && isPlaying() && playback.source.buffer === buffer) {
      // With the context at 12 s and a beginning at 4 s this is 8 s. In a loop it can exceed the
      // buffer's length.
      resumeAt = playback.source.context.currentTime - playback.startedAt
    }
    tearDown()
  }

  /** The gain keeps the signal near silent: it plays for analysis. */
  async function play({ loop = true, gain = 0.02 } = {}): Promise<void> {
    if (!buffer) throw new Error('No audio loaded -- call loadFile() or loadBuffer() first.')
    const audio = openContext()
    if (audio.state === 'suspended') await audio.resume()
    if (audio.state !== 'running') {
      throw new Error(
        isEnglish()
          ? `Audio start was blocked (the context is stuck in "${audio.state}"). Click Play again.`
          : `Audio ditahan browser (masih "${audio.state}"). Klik Play lagi.`,
      )
    }
    // Comes after the checks, so a blocked start leaves the current playback alone. It doesn't
    // save the position, as `stop` would.
    tearDown()
    const source = new AudioBufferSourceNode(audio, { buffer, loop })
    const analyser = new AnalyserNode(audio, { fftSize, smoothingTimeConstant: smoothing })
    const output = new GainNode(audio, { gain })
    // The analyser sits before the gain, so the monitor level doesn't alter the readings.
    source.connect(analyser).connect(output).connect(audio.destination)
    // Folds a looped position back: 8 s in a 3 s buffer resumes at 2 s. `startedAt` is then set 2
    // s before now, so the next stop measures from the buffer's beginning again.
    const position = resumeAt % buffer.duration
    source.start(0, position)
    const timer = setInterval(push, READING_INTERVAL_MS)
    const started = {
      source,
      analyser,
      output,
      timer,
      startedAt: audio.currentTime - position,
      hasEnded: false,
    }
    // The event arrives later, even after a stop, when `playback` may already be a newer one. It
    // therefore marks its own record.
    source.onended = () => {
      started.hasEnded = true
    }
    playback = started
    push()
  }

  return {
    subscribe: listeners.subscribe,
    getSnapshot,
    isReady: () => buffer !== undefined,
    isPlaying,
    getLabel: () => label,
    loadBuffer,
    play,
    stop,

    async loadFile(file: File) {
      const decoded = await openContext().decodeAudioData(await file.arrayBuffer())
      loadBuffer(decoded, file.name)
      return {
        duration: decoded.duration,
        sampleRate: decoded.sampleRate,
        channels: decoded.numberOfChannels,
      }
    },

    setMonitorGain(linear: number): void {
      // Negative levels become 0. This lasts for the current playback; the next start sets its own
      // gain.
      if (playback) playback.output.gain.value = Math.max(0, linear)
    },

    dispose(): void {
      // Must precede closing, as it reads the context's clock and releases the nodes. A later load
      // opens a new context.
      stop()
      listeners.clear()
      context?.close()
      context = undefined
      buffer = undefined
    },
  }
}

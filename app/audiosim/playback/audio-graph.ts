// source → analyserIn → voicing → level → Array branches → analyserOut → trim → output
import { page } from '../../shell/page'
import { g, toast } from '../../shell/page-helpers'
import { presentVoicing } from '../present-design'
import { arrayBranches, arrayNotice, LONGEST_DELAY_S } from './array-branches'
import { playback } from './playback-state'
import { levelGain } from './voicing'

const FFT_SIZE = 4096

function gainStage(context: BaseAudioContext, gain: number): GainNode {
  const stage = context.createGain()
  stage.gain.value = gain
  return stage
}

function voicingFilters(context: BaseAudioContext): BiquadFilterNode[] {
  return presentVoicing().map(({ type, frequency, Q = 1, gain = 0 }) => {
    const filter = context.createBiquadFilter()
    filter.type = type
    // A headset may run at 16 kHz.
    filter.frequency.value = Math.min(frequency, context.sampleRate / 2)
    filter.Q.value = Q
    filter.gain.value = gain
    return filter
  })
}

/**
 * Connects straight, or through one branch per source of the Array when that is chosen. Returns the largest factor by
 * which the sum can exceed the voiced signal.
 */
export function connectArrayAwareOutput(
  context: BaseAudioContext,
  voicedNode: AudioNode,
  destination: AudioNode,
): number {
  const wantsArray = g('audioSimSource') === 'array'
  const sources = (wantsArray && page.Array3D?.getAudioSimSources()) || []
  if (sources.length === 0) {
    if (wantsArray) toast('Array 3D kosong/belum dibuka — simulasi memakai 1 kabinet Designer seperti biasa.')
    voicedNode.connect(destination)
    return 1
  }
  const branches = arrayBranches(sources)
  for (const { delayTime, gain } of branches) {
    const delay = context.createDelay(LONGEST_DELAY_S)
    delay.delayTime.value = delayTime
    const level = gainStage(context, gain)
    voicedNode.connect(delay).connect(level).connect(destination)
    playback.activeGraphNodes.push(delay, level)
  }
  toast(arrayNotice(sources))
  return branches.reduce((sum, { gain }) => sum + Math.abs(gain), 0)
}

interface GraphOptions {
  voiced: boolean
  /** Of the analysers, 0 … 1. */
  smoothing: number
}

/** A source on `buffer` that reaches the output, not yet started. The controls are read now, and never again. */
export function connectedSource(
  context: BaseAudioContext,
  buffer: AudioBuffer,
  { voiced, smoothing }: GraphOptions,
) {
  const analyser = () =>
    Object.assign(context.createAnalyser(), { fftSize: FFT_SIZE, smoothingTimeConstant: smoothing })
  const [analyserIn, analyserOut] = [analyser(), analyser()]
  Object.assign(playback, { analyserIn, analyserOut })

  const source = context.createBufferSource()
  source.buffer = buffer
  const stages = [analyserIn, ...(voiced ? voicingFilters(context) : []), gainStage(context, levelGain(g))]
  const level = stages.reduce<AudioNode>((before, stage) => before.connect(stage), source)

  let summedGain = 1
  if (voiced) summedGain = connectArrayAwareOutput(context, level, analyserOut)
  else level.connect(analyserOut)
  // In the bass all cabinets add up. The spectrum shows that; ears and converter get no more than one cabinet.
  analyserOut.connect(gainStage(context, 1 / summedGain)).connect(context.destination)
  return source
}

/** Every path passes `analyserOut`, so the sound ends at once, whatever the delay lines still hold. */
export function disconnectAllGraphNodes(): void {
  for (const node of [...playback.activeGraphNodes.splice(0), playback.analyserIn, playback.analyserOut]) {
    node?.disconnect()
  }
}

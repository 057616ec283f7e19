import type { CaptureLease } from './audio/captures'
import { isClockStopped } from './audio/engine'
import type { PcmRings } from './audio/pcm-rings'
import { LEVEL_WINDOW } from './dsp/block-levels'
import type { OctaveBand } from './dsp/octave-bands'
import type { HeardPolarity } from './dsp/polarity'
import { type BlockPair, emptyEstimate, type RunningEstimate } from './dsp/running-estimate'
import type { SplTimeWeight } from './dsp/time-weighting'
import { emptyLevels, type LevelMemory, type MicLevels } from './levels/metrics'

/** REF and microphone, and when they ended on the audio clock, ms. */
export interface SoundBlock extends BlockPair {
  endMs: number
}

/** The input of a slot and its way through the audio graph. */
interface MicRoute {
  /** Empty without an input. */
  deviceId: string
  /** The input that was chosen by name has gone by itself, or never opened. */
  hasLostChoice: boolean
  /** From 0. */
  inputChannel: number
  inputChannelCount: number
  muted: boolean
  /** A platform input: this slot's hold on the capture, from the moment that it is asked for. */
  lease: CaptureLease | null
  stream: MediaStream | null
  /** What delivers the input. The slot is active while it has one. */
  source: AudioNode | null
  inputSplitter: ChannelSplitterNode | null
  /** The tap that the analyser and all levels read. */
  analyser: AnalyserNode
  /** Input 0 is REF, input 1 the microphone. */
  merger: ChannelMergerNode
  /** Posts the merger's blocks to the page; null until its module has loaded. */
  proc: AudioWorkletNode | null
}

/** One level per band in dBFS, before calibration; no peaks without a hold. */
interface HeardBands {
  bands: OctaveBand[]
  levels: number[]
  peaks: number[] | null
}

/** A device that a host captures. It is opened once, however many slots listen to it. */
export interface HostCapture {
  deviceId: string
  /** The number of the slot by which the host knows it; 0 once it has ended. */
  id: number
  /** Who listens, each in a place of its own: the player's outputs are REF and then these. */
  listeners: (MicSlot | null)[]
  /** Asked for, and reported as started. */
  isPending: boolean
  isActive: boolean
  channels: number
  rings: PcmRings
  /** When sound last arrived on the audio clock, ms, and whether that has been too long ago. */
  arrivedMs: number
  isStill: boolean
  /** Plays the rings into `node`, and has yet to finish so many blocks. */
  player: { node: AudioWorkletNode; blocks: number } | null
  /** The `source` of each listener. */
  node: GainNode
  splitter: ChannelSplitterNode
  /** Silence into `node`, and a gain of 0 from it to the output: it runs on, with or without a player. */
  clock: AudioBufferSourceNode
  sink: GainNode
}

/** The levels of an input that has ended. */
interface FormerLevels {
  /** Device, channel and calibration. */
  input: string
  endedMs: number
  levels: LevelMemory
}

/** One of the microphones that are measured against REF. */
export interface MicSlot extends MicRoute, HostInput, RunningEstimate, MicLevels {
  /** From 1, never given twice. */
  id: number
  label: string
  /** Only the capture panel shows these two; no measurement reads them. */
  armed: boolean
  renameEditing: boolean
  /** The audio clock at the latest reading, ms. */
  tfLastUpdateMs?: number
  /** How much later than REF the microphone hears the sound. */
  delayMs: number
  polarity: HeardPolarity
  confidence: number
  /** The latest search found no arrival: delay and polarity are still those of what sounded before. */
  arrivalUnknown: boolean
  /** Searched for or set by hand since the latest capture. After that another loudspeaker may sound. */
  isDelayFresh: boolean
  /** What the next block's levels are taken from, with that block. */
  splWindow: Float32Array
  /** From then on, on the audio clock, what the slot hears is its input, ms. */
  splStartMs: number
  /** The unweighted powers of the latest blocks that it heard, about 0.7 s. */
  splRecentPowers: number[]
  /** They go on when the same input comes back soon. A reset forgets them. */
  splFormer: FormerLevels | null
  /** Per analyser panel: the averaging, one state per band, and the latest block's bands. */
  rtaSmoothStates: Record<string, SplTimeWeight[] | undefined>
  rtaBands: Record<string, HeardBands | undefined>
}

/** What a slot shows of the host's capture that it listens to: its state, and the rings by the role of their channels. */
class HostInput {
  hostCapture: HostCapture | null = null
  /** With three channels or more, the one that carries REF, from 0. All listeners of a capture have the same. */
  nativeRefChannel = 0

  get nativePending() {
    return this.hostCapture?.isPending ?? false
  }
  get nativeActive() {
    return this.hostCapture?.isActive ?? false
  }
  get nativeChannels() {
    return this.hostCapture?.channels ?? 0
  }
  get nativeRings() {
    return this.hostCapture?.rings ?? null
  }
  /** With one or two channels the last is the microphone, and the first of two is REF. */
  get nativeRing() {
    return this.nativeChannelRings ? null : (this.nativeRings?.channels.at(-1) ?? null)
  }
  get nativeRefRing() {
    return this.nativeRings?.channels.length === 2 ? this.nativeRings.channels[0] : null
  }
  /** With three or more, any may play either role. */
  get nativeChannelRings() {
    return this.nativeRings && this.nativeRings.channels.length > 2 ? this.nativeRings.channels : null
  }
  /** All rings advance together, at the engine's rate. */
  get nativeRead() {
    return this.nativeRings?.read ?? 0
  }
  get nativeWrite() {
    return this.nativeRings?.write ?? 0
  }
  get nativeRefRead() {
    return this.nativeRead
  }
  get nativeRefWrite() {
    return this.nativeWrite
  }
  get nativeChannelRead() {
    return this.nativeChannelRings?.map(() => this.nativeRead) ?? null
  }
  get nativeChannelWrite() {
    return this.nativeChannelRings?.map(() => this.nativeWrite) ?? null
  }
  get nativeSampleRate() {
    return this.nativeNode?.context.sampleRate ?? 0
  }
  get nativeNode() {
    return this.hostCapture?.node ?? null
  }
  /** Null where the capture has no channel for REF. */
  get nativeSplitter() {
    return this.hostCapture && this.hostCapture.rings.channels.length > 1 ? this.hostCapture.splitter : null
  }
  get nativeClock() {
    return this.hostCapture?.clock ?? null
  }
  get nativeSink() {
    return this.hostCapture?.sink ?? null
  }
}

export function createMicSlot(id: number, label: string, analyser: AnalyserNode): MicSlot {
  const { context } = analyser
  const fields: Omit<MicSlot, keyof HostInput> = {
    id,
    label,
    armed: false,
    renameEditing: false,
    deviceId: '',
    hasLostChoice: false,
    inputChannel: 0,
    inputChannelCount: 1,
    muted: false,
    lease: null,
    stream: null,
    source: null,
    inputSplitter: null,
    analyser,
    merger: context.createChannelMerger(2),
    proc: null,
    ...emptyEstimate(context.sampleRate),
    delayMs: 0,
    polarity: 'normal',
    confidence: 0,
    arrivalUnknown: false,
    isDelayFresh: false,
    rtaSmoothStates: {},
    rtaBands: {},
    splWindow: new Float32Array(LEVEL_WINDOW),
    splStartMs: 0,
    splRecentPowers: [],
    splFormer: null,
    ...emptyLevels(),
    calOffsetDb: 0,
    calibrated: false,
  }
  return Object.assign(new HostInput(), fields)
}

/** After a change of either channel nothing that was found out about the pair holds any more. */
export function resetEstimate(slot: MicSlot): void {
  const nothingFound = { delayMs: 0, confidence: 0, arrivalUnknown: false, isDelayFresh: false }
  Object.assign(slot, emptyEstimate(slot.merger.context.sampleRate), nothingFound)
}

export const hasHostCapture = (slot: MicSlot) => slot.hostCapture !== null

/** Whether the user says which of the host's channels are REF and microphone: with one or two they are fixed. */
export const hasChannelChoice = (slot: MicSlot) => slot.nativeChannelRings !== null

/** The system or the host withholds the input's sound: what is left is a silence that nobody heard. */
export const isWithheld = ({ stream, hostCapture }: MicSlot) =>
  hostCapture?.isStill || (stream?.getAudioTracks()[0]?.muted ?? false)

/** An open input from which nothing is heard for now. */
export const isHalted = (slot: MicSlot) =>
  isWithheld(slot) || slot.merger.context.state !== 'running' || isClockStopped()

/** The slot's colour, degrees. It keeps it when others are removed. */
export const micHue = (id: number) => (id - 1) * 90

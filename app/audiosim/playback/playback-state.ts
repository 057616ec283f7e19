interface Playback {
  /** Made at the first need. */
  audioCtx: AudioContext | null
  /** The decoded file. */
  origBuffer: AudioBuffer | null
  currentSource: AudioBufferSourceNode | null
  noiseSource: AudioBufferSourceNode | null
  /** Those of the latest playback. They stay after Stop, so the spectrum can still be read. */
  analyserIn: AnalyserNode | null
  analyserOut: AnalyserNode | null
  /** The pending frame of the live spectrum. */
  animFrame: number | null
  /** A file plays. */
  isPlaying: boolean
  /** A generated signal plays. */
  noiseIsPlaying: boolean
  /** The context's time at the start of the file, s. */
  playStart: number
  /** Delay and gain of every Array branch. */
  activeGraphNodes: AudioNode[]
}

export const playback: Playback = {
  audioCtx: null,
  origBuffer: null,
  currentSource: null,
  noiseSource: null,
  analyserIn: null,
  analyserOut: null,
  animFrame: null,
  isPlaying: false,
  noiseIsPlaying: false,
  playStart: 0,
  activeGraphNodes: [],
}

/** What an analyser on this computer hears at one moment. */
export interface SpectrumSnapshot {
  /** dB re full scale; −∞ without signal. Bin i lies at i · sampleRate / (2 · frequencyBinCount). The caller's own. */
  magnitudesDb: Float32Array
  frequencyBinCount: number
  sampleRate: number
  /** The file's name, or the generated signal's. */
  label: string | null
  playing: boolean
}

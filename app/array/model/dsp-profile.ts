import type { EqFilter } from '../../../core/signal/filter-response'

/** The processing of one loudspeaker in its shared virtual DSP output. */
export interface DspProfile {
  delayMs: number
  gainDb: number
  polarityInverted: boolean
  mute: boolean
  eq: EqFilter[]
}

import type { HornProfile } from './driver-group'
import type { PanelResonance, PortLengthOverride, PortRecommendation } from './simulation'

/** How wide a horn radiates. Angles in degrees, `DI` in dB. */
export interface HornDirectivity {
  profile: HornProfile
  /** Hz from which both nominal angles are held. */
  refFreq: number
  curve: { freq: number; coverageH: number; coverageV: number; DI: number }[]
}

export interface ImpedanceSummary {
  minZ_ohm: number
  minZ_atFreqHz: number
  warning: string | null
}

/** One driver group with 1 W into it, as the front axis hears it at 1 m. */
export interface MultiwayBand {
  label: string
  /** dB SPL */
  spl: number[]
  /** degrees */
  phase: number[]
  /** Ω */
  impedance: number[]
  /** ms */
  groupDelay: number[]
  /** mm, peak */
  excursion: number[]
  warning?: string
  /** Of a group with a horn. */
  directivity?: HornDirectivity
  /** The group's box without gain and filters: Hz and dB SPL. */
  unfilteredMetrics: {
    f3: number
    maxSPL: number
    portRecommendation?: PortRecommendation
    fbPortLengthOverride?: PortLengthOverride
  }
  /** dB SPL that the group's drivers reach within its corners at rated power, or at Xmax if that comes first. */
  highestSafeSPL: number
  /** Hz: the high-pass that protects the drivers */
  highPass: number
  /** dB SPL: what the drivers reach behind that one, for their limiter */
  limiterSPL: number
  impedanceSummary?: ImpedanceSummary | null
  panelResonances?: PanelResonance[]
}

export interface MultiwayMetrics {
  /** Hz */
  f3: number
  f10: number
  /** dB SPL at 1 W and 1 m */
  combinedPeakSPL_1W: number
  /** The level that all groups reach together at their limits: its top, its curve and its weakest point. */
  combinedMaxSPL_dB?: number
  combinedMaxSPL_freqHz?: number
  combinedMaxSPL_curve: { freq: number; spl: number }[]
  combinedMaxSPL_note: string
  combinedMinSPL_dB: number
  combinedMinSPL_freqHz: number
  combinedMinSPL_limitingGroup: string
  combinedMinSPL_limitingFactor: 'excursion' | 'thermal' | 'port'
  /** The weakest point if rated power were the only limit. Less power takes from this one first, dB SPL and Hz. */
  combinedMinSPL_byPower: { spl: number; freq: number; group: string }
  /** Top and curve where no group is louder against those that begin lower than designed: so the venue plays it. */
  balancedMaxSPL_dB: number
  balancedMaxSPL_curve: { freq: number; spl: number }[]
  groupCount: number
  avgFrontToBackRejection_dB: number
  avgFrontToLeftRejection_dB: number
  avgFrontToRightRejection_dB: number
}

/** Every curve holds one value per entry of `frequencies`. */
export interface MultiwayResult {
  /** Hz, ascending */
  frequencies: number[]
  /** dB SPL of the unmuted groups together, in four directions. */
  combinedSPL: number[]
  combinedSPL_rear: number[]
  combinedSPL_right: number[]
  combinedSPL_left: number[]
  /** In the order of the groups. */
  bands: MultiwayBand[]
  alignmentWarnings?: string[]
  metrics: MultiwayMetrics
}

/** "pending" while a request is under way; "stale" when the groups have changed since, or their request failed. */
export type MultiwayResultStatus = 'none' | 'pending' | 'current' | 'stale'

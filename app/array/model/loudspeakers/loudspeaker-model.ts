import type { PolarTable } from './polar-table'

/** How loud one cabinet is, how it beams, over which band it plays and how big it is. dB, Hz, degrees, metres. */
export interface LoudspeakerModel {
  name: string
  /** "array": an element of a flown line array, hung at `elH` pitch and splayed. "point": a single box. */
  kind: 'array' | 'point'
  /** On-axis level at 1 m with all gains at 0 dB. */
  spl: number
  /** The datasheet's peak level. */
  peakSpl?: number
  splBasis?: string
  /** Full angle at which the parametric beam is 6 dB down; 360 and more is omnidirectional. */
  bwH: number
  bwV: number
  /** Below this frequency the beam widens in proportion to fc / f. */
  fcH: number
  fcV: number
  low: number
  /** Absent or 0 counts as 20 kHz where models are sorted into subs and tops. */
  high?: number
  /** Roll-off above `high`, 12 dB per octave when absent. */
  lpfSlopeDbOct?: number
  /** Pitch of one element of a flown array. */
  elH?: number
  w: number
  h?: number
  d: number
  kg: number
  color: string
  rearLeak?: { at100Hz?: number }
  profileQuality?: string
  dataSource?: string
  directivityStatus?: string
  directivityUnverified?: boolean
  geometrySource?: string
  /** Highest level per frequency, ascending; replaces the roll-off of `low` and `high`. */
  splCurve?: [freq: number, level: number][] | null
  /** Replaces the parametric beam on an axis without a measured table. */
  hornDirectivity?: HornDirectivity | null
  /** What the project's own cabinet was built from. */
  sourceSig?: string
  polarH?: PolarTable | null
  polarV?: PolarTable | null
}

export interface HornDirectivity {
  /** Below it the horn's driver is silent and both axes count as omnidirectional. */
  crossoverLow: number
  coverageH: number
  coverageV: number
  /** The frequency whose wavelength equals the mouth's width. */
  fcH_mouth: number
  /** The frequency whose wavelength equals the mouth's height. */
  fcV_mouth: number
  /** Simulated coverage angles, ascending by frequency; empty when there is no current simulation. */
  coverageCurve: { freq: number; coverageH: number; coverageV: number }[]
  source: 'multiway-simulated-horn-geometry' | 'horn-geometry-estimate'
}

export const SUB_RANGE_TOP_HZ = 150

/**
 * Whether a model counts as a subwoofer. Every other model of the catalogue is a TOP speaker. Older versions stored one's
 * own two-way with a subwoofer's `high`, and the horn with its true corner.
 */
export const isSubRange = ({ high, hornDirectivity }: LoudspeakerModel) =>
  (high || 20000) <= SUB_RANGE_TOP_HZ && (hornDirectivity?.crossoverLow ?? 0) < SUB_RANGE_TOP_HZ

import type { DriverGroup } from '../../../../contract/driver-group'
import type {
  MultiwayBand,
  MultiwayMetrics,
  MultiwayResultStatus,
} from '../../../../contract/multiway-result'
import { storedNumber } from '../../../../core/numbers'
import { tr } from '../../../shell/i18n/tr'
import { C } from '../prediction/propagation'
import { type HornDirectivity, type LoudspeakerModel, SUB_RANGE_TOP_HZ } from './loudspeaker-model'

/** What the rest of the window knows of the cabinet that is being designed. Any of it may be missing. */
export interface CabinetDesign {
  /** The box inputs as they stand in the form, mm. */
  boxW?: string | number
  boxH?: string | number
  boxD?: string | number
  /** Its estimated weight, kg */
  weight?: number
  /** The single-driver simulation. */
  simData?: { metrics?: { maxSPL?: number | null; f3?: number | null } } | null
  /** The multi-way switch. */
  mwEnabled: boolean
  driverGroups?: readonly Partial<DriverGroup>[] | null
  multiwayData?: { metrics?: Partial<MultiwayMetrics>; bands?: readonly Partial<MultiwayBand>[] } | null
  /** "current" while the multi-way result belongs to the present groups. */
  mwResultStatus?: MultiwayResultStatus
}

/** A mouth counts as at least this wide and high, m. */
const SMALLEST_MOUTH = 0.02

/** A new group's band is "low", also a horn's, until somebody changes it. */
const isAboveSubs = ({ band, crossoverLow }: Partial<DriverGroup>) =>
  band === 'mid' || band === 'high' || storedNumber(crossoverLow) >= SUB_RANGE_TOP_HZ

/** The cabinet being designed as an element of a flown array, or null while no simulation tells its level. */
export function quorselModel(design: CabinetDesign): LoudspeakerModel | null {
  const groups = design.mwEnabled ? (design.driverGroups ?? []) : []
  const isMultiway = groups.length > 0
  const multiway = isMultiway ? design.multiwayData?.metrics : null
  const maxSPL = multiway ? multiway.combinedMaxSPL_dB : design.simData?.metrics?.maxSPL
  if (maxSPL == null) return null
  const spl = multiway?.balancedMaxSPL_dB ?? maxSPL

  const f3 = (isMultiway ? multiway : design.simData?.metrics)?.f3 ?? 0
  const isSub = f3 > 0 && f3 < 100 && !groups.some(isAboveSubs)
  const [W, H, D] = [Number(design.boxW) || 400, Number(design.boxH) || 600, Number(design.boxD) || 500]
  const splCurve = curveOf(multiway?.balancedMaxSPL_curve)
  const hornDirectivity = hornOf(groups, design)
  return {
    name: `Quorsel (project aktif, ${spl.toFixed(0)}dB)`,
    kind: 'array',
    spl,
    bwH: 90,
    fcH: 1000,
    bwV: 60,
    fcV: 1000,
    low: f3 > 0 ? f3 : 40,
    high: isSub ? SUB_RANGE_TOP_HZ : 18000,
    splCurve,
    hornDirectivity,
    rearLeak: { at100Hz: 0 },
    elH: H / 1000,
    w: W / 1000,
    d: D / 1000,
    kg: design.weight ?? 30,
    color: '#ffab40',
    sourceSig:
      [maxSPL.toFixed(1), W, H, D].join('|') + curveSignature(splCurve) + hornSignature(hornDirectivity),
    ...directivityNote(hornDirectivity),
  }
}

/** What a model of this kind says about its directivity, in the present language. */
export const directivityNote = (horn: HornDirectivity | null | undefined) => ({
  directivityStatus: tr(directivityKey(horn)),
  directivityUnverified: !horn,
})

function curveOf(curve: readonly { freq: number; spl: number }[] | null | undefined) {
  if (!Array.isArray(curve) || curve.length < 2) return null
  return curve.map(({ freq, spl }): [number, number] => [freq, spl]).sort(([a], [b]) => a - b)
}

/** The horn of the first group that has one. */
function hornOf(groups: readonly Partial<DriverGroup>[], design: CabinetDesign): HornDirectivity | null {
  const index = groups.findIndex(({ horn }) => (horn?.mouthWidth ?? 0) > 0 && (horn?.mouthHeight ?? 0) > 0)
  if (index < 0) return null
  const { horn, crossoverLow } = groups[index]
  const isCurrent = design.mwResultStatus === 'current'
  const simulated = isCurrent ? design.multiwayData?.bands?.[index]?.directivity?.curve : null
  const coverageCurve = (simulated ?? [])
    .map(({ freq, coverageH, coverageV }) => ({
      freq: Number(freq),
      coverageH: Number(coverageH),
      coverageV: Number(coverageV),
    }))
    .filter(({ freq, coverageH, coverageV }) => freq > 0 && coverageH > 0 && coverageV > 0)
    .sort((a, b) => a.freq - b.freq)
  const mouthFrequency = (mm = 0) => C / Math.max(SMALLEST_MOUTH, mm / 1000)
  return {
    crossoverLow: crossoverLow || 0,
    coverageH: horn?.coverageH || 90,
    coverageV: horn?.coverageV || 60,
    fcH_mouth: mouthFrequency(horn?.mouthWidth),
    fcV_mouth: mouthFrequency(horn?.mouthHeight),
    coverageCurve,
    source: coverageCurve.length ? 'multiway-simulated-horn-geometry' : 'horn-geometry-estimate',
  }
}

// Stored polar tables apply only while the signature is the same, so its text must not change.

const curveSignature = (curve: readonly unknown[] | null) => (curve ? `|curve${curve.length}` : '')

function hornSignature(horn: HornDirectivity | null): string {
  if (!horn) return ''
  const points = horn.coverageCurve.map(point => `${point.freq}:${point.coverageH}:${point.coverageV}`)
  const mouth = `${horn.fcH_mouth.toFixed(2)}x${horn.fcV_mouth.toFixed(2)}`
  return `|horn${horn.coverageH}x${horn.coverageV}|${mouth}|${points.join(';')}`
}

function directivityKey(horn: HornDirectivity | null | undefined): string {
  if (!horn) return 'dir_status_generic'
  return horn.coverageCurve.length ? 'dir_status_horn_curve' : 'dir_status_horn_geom'
}

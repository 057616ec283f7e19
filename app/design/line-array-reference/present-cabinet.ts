import type { SimMetrics } from '../../../contract/simulation'
import { page } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { isTicked, numberIn } from '../form-values'

/** What the calculator reads of the results. Nobody may be there, and no figure is certain. */
interface Results {
  simData: { metrics?: Partial<SimMetrics> } | null
  driverGroups: { mute?: boolean; quantity?: number; driver?: { Pe?: number } | null }[]
  multiwayData: { metrics?: { combinedMaxSPL_dB?: number; combinedPeakSPL_1W?: number } } | null
}
const results = page as unknown as Partial<Results>

/** Outer height of the simulated cabinet, m. */
export function getArrayAperture(): number {
  const height = results.simData?.metrics?.boxDims?.Hout ?? 0
  return height > 0.05 ? height : 0.35
}

/** Its outer width, m. */
export function getArrayApertureH(): number {
  const width = results.simData?.metrics?.boxDims?.Wout ?? 0
  if (width > 0.05) return width
  const boxW = Number(g('boxW'))
  return boxW > 50 ? boxW / 1000 : 0.3
}

/** One cabinet's level at full power and at 1 W, dB SPL at 1 m, and its power in W. */
export function getArrayReferenceSpec() {
  const formPe = numberIn(g, 'Pe', 300)
  const metrics = results.multiwayData?.metrics
  const groups = results.driverGroups
  if (isTicked('mwEnabled') && Array.isArray(groups) && groups.length > 0 && metrics) {
    const power = groups
      .filter(group => !group.mute)
      .reduce((sum, { driver, quantity }) => sum + (driver?.Pe || 0) * (quantity || 1), 0)
    const SPL1W = metrics.combinedPeakSPL_1W ?? Number.NaN
    const SPLfull = metrics.combinedMaxSPL_dB ?? SPL1W + 10 * Math.log10(power || 1)
    return { SPLfull, SPL1W, Pe: power || formPe, source: 'multiway' as const }
  }
  const SPL1W = numberIn(g, 'SPL1W', 97.5)
  const SPLfull = results.simData?.metrics?.maxSPL ?? SPL1W + 10 * Math.log10(formPe)
  return { SPLfull, SPL1W, Pe: formPe, source: 'single' as const }
}

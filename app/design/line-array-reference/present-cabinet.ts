import { page } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { isMultiWayActive, numberIn } from '../form-values'
import { ratedPower } from '../results/driver-totals'

/** Outer height of the simulated cabinet, m. */
export function getArrayAperture(): number {
  const height = page.simData?.metrics?.boxDims?.Hout ?? 0
  return height > 0.05 ? height : 0.35
}

/** Its outer width, m. */
export function getArrayApertureH(): number {
  const width = page.simData?.metrics?.boxDims?.Wout ?? 0
  if (width > 0.05) return width
  const boxW = Number(g('boxW'))
  return boxW > 50 ? boxW / 1000 : 0.3
}

/** One cabinet's level at full power and at 1 W, dB SPL at 1 m, and its power in W. */
export function getArrayReferenceSpec() {
  const formPe = numberIn(g, 'Pe', 300)
  const metrics = page.multiwayData?.metrics
  const groups = page.driverGroups
  if (isMultiWayActive() && groups?.length && metrics) {
    const power = ratedPower(groups)
    const SPL1W = metrics.combinedPeakSPL_1W
    const SPLfull = metrics.combinedMaxSPL_dB ?? SPL1W + 10 * Math.log10(power || 1)
    return { SPLfull, SPL1W, Pe: power || formPe, source: 'multiway' as const }
  }
  const SPL1W = numberIn(g, 'SPL1W', 97.5)
  const SPLfull = page.simData?.metrics?.maxSPL ?? SPL1W + 10 * Math.log10(formPe)
  return { SPLfull, SPL1W, Pe: formPe, source: 'single' as const }
}

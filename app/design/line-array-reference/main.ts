import type { SimMetrics } from '../../../contract/simulation'
import { page, publish } from '../../shell/page'
import { g, t } from '../../shell/page-helpers'
import { isTicked, numberIn } from '../form-values'
import { spectrumColor } from './heat-colour'
import * as lineArray from './line-array'
import * as plots from './plots'
import { type ArrayState, pointInPolygon, venueSPLAtPixel } from './venue-level'
import * as venueMap from './venue-map'

/** What the calculator reads of the results. Nobody may be there, and no figure is certain. */
interface Results {
  simData: { metrics?: Partial<SimMetrics> } | null
  driverGroups: { mute?: boolean; quantity?: number; driver?: { Pe?: number } | null }[]
  multiwayData: { metrics?: { combinedMaxSPL_dB?: number; combinedPeakSPL_1W?: number } } | null
  update3D(): void
}
const results = page as unknown as Partial<Results>

const decibels = (ratio: number) => 20 * Math.log10(ratio)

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

/**
 * Computes the line from the present cabinet. The simulations and the view switch call this on their way to other
 * work, so it never throws: what is missing takes its default.
 */
export function updateArray(): void {
  const [n, spacing, throwD] = [
    numberIn(g, 'arrN', 4),
    numberIn(g, 'spacing', 60),
    numberIn(g, 'throwDist', 20),
  ]
  const mountH = numberIn(g, 'mountHeight', 4)
  const progressive = isTicked('arrAutoSplay') && n >= 2
  const joints = progressive
    ? lineArray.computeAutoSplay(n, mountH, Math.max(1, 0.3 * throwD), throwD)
    : numberIn(g, 'splay', 0)
  const note = Array.isArray(joints) ? joints.map(joint => joint.toFixed(1)).join('° / ') : ''
  t('arrAutoSplayNote', note && `Splay per-gap: ${note}°`)

  const { SPLfull, SPL1W, Pe, source } = getArrayReferenceSpec()
  const cabinet = `(1 kabinet @ full power: ${SPLfull.toFixed(1)}dB, ${Pe}W)`
  t(
    'arrSrcLabel',
    source === 'multiway'
      ? `Multi-Way ${cabinet} — window.multiwayData`
      : `Single-driver ${cabinet} — simData`,
  )

  const [aperture, apertureH] = [getArrayAperture(), getArrayApertureH()]
  const elements = lineArray.computeArrayGeometry(n, spacing, joints)
  const beam = Math.round(
    lineArray.beamWidthFromSeries(lineArray.computePolarSeries(elements, 1000, aperture)),
  )
  const cover = throwD * 2 * Math.tan((beam / 2) * (Math.PI / 180))
  const gain = decibels(Math.max(lineArray.arrayFactorRaw(elements, 0, 1000, aperture), 1e-3))
  t('arrBeam', `${beam}°`)
  t('arrCover', `${Math.round(cover * 10) / 10} m`)
  t('arrSPLthrow', `${(SPL1W + gain - decibels(Math.max(throwD, 1))).toFixed(1)} dBSPL`)
  t('arrMaxSPL', `${(SPLfull + gain).toFixed(1)} dBSPL`)
  t('arrPower', `${Math.round(n * Pe)} W total`)
  t('arrGain1k', `${gain >= 0 ? '+' : ''}${gain.toFixed(1)} dB @1kHz`)

  plots.drawArrayPolar(elements, aperture)
  plots.drawArraySide(n, spacing, joints)
  plots.drawCoverageMap(elements, aperture, SPLfull, throwD)
  plots.drawArrayPolarHorizontal(apertureH)
  plots.drawCoverageMapHorizontal(apertureH, SPLfull, throwD)
  lastState = { elements, aperture, apertureH, SPLfull, mountH, n }
  venueMap.renderVenueMap()
}

export function updateMounting(): void {
  const [tilt, rotation] = [numberIn(g, 'mountTilt', 0), numberIn(g, 'mountRot', 0)]
  results.update3D?.()
  t('mountTiltLabel', `${tilt}°`)
  t('mountRotLabel', `${rotation}°`)
  const slope = Math.sin((Math.abs(tilt) + 10) * (Math.PI / 180))
  t('mountThrowCalc', `${(numberIn(g, 'mountHeight', 4) / Math.max(0.01, slope)).toFixed(1)} m`)
  updateArray()
  plots.drawMountingSide()
}

/** The venue map draws the last computation instead of repeating it. */
let lastState: ArrayState | undefined

const operations = {
  ...lineArray,
  ...plots,
  ...venueMap,
  pointInPolygon,
  venueSPLAtPixel,
  spectrumColor,
  getArrayAperture,
  getArrayApertureH,
  getArrayReferenceSpec,
  updateArray,
  updateMounting,
}
type Operations = typeof operations

declare module '../../shell/page' {
  interface Page extends Operations {
    __arrLastState: ArrayState | undefined
  }
}
publish(operations)
publish({
  get __arrLastState() {
    return lastState
  },
})

// A quick reference for a line of cabinets. The window shows nothing of it: callers on the page ask for its figures, and
// it draws on canvases that a host may bring.

import { D2R } from '../../../core/geometry/angles'
import { toTenth } from '../../../core/numbers'
import { page, publish } from '../../shell/page'
import { g, t } from '../../shell/page-helpers'
import { isTicked, numberIn } from '../form-values'
import { spectrumColor } from './heat-colour'
import * as lineArray from './line-array'
import * as plots from './plots'
import { getArrayAperture, getArrayApertureH, getArrayReferenceSpec } from './present-cabinet'
import { type ArrayState, pointInPolygon, venueSPLAtPixel } from './venue-level'
import * as venueMap from './venue-map'

const decibels = (ratio: number) => 20 * Math.log10(ratio)

/**
 * Computes the line from the present cabinet. The simulations and the view switch call this on their way to other
 * work, so it never throws: what is missing takes its default.
 */
export function updateArray(): void {
  const [n, spacing] = [numberIn(g, 'arrN', 4), numberIn(g, 'spacing', 60)]
  const [throwD, mountH] = [numberIn(g, 'throwDist', 20), numberIn(g, 'mountHeight', 4)]
  const joints = jointAngles(n, mountH, throwD)
  const elements = lineArray.computeArrayGeometry(n, spacing, joints)
  const [aperture, apertureH] = [getArrayAperture(), getArrayApertureH()]
  const cabinet = getArrayReferenceSpec()
  const { SPLfull } = cabinet
  showCabinets(n, cabinet)
  showFigures(elements, aperture, throwD, cabinet)

  plots.drawArrayPolar(elements, aperture)
  plots.drawArraySide(n, spacing, joints)
  plots.drawCoverageMap(elements, aperture, SPLfull, throwD)
  plots.drawArrayPolarHorizontal(apertureH)
  plots.drawCoverageMapHorizontal(apertureH, SPLfull, throwD)
  lastState = { elements, aperture, apertureH, SPLfull, mountH, n }
  venueMap.renderVenueMap()
}

/** Degrees: one angle for every joint, or a progressive splay that lists each. */
function jointAngles(n: number, mountH: number, throwD: number): number | number[] {
  const isProgressive = isTicked('arrAutoSplay') && n >= 2
  if (!isProgressive) {
    t('arrAutoSplayNote', '')
    return numberIn(g, 'splay', 0)
  }
  const joints = lineArray.computeAutoSplay(n, mountH, Math.max(1, 0.3 * throwD), throwD)
  t('arrAutoSplayNote', `Splay per-gap: ${joints.map(joint => joint.toFixed(1)).join('° / ')}°`)
  return joints
}

type Cabinet = ReturnType<typeof getArrayReferenceSpec>

function showCabinets(n: number, { SPLfull, Pe, source }: Cabinet): void {
  const cabinet = `(1 kabinet @ full power: ${SPLfull.toFixed(1)}dB, ${Pe}W)`
  t(
    'arrSrcLabel',
    source === 'multiway'
      ? `Multi-Way ${cabinet} — window.multiwayData`
      : `Single-driver ${cabinet} — simData`,
  )
  t('arrPower', `${Math.round(n * Pe)} W total`)
}

/** What the line does at 1 kHz, on its axis and at the end of the throw. */
function showFigures(
  elements: lineArray.LineElement[],
  aperture: number,
  throwD: number,
  { SPLfull, SPL1W }: Cabinet,
): void {
  const beam = Math.round(
    lineArray.beamWidthFromSeries(lineArray.computePolarSeries(elements, 1000, aperture)),
  )
  const cover = throwD * 2 * Math.tan((beam / 2) * D2R)
  const gain = decibels(Math.max(lineArray.arrayFactorRaw(elements, 0, 1000, aperture), 1e-3))
  t('arrBeam', `${beam}°`)
  t('arrCover', `${toTenth(cover)} m`)
  t('arrSPLthrow', `${(SPL1W + gain - decibels(Math.max(throwD, 1))).toFixed(1)} dBSPL`)
  t('arrMaxSPL', `${(SPLfull + gain).toFixed(1)} dBSPL`)
  t('arrGain1k', `${gain >= 0 ? '+' : ''}${gain.toFixed(1)} dB @1kHz`)
}

function updateMounting(): void {
  const [tilt, rotation] = [numberIn(g, 'mountTilt', 0), numberIn(g, 'mountRot', 0)]
  page.update3D?.()
  t('mountTiltLabel', `${tilt}°`)
  t('mountRotLabel', `${rotation}°`)
  const slope = Math.sin((Math.abs(tilt) + 10) * D2R)
  t('mountThrowCalc', `${(numberIn(g, 'mountHeight', 4) / Math.max(0.01, slope)).toFixed(1)} m`)
  updateArray()
  plots.drawMountingSide()
}

/** The venue map draws the last computation instead of repeating it. */
let lastState: ArrayState | undefined

const published = publish({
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
  get __arrLastState() {
    return lastState
  },
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

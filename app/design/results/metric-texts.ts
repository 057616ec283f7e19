import { sheetPrice } from '../../../contract/shell-materials'
import type { BoxType, PortRecommendation, SimMetrics, SimResult } from '../../../contract/simulation'
import { isEnglish, tr } from '../../shell/i18n/tr'
import { type Form, numberIn } from '../form-values'
import { materialOf } from '../materials'
import { findResonancePeakZ } from './impedance-peak'

/** Texts by the id of the element that shows them. */
export type Texts = Record<string, string>

export function portRecLabel(port?: PortRecommendation): string {
  if (!port) return ''
  return port.shape === 'slot' ? `${port.widthMm}×${port.heightMm}mm` : `⌀${port.diameter}cm`
}

/** Whether a port's length is one that will be built or only the recommended one. */
export const portLengthStatus = (form: Form): string =>
  tr(numberIn(form, 'portLengthMm') > 0 ? 'port_length_actual' : 'port_length_recommendation')

/** Resonance of a closed box: Fs·√(Vas/V + 1), Hz */
const closedBoxResonance = (form: Form, litres: number): number =>
  numberIn(form, 'Fs') * Math.sqrt(numberIn(form, 'Vas') / litres + 1)

/** What the port chip says of boxes that are not closed for having no port. */
const PORTLESS: Partial<Record<BoxType, string>> = {
  transmission: 'Transmission line',
  network: 'Duct network',
}

export function chipTexts({ metrics }: SimResult, form: Form): Texts {
  const port = metrics.portRecommendation
  return {
    mF3: `F3: ${metrics.f3} Hz`,
    mFb:
      metrics.boxType === 'sealed'
        ? `Fc: ${closedBoxResonance(form, metrics.boxVolume).toFixed(0)} Hz`
        : `Fb: ${metrics.tuningFreq} Hz`,
    mMaxSPL: `Max: ${metrics.maxSPL.toFixed(1)} dB`,
    mQtc: metrics.qtc ? `Qtc: ${metrics.qtc}` : 'Ql: 7',
    mPort: port
      ? `${portRecLabel(port)} × ${port.length}cm${portLengthStatus(form)}`
      : (PORTLESS[metrics.boxType] ?? 'Sealed'),
  }
}

export function metricTexts(result: SimResult, form: Form): Texts {
  const { metrics, panelResonances, material } = result
  const port = metrics.portRecommendation
  const vented = metrics.boxType === 'ported'
  const front = panelResonances?.[0]?.freq
  return {
    mlType: metrics.boxType.charAt(0).toUpperCase() + metrics.boxType.slice(1),
    mlVol: `${metrics.boxVolume.toFixed(1)} L net`,
    mlF3: `${metrics.f3} Hz`,
    mlF10: `${metrics.f10} Hz`,
    mlQtc: metrics.qtc ? `${metrics.qtc}` : vented ? 'Ported/Ql=7+' : '—',
    mlFb: vented || metrics.boxType === 'bandpass' ? `${metrics.tuningFreq} Hz` : '—',
    mlMaxSPL: `${metrics.maxSPL.toFixed(1)} dBSPL`,
    mlPort: port ? `${portRecLabel(port)} × ${port.length}cm ×${port.count}${portLengthStatus(form)}` : '—',
    mlPV: port ? `${port.velocity} m/s` : '—',
    mlZpk: `${findResonancePeakZ(result.frequencies, result.impedance)} Ω`,
    mlMat: material?.name || '—',
    mlBrace: metrics.bracing || '—',
    mlPanelF: front ? `${front} Hz` : '—',
  }
}

/** The rows among them that follow from the form alone. */
export const formTexts = (form: Form): Texts => ({
  mlSens: `${numberIn(form, 'SPL1W')} dB 1W/1m`,
  mlWeight: weightText(cabinetWeight(form)),
})

/** What the result says about single fields of the form, shown below them; empty where there is nothing to say. */
export const remarks = (
  { metrics, volumeWarning, driverWarning }: SimResult,
  chamberProviso: string,
): Texts => ({
  driverWarning: driverWarning ?? '',
  boxNote: interiorNote(metrics),
  alignmentNote: metrics.alignment?.note ?? '',
  f3Note: metrics.f3Note ?? '',
  volumeNote: volumeWarning ?? '',
  tuningNote: metrics.fbPortLengthOverride?.note ?? '',
  portNote: `${chamberProviso} ${metrics.portRecommendation?.note ?? ''}`.trim(),
})

/** What has to be built inside the box and can't be read off the form. */
function interiorNote({ chambers, line, tuningFreq }: SimMetrics): string {
  if (chambers) {
    const { rear, front } = chambers
    return isEnglish()
      ? `${rear} L closed behind the driver, ${front} L vented in front of it.`
      : `${rear} L tertutup di belakang driver, ${front} L berport di depannya.`
  }
  if (!line) return ''
  const [length, area] = [`${line.length} cm`, `${line.area} cm²`]
  return isEnglish()
    ? `A line ${length} long, ${area} in cross-section throughout, tuned to ${tuningFreq} Hz.`
    : `Line sepanjang ${length}, penampang ${area} di seluruh panjangnya, tuning ${tuningFreq} Hz.`
}

/** Outer surface of the cabinet, m² */
function surface(form: Form): number {
  const [W, H, D] = ['boxW', 'boxH', 'boxD'].map(id => numberIn(form, id) / 1000)
  return 2 * (W * H + W * D + H * D)
}

/** kg: the panels, and drivers taken as 50 times their moving mass in g. */
export function cabinetWeight(form: Form, movingMass = numberIn(form, 'Mms')): number {
  const panels = (surface(form) * numberIn(form, 'wallThick') * materialOf(form('material')).density) / 1000
  return panels + (50 * movingMass) / 1000
}

export const weightText = (kg: number) => `${kg.toFixed(1)} kg`

/** m² of a sheet of 2440 × 1220 mm that offcuts leave. */
const USABLE_SHEET = 2.88
/** Damping 90,000 and hardware 75,000 rupiah: the two fixed rows of the list. */
const FIXED_COST = 165_000

export function costTexts(form: Form): Texts {
  // A surface of exactly one sheet comes out a hair above it in floating point.
  const sheets = Math.ceil(surface(form) / USABLE_SHEET - 1e-9)
  const price = sheetPrice(form('material'))
  const thousands = (rupiah: number) => `${(rupiah / 1000).toFixed(0)}K`
  return {
    clSheets: `${sheets} lbr × Rp${thousands(price)}`,
    clWood: `Rp ${thousands(sheets * price)}`,
    clTotal: `Rp ${thousands(sheets * price + FIXED_COST)}`,
  }
}

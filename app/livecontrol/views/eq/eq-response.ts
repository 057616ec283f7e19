import { biquadResponseAt, rbjBiquad } from '../../../../core/signal/filter-response'
import { frequenciesAlong } from '../../../display/frequency-axis'
import { curvePoints, type Plot, SIM_SAMPLE_RATE_HZ, yOfLevel } from '../../components/plot'
import type { EqBandValue } from '../../transport/transport'

export const GRAPH_W = 900
export const GRAPH_H = 320
const CURVE_SAMPLE_COUNT = 240
const SMALLEST_Q = 0.05

/** Any other type is a peak here, where the cookbook's sections would make it a low-pass. */
const SECTION_OF_TYPE: Record<string, string> = {
  'Low Shelf': 'lowshelf',
  'High Shelf': 'highshelf',
  HPF: 'highpass',
  LPF: 'lowpass',
}

export const eqPlot = (width: number): Plot => ({
  fromHz: 20,
  toHz: 20_000,
  left: 40,
  right: width - 20,
  top: 20,
  bottom: 290,
  topDb: 24,
  bottomDb: -24,
})

/** The level of all enabled bands together, in dB, as a function of the frequency. */
export function compositeResponseDb(bands: readonly (EqBandValue | undefined)[]): (hertz: number) => number {
  const sections = bands.flatMap(band => {
    if (!band || band.enabled === false) return []
    const type = SECTION_OF_TYPE[band.type] ?? 'peaking'
    return rbjBiquad(type, band.freq_hz, band.gain_db, Math.max(band.q, SMALLEST_Q), SIM_SAMPLE_RATE_HZ)
  })
  return hertz =>
    sections.reduce((db, section) => db + biquadResponseAt(section, hertz, SIM_SAMPLE_RATE_HZ).db, 0)
}

export function eqCurvePoints(plot: Plot, bands: readonly (EqBandValue | undefined)[]): string {
  const levelAt = compositeResponseDb(bands)
  return curvePoints(plot, frequenciesAlong(plot, CURVE_SAMPLE_COUNT), hertz =>
    yOfLevel(plot, levelAt(hertz)),
  )
}

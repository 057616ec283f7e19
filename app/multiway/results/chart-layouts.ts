/*
 * Turns a multiway result into configurations for three line charts: the combined response with
 * its bands, the response in four directions, and the coverage and DI of the horns. Both level
 * charts take their dB scale from combinedSPL, so the same result is read against the same axis in
 * each. The horn chart works on the output of hornBands, which has already dropped the bands
 * without directivity. Nothing is drawn here; the caller hands the configuration to a chart.
 */
import type { HornDirectivity, MultiwayResult } from '../../../contract/multiway-result'
import { curve } from '../../design/results/response-series'
import { configuration, type Series } from '../../display/frequency-chart'

const BAND_COLORS = ['#ff9f43', '#a55eea', '#26de81', '#fd79a8']
/**
 * The colours repeat, so index 4 has that of index 0 again.
 */
const bandColor = (index: number) => BAND_COLORS[index % BAND_COLORS.length]
const DASHED = [4, 3]

const line = (
  label: string,
  data: Series['data'],
  borderColor: string,
  borderWidth: number,
  dash?: number[],
) => ({ label, data, borderColor, borderWidth, borderDash: dash ?? [] }) satisfies Series

/** 70 dB below the next line of 5 dB above the peak. A band's skirts fall far lower, and are cut off. */
function levelWindow(levels: number[]): { min?: number; max?: number } {
  // Gaps must go first, as one NaN would make the whole maximum NaN. With no level left the
  // maximum is -Infinity, and the scale is given no limits.
  const peak = Math.max(...levels.filter(Number.isFinite))
  if (!Number.isFinite(peak)) return {}
  // A peak of 97.2 gives 5 × ceil(20.44) = 105 and so a window from 35 to 105; a peak of exactly
  // 95 gives 100.
  const max = 5 * Math.ceil((peak + 5) / 5)
  return { min: max - 70, max }
}

const levelChart = (result: MultiwayResult, series: Series[]) =>
  configuration({
    ...levelWindow(result.combinedSPL),
    series,
    title: 'dB SPL',
    legend: { box: 12, text: 10 },
    isStill: true,
    tooltip: item => `${item.dataset.label}: ${item.parsed.y?.toFixed(1)} dB`,
  })

export function combinedLayout(result: MultiwayResult) {
  const { frequencies, combinedSPL, bands } = result
  return levelChart(result, [
    line('Combined', curve(frequencies, combinedSPL), '#00d4ff', 2.5),
    ...bands.map(({ label, spl }, i) => line(label, curve(frequencies, spl), bandColor(i), 1.2, DASHED)),
  ])
}

export function directionalLayout(result: MultiwayResult) {
  const over = (levels: number[]) => curve(result.frequencies, levels)
  return levelChart(result, [
    line('Front (0°)', over(result.combinedSPL), '#00d4ff', 2.5),
    line('Rear (180°)', over(result.combinedSPL_rear), '#ff5252', 2),
    line('Right (90°)', over(result.combinedSPL_right), '#ffab40', 1.2, DASHED),
    line('Left (270°)', over(result.combinedSPL_left), '#26de81', 1.2, DASHED),
  ])
}

/** Groups may share a label, so a horn goes by its group's place. */
export type HornBand = HornDirectivity & { label: string; group: number }

/**
 * The index is taken before bands are dropped: with horns in bands 0 and 2 only, the groups are 0
 * and 2, not 0 and 1.
 */
export const hornBands = ({ bands }: MultiwayResult): HornBand[] =>
  bands.flatMap(({ label, directivity }, group) => (directivity ? { ...directivity, label, group } : []))

export function directivityLayout(horns: HornBand[]) {
  const series = horns.flatMap((horn, i): Series[] => {
    const over = (field: 'coverageH' | 'coverageV' | 'DI') =>
      horn.curve.map(point => ({ x: point.freq, y: point[field] }))
    return [
      line(`${horn.label} Coverage H (°)`, over('coverageH'), bandColor(i), 1.6),
      line(`${horn.label} Coverage V (°)`, over('coverageV'), bandColor(i), 1.2, [5, 3]),
      { ...line(`${horn.label} DI (dB)`, over('DI'), bandColor(i), 1, [1, 2]), yAxisID: 'y1' },
    ]
  })
  return configuration({
    min: 0,
    max: 180,
    series,
    title: 'Coverage (°)',
    rightTitle: 'DI (dB)',
    legend: { box: 10, text: 9 },
    isStill: true,
    tooltip: item => `${item.dataset.label}: ${item.parsed.y?.toFixed(1)}`,
  })
}

/*
 * Builds the text in which the model reads a hypothetical variant against the live design, without
 * applying anything. Each figure goes through one formatter that puts live value, variant value
 * and difference on a line, and the variant's curve alone is searched for notches. The live result
 * may be null: its figures then become dashes and the differences disappear, while the variant's
 * figures are still told.
 */
import type { MultiwayResult } from '../../../contract/multiway-result'
import type { SimResult } from '../../../contract/simulation'
import { signed } from '../../../core/numbers'
import { detectSplAnomalies } from '../../chambers/notches'
import { WHOLE_BAND } from './levels'

const heading = (mode: string) => `What-if (${mode}) — TIDAK diterapkan ke desain live, ini pratinjau saja:`

function line(
  label: string,
  live: number | undefined,
  variant: number,
  unit: string,
  decimals: number,
): string {
  const shown = (value?: number) => (value?.toFixed(decimals) ?? '—') + unit
  // Takes the difference of the unrounded values, so it may not match the two shown: at 0 decimals
  // 40.4 and 41.6 read as 40 and 42, but the difference passed on is 1.2.
  const difference = live == null ? '' : ` (${signed(variant - live, decimals)}${unit})`
  return `- ${label}: ${shown(live)} → ${shown(variant)}${difference}`
}

function notchNote(frequencies: number[], spl: number[]): string {
  const notches = detectSplAnomalies(frequencies, spl).map(
    ({ freqHz, depthDb }) => `${freqHz}Hz (-${depthDb}dB)`,
  )
  // The 5 dB in this text is only wording; the limit itself is applied inside detectSplAnomalies,
  // so the two have to agree.
  return notches.length
    ? `⚠ Kurva HIPOTETIS punya ${notches.length} notch (dip 5dB+): ${notches.join(', ')} — cek apakah ini lebih baik/buruk dari kondisi live sebelum menerapkan.`
    : 'Tidak ada notch tajam terdeteksi di kurva HIPOTETIS.'
}

export function singleDriverComparison(live: SimResult | null, variant: SimResult): string {
  const [before, after] = [live?.metrics, variant.metrics]
  return [
    heading('single-driver'),
    line('F3', before?.f3, after.f3, ' Hz', 0),
    line('F10', before?.f10, after.f10, ' Hz', 0),
    line('Max SPL (rated power)', before?.maxSPL, after.maxSPL, ' dB', 1),
    line('Sensitivity (1W/1m)', before?.sensitivity, after.sensitivity, ' dB', 1),
    line('Qtc', before?.qtc, after.qtc, '', 3),
    line('Box volume', before?.boxVolume, after.boxVolume, ' L', 1),
    '',
    notchNote(variant.frequencies, variant.spl),
  ].join('\n')
}

export function multiWayComparison(live: MultiwayResult | null, variant: MultiwayResult): string {
  const [before, after] = [live?.metrics, variant.metrics]
  // By label: a variant may add, remove or reorder groups.
  const bands = variant.bands.map(band => {
    // A band new in the variant finds no namesake and shows a dash for live. If labels repeat, the
    // first live band is taken.
    const namesake = live?.bands.find(({ label }) => label === band.label)
    return line(band.label, namesake?.highestSafeSPL, band.highestSafeSPL, ' dB', 1)
  })
  return [
    heading('Multi-Way'),
    line('F3', before?.f3, after.f3, ' Hz', 0),
    line('F10', before?.f10, after.f10, ' Hz', 0),
    line('Combined Peak SPL (1W)', before?.combinedPeakSPL_1W, after.combinedPeakSPL_1W, ' dB', 1),
    line('Bands', before?.groupCount, after.groupCount, '', 0),
    '',
    'Per-grup Max SPL (excursion-limited, rated power — ini yang relevan untuk pertanyaan "berapa SPL maksimum dicapai", BUKAN Combined Peak SPL @1W di atas):',
    ...bands,
    WHOLE_BAND,
    '',
    notchNote(variant.frequencies, variant.combinedSPL),
    ...(live
      ? []
      : ['(Belum ada hasil Multi-Way live untuk dibandingkan — ini angka hipotetis apa adanya.)']),
  ].join('\n')
}

// A picture of the split, not a model of the device's own filters.
import type { MultiwayResult } from '../../../../contract/multiway-result'
import { magnitudeOfDb } from '../../../../core/signal/decibels'
import { biquadResponseAt, rbjBiquad } from '../../../../core/signal/filter-response'
import { frequenciesAlong } from '../../../display/frequency-axis'
import { curvePoints, type Plot, SIM_SAMPLE_RATE_HZ, yWithin } from '../../components/plot'
import type { WireCrossover } from '../../viz/value-layouts'

export const CROSSOVER_PLOT: Plot = {
  fromHz: 20,
  toHz: 20_000,
  left: 40,
  right: 880,
  top: 16,
  bottom: 194,
  topDb: 0,
  bottomDb: -48,
}
const FREQUENCIES = frequenciesAlong(CROSSOVER_PLOT, 160)
const BUTTERWORTH_Q = Number(Math.SQRT1_2.toFixed(4))

/** dB at each frequency. Every two orders are one Butterworth stage, so "LR2" is 3 dB down at its corner. */
export function groupLevelsDb(
  crossover: WireCrossover,
  frequencies: readonly number[] = FREQUENCIES,
): number[] {
  const stages = Math.max(1, Math.round(crossover.crossoverOrder / 2))
  const side = (type: string, corner: number) =>
    corner > 0 ? [rbjBiquad(type, corner, 0, BUTTERWORTH_Q, SIM_SAMPLE_RATE_HZ)] : []
  const sides = [...side('highpass', crossover.crossoverLow), ...side('lowpass', crossover.crossoverHigh)]
  return frequencies.map(hertz =>
    sides.reduce((db, stage) => db + stages * biquadResponseAt(stage, hertz, SIM_SAMPLE_RATE_HZ).db, 0),
  )
}

/** The groups' magnitudes added in phase: no delay, no polarity. */
export const idealSumDb = (groups: readonly number[][]) =>
  groups[0].map((_, i) => 20 * Math.log10(groups.reduce((sum, levels) => sum + magnitudeOfDb(levels[i]), 0)))

export const levelPoints = (levels: readonly number[], frequencies: readonly number[] = FREQUENCIES) =>
  curvePoints(CROSSOVER_PLOT, frequencies, (_, i) => yWithin(CROSSOVER_PLOT, levels[i]))

/** The simulated sum of the whole design with its peak at 0 dB; undefined without a usable one. */
export function actualSumPoints(result?: Partial<MultiwayResult> | null): string | undefined {
  const { frequencies, combinedSPL } = result ?? {}
  if (!Array.isArray(frequencies) || !Array.isArray(combinedSPL)) return undefined
  const peak = Math.max(...combinedSPL.filter(Number.isFinite))
  if (frequencies.length !== combinedSPL.length || !Number.isFinite(peak)) return undefined
  // The simulation begins an octave below the plot.
  const isShown = (_: number, i: number) =>
    frequencies[i] >= CROSSOVER_PLOT.fromHz && frequencies[i] <= CROSSOVER_PLOT.toHz
  const levels = combinedSPL.map(db => (Number.isFinite(db) ? db - peak : CROSSOVER_PLOT.bottomDb))
  return levelPoints(levels.filter(isShown), frequencies.filter(isShown))
}

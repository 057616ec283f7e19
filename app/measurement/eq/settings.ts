// What the EQ tab keeps for each trace beside its filters, and the ways to write a filter's width.
import type { EqFilter } from '../../../core/signal/filter-response'
import { isAudible } from '../dsp/frequency-search'
import type { Polarity } from '../dsp/polarity'
import type { MeasTrace } from '../traces/trace'

export interface EqTraceSettings {
  /** Delay and polarity change no drawn curve, only a saved copy. */
  gainDb: number
  delayMs: number
  polarity: Polarity
  /** The whole chain counts as empty. */
  bypass: boolean
  /** Half the range of the level axes. */
  scaleDb: number
  /** Shows the trace smoothed to a third of an octave. */
  avg: boolean
  qDisplay: 'q' | 'oct'
}

export const EQ_SCALE_OPTIONS = [6, 12, 18, 24, 36, 48]

export const FILTER_TYPES: Record<EqFilter['type'], string> = {
  peaking: 'Peaking',
  lowshelf: 'Low Shelf',
  highshelf: 'High Shelf',
  lowpass: 'LPF',
  highpass: 'HPF',
}

export const newFilter = (freq = 1000, gainDb = 0): EqFilter => ({
  type: 'peaking',
  freq,
  gainDb,
  q: 1.4,
  bypass: false,
})

/**
 * The level that the graphs draw as 0 dB: that of the point at 30 % of the list, about 7 kHz. Far below the peak that
 * point is a subwoofer's noise, and the peak is 0 dB.
 */
export function baselineOf(freqs: readonly number[], magDb: readonly number[]): number {
  const point = magDb[Math.round(0.3 * magDb.length)] ?? 0
  // A file's trace may be longer than any list of arguments.
  const peak = magDb.reduce(
    (highest, db, i) => (isAudible(freqs[i]) ? Math.max(highest, db) : highest),
    Number.NEGATIVE_INFINITY,
  )
  return peak - point > 24 ? peak : point
}

/** The smallest scale that holds the trace. */
function eqAutoFitScaleDb(trace?: Pick<MeasTrace, 'freqs' | 'magDb'>): number {
  if (!trace?.freqs.length) return 18
  const baseline = baselineOf(trace.freqs, trace.magDb)
  const holds = (scaleDb: number) =>
    trace.magDb.every((db, i) => !isAudible(trace.freqs[i]) || Math.abs(db - baseline) <= scaleDb)
  return EQ_SCALE_OPTIONS.find(holds) ?? 48
}

export const firstSettings = (trace?: Pick<MeasTrace, 'freqs' | 'magDb'>): EqTraceSettings => ({
  gainDb: 0,
  delayMs: 0,
  polarity: 'normal',
  bypass: false,
  scaleDb: eqAutoFitScaleDb(trace),
  avg: false,
  qDisplay: 'q',
})

// The cookbook's bandwidth: 1/Q = 2·sinh(ln 2 / 2 · octaves).
export const octaveFromQ = (q: number) => (2 / Math.LN2) * Math.asinh(1 / (2 * Math.max(q, 1e-6)))
export const qFromOctave = (octaves: number) => 1 / (2 * Math.sinh((Math.LN2 / 2) * Math.max(octaves, 1e-6)))

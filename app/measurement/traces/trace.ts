// A trace is a frozen transfer function. These are the ways in which one comes to be.
import { phaseOfDelay } from '../../../core/signal/phase'
import type { ArrayTrace } from '../../array/model/array-project'
import type { HeardPolarity } from '../dsp/polarity'
import { metresOfDelay } from '../dsp/speed-of-sound'
import type { TfReading } from '../dsp/transfer-function'
import { binFrequencies } from '../dsp/transform'

export const AXES = ['x', 'y', 'z'] as const
export type Axis = (typeof AXES)[number]
/** Metres; null where nothing was typed. */
export type MicPosition = Record<Axis, number | null>

/** Its lists are plain arrays with one value per point: JSON would write a typed array as an object. */
export interface MeasTrace {
  /** Never given twice. The Array's predictions count theirs apart. */
  id: number
  label: string
  micLabel: string
  /** Hz, ascending. */
  freqs: number[]
  magDb: number[]
  /** As measured, so it holds the arrival delay. */
  phaseDeg: number[]
  coherence: number[]
  /** How much of that delay is known, and taken out where the phase is shown. */
  delayMs: number
  polarity: HeardPolarity
  /** No arrival was found, or none was looked for: delay, polarity and distance are those of what sounded before. */
  arrivalUnknown?: boolean | 'unsought'
  /** At the temperature of the capture. */
  distanceM: number
  hRe?: number[]
  hIm?: number[]
  /** Absent counts as true. */
  alignInclude?: boolean
  /** Absent counts as "measured". */
  kind?: 'measured' | 'predicted-imported'
  micPosM?: MicPosition | null
  /** Milliseconds since 1970. */
  savedAt?: number
}

/** Before it joins the list. An empty label is replaced there. */
export type NewTrace = Omit<MeasTrace, 'id'>

/** The colour of a place in a list, degrees. */
export const hueOfPlace = (place: number) => (place * 90) % 360

export function traceOfReading(
  reading: TfReading,
  mic: Pick<MeasTrace, 'label' | 'delayMs' | 'polarity' | 'arrivalUnknown'> & { isDelayFresh: boolean },
  { sampleRate, metresPerSecond }: { sampleRate: number; metresPerSecond: number },
): Omit<NewTrace, 'label'> {
  const points = reading.magDb.length
  const arrivalUnknown = mic.isDelayFresh ? mic.arrivalUnknown : 'unsought'
  return {
    micLabel: mic.label,
    freqs: [...binFrequencies(points, sampleRate, 2 * (points - 1))],
    magDb: [...reading.magDb],
    phaseDeg: [...reading.phaseDeg],
    coherence: [...reading.coherence],
    delayMs: mic.delayMs,
    polarity: mic.polarity,
    ...(arrivalUnknown && { arrivalUnknown }),
    distanceM: metresOfDelay(mic.delayMs, metresPerSecond),
    hRe: [...reading.hRe],
    hIm: [...reading.hIm],
    alignInclude: true,
    kind: 'measured',
    micPosM: null,
  }
}

/** Where a prediction was made. A design file may hold anything there. */
export const predictedPoint = ({ pt }: Pick<ArrayTrace, 'pt'>) =>
  Array.isArray(pt) && AXES.every((_, axis) => Number.isFinite(pt[axis])) ? pt : null

/** A prediction knows levels only. The offset with which the Array draws it is no part of it. */
export const traceOfPrediction = ({ label, micName, freqs, curve, pt }: ArrayTrace): NewTrace => ({
  label: `${label} · prediksi`,
  micLabel: micName,
  freqs: [...freqs],
  // Where nothing sounds a prediction has no level, which the trace file couldn't hold.
  magDb: freqs.map((_, i) => (Number.isFinite(curve[i]) ? curve[i] : -180)),
  phaseDeg: freqs.map(() => 0),
  coherence: freqs.map(() => 1),
  delayMs: 0,
  polarity: 'normal',
  distanceM: 0,
  kind: 'predicted-imported',
  micPosM: predictedPoint({ pt }) && { x: pt[0], y: pt[1], z: pt[2] },
})

/** Taken from a prediction, in dB SPL and without a phase, or a copy of such a trace. */
export const isPredicted = ({ kind }: Pick<MeasTrace, 'kind'>) => kind === 'predicted-imported'

/**
 * A trace's levels as they are drawn beside others. A prediction's are in dB SPL, far above any transfer function's, so
 * they are drawn relative to their median.
 */
export function drawnLevels({ kind, magDb }: Pick<MeasTrace, 'kind' | 'magDb'>): number[] {
  if (!isPredicted({ kind })) return magDb
  const sorted = [...magDb].sort((a, b) => a - b)
  const median = (sorted[(sorted.length - 1) >> 1] + sorted[sorted.length >> 1]) / 2
  return magDb.map(db => db - median)
}

/** A delay and a change of polarity that are tried on a trace. */
export interface Adjustment {
  delayMs: number
  flipped: boolean
}

/** What an adjustment adds to the phase, degrees. */
export const turnOf = ({ delayMs, flipped }: Adjustment, hertz: number) =>
  phaseOfDelay(hertz, delayMs) + (flipped ? 180 : 0)

const OPPOSITE = { normal: 'inverted', inverted: 'normal', unknown: 'unknown' } as const

/** A copy of a trace with the curves that an adjustment has given it. */
export function adjustedCopy(
  trace: MeasTrace,
  { delayMs, flipped }: Adjustment,
  changed: Pick<MeasTrace, 'label' | 'magDb' | 'phaseDeg'>,
): NewTrace {
  const { micLabel, freqs, coherence, arrivalUnknown, distanceM, hRe, hIm } = trace
  return structuredClone({
    ...changed,
    micLabel,
    freqs,
    coherence,
    delayMs: trace.delayMs + delayMs,
    polarity: flipped ? OPPOSITE[trace.polarity] : trace.polarity,
    ...(arrivalUnknown && { arrivalUnknown }),
    distanceM,
    ...(hRe && hIm && { hRe, hIm }),
    alignInclude: true,
    ...(isPredicted(trace) && { kind: trace.kind }),
  })
}

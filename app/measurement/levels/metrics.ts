// The sound levels that cards and alarm rules can show, and what a microphone remembers for them.
import { numberOr0 } from '../../../core/numbers'
import type { Weighting } from '../../../core/signal/frequency-weighting'
import type { TapSpectrum, TapWaveform } from '../audio/tap'
import {
  advanceLeq,
  FAST_SECONDS,
  type LeqSample,
  makeSplTimeWeight,
  SLOW_SECONDS,
  type SplTimeWeight,
  secondsSince,
  updateSplTimeWeight,
} from '../dsp/time-weighting'

/** `tau` is a time constant and `win` a window, both in seconds. `group` heads the rows from here on. */
type Metric = { group?: string; label: string; sub: string; unit?: 'Hz' } & (
  | { kind: 'tw' | 'lamax'; w: Weighting; tau: number }
  | { kind: 'leq'; w: Weighting; win: number }
  | { kind: 'peak' | 'rms' | 'peakhz' }
)

const timeWeighted = (w: Weighting, speed: 'Fast' | 'Slow'): Metric => ({
  label: `L${w} ${speed}`,
  sub: `Level ${w}, respons ${speed === 'Fast' ? 'cepat 125 ms' : 'lambat 1 s'}`,
  kind: 'tw',
  w,
  tau: speed === 'Fast' ? FAST_SECONDS : SLOW_SECONDS,
})

const leq = (w: Weighting, minutes: number): Metric => ({
  label: `L${w}eq ${minutes}m`,
  sub: `Rata-rata ${w}, ${minutes} menit`,
  kind: 'leq',
  w,
  win: 60 * minutes,
})

const METRICS = {
  LAfast: { group: 'LEVEL SESAAT', ...timeWeighted('A', 'Fast') },
  LAslow: timeWeighted('A', 'Slow'),
  LCfast: timeWeighted('C', 'Fast'),
  LZfast: timeWeighted('Z', 'Fast'),
  LAeq1m: { group: 'RATA-RATA (LEQ)', ...leq('A', 1) },
  LAeq5m: leq('A', 5),
  LAeq15m: leq('A', 15),
  LCeq1m: leq('C', 1),
  LCeq15m: leq('C', 15),
  LAmax: {
    group: 'PUNCAK',
    label: 'LAmax',
    sub: 'Puncak LA Fast (max-hold)',
    kind: 'lamax',
    w: 'A',
    tau: FAST_SECONDS,
  },
  Peak: { label: 'Peak', sub: 'Puncak sesaat (true peak, unweighted)', kind: 'peak' },
  RMS: { group: 'INPUT', label: 'RMS', sub: 'RMS broadband (unweighted)', kind: 'rms' },
  PeakHz: { label: 'Peak Hz', sub: 'Frekuensi dominan saat ini', kind: 'peakhz', unit: 'Hz' },
} satisfies Record<string, Metric>

export type MetricCode = keyof typeof METRICS
/** In the order of the pickers. */
export const SPL_METRICS: Record<MetricCode, Metric> = METRICS

export const isMetricCode = (code: unknown): code is MetricCode =>
  typeof code === 'string' && Object.hasOwn(SPL_METRICS, code)

type ByMetric<Value> = Partial<Record<MetricCode, Value>>

/** Shared by every card and rule that shows the same metric of the microphone. Times are on the audio clock, ms. */
interface MetricMemory {
  splTW: ByMetric<SplTimeWeight>
  splcLastTickMs: ByMetric<number> | null
  splLeqBuf: ByMetric<LeqSample[]>
  splMax: ByMetric<number>
}

/** The sidebar's meter has a memory of its own. */
interface MeterMemory {
  splFast: SplTimeWeight
  splSlow: SplTimeWeight
  splLastTickMs: number | null
  splPeakDb: number
  splLeqSamples: LeqSample[]
  /** The weighting under which those samples were taken. */
  splLeqWeighting: Weighting | null
}

export interface Calibration {
  /** Turns dBFS into dB SPL. */
  calOffsetDb: number
  calibrated: boolean
}

export interface MicLevels extends MetricMemory, MeterMemory, Calibration {
  /** Until then the tap still holds silence from before its input began, ms. */
  tapFullAtMs?: number
}

export const emptyMetrics = (): MetricMemory => ({
  splTW: {},
  splcLastTickMs: null,
  splLeqBuf: {},
  splMax: {},
})

export const emptyLevels = (): MetricMemory & MeterMemory => ({
  ...emptyMetrics(),
  splFast: makeSplTimeWeight(FAST_SECONDS),
  splSlow: makeSplTimeWeight(SLOW_SECONDS),
  splLastTickMs: null,
  splPeakDb: Number.NEGATIVE_INFINITY,
  splLeqSamples: [],
  splLeqWeighting: null,
})

export const micCalOffset = (mic: Calibration) => numberOr0(mic.calOffsetDb)

export const levelUnit = (mic?: Calibration) => (mic?.calibrated ? 'dB SPL' : 'dBFS')

/** An Leq begins once the tap is full: the levels on the way there are too low, and would stay in its mean. */
export function leqOf(
  mic: MicLevels,
  samples: LeqSample[],
  db: number,
  nowMs: number,
  windowSeconds: number,
): number {
  if ((samples.at(-1)?.t ?? 0) < (mic.tapFullAtMs ?? 0)) samples.length = 0
  return advanceLeq(samples, db, nowMs, windowSeconds)
}

/** What a microphone's tap holds in one frame. */
interface Heard {
  nowMs: number
  spectrum: TapSpectrum
  waveform: TapWaveform
}

function loudestFrequency({ powers, freqs }: TapSpectrum): number {
  let loudest = 0
  for (let i = 1; i < powers.length; i++) if (powers[i] > powers[loudest]) loudest = i
  return freqs[loudest]
}

function timeWeightedLevel(
  mic: MetricMemory,
  code: MetricCode,
  tau: number,
  db: number,
  nowMs: number,
): number {
  mic.splTW[code] ??= makeSplTimeWeight(tau)
  mic.splcLastTickMs ??= {}
  const dtSeconds = secondsSince(mic.splcLastTickMs[code], nowMs)
  mic.splcLastTickMs[code] = nowMs
  return updateSplTimeWeight(mic.splTW[code], db, dtSeconds)
}

function presentValue(mic: MicLevels, code: MetricCode, { nowMs, spectrum, waveform }: Heard): number {
  const metric = SPL_METRICS[code]
  const offset = micCalOffset(mic)
  switch (metric.kind) {
    case 'tw':
    case 'lamax':
      return timeWeightedLevel(
        mic,
        code === 'LAmax' ? 'LAfast' : code,
        metric.tau,
        spectrum.levels[metric.w] + offset,
        nowMs,
      )
    case 'leq':
      mic.splLeqBuf[code] ??= []
      return leqOf(mic, mic.splLeqBuf[code], spectrum.levels[metric.w] + offset, nowMs, metric.win)
    case 'peak':
      return waveform.peakDb + offset
    case 'rms':
      return waveform.rmsDb + offset
    case 'peakhz':
      return loudestFrequency(spectrum)
  }
}

export interface MetricReading {
  val: number
  /** The highest value since the last reset. */
  max: number
}

/** Advances one metric of a microphone by a frame. */
export function computeSplMetric(mic: MicLevels, code: MetricCode, heard: Heard): MetricReading {
  const val = presentValue(mic, code, heard)
  const max = Math.max(val, mic.splMax[code] ?? val)
  mic.splMax[code] = max
  return { val, max }
}

// The sound levels that the meter, cards and alarm rules show, and what a microphone remembers for them.
import { firstPast, numberOr0 } from '../../../core/numbers'
import { magnitudeDb, powerDb, powerOfDb } from '../../../core/signal/decibels'
import type { Weighting } from '../../../core/signal/frequency-weighting'
import {
  FAST_SECONDS,
  makeSplTimeWeight,
  SLOW_SECONDS,
  type SplTimeWeight,
  updateSplTimeWeight,
} from '../dsp/time-weighting'
import type { WeightedLevels } from '../dsp/weighted-level'

const SPEEDS = { fast: FAST_SECONDS, slow: SLOW_SECONDS }
/** A weighting and a speed, as the meter's picker names them. */
export type Ballistics = `${Weighting}-${keyof typeof SPEEDS}`

/** `win` is a window in seconds. `group` heads the rows from here on. */
type Metric = { group?: string; label: string; sub: string; unit?: 'Hz' } & (
  | { kind: 'tw' | 'lamax'; ballistics: Ballistics }
  | { kind: 'leq'; w: Weighting; win: number }
  | { kind: 'peak' | 'rms' | 'peakhz' }
)

const timeWeighted = (w: Weighting, speed: 'Fast' | 'Slow'): Metric => ({
  label: `L${w} ${speed}`,
  sub: `Level ${w}, respons ${speed === 'Fast' ? 'cepat 125 ms' : 'lambat 1 s'}`,
  kind: 'tw',
  ballistics: speed === 'Fast' ? `${w}-fast` : `${w}-slow`,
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
    ballistics: 'A-fast',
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

/**
 * The end of a block of sound on the audio clock, ms, and its largest sample. Under each weighting stands the sum of all
 * blocks' powers until then: a mean over any time is one subtraction.
 */
interface LeqSample extends Record<Weighting, number> {
  t: number
  peak: number
}

export interface Calibration {
  /** Turns dBFS into dB SPL. */
  calOffsetDb: number
  calibrated: boolean
}

/** All in dBFS. Every block of the microphone's sound adds to it, whatever the window shows. */
export interface LevelMemory {
  /**
   * The longest window's blocks, after the end of what was before them. They all last equally long, so each counts by its
   * time.
   */
  splLeqSamples: LeqSample[]
  splTW: Record<Ballistics, SplTimeWeight>
  /** Held by the sidebar's meter. */
  splPeakDb: number
  /** The frequency that dominates. */
  splPeakHz: number
  /** Since the last reset of the cards: the highest value of each metric that has one, and when that was, ms. */
  splMax: Partial<Record<MetricCode, number>>
  splResetMs: number
}

export interface MicLevels extends LevelMemory, Calibration {}

export const LONGEST_LEQ_MS = 1000 * 900
/** What Peak, RMS and a calibration look back on, about 0.7 s. */
export const LATEST_BLOCKS = 16

const makeTimeWeights = () =>
  Object.fromEntries(
    ['A', 'C', 'Z'].flatMap(w =>
      Object.entries(SPEEDS).map(([speed, tau]) => [`${w}-${speed}`, makeSplTimeWeight(tau)]),
    ),
  ) as LevelMemory['splTW']

export const emptyLevels = (): LevelMemory => ({
  splLeqSamples: [{ t: 0, A: 0, C: 0, Z: 0, peak: 0 }],
  splTW: makeTimeWeights(),
  splPeakDb: Number.NEGATIVE_INFINITY,
  splPeakHz: 0,
  splMax: {},
  splResetMs: 0,
})

/** The cards' maxima and Leqs begin with the newest block. The meter's Leq goes on. */
export function restartMetrics(mic: LevelMemory): void {
  mic.splMax = {}
  mic.splResetMs = mic.splLeqSamples.at(-2)?.t ?? 0
  for (const state of Object.values(mic.splTW)) state.primed = false
}

export const micCalOffset = (mic: Calibration) => numberOr0(mic.calOffsetDb)

export const levelUnit = (mic?: Calibration) => (mic?.calibrated ? 'dB SPL' : 'dBFS')

/** The place of the last block that ended by `fromMs`, or of the first. */
const placeBefore = (samples: readonly LeqSample[], fromMs: number) =>
  Math.max(0, firstPast(samples.length, index => samples[index].t > fromMs) - 1)

/** The mean power of the blocks that ended after `fromMs`. */
function meanPower(samples: readonly LeqSample[], weighting: Weighting, fromMs: number): number {
  const newest = samples.length - 1
  const before = placeBefore(samples, fromMs)
  return (samples[newest][weighting] - samples[before][weighting]) / Math.max(1, newest - before)
}

/** dBFS */
export function leqOf(
  { splLeqSamples }: LevelMemory,
  weighting: Weighting,
  seconds: number,
  sinceMs = 0,
): number {
  const nowMs = splLeqSamples.at(-1)!.t
  return powerDb(meanPower(splLeqSamples, weighting, Math.max(sinceMs, nowMs - 1000 * seconds)))
}

function presentValue(mic: LevelMemory, code: MetricCode): number {
  const metric = SPL_METRICS[code]
  switch (metric.kind) {
    case 'tw':
    case 'lamax':
      return powerDb(mic.splTW[metric.ballistics].powerLin)
    case 'leq':
      return leqOf(mic, metric.w, metric.win, mic.splResetMs)
    case 'peak':
      return magnitudeDb(Math.max(...mic.splLeqSamples.slice(-LATEST_BLOCKS).map(({ peak }) => peak)))
    case 'rms':
      return magnitudeDb(Math.sqrt(meanPower(mic.splLeqSamples.slice(-LATEST_BLOCKS - 1), 'Z', 0)))
    case 'peakhz':
      return mic.splPeakHz
  }
}

export interface MetricReading {
  val: number
  /** The highest value since the last reset; a mean's follows the value until its time is full. */
  max: number
}

export function computeSplMetric(mic: MicLevels, code: MetricCode): MetricReading {
  const val = presentValue(mic, code)
  const offset = SPL_METRICS[code].unit ? 0 : micCalOffset(mic)
  return { val: val + offset, max: Math.max(val, mic.splMax[code] ?? val) + offset }
}

/** What one block of `seconds` held, in dBFS but for its largest sample, 1 at full scale. */
interface HeardBlock {
  endMs: number
  seconds: number
  levels: WeightedLevels
  peak: number
}

/** Gaps in what an input delivers may take so much of a window. */
const MOST_LACKING = 0.1
/** So many time constants after its start, a weighted level has lost what it started with. */
const TO_SETTLE = 5

/**
 * Whether a metric's own time has gone by since the reset. Before, a mean is a reading of the first moments, and no
 * maximum.
 */
function isSettled(mic: LevelMemory, metric: Metric, blockSeconds: number): boolean {
  const samples = mic.splLeqSamples
  const newest = samples.length - 1
  const nowMs = samples[newest].t
  const sinceMs = nowMs - Math.max(mic.splResetMs, samples[0].t)
  switch (metric.kind) {
    case 'tw':
    case 'lamax':
      return sinceMs >= 1000 * TO_SETTLE * mic.splTW[metric.ballistics].tau
    case 'leq': {
      const heardSeconds = (newest - placeBefore(samples, nowMs - 1000 * metric.win)) * blockSeconds
      return sinceMs >= 1000 * metric.win && heardSeconds >= (1 - MOST_LACKING) * metric.win
    }
    default:
      return true
  }
}

export function advanceLevels(mic: LevelMemory, { endMs, seconds, levels, peak }: HeardBlock): void {
  const samples = mic.splLeqSamples
  if (samples.length === 1) samples[0].t = endMs - 1000 * seconds
  const { A, C, Z } = samples.at(-1)!
  samples.push({
    t: endMs,
    A: A + powerOfDb(levels.A),
    C: C + powerOfDb(levels.C),
    Z: Z + powerOfDb(levels.Z),
    peak,
  })
  while (samples[1].t <= endMs - LONGEST_LEQ_MS) samples.shift()
  for (const [ballistics, state] of Object.entries(mic.splTW))
    updateSplTimeWeight(state, levels[ballistics[0] as Weighting], seconds)
  mic.splPeakDb = Math.max(mic.splPeakDb, magnitudeDb(peak))
  for (const code of Object.keys(SPL_METRICS) as MetricCode[]) {
    if (!isSettled(mic, SPL_METRICS[code], seconds)) continue
    const value = presentValue(mic, code)
    mic.splMax[code] = Math.max(value, mic.splMax[code] ?? value)
  }
}

// Limits on sound levels, and what a level means under them.
import { isRecord } from '../../../core/is-record'
import { type Calibration, isMetricCode, type MetricCode, micCalOffset, SPL_METRICS } from '../levels/metrics'

/** Both levels in dB SPL. */
export interface AlarmRule {
  id: number
  metric: MetricCode
  /** Null is any microphone. */
  micId: number | null
  warnDb: number
  limitDb: number
}

export type NewRule = Omit<AlarmRule, 'id'>
type AlarmState = 'limit' | 'warn' | null
type Mic = Calibration & { id: number }

export const ALARM_STANDARDS = new Map<string, { label: string; note: string; rules: NewRule[] }>().set(
  'konser',
  {
    label: 'Konser / pertunjukan umum',
    note: 'Acuan umum venue: rata-rata 15 menit maksimal 100 dB(A), puncak maksimal 140 dB.',
    rules: [
      { metric: 'LAeq15m', micId: null, warnDb: 97, limitDb: 100 },
      { metric: 'LCeq15m', micId: null, warnDb: 115, limitDb: 118 },
      { metric: 'Peak', micId: null, warnDb: 135, limitDb: 140 },
    ],
  },
)

/** A level that isn't there is never reached. As 0 it would be at all times. */
const levelOf = (stored: unknown) =>
  typeof stored === 'number' || typeof stored === 'string' ? Number(stored) : Number.NaN

/** Leaves out what is no rule. */
export const rulesIn = (stored: readonly unknown[]): NewRule[] =>
  stored
    .filter(isRecord)
    .flatMap(({ metric, micId, warnDb, limitDb }) =>
      isMetricCode(metric)
        ? { metric, micId: levelOf(micId) || null, warnDb: levelOf(warnDb), limitDb: levelOf(limitDb) }
        : [],
    )

export const appliesTo = ({ micId }: NewRule, mic: { id: number }) => micId === null || micId === mic.id

/** The worst that any rule says. Without a calibration a level is no sound pressure, and no rule acts. */
export function alarmStateFor(
  rules: readonly NewRule[],
  metric: MetricCode,
  mic: Mic,
  db: number,
): AlarmState {
  if (!mic.calibrated || SPL_METRICS[metric].unit || !Number.isFinite(db)) return null
  const counting = rules.filter(rule => rule.metric === metric && appliesTo(rule, mic))
  if (counting.some(({ limitDb }) => db >= limitDb)) return 'limit'
  return counting.some(({ warnDb }) => db >= warnDb) ? 'warn' : null
}

/** A metric that no rule names, for whatever microphone, is held against one threshold in dBFS. */
export function cardStateFor(
  rules: readonly NewRule[],
  warnDbfs: number,
  metric: MetricCode,
  mic: Mic,
  db: number,
): AlarmState {
  if (rules.some(rule => rule.metric === metric)) return alarmStateFor(rules, metric, mic, db)
  const dbfs = db - (mic.calibrated ? micCalOffset(mic) : 0)
  return !SPL_METRICS[metric].unit && dbfs >= warnDbfs ? 'warn' : null
}

// The rules in force. They are stored from their first change on.
import { keep } from '../../shell/storage/keep'
import { onStoredElsewhere, readStoredRecord } from '../../shell/storage/local-storage'
import { announce } from '../changes'
import { isMetricCode } from '../levels/metrics'
import { M } from '../state'
import { ALARM_STANDARDS, type AlarmRule, type NewRule, rulesIn } from './rules'

const SPL_ALARM_KEY = 'quorsel-live-spl-alarms-v1'

/**
 * Ids aren't taken from storage: rulesIn drops them, and each load numbers the rules afresh.
 */
const withId = (rule: NewRule): AlarmRule => ({ id: M._alarmIdSeq++, ...rule })

/**
 * A key that the map lacks leaves the present rules and their ids as they are, but is still noted
 * as the standard.
 */
function takeStandard(key: string): void {
  M.splAlarmStandard = key
  M.splAlarms = ALARM_STANDARDS.get(key)?.rules.map(withId) ?? M.splAlarms
}

export function initAlarms(): void {
  const { active, standard, rules } = readStoredRecord(SPL_ALARM_KEY)
  if (Array.isArray(rules)) {
    // Anything but a stored false counts as on, so a record without the field keeps its alarms
    // working.
    M.splAlarmActive = active !== false
    M.splAlarmStandard = typeof standard === 'string' ? standard : ''
    M.splAlarms = rulesIn(rules).map(withId)
  } else takeStandard('konser')
}

// Loads and announces but doesn't save, so a change made elsewhere isn't written straight back.
onStoredElsewhere(SPL_ALARM_KEY, () => {
  initAlarms()
  announce('alarms')
})

/**
 * JSON turns a NaN level into null, which rulesIn reads as NaN again, so a missing level stays
 * missing.
 */
function saveAlarmStore(): void {
  keep(
    SPL_ALARM_KEY,
    JSON.stringify({ active: M.splAlarmActive, standard: M.splAlarmStandard, rules: M.splAlarms }),
  )
  announce('alarms')
}

function setCustomRules(rules: AlarmRule[]): void {
  M.splAlarms = rules
  M.splAlarmStandard = ''
  saveAlarmStore()
}

export const addAlarmRule = () =>
  setCustomRules([...M.splAlarms, withId({ metric: 'LAeq15m', micId: null, warnDb: 97, limitDb: 100 })])

export const removeAlarmRule = (id: number) => setCustomRules(M.splAlarms.filter(rule => rule.id !== id))

/** Another level leaves the rules their standard's name; another metric or microphone makes them custom. */
export function setAlarmRuleField(id: number, field: keyof NewRule, value: string | number): void {
  const rule = M.splAlarms.find(each => each.id === id)
  if (!rule) return
  if (field === 'warnDb' || field === 'limitDb') rule[field] = Number(value)
  else if (field === 'micId') rule.micId = Number(value) || null
  else if (isMetricCode(value)) rule.metric = value
  // Changing warnDb from 97 to 95 keeps 'konser'; choosing one microphone clears it.
  if (field === 'micId' || field === 'metric') M.splAlarmStandard = ''
  saveAlarmStore()
}

export function setAlarmActive(on: boolean): void {
  M.splAlarmActive = Boolean(on)
  saveAlarmStore()
}

/** An empty key keeps the rules as custom ones. */
export function applyAlarmStandard(key: string): void {
  takeStandard(key)
  saveAlarmStore()
}

/**
 * Switching off empties only this list; M.splAlarms stays whole for display and for switching on
 * again.
 */
export const activeRules = () => (M.splAlarmActive ? M.splAlarms : [])

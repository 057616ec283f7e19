// A microphone's offset from dBFS to dB SPL. It is stored by device and channel, so it comes back with them.
import { isRecord } from '../../../core/is-record'
import { mean, numberOr0 } from '../../../core/numbers'
import { powerDb } from '../../../core/signal/decibels'
import { tr } from '../../shell/i18n/tr'
import { readStoredRecord, store } from '../../shell/local-storage'
import { announce } from '../changes'
import type { MicSlot } from '../mic-slot'
import { micById } from '../state'
import { type Calibration, emptyLevels } from './metrics'

const MIC_CAL_STORAGE_KEY = 'quorsel-live-mic-cal-v1'
/** dBFS */
const WEAKEST_SIGNAL = -140

const micCalibrationKey = ({ deviceId, inputChannel, label }: MicSlot) =>
  deviceId ? `device:${deviceId}:ch${inputChannel + 1}` : `label:${label}`

/** All levels start anew: those of two offsets must not be averaged together. */
function take(mic: MicSlot, calibration: Calibration): void {
  Object.assign(mic, calibration, emptyLevels())
}

function stored(mic: MicSlot): Calibration {
  const entries = readStoredRecord(MIC_CAL_STORAGE_KEY)
  // Entries without a channel are older, and meant the first.
  const older = mic.deviceId && mic.inputChannel === 0 ? entries[`device:${mic.deviceId}`] : undefined
  const entry = entries[micCalibrationKey(mic)] ?? older
  const { offsetDb, calibrated } = isRecord(entry) ? entry : ({} as Record<string, unknown>)
  return { calOffsetDb: numberOr0(offsetDb), calibrated: calibrated === true }
}

export const applySavedMicCalibration = (mic: MicSlot) => take(mic, stored(mic))

/** Not when the browser's storage was full. */
export const isCalibrationStored = (mic: MicSlot) => stored(mic).calOffsetDb === mic.calOffsetDb

function calibrate(mic: MicSlot, offsetDb: number, calibrated: boolean): void {
  if (offsetDb !== mic.calOffsetDb || calibrated !== mic.calibrated)
    take(mic, { calOffsetDb: offsetDb, calibrated })
  const entries = {
    ...readStoredRecord(MIC_CAL_STORAGE_KEY),
    [micCalibrationKey(mic)]: { offsetDb, calibrated },
  }
  store(MIC_CAL_STORAGE_KEY, JSON.stringify(entries))
  announce('calibration')
}

export function measSetMicCalOffset(micId: number | string, db: number): void {
  const mic = micById(micId)
  if (mic && Number.isFinite(db)) calibrate(mic, db, true)
}

/** The entry stays, and so hides an older one. */
export function measClearMicCalibration(micId: number | string): void {
  const mic = micById(micId)
  if (mic) calibrate(mic, 0, false)
}

export type CalibrationOutcome = { ok: true; offsetDb: number } | { ok: false; reason: string }

/** Takes what the meter heard of the microphone just now, unweighted, to be `targetDb` dB SPL. */
export function measCalibrateMicTo(micId: number | string, targetDb: number): CalibrationOutcome {
  const mic = micById(micId)
  if (!mic) return { ok: false, reason: tr('mic_not_found') }
  if (!mic.source) return { ok: false, reason: tr('mic_activate_first') }
  if (!(targetDb >= 20 && targetDb <= 140)) return { ok: false, reason: tr('calib_enter_target_range') }
  const rawDb = powerDb(mean(mic.splRecentPowers))
  if (!(rawDb >= WEAKEST_SIGNAL)) return { ok: false, reason: tr('mic_signal_too_weak_calib') }
  calibrate(mic, targetDb - rawDb, true)
  return { ok: true, offsetDb: mic.calOffsetDb }
}

// A microphone's offset from dBFS to dB SPL. It is stored by device and channel, so it comes back with them.
import { isRecord } from '../../../core/is-record'
import { mean, numberOr0 } from '../../../core/numbers'
import { powerDb } from '../../../core/signal/decibels'
import { tr } from '../../shell/i18n/tr'
import { readStoredRecord, store } from '../../shell/storage/local-storage'
import { belongsTo, phoneHost } from '../audio/hosts'
import { announce } from '../changes'
import type { MicSlot } from '../mic-slot'
import { deviceById, micById } from '../state'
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

/** These ids name a place that another device may take tomorrow; a phone gives its inputs numbers. */
const isPlace = (deviceId: string) =>
  deviceId === 'default' || deviceId === 'communications' || belongsTo(phoneHost, deviceId)

/** Who is at the microphone's place; empty where that isn't told, or its id says it already. */
function nameAtPlace({ deviceId, stream }: MicSlot): string {
  if (!isPlace(deviceId)) return ''
  const name = belongsTo(phoneHost, deviceId)
    ? deviceById(deviceId)?.label
    : stream?.getAudioTracks()[0]?.label
  return name ?? ''
}

function calibrationOf(entry: unknown): Calibration {
  const { offsetDb, calibrated } = isRecord(entry) ? entry : ({} as Record<string, unknown>)
  return { calOffsetDb: numberOr0(offsetDb), calibrated: calibrated === true }
}

/** The calibrations of a place by the names of its devices. */
const namesOf = (entry: unknown) => (isRecord(entry) && isRecord(entry.names) ? entry.names : undefined)

function storedEntry(mic: MicSlot): unknown {
  const entries = readStoredRecord(MIC_CAL_STORAGE_KEY)
  // Entries without a channel are older, and meant the first.
  const older = mic.deviceId && mic.inputChannel === 0 ? entries[`device:${mic.deviceId}`] : undefined
  return entries[micCalibrationKey(mic)] ?? older
}

function stored(mic: MicSlot): Calibration {
  const entry = storedEntry(mic)
  const name = nameAtPlace(mic)
  const names = name ? namesOf(entry) : undefined
  return calibrationOf(names ? names[name] : entry)
}

function keep(mic: MicSlot): void {
  const entry = { offsetDb: mic.calOffsetDb, calibrated: mic.calibrated }
  const name = nameAtPlace(mic)
  const names = name ? { ...namesOf(storedEntry(mic)), [name]: entry } : namesOf(storedEntry(mic))
  const entries = {
    ...readStoredRecord(MIC_CAL_STORAGE_KEY),
    [micCalibrationKey(mic)]: { ...entry, names },
  }
  store(MIC_CAL_STORAGE_KEY, JSON.stringify(entries))
}

/** What a microphone's levels belong to: its device, channel and calibration. */
export const heardInput = (mic: MicSlot) =>
  [micCalibrationKey(mic), nameAtPlace(mic), mic.calOffsetDb, mic.calibrated].join()

/** Call it again when the microphone's device is known by name. */
export function applySavedMicCalibration(mic: MicSlot): void {
  take(mic, stored(mic))
  // An entry from before there were names belongs to the first device that it is used with.
  const entry = storedEntry(mic)
  if (entry && nameAtPlace(mic) && !namesOf(entry)) keep(mic)
}

/** Not when the browser's storage was full. */
export const isCalibrationStored = (mic: MicSlot) => stored(mic).calOffsetDb === mic.calOffsetDb

function calibrate(mic: MicSlot, offsetDb: number, calibrated: boolean): void {
  if (offsetDb !== mic.calOffsetDb || calibrated !== mic.calibrated)
    take(mic, { calOffsetDb: offsetDb, calibrated })
  keep(mic)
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

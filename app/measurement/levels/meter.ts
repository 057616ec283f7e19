// The sidebar's meter: one microphone's level, its peak and its Leq.

import { figure } from '../../../core/numbers'
import type { Weighting } from '../../../core/signal/frequency-weighting'
import { g } from '../../shell/page-helpers'
import { audioClockMs } from '../audio/engine'
import { spectrumOf, waveformOf } from '../audio/tap'
import { secondsSince, updateSplTimeWeight } from '../dsp/time-weighting'
import { currentMic, numberIn, showText } from '../form'
import { leqOf, levelUnit, micCalOffset } from './metrics'

const READINGS = ['value', 'peak', 'leq']

export const meterMic = () => currentMic('meas-spl-micSel')

/** A held level; "—" as long as nothing has been heard. */
export const heldLevelText = (db: number) => (db > -100 ? figure(db) : '—')

export function showMeterUnits(): void {
  for (const reading of READINGS) showText(`meas-spl-${reading}Unit`, levelUnit(meterMic()))
}

export function updateSplMeter(): void {
  const mic = meterMic()
  if (!mic) {
    for (const reading of READINGS) showText(`meas-spl-${reading}`, '—')
    return
  }
  const [weighting, speed] = (g('meas-spl-weighting') || 'A-fast').split('-') as [Weighting, string]
  const nowMs = audioClockMs()
  const db = spectrumOf(mic.analyser).levels[weighting] + micCalOffset(mic)

  const dtSeconds = secondsSince(mic.splLastTickMs, nowMs)
  const level = updateSplTimeWeight(speed === 'slow' ? mic.splSlow : mic.splFast, db, dtSeconds)
  mic.splLastTickMs = nowMs
  mic.splPeakDb = Math.max(mic.splPeakDb, waveformOf(mic.analyser).peakDb + micCalOffset(mic))
  if (mic.splLeqWeighting !== weighting) mic.splLeqSamples = []
  mic.splLeqWeighting = weighting
  const leq = leqOf(mic, mic.splLeqSamples, db, nowMs, numberIn('meas-spl-leqWindow', 60))

  showMeterUnits()
  showText('meas-spl-value', figure(level))
  showText('meas-spl-peak', heldLevelText(mic.splPeakDb))
  showText('meas-spl-leqName', `L${weighting}EQ`)
  showText('meas-spl-leq', figure(leq))
}

export function measResetSplPeak(): void {
  const mic = meterMic()
  if (mic) mic.splPeakDb = Number.NEGATIVE_INFINITY
}

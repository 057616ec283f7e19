// The sidebar's meter: one microphone's level, its peak and its Leq.
import { figure } from '../../../core/numbers'
import { powerDb } from '../../../core/signal/decibels'
import type { Weighting } from '../../../core/signal/frequency-weighting'
import { g } from '../../shell/page-helpers'
import { currentMic, numberIn, showText } from '../form'
import { type Ballistics, leqOf, levelUnit, micCalOffset } from './metrics'

/**
 * The middle of the element ids: `meas-spl-peak` shows the number and `meas-spl-peakUnit` its
 * unit.
 */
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
  const ballistics = (g('meas-spl-weighting') || 'A-fast') as Ballistics
  // The Leq takes the picker's weighting but not its speed: 'C-slow' gives 'C', and the name reads
  // LCEQ.
  const weighting = ballistics[0] as Weighting
  const offset = micCalOffset(mic)
  showMeterUnits()
  showText('meas-spl-value', figure(powerDb(mic.splTW[ballistics].powerLin) + offset))
  showText('meas-spl-peak', heldLevelText(mic.splPeakDb + offset))
  showText('meas-spl-leqName', `L${weighting}EQ`)
  // Without a start time, a reset of the cards doesn't shorten this mean. Blocks older than 900 s
  // are dropped, so a longer window reads like one of 900 s.
  showText('meas-spl-leq', figure(leqOf(mic, weighting, numberIn('meas-spl-leqWindow', 60)) + offset))
}

export function measResetSplPeak(): void {
  const mic = meterMic()
  // The levels kept from an ended input hold a peak of their own, so they go too.
  if (mic) Object.assign(mic, { splPeakDb: Number.NEGATIVE_INFINITY, splFormer: null })
}

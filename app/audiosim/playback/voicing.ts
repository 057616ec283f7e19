// The cabinet as five second-order filters: enough to hear its bass, its panels and its crossover.

import { magnitudeOfDb } from '../../../core/signal/decibels'
import { type Form, numberIn } from '../../design/form-values'
import { liningOf } from '../../design/results/panel-resonances'

/** The settings of one of the browser's filters. For the high-pass and the low-pass it reads `Q` in decibels. */
interface VoicingStage {
  type: 'highpass' | 'lowshelf' | 'peaking' | 'lowpass'
  frequency: number
  Q?: number
  /** dB */
  gain?: number
}

/** Where the F3 slider starts. Standing there it follows the design. */
const F3_AUTO = 80
export const HIGH_CUT_OFF = 20_000
// biome-ignore lint/suspicious/noApproximativeNumericConstant: decibels, not 1/√2; the bump above F3 is meant
const RESONANCE_DB = 0.707

export function voicingF3(form: Form, designF3?: number | null): number {
  const override = numberIn(form, 'fltF3')
  return (override !== F3_AUTO && override) || designF3 || F3_AUTO
}

/** In signal order. */
export function voicingStages(form: Form, f3: number, panelHz = 300): VoicingStage[] {
  return [
    { type: 'highpass', frequency: f3, Q: RESONANCE_DB },
    { type: 'highpass', frequency: 0.9 * f3, Q: 0.5 },
    { type: 'lowshelf', frequency: 2.5 * f3, gain: numberIn(form, 'shelfGain') },
    { type: 'peaking', frequency: panelHz, Q: 4, gain: 3 * (1 - liningOf(form('damping')).effect) },
    {
      type: 'lowpass',
      frequency: Math.min(numberIn(form, 'fltHi', HIGH_CUT_OFF), HIGH_CUT_OFF),
      Q: RESONANCE_DB,
    },
  ]
}

/** The level slider as a factor. */
export const levelGain = (form: Form) => magnitudeOfDb(numberIn(form, 'splSim'))

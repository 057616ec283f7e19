/*
 * Answers a moved voicing slider: its label gets the new value, and the predicted spectrum is
 * redrawn if a file is loaded.
 */
import { t } from '../../shell/page-helpers'
import { drawPredictedSpectrum } from '../displays/predicted-spectrum'
import { playback } from './playback-state'
import { HIGH_CUT_OFF } from './voicing'

const LABEL_OF_SLIDER: Record<string, (value: number) => string> = {
  fltF3: hertz => `${hertz} Hz`,
  shelfGain: dB => `${dB} dB`,
  fltHi: hertz => (hertz >= HIGH_CUT_OFF ? 'Off' : `${hertz}Hz`),
  splSim: dB => `${dB} dB`,
}

/** Never changes a running playback: the controls are read when one starts. */
export function applyFilter(): void {
  if (playback.origBuffer) drawPredictedSpectrum()
}

export function onVoicingSlider(slider: HTMLInputElement): void {
  // The slider's id must be a key of the table; an unknown one throws before the label changes.
  t(`${slider.id}Label`, LABEL_OF_SLIDER[slider.id](slider.valueAsNumber))
  applyFilter()
}

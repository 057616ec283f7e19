/*
 * Fills the metric boxes for a loaded buffer, from its measured levels and the driver values in
 * the form, then repaints the predicted spectrum.
 */
import { rounded } from '../../../core/numbers'
import { isMultiWayActive } from '../../design/form-values'
import { g, t } from '../../shell/page-helpers'
import { getSimF3 } from '../present-design'
import { driverEstimates, fileLevels } from './file-figures'
import { drawPredictedSpectrum } from './predicted-spectrum'

/** Rounded first, so that a full-scale square wave doesn't read "-0.0". */
const figure = (value: number) => rounded(value, 1).toFixed(1)

export function computeAudioMetrics(buffer: AudioBuffer): void {
  // Only the first channel is measured, so the levels of a stereo file are those of that channel.
  const { inputDb, outputDb, crestDb } = fileLevels(buffer.getChannelData(0), getSimF3())
  t('amIn', `${figure(inputDb)} dBFS`)
  t('amOut', `${figure(outputDb)} dBFS`)
  t('amCrest', `${figure(crestDb)} dB`)
  // The estimates read a single driver's fields, so a multi-way design gets a note in their place.
  if (isMultiWayActive()) {
    for (const id of ['amTHD', 'amXmax', 'amPower']) t(id, '— (per-grup)')
  } else {
    const { thdPercent, excursionMm, watts } = driverEstimates(g)
    t('amTHD', `${figure(thdPercent)} % (est)`)
    t('amXmax', `${figure(excursionMm)} mm`)
    t('amPower', `${watts.toFixed(0)} W nom`)
  }
  drawPredictedSpectrum()
}

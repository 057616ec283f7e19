import { LEADING_FIGURES } from '../../../contract/assistant/driver-figures'
import type { DriverParams } from '../../../contract/simulation'
import { pistonSensitivity, totalQOf } from '../../../core/thiele-small'
import { isEnglish } from '../../shell/i18n/tr'

const leading = () =>
  isEnglish()
    ? LEADING_FIGURES
    : 'Simulasi memakai Fs, Qes, Qms, Vas, Re dan Sd; Qts, Bl, Mms dan Cms mengikuti.'

/** Which of the driver's fields the simulation goes by, and where the typed ones contradict them. */
export function driverNote(driver: DriverParams): string {
  if (![driver.Fs, driver.Qes, driver.Qms, driver.Vas].every(value => value > 0)) return leading()
  const [totalQ, sensitivity] = [totalQOf(driver), pistonSensitivity(driver)]
  const level = `${sensitivity.toFixed(1)} dB`
  const differing = [
    Math.abs(driver.Qts / totalQ - 1) > 0.05 && `Qts ${totalQ.toFixed(3)}`,
    Math.abs(driver.SPL_1W - sensitivity) > 1 &&
      (isEnglish()
        ? `${level} at 1 W/1 m (the curves keep the typed level)`
        : `${level} pada 1 W/1 m (kurva tetap memakai level yang diketik)`),
  ].filter(Boolean)
  if (differing.length === 0) return leading()
  return isEnglish()
    ? `${leading()} They give ${differing.join(' and ')}.`
    : `${leading()} Hasilnya ${differing.join(' dan ')}.`
}

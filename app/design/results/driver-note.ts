/*
 * Tells the user which driver fields the simulation goes by and where the typed Qts or sensitivity
 * disagrees with them. Both notes derive the total Q from Qes and Qms and share one tolerance;
 * `driverNote` also compares the level.
 */
import { LEADING_FIGURES } from '../../../contract/assistant/driver-figures'
import type { DriverParams } from '../../../contract/simulation'
import { HIGHEST_WOOFER_FS } from '../../../core/limits'
import { pistonSensitivity, totalQOf } from '../../../core/thiele-small'
import { isEnglish } from '../../shell/i18n/tr'

/**
 * A function, so that the language is looked up at each call.
 */
const leading = () =>
  isEnglish()
    ? LEADING_FIGURES
    : 'Simulasi memakai Fs, Qes, Qms, Vas, Re dan Sd; Qts, Bl, Mms dan Cms mengikuti.'

/**
 * The deviation is relative, so a Qts of 0 differs by 1, far above 0.05, and counts as
 * contradicted.
 */
const isContradicted = ({ Qts }: Pick<DriverParams, 'Qts'>, totalQ: number) =>
  Math.abs(Qts / totalQ - 1) > 0.05

/** For a driver group: names the Qts that is simulated where the typed one contradicts it. */
export function totalQNote(driver: Pick<DriverParams, 'Qts' | 'Qes' | 'Qms'>): string {
  const totalQ = totalQOf(driver)
  if (!isContradicted(driver, totalQ)) return ''
  return isEnglish()
    ? `The simulation takes Qts ${totalQ.toFixed(3)}, which follows from Qes and Qms.`
    : `Simulasi memakai Qts ${totalQ.toFixed(3)}, hasil dari Qes dan Qms.`
}

/** Which of the driver's fields the simulation goes by, and where the typed ones contradict them. */
export function driverNote(driver: DriverParams): string {
  // A missing value or NaN fails this comparison just as zero does; nothing is derived then and
  // the general sentence stands alone.
  if (![driver.Fs, driver.Qes, driver.Qms, driver.Vas].every(value => value > 0)) return leading()
  const [totalQ, sensitivity] = [totalQOf(driver), pistonSensitivity(driver)]
  const level = `${sensitivity.toFixed(1)} dB`
  const isTweeter = driver.Fs > HIGHEST_WOOFER_FS
  // Each check yields its text or false, and the filter leaves the texts, ready to be joined.
  const differing = [
    isContradicted(driver, totalQ) && `Qts ${totalQ.toFixed(3)}`,
    Math.abs(driver.SPL_1W - sensitivity) > 1 &&
      (isEnglish()
        ? `${level} at 1 W/1 m${isTweeter ? '' : ' in the bass'} (the curves keep the typed level)`
        : `${level} pada 1 W/1 m${isTweeter ? '' : ' di bass'} (kurva tetap memakai level yang diketik)`),
  ].filter(Boolean)
  if (differing.length === 0) return leading()
  return isEnglish()
    ? `${leading()} They give ${differing.join(' and ')}.`
    : `${leading()} Hasilnya ${differing.join(' dan ')}.`
}

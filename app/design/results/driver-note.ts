import { LEADING_FIGURES } from '../../../contract/assistant/driver-figures'
import type { DriverParams } from '../../../contract/simulation'
import { pistonSensitivity, totalQOf } from '../../../core/thiele-small'

/** Which of the driver's fields the simulation goes by, and where the typed ones contradict them. */
export function driverNote(driver: DriverParams): string {
  if (![driver.Fs, driver.Qes, driver.Qms, driver.Vas].every(value => value > 0)) return LEADING_FIGURES
  const [totalQ, sensitivity] = [totalQOf(driver), pistonSensitivity(driver)]
  const differing = [
    Math.abs(driver.Qts / totalQ - 1) > 0.05 && `a Qts of ${totalQ.toFixed(3)}`,
    Math.abs(driver.SPL_1W - sensitivity) > 1 &&
      `${sensitivity.toFixed(1)} dB at 1 W/1 m (the curves keep the typed level)`,
  ].filter(Boolean)
  return differing.length > 0 ? `${LEADING_FIGURES} They give ${differing.join(' and ')}.` : LEADING_FIGURES
}

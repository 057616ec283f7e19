import { HIGHEST_WOOFER_FS, LOWEST_SAFE_LOAD, TWEETER_CORNER, TWEETER_STROKE } from '../../../core/limits'
import { impedanceSummary } from '../../../core/signal/impedance-summary'
import { inLanguage } from '../../language'
import type { Driver } from '../driver'
import { type Corners, NO_CORNERS } from '../linkwitz-riley'
import type { SolvedCabinet } from '../solved-cabinet'
import { turningPoint } from '../turning-point'
import { FREQUENCIES, passbandLevel, roundedHalfUp } from './curves'
import { excursionPower } from './limits'

/** dB SPL that the driver reaches within its band at rated power, or at Xmax if that comes first. */
export function highestSafeLevel(
  box: SolvedCabinet,
  corners: Corners,
  filteredSpl: readonly number[],
): number {
  const power = Math.min(box.ratedPower, excursionPower(box.response, box.driver, box.f3, corners))
  return Math.min(box.reference, passbandLevel(filteredSpl)) + 10 * Math.log10(power)
}

/** How many times its Xmax the cone moves at rated power. */
const strokeAtRatedPower = ({ response, driver, f3, ratedPower }: SolvedCabinet, corners: Corners) =>
  Math.sqrt(ratedPower / excursionPower(response, driver, f3, corners))

/**
 * The high-pass (Hz) that protects the driver: its own, or else F3. Where rated power would destroy a tweeter behind
 * that, it is the lowest one with which it doesn't.
 */
export function safeHighPass(box: SolvedCabinet, corners = NO_CORNERS): number {
  const isDestroyed = (crossoverLow: number) =>
    strokeAtRatedPower(box, { ...corners, crossoverLow }) >= TWEETER_STROKE
  const present = corners.crossoverLow
  if (box.driver.resonance <= HIGHEST_WOOFER_FS) return present || roundedHalfUp(box.f3, 1)
  if (present && !isDestroyed(present)) return present
  return Math.ceil(turningPoint(TWEETER_CORNER * box.f3, 100_000, isDestroyed))
}

/** A level of 6 dB beyond what the cone alone gives was measured on a horn, which also spares the cone its stroke. */
const lacksHorn = ({ gain, hornFrom }: Driver) => gain > 2 && hornFrom === Number.POSITIVE_INFINITY

/** Names a tweeter that rated power destroys; empty for every other driver. */
export function tweeterWarning(box: SolvedCabinet, corners = NO_CORNERS): string {
  const { driver, ratedPower, f3 } = box
  const stroke = strokeAtRatedPower(box, corners)
  if (driver.resonance <= HIGHEST_WOOFER_FS || stroke < TWEETER_STROKE) return ''
  const [power, times, safe] = [
    roundedHalfUp(ratedPower, 0),
    roundedHalfUp(stroke, 1),
    safeHighPass(box, corners),
  ]
  const { crossoverLow } = corners
  const lowest = `F3, ${roundedHalfUp(f3, 1)} Hz`
  return inLanguage({
    id:
      `Pada ${power} W konus bergerak ${times} kali batas Xmax di atas ${crossoverLow ? `high-pass ${crossoverLow} Hz` : lowest}, dan driver rusak: ` +
      `beri high-pass ${safe} Hz atau lebih tinggi${crossoverLow ? ', dan biarkan grup di bawahnya bermain sampai ke sana' : ''}.` +
      (lacksHorn(driver)
        ? ' Pada horn geraknya lebih kecil: centang "Horn/Waveguide" di grup driver-nya.'
        : ''),
    en:
      `At ${power} W the cone moves ${times} times as far as its Xmax allows ` +
      `${crossoverLow ? `behind its high-pass at ${crossoverLow} Hz` : `above its ${lowest}`}, which destroys it: ` +
      `give it a high-pass of ${safe} Hz or higher${crossoverLow ? ', and let the group below play up to there' : ''}.` +
      (lacksHorn(driver) ? ' On a horn it moves less: tick "Horn/Waveguide" in its driver group.' : ''),
  })
}

/** Names a load below what most amplifiers drive; empty for every other. */
export function lowLoadWarning(impedance: readonly number[]): string {
  const load = impedanceSummary(FREQUENCIES, impedance)
  if (!load?.warning) return ''
  const [lowest, at] = [`${load.minZ_ohm} Ω`, `${load.minZ_atFreqHz} Hz`]
  return inLanguage({
    id: `Impedansi turun ke ${lowest} di ${at}: banyak amplifier tidak mampu di bawah ${LOWEST_SAFE_LOAD} Ω.`,
    en: `The impedance falls to ${lowest} at ${at}: many amplifiers can't drive less than ${LOWEST_SAFE_LOAD} Ω.`,
  })
}

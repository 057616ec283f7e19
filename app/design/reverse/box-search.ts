import { SOUND_SPEED } from '../../../core/air'
import { computeF3Ported, computeF3Sealed, type SmallSignal } from './box-response'

/** Speed of sound, m/s */
const C = SOUND_SPEED

/** Halves the range 80 times, toward larger boxes while the box in the middle is too small; returns litres. */
function search(smallest: number, largest: number, isTooSmall: (Vb: number) => boolean): number {
  let [low, high] = [smallest, largest]
  for (let halving = 0; halving < 80; halving++) {
    const middle = (low + high) / 2
    if (isTooSmall(middle)) low = middle
    else high = middle
  }
  return (low + high) / 2
}

/**
 * The closed box whose F3 is lowest: the one with Qtc = 1/√2. Beyond it more air lowers the resonance by less than
 * the falling Q raises the −3 dB point. A driver with a higher Qts gains from any air it gets.
 */
function lowestSealedVolume({ Qts, Vas }: SmallSignal): number {
  const compliance = 0.5 / Qts ** 2 - 1
  return compliance > 0 ? Math.min(Vas / compliance, 30 * Vas) : 30 * Vas
}

/** Litres of the closed box that reaches −3 dB at `targetF3` Hz, else of the one that comes closest. */
export const findVbSealed = (targetF3: number, driver: SmallSignal): number =>
  search(0.01, lowestSealedVolume(driver), Vb => computeF3Sealed(Vb, driver) > targetF3)

/** Litres of the box tuned to `targetFb` Hz that reaches −3 dB at `targetF3` Hz. */
export const findVbPorted = (targetF3: number, targetFb: number, driver: SmallSignal): number =>
  search(0.5, 20 * driver.Vas, Vb => computeF3Ported(Vb, targetFb, driver) > targetF3)

/** Port length in cm (`diameter` cm, `Vb` L, `Fb` Hz): the resonator's length less what its two open ends add. */
export function computePortLen(diameter: number, Vb: number, Fb: number): number {
  const radius = diameter / 200
  const area = Math.PI * radius ** 2
  const metres = (C ** 2 * area) / ((2 * Math.PI * Fb) ** 2 * (Vb / 1000)) - 1.463 * radius
  return Math.max(2, 100 * metres)
}

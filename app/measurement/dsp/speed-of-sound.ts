import { SOUND_SPEED } from '../../../core/air'

/** m/s in air of `tempC` °C. */
export const speedOfSound = (tempC: number) => 331.3 + 0.606 * tempC

/** How far sound travels in a delay, m; at 343 m/s where no temperature is known. */
export const metresOfDelay = (delayMs: number, metresPerSecond = SOUND_SPEED) =>
  (metresPerSecond * delayMs) / 1000

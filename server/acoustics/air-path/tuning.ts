import { turningPoint } from '../turning-point'
import type { Path } from './path'
import { Wave } from './wave'

/** Hz */
const LOWEST = 1
const HIGHEST = 20_000
/** Ratio from one frequency that is looked at to the next. */
const STEP = 1.04

/** Lowest frequency (Hz) at which a curve over ω falls through zero, or 0 when it never does. */
export function firstFall(curve: (omega: number) => number): number {
  let before = curve(2 * Math.PI * LOWEST)
  for (let frequency = LOWEST * STEP; frequency < HIGHEST; frequency *= STEP) {
    const value = curve(2 * Math.PI * frequency)
    if (before > 0 && value <= 0) {
      return turningPoint(frequency / STEP, frequency, between => curve(2 * Math.PI * between) > 0)
    }
    before = value
  }
  return 0
}

/**
 * The tuning of an open path: where its air swings by itself and holds the cone still, so that the load on the cone
 * turns from a mass into a spring. The path should be undamped, else a heavy filling hides it.
 */
export function tuningOf(path: Path): number {
  const wave = new Wave()
  return firstFall(omega => {
    path.walk(wave, omega)
    return wave.pressureIm
  })
}

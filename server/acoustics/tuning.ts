import type { Path } from './path'
import { Wave } from './wave'

const LOWEST = 1
const HIGHEST = 20_000
const STEP = 1.04

/** Lowest frequency (Hz) at which a curve over ω falls through zero, or 0 when it never does. */
export function firstFall(curve: (omega: number) => number): number {
  let before = curve(2 * Math.PI * LOWEST)
  for (let frequency = LOWEST * STEP; frequency < HIGHEST; frequency *= STEP) {
    const value = curve(2 * Math.PI * frequency)
    if (before > 0 && value <= 0) return halved(curve, frequency / STEP, frequency)
    before = value
  }
  return 0
}

function halved(curve: (omega: number) => number, low: number, high: number): number {
  for (let i = 0; i < 30; i++) {
    const middle = (low + high) / 2
    if (curve(2 * Math.PI * middle) > 0) low = middle
    else high = middle
  }
  return (low + high) / 2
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

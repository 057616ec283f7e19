import type { DriverParams } from '../contract/simulation'
import { DENSITY, REFERENCE_PRESSURE, SOUND_SPEED } from './air'

// What follows from the values of a data sheet that lead (Small 1972).

/** Qts */
export const totalQOf = ({ Qes, Qms }: Pick<DriverParams, 'Qes' | 'Qms'>): number => (Qes * Qms) / (Qes + Qms)

/** dB SPL at 1 W and 1 m of the cone as a piston in a large baffle: p² = ρ ωs³ Vas / (4π² c² Qes). */
export function pistonSensitivity({ Fs, Vas, Qes }: Pick<DriverParams, 'Fs' | 'Vas' | 'Qes'>): number {
  const square = (DENSITY * (2 * Math.PI * Fs) ** 3 * (Vas / 1000)) / ((2 * Math.PI * SOUND_SPEED) ** 2 * Qes)
  return 10 * Math.log10(square / REFERENCE_PRESSURE ** 2)
}

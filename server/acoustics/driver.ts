import type { DriverParams } from '../../contract/simulation'
import { STIFFNESS } from '../../core/air'
import { magnitudeOfDb } from '../../core/signal/decibels'
import { pistonSensitivity, totalQOf } from '../../core/thiele-small'

/** What a data sheet says of a driver; `Cms` isn't needed. */
export interface DataSheet extends Omit<DriverParams, 'Cms'> {
  /** Hz from which a horn before the cone works; left out without one. The sensitivity then is that on the horn. */
  hornFrom?: number
}

/** One driver's moving parts and motor, in SI units and free of contradictions. */
export interface Driver {
  /** Fs, Hz */
  resonance: number
  /** Qts */
  totalQ: number
  /** Vas, m³ */
  equivalentVolume: number
  /** Re, Ω */
  resistance: number
  /** Le, H */
  inductance: number
  /** Bl, T·m */
  forceFactor: number
  /** Mms, kg; the air that moves with the cone is part of it */
  mass: number
  /** Cms, m/N */
  compliance: number
  /** Rms, N·s/m */
  friction: number
  /** Sd, m² */
  area: number
  /** Xmax, m one way */
  excursion: number
  /** Pe, W */
  power: number
  /** dB SPL at 1 W and 1 m */
  sensitivity: number
  /** What the cone's motion is multiplied by, so that the flat part of the curve lies at that sensitivity. */
  gain: number
  /** Hz from which a horn before the cone works; infinite without one */
  hornFrom: number
}

/**
 * A data sheet states the same driver twice, and the two rarely agree. Fs, Qes, Qms, Vas, Re and Sd lead, because
 * they decide the response in a box; Qts, Cms, Mms and Bl follow from them (Small 1972).
 */
export function consistentDriver(data: DataSheet): Driver {
  const omega = 2 * Math.PI * data.Fs
  const equivalentVolume = data.Vas / 1000
  // Cms = Vas / (ρc² Sd²), Mms = 1 / (ωs² Cms), Rms = ωs Mms / Qms, Bl² = ωs Mms Re / Qes
  const compliance = equivalentVolume / (STIFFNESS * data.Sd ** 2)
  const mass = 1 / (omega ** 2 * compliance)
  return {
    resonance: data.Fs,
    totalQ: totalQOf(data),
    equivalentVolume,
    resistance: data.Re,
    inductance: data.Le / 1000,
    forceFactor: Math.sqrt((omega * mass * data.Re) / data.Qes),
    mass,
    compliance,
    friction: (omega * mass) / data.Qms,
    area: data.Sd,
    excursion: data.Xmax,
    power: data.Pe,
    sensitivity: data.SPL_1W,
    gain: magnitudeOfDb(data.SPL_1W - pistonSensitivity(data)),
    hornFrom: data.hornFrom ?? Number.POSITIVE_INFINITY,
  }
}

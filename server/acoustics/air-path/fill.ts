import type { DuctSegment } from '../../../contract/network-segment'
import type { Shell } from '../../../contract/simulation'
import { HEAT_RATIO } from '../../../core/air'

/**
 * Damping material in air. Its fibres resist the flow, and they take up heat, so that the air between them is softer
 * and the volume seems larger: at most 1.4 times (Small 1972, Leach 1989).
 */
export interface Fill {
  /** Flow resistance per length at low frequencies, Pa·s/m² */
  resistance: number
  /** Share of the volume that is filled */
  share: number
}

export const NO_FILL: Fill = { resistance: 0, share: 0 }

/** What the cabinet's damping does to a chamber. A lining stands beside the flow, a filling in it. */
export const CHAMBER_FILL: Record<Shell['damping'], Fill> = {
  none: NO_FILL,
  foam: { resistance: 50, share: 0.05 },
  bitumen: { resistance: 50, share: 0.05 },
  polyester: { resistance: 500, share: 0.45 },
  wool: { resistance: 900, share: 0.6 },
}

/** Light is a lining of the walls, medium loose fibre, heavy a packed duct: about 1, 4 and 16 dB per metre in the bass. */
export const DUCT_FILL: Record<DuctSegment['fill'], Fill> = {
  none: NO_FILL,
  light: { resistance: 80, share: 0.1 },
  medium: { resistance: 400, share: 0.4 },
  heavy: { resistance: 1500, share: 0.8 },
}

/** Short waves are scattered too: from this frequency (rad/s) on the resistance grows with frequency. */
const SCATTERING = 2 * Math.PI * 300

/** Pa·s/m² */
export function flowResistance(fill: Fill, omega: number): number {
  return fill.resistance * (1 + omega / SCATTERING)
}

/** Above this frequency (rad/s) the fibres no longer follow the changes of temperature. */
const HEAT_EXCHANGE = 2 * Math.PI * 300

/** Real part of the factor by which filled air is softer; the imaginary part is −`heatLoss`. */
export function softening(fill: Fill, omega: number): number {
  return ((HEAT_RATIO - 1) * fill.share) / (1 + (omega / HEAT_EXCHANGE) ** 2)
}

export function heatLoss(fill: Fill, omega: number): number {
  return (softening(fill, omega) * omega) / HEAT_EXCHANGE
}

import type { BuiltPort } from '../cabinet'
import type { Driver } from '../driver'
import { filtersAt, NO_CORNERS } from '../linkwitz-riley'
import type { Response } from '../loudspeaker'

/**
 * Power (W) at which the cone reaches Xmax: behind its high-pass, or without one from `f3` (Hz) up. A gentle high-pass
 * leaves the longest stroke below its corner.
 */
export function excursionPower(
  { excursion, frequencies }: Response,
  driver: Driver,
  f3: number,
  corners = NO_CORNERS,
): number {
  const lowest = corners.crossoverLow ? 0 : f3
  const greatest = excursion.reduce((most, value, i) => {
    const frequency = frequencies[i]
    return frequency < lowest ? most : Math.max(most, value * filtersAt(corners, frequency).magnitude)
  }, 0)
  return (driver.excursion / greatest) ** 2
}

/** What passes the port, m³/s peak at 1 W. */
export const portFlow = (response: Response, { side }: BuiltPort): Float64Array =>
  side === 'rear' ? response.rearMouth : response.frontMouth

/** Highest peak air speed, m/s at 1 W, in an opening of `area` m². It grows with the square root of power. */
export function airSpeed(flow: Float64Array, area: number): number {
  return flow.reduce((most, value) => Math.max(most, value), 0) / area
}

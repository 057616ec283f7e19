import type { BuiltPort } from '../cabinet'
import type { Driver } from '../driver'
import type { Response } from '../loudspeaker'

/** Peak air speed, m/s, up to which a port stays quiet. */
export const QUIET_SPEED = 17

/** Peak air speed, m/s, above which turbulence holds the air of a port back: a rule of thumb. */
export const LAST_SPEED = 30

/** Power (W) at which the cone reaches Xmax at some frequency from `lowest` (Hz) up. */
export function excursionPower({ excursion, frequencies }: Response, driver: Driver, lowest: number): number {
  const greatest = excursion.reduce(
    (most, value, i) => (frequencies[i] < lowest ? most : Math.max(most, value)),
    0,
  )
  return (driver.excursion / greatest) ** 2
}

/** What passes the port, m³/s peak at 1 W. */
export const portFlow = (response: Response, { side }: BuiltPort): Float64Array =>
  side === 'rear' ? response.rearMouth : response.frontMouth

/** Highest peak air speed, m/s at 1 W, in an opening of `area` m². It grows with the square root of power. */
export function airSpeed(flow: Float64Array, area: number): number {
  return flow.reduce((most, value) => Math.max(most, value), 0) / area
}

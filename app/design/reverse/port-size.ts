import { DENSITY, REFERENCE_PRESSURE } from '../../../core/air'
import { LAST_SPEED } from '../../../core/limits'
import { totalQOf } from '../../../core/thiele-small'
import { holdsFrom, portedMagnitude, QL, type SmallSignal } from './box-response'

/** What decides how much air a driver sends through a port. */
export interface PortDriver extends SmallSignal {
  /** cm² */
  Sd: number
  /** mm */
  Xmax: number
  Qes: number
  Qms: number
  /** W */
  Pe: number
  /** dB SPL at 1 W and 1 m */
  SPL1W: number
}

interface Moved {
  /** Hz */
  frequency: number
  /** m³/s, peak at 1 W: what leaves the box, and what of it the cone and the port move (Small 1973) */
  cone: number
  port: number
}

/** From 10 Hz to two octaves above the tuning, where the port hardly works any more. */
function movedAir(Vb: number, Fb: number, driver: PortDriver): Moved[] {
  const magnitude = portedMagnitude(Vb, Fb, driver)
  // p = ωρU / 2πr in half space
  const pressure = Math.SQRT2 * REFERENCE_PRESSURE * 10 ** (driver.SPL1W / 20)
  const moved: Moved[] = []
  for (let frequency = 10; frequency < 4 * Fb; frequency *= 1.02) {
    const total = (pressure * magnitude(frequency)) / (frequency * DENSITY)
    const ratio = Fb / frequency
    moved.push({ frequency, port: total * ratio ** 2, cone: total * Math.hypot(1 - ratio ** 2, ratio / QL) })
  }
  return moved
}

/** Power (W) at the box's maximum level: the rated one, or what takes the cone to Xmax above F3. */
function highestPower(moved: Moved[], f3: number, { Sd, Xmax, Pe }: PortDriver): number {
  const strokes = moved.map(({ frequency, cone }) =>
    frequency < f3 ? 0 : cone / (Sd / 10_000) / (2 * Math.PI * frequency),
  )
  return Math.min(Math.max(Pe, 1), (Xmax / 1000 / Math.max(...strokes)) ** 2)
}

/** cm² */
const SMALLEST_AREA = 12

/** The air in a port that is long for its tuning is faster than this model of a short one has it. */
const LONG_PORT = 1.15

/**
 * Diameter (cm) of the round port whose air doesn't pass its last speed up to the box's maximum level. The form holds
 * half centimetres.
 */
export function suggestPortDiam(Vb: number, Fb: number, driver: PortDriver): number {
  // The simulation goes by these, whatever Qts was typed.
  const simulated = { ...driver, Qts: totalQOf(driver) }
  const moved = movedAir(Vb, Fb, simulated)
  const power = highestPower(moved, holdsFrom(Vb, Fb, simulated), simulated)
  const flow = LONG_PORT * Math.max(...moved.map(({ port }) => port)) * Math.sqrt(power)
  const area = Math.max(SMALLEST_AREA, (10_000 * flow) / LAST_SPEED)
  return Math.ceil(2 * Math.sqrt((4 * area) / Math.PI)) / 2
}

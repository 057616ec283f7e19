import type { Port } from '../../contract/simulation'
import { type Cabinet, type CabinetDesign, cabinetOf, withPort } from './cabinet'
import { consistentDriver, type DataSheet, type Driver } from './driver'
import { Loudspeaker, type Response } from './loudspeaker'
import { FREQUENCIES, levels, passbandLevel, reaches } from './results/curves'
import { excursionPower } from './results/limits'

/** A driver in its cabinet, computed over `FREQUENCIES`: what every simulation begins with. */
export interface SolvedCabinet {
  driver: Driver
  cabinet: Cabinet
  loudspeaker: Loudspeaker
  response: Response
  /** dB SPL */
  spl: number[]
  /** dB SPL at 1 W: the level that −3 dB counts from */
  reference: number
  /** Hz */
  f3: number
  /** W. A driver without rated power is judged at 1 W. */
  ratedPower: number
  /** W: the rated power, or what takes the cone to Xmax above F3 if that is less */
  power: number
  /** dB SPL at that power */
  maxSPL: number
  /** The same with a port of another size that keeps the tuning. */
  rebuilt: (port: Port) => Pick<SolvedCabinet, 'cabinet' | 'response'>
}

export function solvedCabinet(data: DataSheet, design: CabinetDesign): SolvedCabinet {
  const driver = consistentDriver(data)
  const cabinet = cabinetOf(driver, design)
  const loudspeaker = new Loudspeaker(driver, cabinet.rear, cabinet.front)
  const response = loudspeaker.respond(FREQUENCIES)
  const spl = levels(response)
  // A cone in the open air has the driver's own passband, unless its coil keeps all of the curve below it; a path
  // before the cone makes a passband of its own.
  const passband = passbandLevel(spl)
  const reference = cabinet.front.isOpenAir ? Math.min(driver.sensitivity, passband) : passband
  const f3 = reaches(FREQUENCIES, spl, reference - 3)
  const ratedPower = Math.max(1, driver.power)
  const power = Math.min(ratedPower, excursionPower(response, driver, f3))
  const maxSPL = reference + 10 * Math.log10(power)
  const rebuilt = (port: Port) => {
    const other = withPort(driver, design, cabinet, port)
    return { cabinet: other, response: new Loudspeaker(driver, other.rear, other.front).respond(FREQUENCIES) }
  }
  return { driver, cabinet, loudspeaker, response, spl, reference, f3, ratedPower, power, maxSPL, rebuilt }
}

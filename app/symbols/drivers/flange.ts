import { coneRadiusMm, FLANGE_PER_CONE } from '../../../core/geometry/cone'
import { cutOutFor, MM_PER_INCH } from '../../../core/geometry/openings'

/** Keeps the radii positive. There is no floor for legibility: a driver is drawn at its true size. */
const MIN_CONE_R_PX = 0.5

/** The radii of flange and cutout in px, from the basket's outer diameter in inches or, without one, the cone's cm². */
export function computeFlangeGeometry(sdCm2: number, basketIn: number, scale: number) {
  const coneMm = basketIn ? (basketIn * MM_PER_INCH) / 2 / FLANGE_PER_CONE : coneRadiusMm(sdCm2)
  const flange = FLANGE_PER_CONE * Math.max(MIN_CONE_R_PX, coneMm * scale)
  return { flange, cutout: cutOutFor(flange / FLANGE_PER_CONE, basketIn ? flange : 0) }
}

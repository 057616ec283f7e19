import type { HornDirectivity } from '../../../contract/multiway-result'
import { toRadians } from '../../../core/geometry/angles'

const FLOOR_DB = -40
const cosine = (degrees: number) => Math.cos(toRadians(degrees))

/** Level in dB of a cosⁿ lobe that is at half its pressure (−6.02 dB) at the half-beamwidth. */
export function polarLobeDb(angleDeg: number, halfBeamwidthDeg: number): number {
  const n = Math.log(0.5) / Math.log(Math.max(cosine(Math.max(halfBeamwidthDeg, 1)), 1e-6))
  const c = cosine(angleDeg)
  return c <= 0.001 ? FLOOR_DB : Math.max(20 * n * Math.log10(c), FLOOR_DB)
}

/** A low, a middle and a high point of the range in which the horn controls its pattern. */
export function polarPicks(curve: HornDirectivity['curve']): HornDirectivity['curve'] {
  const controlled = curve.filter(({ DI }) => DI > 3)
  const points = controlled.length ? controlled : curve
  return [0.1, 0.5, 0.9].flatMap(share => points[Math.floor(points.length * share)] ?? [])
}

import { SOUND_SPEED } from '../../../../core/air'
import type { LoudspeakerModel } from '../loudspeakers/loudspeaker-model'

/** Speed of sound, m/s. */
export const C = SOUND_SPEED
/** What a blocked direct path loses, dB. */
export const WALL_BLOCK_DB = 18
/** No listener counts as closer to a source than this, m. */
export const NEAREST_M = 0.3

/** Air absorption: Hz, dB per metre. */
const AIR = [
  [125, 0.0004],
  [250, 0.001],
  [500, 0.002],
  [1000, 0.005],
  [2000, 0.01],
  [4000, 0.025],
  [8000, 0.08],
  [16000, 0.25],
] as const

/** Air absorption in dB per metre, linear between the rows of `AIR` on a logarithmic frequency axis. */
export function airDb(f: number): number {
  const above = AIR.findIndex(([row]) => row >= f)
  if (above === 0) return AIR[0][1]
  if (above < 0) return AIR[AIR.length - 1][1]
  const [[f0, a0], [f1, a1]] = [AIR[above - 1], AIR[above]]
  return a0 + ((a1 - a0) * Math.log(f / f0)) / Math.log(f1 / f0)
}

/** The deepest loss of a parametric beam, dB. */
export const BEAM_FLOOR_DB = -30

/** The beam `bw` (full angle at −6 dB) as it is at `f`: below `fc` it widens, up to all round. */
export const beamwidthAt = (bw: number, fc: number, f: number) => Math.min(360, bw * Math.max(1, fc / f))

/** Loss at `ang` degrees off the axis of a beam: 6 dB at half its width, growing with the square of the angle. */
export const beamDb = (ang: number, beamwidth: number) =>
  beamwidth >= 360 ? 0 : Math.max(BEAM_FLOOR_DB, -6 * (ang / (beamwidth / 2)) ** 2)

export const dirDbParametric = (ang: number, bw: number, fc: number, f: number) =>
  beamDb(ang, beamwidthAt(bw, fc, f))

const LEAK_FROM_HZ = 40
const LEAK_FULL_HZ = 100

/** The loss straight behind a box at `f`: none up to 40 Hz, all of it from 100 Hz. */
export function rearLossAt(m: LoudspeakerModel, f: number): number {
  const full = m.rearLeak?.at100Hz || 0
  if (f <= LEAK_FROM_HZ) return 0
  if (f >= LEAK_FULL_HZ) return full
  return (full * Math.log(f / LEAK_FROM_HZ)) / Math.log(LEAK_FULL_HZ / LEAK_FROM_HZ)
}

/** Extra loss behind a box, growing from its side (90°) to its back (180°). */
export const rearLeakDb = (m: LoudspeakerModel, angH: number, f: number) =>
  angH <= 90 ? 0 : (-rearLossAt(m, f) * (angH - 90)) / 90

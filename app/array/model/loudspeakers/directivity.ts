import { clamp } from '../../../../core/numbers'
import { beamDb, beamwidthAt, rearLeakDb } from '../prediction/propagation'
import type { HornDirectivity, LoudspeakerModel } from './loudspeaker-model'
import { type PolarTable, polarKey } from './polar-table'

export type Axis = 'H' | 'V'

/**
 * The loss in dB at `ang` degrees off one axis of a model: from its measured table, else from its horn, else from
 * the parametric beam (`bw`, `fc`). The rear leak comes on top on the horizontal axis, but never for a horn.
 */
export function dirDb(
  m: LoudspeakerModel,
  axis: Axis,
  ang: number,
  bw: number,
  fc: number,
  f: number,
): number {
  const table = polarOf(m, axis)
  const loss = table ? dirDbTable(table, ang, f) : beamDb(ang, beamwidth(m, axis, bw, fc, f))
  return loss + (axis === 'H' && leaksBehind(m) ? rearLeakDb(m, ang, f) : 0)
}

export const polarOf = (m: LoudspeakerModel, axis: Axis) => (axis === 'H' ? m.polarH : m.polarV)

/** Whether the rear leak comes on top of the horizontal axis: not for a horn without a measured table. */
export const leaksBehind = (m: LoudspeakerModel) => Boolean(m.polarH || !m.hornDirectivity)

/** The full −6 dB angle at `f` of an axis without a measured table, 360 all round. */
export function beamwidth(m: LoudspeakerModel, axis: Axis, bw: number, fc: number, f: number): number {
  const horn = m.hornDirectivity
  if (!horn) return beamwidthAt(bw, fc, f)
  if (f < horn.crossoverLow) return 360
  const coverage = axis === 'H' ? 'coverageH' : 'coverageV'
  // A simulated angle already holds at `f`: it isn't widened again.
  if (horn.coverageCurve.length) return coverageAt(horn.coverageCurve, coverage, f)
  return beamwidthAt(horn[coverage], axis === 'H' ? horn.fcH_mouth : horn.fcV_mouth, f)
}

function coverageAt(
  curve: HornDirectivity['coverageCurve'],
  coverage: 'coverageH' | 'coverageV',
  f: number,
): number {
  const i = curve.findIndex((point, i) => i > 0 && curve[i - 1].freq <= f && f <= point.freq)
  const [low, high] = i > 0 ? [curve[i - 1], curve[i]] : [curve[0], curve[curve.length - 1]]
  const share = clamp(logShare(low.freq, high.freq, f), 0, 1)
  return low[coverage] + (high[coverage] - low[coverage]) * share
}

/** Where `f` lies between two frequencies on a logarithmic axis, 0 when they are one. */
const logShare = (low: number, high: number, f: number) =>
  low === high ? 0 : Math.log(f / low) / Math.log(high / low)

/** The bracket of `f` in ascending frequencies; the ends hold outside. */
function bracket(freqs: readonly number[], f: number): [low: number, high: number] {
  const last = freqs.length - 1
  if (f <= freqs[0]) return [0, 0]
  if (f >= freqs[last]) return [last, last]
  const high = freqs.findIndex(freq => f <= freq)
  return [high - 1, high]
}

/** The table's level at the nearest measured angle (the smaller one on a tie), between its frequencies. */
export function dirDbTable(table: PolarTable, angDeg: number, f: number): number {
  return tableRow(table, f)(nearestAngle(table.angles, angDeg))
}

/** Index of the angle nearest to |angDeg| in ascending angles, the smaller one on a tie. */
export function nearestAngle(angles: readonly number[], angDeg: number): number {
  const ang = Math.abs(angDeg)
  let [below, above] = [0, angles.length - 1]
  while (above - below > 1) {
    const middle = (below + above) >> 1
    if (angles[middle] <= ang) below = middle
    else above = middle
  }
  return angles[above] - ang < ang - angles[below] ? above : below
}

/** The table at one frequency: level in dB by the index of a measured angle. */
export function tableRow(table: PolarTable, f: number): (angle: number) => number {
  const [low, high] = bracket(table.freqs, f).map(i => table.freqs[i])
  const share = logShare(low, high, f)
  const at = (freq: number, angle: number) => table.grid.get(polarKey(freq, table.angles[angle])) ?? 0
  return angle => at(low, angle) + (at(high, angle) - at(low, angle)) * share
}

/** The model's level at `f` relative to `spl`: from its curve, else rolled off beyond `low` and `high`. */
export function rollDb(m: LoudspeakerModel, f: number): number {
  if (m.splCurve?.length) {
    const freqs = m.splCurve.map(([freq]) => freq)
    const [low, high] = bracket(freqs, f)
    const [from, to] = [m.splCurve[low][1], m.splCurve[high][1]]
    return from + (to - from) * logShare(freqs[low], freqs[high], f) - m.spl
  }
  const high = m.high || 20000
  let roll = 0
  if (f < m.low) roll -= 12 * Math.log2(m.low / f)
  if (f > high) roll -= (m.lpfSlopeDbOct || 12) * Math.log2(f / high)
  return roll
}

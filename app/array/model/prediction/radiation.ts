import {
  type Axis,
  beamwidth,
  leaksBehind,
  nearestAngle,
  polarOf,
  rollDb,
  tableRow,
} from '../loudspeakers/directivity'
import type { LoudspeakerModel } from '../loudspeakers/loudspeaker-model'
import { airDb, BEAM_FLOOR_DB, C, rearLossAt } from './propagation'
import type { SoundPath } from './sound-path'
import { addTurned, decay } from './wave-tables'

/** Nepers per decibel. Losses are in nepers here: a loss of x leaves e^−x of the amplitude. */
const NEPER = Math.LN10 / 20
const DEEPEST = -BEAM_FLOOR_DB * NEPER

/** What the air does to sound, at each frequency of a prediction. */
export interface Air {
  /** Np per m. */
  loss: Float64Array
  /** Turns of phase per m. */
  turns: Float64Array
}

export const airAt = (freqs: readonly number[]): Air => ({
  loss: Float64Array.from(freqs, f => airDb(f) * NEPER),
  turns: Float64Array.from(freqs, f => f / C),
})

/** How a model radiates over fixed frequencies, made ready so that a path costs a few multiplications for each. */
export interface Radiation {
  /** What it was made from: imports change models in place. */
  traits: readonly unknown[]
  H: AxisLoss
  V: AxisLoss
  /** Np per degree behind the box's side. */
  behind: Float64Array
  /** The model's own response, dB. */
  roll: number[]
}

interface AxisLoss {
  /** Np per squared degree off axis, down to `DEEPEST`. */
  curve: Float64Array
  /** Measured instead: Np by angle, then by frequency. */
  table: { angles: readonly number[]; losses: Float64Array } | null
}

export function radiationOf(m: LoudspeakerModel, freqs: readonly number[]): Radiation {
  const leaks = leaksBehind(m)
  return {
    traits: traitsOf(m),
    H: axisLoss(m, 'H', freqs),
    V: axisLoss(m, 'V', freqs),
    behind: Float64Array.from(freqs, f => (leaks ? (rearLossAt(m, f) / 90) * NEPER : 0)),
    roll: freqs.map(f => rollDb(m, f)),
  }
}

const traitsOf = (m: LoudspeakerModel): readonly unknown[] => [
  ...[m.bwH, m.fcH, m.bwV, m.fcV, m.rearLeak?.at100Hz, m.hornDirectivity, m.polarH, m.polarV],
  ...[m.spl, m.low, m.high, m.lpfSlopeDbOct, m.splCurve],
]

export function radiatesLike(radiation: Radiation, m: LoudspeakerModel): boolean {
  const traits = traitsOf(m)
  return radiation.traits.every((trait, i) => trait === traits[i])
}

function axisLoss(m: LoudspeakerModel, axis: Axis, freqs: readonly number[]): AxisLoss {
  const [bw, fc] = axis === 'H' ? [m.bwH, m.fcH] : [m.bwV, m.fcV]
  const curve = Float64Array.from(freqs, f => {
    const beam = beamwidth(m, axis, bw, fc, f)
    return beam >= 360 ? 0 : (6 / (beam / 2) ** 2) * NEPER
  })
  const polar = polarOf(m, axis)
  if (!polar) return { curve, table: null }
  const rows = freqs.map(f => tableRow(polar, f))
  const losses = polar.angles.flatMap((_, angle) => rows.map(levelAt => -levelAt(angle) * NEPER))
  return { curve, table: { angles: polar.angles, losses: Float64Array.from(losses) } }
}

/**
 * Adds what a path brings from a cabinet that plays at 0 dB without delay: the complex pressure at each frequency,
 * real and imaginary part in turn, from `at` on. `gain` is 1 unless something stands in the way.
 */
export function addPressure(
  field: Float64Array,
  at: number,
  { r, angH, angV }: SoundPath,
  gain: number,
  { H, V, behind }: Radiation,
  { loss, turns }: Air,
): void {
  const [squareH, squareV, degreesBehind] = [angH * angH, angV * angV, Math.max(0, angH - 90)]
  const [tableH, tableV] = [H.table?.losses, V.table?.losses]
  const rowH = H.table ? nearestAngle(H.table.angles, angH) * loss.length : 0
  const rowV = V.table ? nearestAngle(V.table.angles, angV) * loss.length : 0
  const near = gain / r
  for (let i = 0; i < loss.length; i++) {
    const lossH = tableH ? tableH[rowH + i] : Math.min(DEEPEST, H.curve[i] * squareH)
    const lossV = tableV ? tableV[rowV + i] : Math.min(DEEPEST, V.curve[i] * squareV)
    const amplitude = near * decay(lossH + lossV + behind[i] * degreesBehind + loss[i] * r)
    addTurned(field, at + 2 * i, amplitude, turns[i] * r)
  }
}

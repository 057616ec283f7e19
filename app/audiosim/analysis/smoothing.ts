import type { MeasuredPoint } from '../files/dataset'
import { wholePhase } from './whole-phase'

/** From this fraction on the window is too narrow to matter. */
const TOO_FINE = 48

/**
 * For every i the sum of (1 − (places[i] − places[j])) · values[j] over the j ≤ i that lie within 1 of it.
 *
 * The weight is linear in the place, so running sums of v and of offset · v give each window in constant time. They
 * start anew in every cell between two whole places: a window is then the head of one cell and the tail of the one
 * before. Nothing is ever subtracted from a sum, so a wild value spoils only the windows that hold it.
 */
function risingSums(places: Float64Array, values: Float64Array): Float64Array {
  const n = places.length
  const [tail, tailMoment, sums] = [new Float64Array(n), new Float64Array(n), new Float64Array(n)]
  for (let i = n - 1; i >= 0; i--) {
    const cell = Math.floor(places[i])
    const goesOn = i + 1 < n && places[i + 1] < cell + 1
    tail[i] = values[i] + (goesOn ? tail[i + 1] : 0)
    tailMoment[i] = (places[i] - cell) * values[i] + (goesOn ? tailMoment[i + 1] : 0)
  }
  for (let i = 0, first = 0, head = 0, headMoment = 0; i < n; i++) {
    const cell = Math.floor(places[i])
    if (i > 0 && places[i - 1] < cell) head = headMoment = 0
    const offset = places[i] - cell
    head += values[i]
    headMoment += offset * values[i]
    while (places[i] - places[first] >= 1) first++
    sums[i] = (1 - offset) * head + headMoment
    if (places[first] < cell) sums[i] += tailMoment[first] - offset * tail[first]
  }
  return sums
}

/** The whole triangle: its falling side is the rising side of the mirrored list. Both count the point itself. */
function triangleSums(places: Float64Array, values: Float64Array): Float64Array {
  const last = places.length - 1
  const mirrored = new Float64Array(places.length)
  for (let i = 0; i <= last; i++) mirrored[i] = -places[last - i]
  const sums = risingSums(places, values)
  const falling = risingSums(mirrored, values.slice().reverse())
  for (let i = 0; i <= last; i++) sums[i] += falling[last - i] - values[i]
  return sums
}

/** Each point becomes the mean of a triangular window 1/fraction octave wide. The phase comes back unwrapped. */
export function smoothFractionalOctave(rows: MeasuredPoint[], fraction?: number): MeasuredPoint[] {
  if (!fraction || fraction >= TOO_FINE) return rows
  const [places, values] = [new Float64Array(rows.length), new Float64Array(rows.length)]
  for (let i = 0; i < rows.length; i++) {
    // In half widths of the window.
    places[i] = 2 * fraction * Math.log2(rows[i].frequencyHz)
    values[i] = rows[i].value
  }
  const weights = triangleSums(places, new Float64Array(rows.length).fill(1))
  const levels = triangleSums(places, values)
  const unwrapped = wholePhase(rows)
  const phases = unwrapped && triangleSums(places, new Float64Array(unwrapped))
  return rows.map(({ frequencyHz }, i) => ({
    frequencyHz,
    value: levels[i] / weights[i],
    phaseDeg: phases && phases[i] / weights[i],
  }))
}

// For tests and benchmarks.
import { wrapTo180 } from '../../../core/signal/phase'
import type { MeasuredPoint } from '../files/dataset'
import { wholePhase } from './whole-phase'

/** Points written as "100 85 -12, 200 86": frequency, value and perhaps phase. */
export const points = (written: string): MeasuredPoint[] =>
  written.split(',').map(point => {
    const [frequencyHz, value, phaseDeg = null] = point.trim().split(' ').map(Number)
    return { frequencyHz, value, phaseDeg }
  })

/** What a measuring program exports of a loudspeaker 3 ms away with one reflection: evenly spaced up to 24 kHz. */
export const roomSweep = (count: number): MeasuredPoint[] =>
  Array.from({ length: count }, (_, i) => {
    const frequencyHz = (24_000 * (i + 1)) / count
    const comb = 10 * Math.log10(1.49 + 1.4 * Math.cos(2 * Math.PI * frequencyHz * 0.0047))
    const value = 94 + comb - 10 * Math.log10(1 + (45 / frequencyHz) ** 4)
    return { frequencyHz, value, phaseDeg: wrapTo180(-360 * frequencyHz * 0.003) }
  })

/** Fractional-octave smoothing as it is defined: every window is scanned. The rows must have a phase. */
export function smoothByScanning(rows: MeasuredPoint[], fraction: number): MeasuredPoint[] {
  const octaves = rows.map(row => Math.log2(row.frequencyHz))
  const phases = wholePhase(rows)!
  const weightOf = (i: number, j: number) => 1 - Math.abs(octaves[j] - octaves[i]) * 2 * fraction
  let first = 0
  return rows.map(({ frequencyHz }, i) => {
    while (weightOf(i, first) < 0) first++
    let [weights, value, phase] = [0, 0, 0]
    for (let j = first; j < rows.length; j++) {
      const weight = weightOf(i, j)
      if (weight < 0) break
      weights += weight
      value += weight * rows[j].value
      phase += weight * phases[j]
    }
    return { frequencyHz, value: value / weights, phaseDeg: phase / weights }
  })
}

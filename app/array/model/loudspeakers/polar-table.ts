import { rounded } from '../../../../core/numbers'

/** Measured directivity of one axis of a loudspeaker, in dB relative to on axis. */
export interface PolarTable {
  /** Hz, ascending. */
  freqs: number[]
  /** Degrees off axis, ascending, without a sign: both sides fold together. */
  angles: number[]
  /** Level by `polarKey(frequency, angle)`. A pair without an entry counts as 0 dB. */
  grid: Map<string, number>
}

/** Degrees. Beyond it, what reads as an angle is a frequency: the table lies on its side. */
export const FULL_CIRCLE = 360

/** The grid's key, as it is saved: 1000 Hz and 7.5° give "1000|7.5". */
export const polarKey = (freq: number, angle: number) => `${freq}|${angle}`

/** A table whose levels were measured in dB SPL or dBFS: at each frequency the level at 0° is taken off the others. */
export function relativeToAxis({ freqs, angles, grid }: PolarTable): PolarTable {
  const relative = new Map(grid)
  for (const freq of freqs) {
    const onAxis = grid.get(polarKey(freq, 0))
    if (!onAxis) continue
    for (const angle of angles) {
      const level = grid.get(polarKey(freq, angle))
      if (level !== undefined) relative.set(polarKey(freq, angle), rounded(level - onAxis, 3))
    }
  }
  return { freqs, angles, grid: relative }
}

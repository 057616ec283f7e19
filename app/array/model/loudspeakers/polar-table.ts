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

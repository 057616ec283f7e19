import type { Point } from '../../../core/geometry/outline'

/** Every value of the result over its frequency; a missing curve has no points. */
export const curve = (frequencies: number[], values: number[] = [], raise = 0): Point[] =>
  values.map((value, i) => ({ x: frequencies[i], y: value + raise }))

/** What rated power adds to a level at 1 W: 10·log10(P) dB. An empty or lower power adds nothing. */
export const powerGain = (watts: number): number => 10 * Math.log10(Math.max(watts, 1))

import { firstPast } from '../../../core/numbers'

/** The first index of ascending frequencies that is not below `hertz`; their number when all are. */
export const firstFrom = (freqs: ArrayLike<number>, hertz: number) =>
  firstPast(freqs.length, index => freqs[index] >= hertz)

/** The index of the ascending frequency nearest to `hertz` on a logarithmic scale; the lower of two as near. */
export function nearestInPitch(freqs: ArrayLike<number>, hertz: number): number {
  const above = Math.min(firstFrom(freqs, hertz), freqs.length - 1)
  if (above <= 0) return 0
  // Below 1 Hz everything counts as 1 Hz: 0 Hz has no logarithm.
  const distance = (index: number) => Math.abs(Math.log(Math.max(freqs[index], 1) / Math.max(hertz, 1)))
  return distance(above - 1) <= distance(above) ? above - 1 : above
}

export const isAudible = (hertz: number) => hertz >= 20 && hertz <= 20_000

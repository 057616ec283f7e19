import { between } from '../../../core/signal/interpolation'
import type { Viewport } from './viewport'

export interface Curve {
  x: readonly number[]
  /** A missing value is a gap. */
  y: readonly (number | null)[]
}

export interface XAxis {
  logX: boolean
  xMin: number
  xMax: number
}

export type Range = readonly [from: number, to: number]

/** Exact at the ends of the data, so that rounding never loses the first or last point. */
export function visibleRange({ logX, xMin, xMax }: XAxis, { x0, x1 }: Viewport): Range {
  const at = (share: number) =>
    logX && share < 1 ? xMin * (xMax / xMin) ** share : between(xMin, xMax, share)
  return [at(x0), at(x1)]
}

const HEADROOM = 0.08

/** What the curves reach within the visible range, with some room above and below. */
export function valueRange(curves: readonly Curve[], [from, to]: Range): Range {
  let [low, high] = [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY]
  for (const { x, y } of curves) {
    y.forEach((value, i) => {
      if (value === null || !Number.isFinite(value) || x[i] < from || x[i] > to) return
      low = Math.min(low, value)
      high = Math.max(high, value)
    })
  }
  if (low > high) [low, high] = [0, 0]
  // Smoothing a flat curve leaves it flat but for the last digits, which must not fill the chart.
  if (high - low <= 1e-9 * Math.abs(high)) [low, high] = [low - 1, high + 1]
  const room = HEADROOM * (high - low)
  return [low - room, high + room]
}

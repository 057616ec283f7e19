import type { Curve } from './chart-ranges'

/**
 * The unbroken runs of a curve as indices of its points. Of the points that share a pixel column only the first,
 * the lowest, the highest and the last are kept: the picture is the same, however many points the file has.
 */
export function thinnedRuns({ x, y }: Curve, columnOf: (x: number) => number): number[][] {
  const runs: number[][] = []
  const isDrawn = (i: number) => Number.isFinite(y[i])
  for (let first = 0; first < x.length; first++) {
    if (!isDrawn(first)) continue
    if (!isDrawn(first - 1)) runs.push([])
    const column = columnOf(x[first])
    let [lowest, highest, last] = [first, first, first]
    while (isDrawn(last + 1) && columnOf(x[last + 1]) === column) {
      last++
      if (y[last]! < y[lowest]!) lowest = last
      if (y[last]! > y[highest]!) highest = last
    }
    runs[runs.length - 1].push(
      ...new Set([first, Math.min(lowest, highest), Math.max(lowest, highest), last]),
    )
    first = last
  }
  return runs
}

/**
 * The unbroken runs of a curve as indices of its points. Of those that share a pixel column only the first, the lowest,
 * the highest and the last are kept: the picture is the same, and a file's curve may have a hundred there.
 */
export function thinnedRuns(
  x: ArrayLike<number>,
  y: ArrayLike<number | null>,
  columnOf: (x: number) => number,
): number[][] {
  const runs: number[][] = []
  const isDrawn = (i: number) => Number.isFinite(y[i])
  for (let first = 0, last = 0; first < x.length; first = last + 1) {
    last = first
    if (!isDrawn(first)) continue
    if (!isDrawn(first - 1)) runs.push([])
    const run = runs[runs.length - 1]
    const column = columnOf(x[first])
    let [lowest, highest] = [first, first]
    while (isDrawn(last + 1) && columnOf(x[last + 1]) === column) {
      last++
      if (y[last]! < y[lowest]!) lowest = last
      if (y[last]! > y[highest]!) highest = last
    }
    run.push(first)
    for (const next of [Math.min(lowest, highest), Math.max(lowest, highest), last])
      if (next > run[run.length - 1]) run.push(next)
  }
  return runs
}

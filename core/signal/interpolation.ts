/** The value at share `t` of the way from `from` to `to`; exact at both ends. */
export const between = (from: number, to: number, t: number) => (t === 1 ? to : from + t * (to - from))

/**
 * In a list that ascends by `keyOf`: the lower of the two neighbours around `target`. Beyond either end it is the
 * lower one of the outermost pair.
 */
export function lowerNeighbour<T>(items: ArrayLike<T>, keyOf: (item: T) => number, target: number): number {
  let [low, high] = [0, items.length - 1]
  while (high - low > 1) {
    const middle = (low + high) >> 1
    if (keyOf(items[middle]) <= target) low = middle
    else high = middle
  }
  return low
}

/** The value between `low` and `high` at which `holds` turns from true to false, found by halving. */
export function turningPoint(low: number, high: number, holds: (value: number) => boolean): number {
  let [from, to] = [low, high]
  // 40 halvings leave a millionth of a millionth of the range.
  for (let i = 0; i < 40; i++) {
    const middle = (from + to) / 2
    if (holds(middle)) from = middle
    else to = middle
  }
  return from
}

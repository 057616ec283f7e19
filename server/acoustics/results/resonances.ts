import { magnitudeOfDb } from '../../../core/signal/decibels'
import { curveOf } from './curves'

/** On the frequency grid: what is thinner than a sixth of an octave is narrow, and it lifts a third on either side. */
const [NARROW, REACH] = [6, 12]

/** Whether the curve peaks here and has lost a decibel on both sides within the width of a narrow resonance. */
function isNarrowPeak(levels: readonly number[], top: number): boolean {
  const isNear = (i: number) => levels[i] > levels[top] - 1
  if (levels[top - 1] > levels[top] || levels[top + 1] > levels[top]) return false
  let [first, last] = [top, top]
  while (isNear(first - 1)) first--
  while (isNear(last + 1)) last++
  return first > 0 && last < levels.length - 1 && last - first + 1 < NARROW
}

/**
 * Factors that take the narrow resonances out of a loudspeaker's curve, such as that of a port as an open pipe, and are
 * 1 elsewhere. The hump of a box at its tuning is wider, and stays.
 */
export function calmingFactors(levels: readonly number[]): number[] {
  const ceiling = levels.map(() => Number.POSITIVE_INFINITY)
  levels.forEach((_, top) => {
    if (!isNarrowPeak(levels, top)) return
    const [first, last] = [Math.max(0, top - REACH), Math.min(levels.length - 1, top + REACH)]
    ceiling.fill(Math.min(levels[first], levels[last]), first, last + 1)
  })
  return curveOf(levels.length, i => magnitudeOfDb(Math.min(0, ceiling[i] - levels[i])))
}

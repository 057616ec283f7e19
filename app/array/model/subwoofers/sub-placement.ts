import { mean, rounded } from '../../../../core/numbers'
import { type ArrayProject, isSubGroup, type SubGroup } from '../array-project'
import type { Sub } from './sub-speakers'

/** Boxes whose `x` differs by less stand one behind the other, m. */
const ONE_LINE = 0.01

/**
 * Puts subwoofers in a straight line, in the order in which they stand, about their present middle: side by side, or on
 * the axis "z" one behind the other. `spacingM` in m.
 */
export function subComposerArrange(subs: readonly Sub[], spacingM: number, axis: string): void {
  if (!(spacingM > 0) || subs.length < 2) return
  const along = axis === 'z' ? 'z' : 'x'
  const middle = mean(subs.map(sub => sub[along]))
  const inOrder = subs.toSorted((a, b) => a[along] - b[along])
  // A diagonal would throw the sound to one side.
  const column = mean(subs.map(({ x }) => x))
  if (along === 'z') for (const sub of subs) sub.x = column
  for (const [i, sub] of inOrder.entries()) sub[along] = middle + (i - (subs.length - 1) / 2) * spacingM
}

/** Brings subwoofers that stand one behind the other to one depth: spread sideways as they are, they would make a diagonal. */
export function closeColumn(subs: readonly Sub[]): void {
  if (subs.some(({ x }) => Math.abs(x - subs[0].x) > ONE_LINE)) return
  const depth = mean(subs.map(({ z }) => z))
  for (const sub of subs) sub.z = depth
}

/**
 * For a group whose cabinets were moved by themselves: its anchor goes to their middle and its grid takes over their mean
 * spacings, so that the next layout stands where they were moved to and resembles it.
 */
export function fitGridToCabinets(group: SubGroup): void {
  const { subgrid, elementX = [], elementZ = [] } = group
  if (!elementX.length || !elementZ.length) return
  group.x = rounded(mean(elementX), 3)
  group.z = rounded(Math.max(...elementZ), 3)
  if (subgrid.layout === 'stack') return
  const { rows, perRow } = subgrid
  if (!(rows >= 1 && perRow >= 1) || elementX.length !== rows * perRow) return
  const ofRow = (list: readonly number[], r: number) => list.slice(r * perRow, (r + 1) * perRow)
  const eachRow = Array.from({ length: rows }, (_, r) => r)
  if (perRow > 1) subgrid.spacingX = rounded(mean(eachRow.flatMap(r => gaps(ofRow(elementX, r)))), 3)
  if (rows > 1) subgrid.spacingZ = rounded(mean(gaps(eachRow.map(r => mean(ofRow(elementZ, r))))), 3)
}

/** How far the nearest other group stands toward the audience, m: negative behind this one, null without any. */
export function nearestGroupDistanceZ(group: SubGroup, { spk }: ArrayProject): number | null {
  const distances = spk.filter(other => other !== group && isSubGroup(other)).map(({ z }) => z - group.z)
  if (!distances.length) return null
  return distances.reduce((nearest, distance) =>
    Math.abs(distance) < Math.abs(nearest) ? distance : nearest,
  )
}

const gaps = (values: readonly number[]) => values.slice(1).map((value, i) => Math.abs(value - values[i]))

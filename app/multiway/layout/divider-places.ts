import { storedNumber } from '../../../core/numbers'
import type { GroupLayoutEntry } from './group-layout'

/** Share of the depth within which two groups stand side by side, and need no panel between them. */
const SAME_DEPTH = 0.02

/** One panel halfway between every two groups that follow each other in depth. Its key names the front one first. */
export function dividerPlaces(
  layout: readonly GroupLayoutEntry[],
): { key: string; label: string; nz: number }[] {
  const depth = ({ grp }: GroupLayoutEntry) => storedNumber(grp.acousticOffset)
  const frontToBack = layout.toSorted((a, b) => depth(a) - depth(b))
  return frontToBack.slice(1).flatMap((back, i) => {
    const front = frontToBack[i]
    if (back.nz - front.nz < SAME_DEPTH) return []
    const label = `Sekat ${front.grp.label ?? ''}/${back.grp.label ?? ''}`
    return { key: `${front.grp.id}:${back.grp.id}`, label, nz: (front.nz + back.nz) / 2 }
  })
}

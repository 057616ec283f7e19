import { ALIGNMENT_DEPTH } from '../../../core/geometry/openings'
import { storedNumber } from '../../../core/numbers'
import { takesShare } from '../../../core/takes-share'
import type { GroupLayoutEntry } from './group-layout'

/** Share of the depth within which two groups are drawn side by side, however far back they were typed. */
const SAME_DEPTH = 0.02

/** A tweeter needs no chamber, and behind a horn the depth is that of its throat. */
const hasChamber = ({ grp }: GroupLayoutEntry) => takesShare(grp) && !grp.horn

/** One panel halfway between every two cones that follow each other in depth. Its key names the front one first. */
export function dividerPlaces(
  layout: readonly GroupLayoutEntry[],
): { key: string; label: string; nz: number }[] {
  const depth = ({ grp }: GroupLayoutEntry) => Math.max(0, storedNumber(grp.acousticOffset))
  const frontToBack = layout.filter(hasChamber).sort((a, b) => depth(a) - depth(b))
  return frontToBack.slice(1).flatMap((back, i) => {
    const front = frontToBack[i]
    if (depth(back) - depth(front) <= ALIGNMENT_DEPTH || back.nz - front.nz < SAME_DEPTH) return []
    const label = `Sekat ${front.grp.label ?? ''}/${back.grp.label ?? ''}`
    return { key: `${front.grp.id}:${back.grp.id}`, label, nz: (front.nz + back.nz) / 2 }
  })
}

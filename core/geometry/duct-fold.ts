import type { NetworkSegment } from '../../contract/network-segment'
import { storedNumber } from '../numbers'

/** Degrees by which a path folds where segment `i` begins: only there does a duct turn, and only against another duct. */
export const foldAt = (path: readonly NetworkSegment[], i: number): number => {
  const [earlier, later] = [path[i - 1], path[i]]
  return earlier?.type === 'duct' && later?.type === 'duct' ? storedNumber(later.turnAngle) : 0
}

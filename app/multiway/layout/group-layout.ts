import { type DriverGroup, groupColor } from '../../../contract/driver-group'
import type { Place } from '../../../core/geometry/interior/element-place'
import { clamp, storedNumber } from '../../../core/numbers'
import { type MarkerBox, offWalls } from '../../design/network/segment-places'
import { ensureGroupArrayUnits, groupHasRealUnitPositions } from './array-units'
import { movedBy } from './offsets'

/** Where a group is drawn in the cavity. The simulation gets the group's offsets instead. */
export interface GroupLayoutEntry extends Place {
  /** The live record. */
  grp: DriverGroup
  index: number
  /** Null for a group of one driver. */
  units: (Place & { unitIndex: number })[] | null
  /** Tells its chamber: the first driver's place once somebody has moved one, as about a midrange's box. */
  inChamber: Place
  color: string
}

/** Where a group's own offsets count from: on the baffle's centre line, a little above mid-height. */
export const GROUP_ORIGIN: Place = { nx: 0.5, ny: 0.55, nz: 0 }

/** mm of depth from which two low groups stand behind each other, as a cardioid pair does. */
const BEHIND_EACH_OTHER = 50

const isCentreBand = ({ band }: DriverGroup) => band === 'mid' || band === 'high'

/** The place of group `index` when all `n` are spread evenly across the baffle. */
export const baseLateralNx = (index: number, n: number): number =>
  n <= 1 ? 0.5 : 0.15 + (0.7 * index) / (n - 1)

/** Whether a group's offset says where it stands across the baffle, 0 being the middle. */
export const isPlacedAcross = ({ lateralOffset, isCentred }: DriverGroup) =>
  Boolean(isCentred || storedNumber(lateralOffset))

/** Across the baffle, for a group without a lateral offset: mid and high groups cluster, low ones spread. */
export function defaultLateralNx(
  group: DriverGroup,
  index: number,
  n: number,
  centreRank: number,
  centreCount: number,
  lowGroups: readonly DriverGroup[],
): number {
  if (isCentreBand(group)) return centreCount <= 1 ? 0.5 : 0.44 + (0.12 * centreRank) / (centreCount - 1)
  const depth = storedNumber(group.acousticOffset)
  const isStaggered = lowGroups.some(
    low => Math.abs(storedNumber(low.acousticOffset) - depth) > BEHIND_EACH_OTHER,
  )
  return isStaggered ? 0.5 : baseLateralNx(index, n)
}

/** Where every group and each of its drivers is drawn. Completes the groups' unit lists on the way. */
export function layOutGroups(groups: readonly DriverGroup[], box: MarkerBox): GroupLayoutEntry[] {
  const centre = groups.filter(isCentreBand)
  const low = groups.filter(group => !isCentreBand(group))
  return groups.map((grp, index) => {
    const moved = movedBy(GROUP_ORIGIN, grp, box)
    const nx = isPlacedAcross(grp)
      ? moved.nx
      : defaultLateralNx(grp, index, groups.length, centre.indexOf(grp), centre.length, low)
    const base = { nx: clamp(nx, 0.01, 0.99), ny: clamp(moved.ny, 0.05, 0.95), nz: clamp(moved.nz, 0, 0.85) }
    const units = ensureGroupArrayUnits(grp)?.map((unit, unitIndex) => ({
      unitIndex,
      ...offWalls(movedBy(base, unit, box)),
    }))
    const inChamber = units && groupHasRealUnitPositions(grp) ? units[0] : base
    return { grp, index, units: units ?? null, inChamber, ...base, color: groupColor(index) }
  })
}

import type { DriverGroup } from '../../../contract/driver-group'
import { sumOf } from '../../../core/numbers'
import { takesShare } from '../../../core/takes-share'
import { page, publish } from '../../shell/page'
import { driverGroups } from '../groups/driver-groups'
import { groupLayoutPositions } from '../layout/present-layout'

/** Litres that the designer's acoustic dividers leave to the groups in between. */
export interface GroupChamber {
  litres: number
  groups: DriverGroup[]
}

/** A group on a divider lies in both chambers, and takes the later. */
const ON_DIVIDER = 1e-6

/** The chambers that belong to groups; none without acoustic dividers. */
export function groupChambers(): GroupChamber[] {
  const straight = straightChambers()
  if (!straight) return occupied(floodedChambers())
  const chambers = occupied(straight)
  if (chambers.every(({ groups }) => groups.length === 1)) return chambers
  const flooded = occupied(floodedChambers())
  return chambers.flatMap(chamber => partedByBraces(chamber, flooded))
}

const occupied = (chambers: GroupChamber[]): GroupChamber[] =>
  chambers
    .map(({ litres, groups }) => ({ litres, groups: groups.filter(takesShare) }))
    .filter(({ groups }) => groups.length)

/** Whole dividers know no brace, but one may part the cones that they leave together. */
function partedByBraces(chamber: GroupChamber, flooded: GroupChamber[]): GroupChamber[] {
  const parts = flooded.filter(({ groups }) => groups.every(group => chamber.groups.includes(group)))
  const isWhole = sumOf(parts, ({ groups }) => groups.length) === chamber.groups.length
  return isWhole && parts.length > 1 ? parts : [chamber]
}

function straightChambers(): GroupChamber[] | undefined {
  const straight = page.computeChamberVolumesFromDividers?.()
  if (!straight?.valid || !straight.chambers.length) return undefined
  const starts = [0, ...straight.dividers.map(({ pos }) => pos)]
  const along = straight.axis === 'transverse' ? 'nz' : 'nx'
  const layout = groupLayoutPositions().map(({ grp, inChamber }) => ({
    group: grp,
    chamber: starts.findLastIndex(start => inChamber[along] >= start - ON_DIVIDER),
  }))
  return straight.chambers.map(({ volumeL }, i) => ({
    litres: volumeL,
    groups: layout.filter(({ chamber }) => chamber === i).map(({ group }) => group),
  }))
}

function floodedChambers(): GroupChamber[] {
  const flooded = page.computeChamberVolumesPolygon?.()
  if (!flooded?.valid) return []
  const chambers = new Map<number, GroupChamber>()
  // In the groups' order, without those that have no chamber. Two groups may have one label.
  const waiting = [...driverGroups]
  for (const { label, regionId, volumeL } of flooded.chambers) {
    const [group] = waiting.splice(0, waiting.findIndex(one => one.label === label) + 1).slice(-1)
    const { groups } = chambers.get(regionId) ?? { groups: [] }
    chambers.set(regionId, { litres: volumeL, groups: [...groups, group] })
  }
  return [...chambers.values()]
}

/** The whole chamber of each label; null without any. A label can be any text, so the record has no prototype. */
function getGeometryVolumesByLabel(): Record<string, number | undefined> | null {
  const pairs = groupChambers().flatMap(({ litres, groups }) => groups.map(({ label }) => [label, litres]))
  return pairs.length ? Object.setPrototypeOf(Object.fromEntries(pairs), null) : null
}

const published = publish({ getGeometryVolumesByLabel })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

import type { DesignElement } from '../../../contract/design-element'
import type { ArrayUnit, DriverGroup } from '../../../contract/driver-group'
import type { PortRecommendation } from '../../../contract/simulation'
import type { Place } from '../../../core/geometry/interior/element-place'
import { storedNumber } from '../../../core/numbers'
import { builtPort, groupHasPort } from '../../design/built-port'
import { type MarkerBox, offWalls, segmentFields, segmentPlaces } from '../../design/network/segment-places'
import { segmentsOf } from '../groups/driver-groups'
import { groupPort } from '../groups/payload'
import { coneArea, ensureGroupPortUnits } from './array-units'
import type { GroupLayoutEntry } from './group-layout'
import { movedBy } from './offsets'

/** What the designer is to show of a group. The key stays the same for as long as the thing that it shows. */
export interface Marker {
  key: string
  place: Place
  fields: Partial<DesignElement> & { groupLabel?: string }
}

/** What a group can move away from its drivers, each by three offsets of its own. */
export type Fitting = 'port' | 'duct' | 'horn'

const nudgeOf = (group: DriverGroup, fitting: Fitting): ArrayUnit => ({
  lateralOffset: group[`${fitting}LateralOffset`],
  verticalOffset: group[`${fitting}VerticalOffset`],
  acousticOffset: group[`${fitting}AcousticOffset`],
})

const ownership = ({ grp, index, color }: GroupLayoutEntry) => ({ color, groupIndex: index, groupId: grp.id })
const labelOf = ({ grp }: GroupLayoutEntry) => grp.label ?? ''

export function driverMarkers(entry: GroupLayoutEntry): Marker[] {
  const { grp, units } = entry
  const fields = {
    // Without a label of its group a marker keeps the one that it has.
    ...(grp.label && { label: grp.label }),
    sdCm2: coneArea(grp),
    basketIn: grp.basketIn || null,
    facing: grp.facing ?? 'front',
    quantity: grp.quantity || 1,
    ...ownership(entry),
  }
  if (!units) return [{ key: `${grp.id}:g`, place: entry, fields }]
  return units.map(({ unitIndex, ...place }) => ({
    key: `${grp.id}:${unitIndex}`,
    place,
    fields: { ...fields, unitIndex },
  }))
}

/** Ports stand low, whatever the height of their group, and a little behind it. */
export const portBase = ({ nx, nz }: Place): Place => ({ nx, ny: 0.3, nz: Math.min(0.9, nz + 0.08) })

/** @param simulated the port of the last result */
export function portMarkers(
  entry: GroupLayoutEntry,
  box: MarkerBox,
  simulated?: Partial<PortRecommendation>,
): Marker[] {
  const { grp } = entry
  if (!groupHasPort(grp)) return []
  const port = builtPort(groupPort(grp), simulated)
  const fields = {
    groupLabel: labelOf(entry),
    label: `${labelOf(entry)} Port`,
    portDiamCm: port.height / 10,
    slotWidthMm: port.isSlot ? port.width : undefined,
    // Without a result nobody knows it, and the marker that exists must lose the former one's.
    portLenCm: port.length,
    portLenIsActual: storedNumber(grp.portLengthMm) > 0,
    ...ownership(entry),
  }
  const placed = (offsets: ArrayUnit) => offWalls(movedBy(portBase(entry), offsets, box), 0)
  const units = ensureGroupPortUnits(grp)
  if (!units) return [{ key: grp.id, place: placed(nudgeOf(grp, 'port')), fields }]
  return units.map((unit, i) => {
    const key = `${grp.id}-port${i}`
    const isSide = unit.exitWall === 'side'
    return {
      key,
      place: { ...placed(unit), ...(isSide && { nx: entry.nx < 0.5 ? 0 : 1 }) },
      fields: {
        ...fields,
        label: `${fields.label} ${i + 1}/${units.length}${isSide ? ' (side)' : ''}`,
        portUnitKey: key,
        portUnitIndex: i,
        exitWall: unit.exitWall || 'back',
      },
    }
  })
}

/** Where a segment of the group's chain lies before the chain is moved; beyond the chain, at its start. */
export const segmentBase = (group: DriverGroup, start: Place, index: number, box: MarkerBox): Place =>
  segmentPlaces(segmentsOf(group), start, box)[index] ?? offWalls(start)

export function ductMarkers(entry: GroupLayoutEntry, box: MarkerBox): Marker[] {
  const segments = segmentsOf(entry.grp)
  return segmentPlaces(segments, entry, box).map((base, i) => ({
    key: `${entry.grp.id}:${i}`,
    place: offWalls(movedBy(base, nudgeOf(entry.grp, 'duct'), box)),
    fields: {
      label: `${labelOf(entry)} ${segments[i].type === 'chamber' ? 'Chamber' : 'Duct'} #${i + 1}`,
      ...segmentFields(segments[i], i),
      ...ownership(entry),
    },
  }))
}

export function hornMarkers(entry: GroupLayoutEntry, box: MarkerBox): Marker[] {
  const { id, horn } = entry.grp
  if (!horn) return []
  const fields = {
    groupLabel: labelOf(entry),
    label: `${labelOf(entry)} Horn`,
    mouthWidthMm: horn.mouthWidth,
    mouthHeightMm: horn.mouthHeight,
    profile: horn.profile,
    ...ownership(entry),
  }
  return [{ key: id, place: offWalls(movedBy(entry, nudgeOf(entry.grp, 'horn'), box)), fields }]
}

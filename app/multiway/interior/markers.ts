/*
 * Keeps the designer's elements for drivers, ports, ducts and horns in step with the groups. Each
 * sync function gives `syncMarkers` an element type, a way to read the key from an existing
 * element, and a function that lists the wanted markers of a layout entry. Both sides must build
 * the same keys, or a marker would not be found again. All of them work on the element list that
 * the page shares, and do nothing until it exists.
 */
import { type DesignElement, ET } from '../../../contract/design-element'
import type { DriverGroup } from '../../../contract/driver-group'
import { isMultiWayActive } from '../../design/form-values'
import { type MarkerBox, markerBox } from '../../design/network/segment-places'
import { upsertTypedElement } from '../../design/typed-element'
import { page, publish } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { driverGroups } from '../groups/driver-groups'
import type { GroupLayoutEntry } from '../layout/group-layout'
import {
  driverMarkers,
  ductMarkers,
  hornMarkers,
  type Marker,
  portMarkers,
  segmentBase,
} from '../layout/marker-places'
import { groupLayoutPositions } from '../layout/present-layout'
import { simulatedPorts } from '../results/stored-result'

/**
 * Brings the designer's markers of one kind in line with the groups. They are updated in place: a running drag, the
 * selection and the isolation all hold on to an element.
 */
function syncMarkers(
  type: string,
  keyOf: (marker: DesignElement) => string | undefined,
  markersOf: (entry: GroupLayoutEntry, box: MarkerBox) => Marker[],
): void {
  const { DS } = page
  if (!DS) return
  // Duct markers without a group show the single driver's chains.
  const isOurs = (element: DesignElement) =>
    element.type === type && (type !== ET.GROUP_DUCT || element.groupId)
  // Elements are found again by key, not by id or order, so a marker keeps its element when groups
  // before it come or go.
  const known = new Map(DS.elements.filter(isOurs).map(marker => [keyOf(marker) ?? '', marker]))
  const kept = new Set<number>()
  const box = markerBox(g)
  for (const entry of isMultiWayActive() ? groupLayoutPositions() : []) {
    for (const { key, place, fields } of markersOf(entry, box)) {
      upsertTypedElement(known, kept, type, key, place.nx, place.ny, place.nz, fields)
    }
  }
  // Outside multi-way mode the loop above doesn't run, so `kept` is empty and every marker of this
  // kind goes. Elements that aren't ours stay, whatever their id.
  DS.elements = DS.elements.filter(element => !isOurs(element) || kept.has(element.id))
}

/** The cabinet shows either the groups' drivers or its single one, never none. */
export function syncMultiWayDriverElements(): void {
  const { DS, createElement } = page
  if (!DS || !createElement) return
  // A marker without a unit index gets the key ending in "g", which keeps it apart from unit 0.
  syncMarkers(ET.GROUP_DRIVER, ({ groupId, unitIndex }) => `${groupId}:${unitIndex ?? 'g'}`, driverMarkers)
  // Multi-way mode without groups has no group markers to show, so it falls to the other branch
  // and gets the single driver.
  if (isMultiWayActive() && driverGroups.length) {
    DS.elements = DS.elements.filter(({ type }) => type !== ET.DRIVER)
  } else if (!DS.elements.some(({ type }) => type === ET.DRIVER)) {
    DS.elements.push(createElement(ET.DRIVER, 0.5, 0.65, 0))
  }
}

export function syncMultiWayPorts(): void {
  // Read once for all groups; `entry.index` then picks the simulated port that belongs to the
  // entry.
  const simulated = simulatedPorts()
  syncMarkers(
    ET.GROUP_PORT,
    ({ portUnitKey, groupId }) => portUnitKey || groupId,
    (entry, box) => portMarkers(entry, box, simulated[entry.index]),
  )
}

export function syncMultiWayDucts(): void {
  syncMarkers(ET.GROUP_DUCT, ({ groupId, segIndex }) => `${groupId}:${segIndex}`, ductMarkers)
}

export function syncMultiWayHorns(): void {
  syncMarkers(ET.GROUP_HORN, ({ groupId }) => groupId, hornMarkers)
}

function ductSegRealBasePosition(group: DriverGroup, nx: number, ny: number, nz: number, index: number) {
  // The same base that `moveChain` measures a dragged segment from, so offsets taken from it agree
  // with those that a drag stores.
  const base = segmentBase(group, { nx, ny, nz }, index, markerBox(g))
  return { baseNx: base.nx, baseNy: base.ny, baseNz: base.nz }
}

const published = publish({
  syncMultiWayDriverElements,
  syncMultiWayPorts,
  syncMultiWayDucts,
  syncMultiWayHorns,
  ductSegRealBasePosition,
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

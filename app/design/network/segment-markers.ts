/*
 * Keeps the designer's duct and chamber markers in step with the rear and front segment chains.
 * `syncNetworkDucts` indexes the present markers by key, lets `showChain` update or add one per
 * segment, and finally drops those of its own markers whose ids aren't in `kept`. That set is
 * shared by both chains, so the removal has to come after both have been shown.
 */
import type { DesignElement } from '../../../contract/design-element'
import type { NetworkSegment } from '../../../contract/network-segment'
import { placeOf } from '../../../core/geometry/interior/element-place'
import { computeSegmentChainGeometry, segmentDirection } from '../../../core/geometry/segment-chain'
import { page, publish } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { isMultiWayActive } from '../form-values'
import { upsertTypedElement } from '../typed-element'
import { networkFrontSegments, networkSegments } from './segment-chain'
import { markerBox, segmentFields, segmentPlaces } from './segment-places'

/** The markers of driver groups carry their group's id and aren't ours. */
const isOurs = (element: DesignElement) => element.type === 'group_duct' && !element.groupId

/**
 * The keys of the two chains must differ, or their segments at the same position would claim the
 * same marker.
 */
const REAR = { key: 'single', color: '#00b8a0', duct: 'Duct', chamber: 'Chamber' }
const FRONT = { key: 'front', color: '#ffab40', duct: 'Horn', chamber: 'Horn Chamber' }

/** Shows each segment of both chains as one marker in the designer; markers that exist keep their ids. */
export function syncNetworkDucts(): void {
  const { DS } = page
  if (!DS) return
  const kept = new Set<number>()
  // With driver groups active no chain is shown and `kept` stays empty, so the filter at the end
  // removes all markers of the single-driver chains.
  if (!isMultiWayActive()) {
    const markers = DS.elements.filter(isOurs)
    const known = new Map(markers.map(marker => [marker.networkKey ?? '', marker]))
    showChain(networkSegments, REAR, known, kept)
    showChain(networkFrontSegments ?? [], FRONT, known, kept)
  }
  DS.elements = DS.elements.filter(element => !isOurs(element) || kept.has(element.id))
}

function showChain(
  chain: NetworkSegment[],
  look: typeof REAR,
  known: Map<string, DesignElement>,
  kept: Set<number>,
): void {
  // Both chains start at the first driver found in the designer. Without one they start in the
  // middle of the front: in a cabinet 350 mm wide with 18 mm walls, 0.5 of the inner 314 mm is x =
  // 157 mm.
  const driver = page.DS?.elements.find(({ type }) => type === 'driver') ?? { nx: 0.5, ny: 0.5, nz: 0 }
  segmentPlaces(chain, placeOf(driver), markerBox(g)).forEach(({ nx, ny, nz }, index) => {
    const segment = chain[index]
    // The key names a position, not a segment. Once the first rear segment is removed, the next
    // one takes over "single:0" and with it that marker's id.
    const key = `${look.key}:${index}`
    upsertTypedElement(known, kept, 'group_duct', key, nx, ny, nz, {
      label: `${segment.type === 'duct' ? look.duct : look.chamber} #${index + 1}`,
      color: look.color,
      ...segmentFields(segment, index),
      networkKey: key,
    })
  })
}

const published = publish({ syncNetworkDucts, computeSegmentChainGeometry, segmentDirection })
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

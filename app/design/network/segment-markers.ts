import type { DesignElement } from '../../../contract/design-element'
import type { NetworkSegment } from '../../../contract/network-segment'
import { page, publish } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { numberIn } from '../form-values'
import { isMultiWay } from '../simulation'
import { networkFrontSegments, networkSegments } from './segment-chain'

/** The markers of driver groups carry their group's id and aren't ours. */
const isOurs = (element: DesignElement) => element.type === 'group_duct' && !element.groupId

const REAR = { key: 'single', color: '#00b8a0', duct: 'Duct', chamber: 'Chamber' }
const FRONT = { key: 'front', color: '#ffab40', duct: 'Horn', chamber: 'Horn Chamber' }

/** Inner size in mm of the cabinet in the form. */
function innerSize(id: string, whenEmpty: number): number {
  return Math.max(1, numberIn(g, id, whenEmpty) - 2 * numberIn(g, 'wallThick', 18))
}

/** Shows each segment of both chains as one marker in the designer; markers that exist keep their ids. */
export function syncNetworkDucts(): void {
  const { DS } = page
  if (!DS) return
  const kept = new Set<number>()
  if (!isMultiWay()) {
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
  const driver = page.DS?.elements.find(({ type }) => type === 'driver') ?? { nx: 0.5, ny: 0.5, nz: 0 }
  const size = { x: innerSize('boxW', 350), y: innerSize('boxH', 500), z: innerSize('boxD', 400) }
  const start = { x: driver.nx * size.x, y: driver.ny * size.y, z: driver.nz * size.z }
  const geometry = page.computeSegmentChainGeometry?.(chain, start)
  chain.forEach((segment, index) => {
    const place = geometry?.[index]
    const point = !place ? start : place.type === 'duct' ? place.mid : place.center
    const within = (axis: 'x' | 'y' | 'z') => Math.min(0.98, Math.max(0.02, point[axis] / size[axis]))
    const key = `${look.key}:${index}`
    page.upsertTypedElement?.(known, kept, 'group_duct', key, within('x'), within('y'), within('z'), {
      ...markerFields(segment, index, look),
      networkKey: key,
    })
  })
}

function markerFields(segment: NetworkSegment, index: number, { color, ...names }: typeof REAR) {
  const duct = segment.type === 'duct' ? segment : undefined
  return {
    label: `${duct ? names.duct : names.chamber} #${index + 1}`,
    color,
    segType: segment.type,
    segIndex: index,
    lengthMm: duct?.length,
    areaCm2: duct?.areaStart,
    volumeL: segment.type === 'chamber' ? segment.volume : undefined,
    fillType: duct?.fill,
    azimuthDeg: duct?.azimuthDeg ?? 0,
    elevationDeg: duct?.elevationDeg ?? 0,
  }
}

const published = publish({ syncNetworkDucts })
type Published = typeof published
declare module '../../shell/page' {
  interface Page extends Published {}
}

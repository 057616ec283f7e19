import type { NetworkSegment } from '../../../contract/network-segment'
import type { Place } from '../../../core/geometry/interior/element-place'
import { computeSegmentChainGeometry } from '../../../core/geometry/segment-chain'
import { clamp } from '../../../core/numbers'
import { type Form, numberIn } from '../form-values'

/** Outer sizes and wall of the cabinet as markers are placed in it, mm. */
export interface MarkerBox {
  W: number
  H: number
  D: number
  T: number
}

/** An empty height counts as 500 mm here, unlike in the drawings. */
export const markerBox = (form: Form): MarkerBox => ({
  W: numberIn(form, 'boxW', 350),
  H: numberIn(form, 'boxH', 500),
  D: numberIn(form, 'boxD', 400),
  T: numberIn(form, 'wallThick', 18),
})

/** Keeps a marker `margin` of the cavity away from every wall. */
export const offWalls = ({ nx, ny, nz }: Place, margin = 0.02): Place => ({
  nx: clamp(nx, margin, 1 - margin),
  ny: clamp(ny, margin, 1 - margin),
  nz: clamp(nz, margin, 1 - margin),
})

/** The middle of each segment of a chain that starts at `from`. The chain runs in inner millimetres. */
export function segmentPlaces(
  chain: readonly NetworkSegment[],
  from: Place,
  { W, H, D, T }: MarkerBox,
): Place[] {
  const [iW, iH, iD] = [W, H, D].map(outer => Math.max(1, outer - 2 * T))
  const start = { x: from.nx * iW, y: from.ny * iH, z: from.nz * iD }
  return computeSegmentChainGeometry(chain, start).map(segment => {
    const { x, y, z } = segment.type === 'duct' ? segment.mid : segment.center
    return offWalls({ nx: x / iW, ny: y / iH, nz: z / iD })
  })
}

/** What a segment's marker tells its symbol. */
export function segmentFields(segment: NetworkSegment, index: number) {
  const duct = segment.type === 'duct' ? segment : undefined
  return {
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

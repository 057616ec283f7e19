import type { Mesh } from 'three'
import type { DriverPlacement } from '../../../../../contract/geometry-model'
import type { NetworkSegment } from '../../../../../contract/network-segment'
import { storedSize } from '../../../../../core/numbers'
import type { Frame } from '../../frame'
import { box, outliner, type Triple } from '../../solids'
import { MATERIALS } from './materials'

const edgesOf = outliner(MATERIALS.ductEdges, 1)

function sizeOf(segment: NetworkSegment | undefined): Triple {
  if (segment?.type === 'chamber') {
    const edge = 3 * Math.cbrt(Math.max(1, storedSize(segment.volume, 5)))
    return [edge, edge, edge]
  }
  const side = 0.9 * Math.sqrt(Math.max(4, storedSize(segment?.areaStart, 40)))
  return [side, side, Math.max(2, storedSize(segment?.length, 200) / 10)]
}

/** A sign that a group has a path, staggered behind its driver. Neither to scale nor where the path runs. */
export const buildDuctBoxes = ({ T }: Frame, segments: NetworkSegment[], base: DriverPlacement): Mesh[] =>
  segments.map((segment, k) => {
    const size = sizeOf(segment)
    const start = base.z - T - 1 - 3 * k
    const mesh = box(size, [base.x + (k % 2 ? -1.5 : 1.5), base.y, start - size[2] / 2], MATERIALS.duct)
    return mesh.add(edgesOf(mesh))
  })

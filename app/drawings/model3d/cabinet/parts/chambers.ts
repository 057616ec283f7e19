import type { Material, Mesh, Vector3 } from 'three'
import type { ChamberId } from '../../../../../contract/chamber-model'
import type { DesignElement } from '../../../../../contract/design-element'
import { placeOf } from '../../../../../core/geometry/interior/element-place'
import {
  isAcousticDivider,
  isTransverse,
  thicknessOf,
} from '../../../../../core/geometry/interior/panel-record'
import { asItStands } from '../../../../../core/geometry/interior/shelf-in-plan'
import { spansFully } from '../../../../chambers/dividers'
import { nudged } from '../../../../designer/edits/shelf-shape'
import type { Frame } from '../../frame'
import { box, buildQuadPrism, type Triple } from '../../solids'
import { MATERIALS } from './materials'
import { wedgeSlice } from './shell'

const standing = ({ w, d, T }: Frame, divider: DesignElement) =>
  asItStands(divider, { iW: 2 * (w - T), iD: 2 * (d - T) })

/** The one element of the designer that has a 3-D form: an only divider that is a whole wall. */
export function shownDivider(frame: Frame, elements: DesignElement[]): DesignElement | undefined {
  const [divider, another] = elements.filter(isAcousticDivider)
  if (!divider || another) return undefined
  const wall = standing(frame, divider)
  const isWhole = spansFully(wall, 'y') && spansFully(wall, isTransverse(wall) ? 'x' : 'z')
  return isWhole ? divider : undefined
}

function buildXSpanPrism({ H, D, h, d, hb }: Frame, x0: number, x1: number, material: Material): Mesh {
  if (hb !== undefined) return wedgeSlice([x0, x1], h, hb, d, material)
  return box([Math.max(0.1, x1 - x0), H, D], [(x0 + x1) / 2, 0, 0], material)
}

function buildZSpanPrism({ H, D, T, w, h, d, hb }: Frame, z0: number, z1: number, material: Material): Mesh {
  const x = w - T
  if (hb === undefined) return box([2 * x, H, Math.max(0.1, z1 - z0)], [0, 0, (z0 + z1) / 2], material)
  const face = (z: number): Triple[] => {
    const y = h + ((d - z) / D) * (hb - h)
    return [
      [-x, -y, z],
      [-x, y, z],
      [x, y, z],
      [x, -y, z],
    ]
  }
  return buildQuadPrism([z0, z1].flatMap(face), material)
}

/** The axis along which a divider moves: its share runs from the inner face `from` to the inner face `-from`. */
const travelOf = ({ T, w, d }: Frame, divider?: DesignElement) =>
  divider && isTransverse(divider)
    ? ({ axis: 'z', share: 'nz', from: d - T, slice: buildZSpanPrism } as const)
    : ({ axis: 'x', share: 'nx', from: -(w - T), slice: buildXSpanPrism } as const)

/** The divider's panel, marked with the axis on which it `travels`, and for each chamber an unseen probe, marked with its `chamberId`. */
export function buildChambersAndDivider3D(frame: Frame, shelf?: DesignElement): Mesh[] {
  const divider = shelf && standing(frame, shelf)
  const { axis, share, from, slice } = travelOf(frame, divider)
  const slab = (a: number, b: number, material: Material, userData: object) =>
    Object.assign(slice(frame, Math.min(a, b), Math.max(a, b), material), { userData, castShadow: false })
  const probe = (chamberId: ChamberId, a: number, b: number) =>
    slab(a, b, MATERIALS.unseen, { chamberId, skipWireframeOutline: true })
  if (!divider) return [probe('chamber-a', from, -from)]

  const middle = from * (1 - 2 * placeOf(divider)[share])
  const half = (Math.sign(from) * thicknessOf(divider)) / 20
  return [
    slab(middle + half, middle - half, MATERIALS.divider, { travels: axis }),
    probe('chamber-a', from, middle + half),
    probe('chamber-b', middle - half, -from),
  ]
}

/** Moves a divider to a point of the frame, but no nearer to a wall than it is thick: air stays on both sides. */
export function updateDivider3DPosition(frame: Frame, divider: DesignElement, point: Vector3): void {
  const wall = standing(frame, divider)
  const { axis, share, from } = travelOf(frame, wall)
  if (!from) return
  const reach = Math.abs(from) - thicknessOf(divider) / 10
  const middle = Math.max(-reach, Math.min(reach, point[axis]))
  const step = (1 - middle / from) / 2 - placeOf(wall)[share]
  // A divider with free ends stands where they are.
  Object.assign(divider, axis === 'x' ? nudged(divider, step, 0) : nudged(divider, 0, step))
}

import type { BoxDims } from '../../../contract/box-dims'
import type { DesignElement, Hole } from '../../../contract/design-element'
import { coneRadiusMm } from '../../../core/geometry/cone'
import { type Place, placeOf } from '../../../core/geometry/interior/element-place'
import {
  type FacePoint,
  holeRadiusOf,
  holesOf,
  isTransverse,
} from '../../../core/geometry/interior/panel-record'
import { asItStands } from '../../../core/geometry/interior/shelf-in-plan'
import { clamp, storedNumber } from '../../../core/numbers'
import type { Edit } from './edit'
import { faceOf, type ShelfFace } from './shelf-face'

/** A driver group's place in the cabinet, as far as holes need it. */
export interface GroupPlace extends Place {
  grp: { id?: string; label: string; driver?: { Sd?: number } }
  units: Place[] | null
}

/** A hole fits its driver while the panel, its size and its place are off by less than these shares. */
const TOLERANCE = { panel: 0.15, radius: 0.005, place: 0.01 }

const holeInMiddle = (): Hole => ({ nx: 0.5, ny: 0.5 })

const holesOrOne = ({ holes }: DesignElement) => (holes?.length ? holes : [holeInMiddle()])

/** A share of a face without length or height is none, and so makes its edit unsound. */
const onFace = (share: number) => (Number.isFinite(share) ? clamp(share, 0, 1) : Number.NaN)

/** The first hole so many millimetres from the face's front or left edge ("nx"), or from its lower one ("ny"). */
export function withFirstHoleAt(
  shelf: DesignElement,
  field: string,
  mm: number,
  bd: BoxDims,
): Edit | undefined {
  const face = faceOf(shelf, bd)
  if (!face) return undefined
  const [first, ...others] = holesOrOne(shelf)
  if (field === 'nx') return { holes: [{ ...first, nx: onFace(face.uAt(mm)) }, ...others] }
  if (field !== 'ny') return undefined
  const { nz: _formerHeight, ...kept } = first
  return { holes: [{ ...kept, ny: onFace(face.vAt(mm, storedNumber(first.nx, 0.5))) }, ...others] }
}

/** The size of a panel's holes, which a larger box then leaves as it is. */
const holeSize = (radiusMm: number, { iW }: BoxDims) => ({ holeR: radiusMm / iW, holeRWidthMm: iW })

export const withHoleDiameter = (shelf: DesignElement, mm: number, bd: BoxDims): Edit | undefined =>
  mm >= 0 && bd.iW > 0 ? { holes: holesOrOne(shelf), ...holeSize(mm / 2, bd) } : undefined

/** Of the hole that a group's cone needs; 0 when its area isn't known. */
export const mountingRadiusMm = ({ grp }: GroupPlace) => coneRadiusMm(storedNumber(grp.driver?.Sd))

/** Where each of a group's drivers lies on the shelf's face. */
function targetsOf(group: GroupPlace, face: ShelfFace): FacePoint[] {
  const drivers = group.units && group.units.length > 1 ? group.units : [group]
  return drivers.map(face.pointOf)
}

/** One hole for each driver of a group, in place of all others. */
export function mountedFor(shelf: DesignElement, group: GroupPlace, bd: BoxDims): Edit | undefined {
  const face = faceOf(shelf, bd)
  if (!face) return undefined
  const radius = mountingRadiusMm(group)
  return {
    holes: targetsOf(group, face).map(({ u, v }) => ({ nx: onFace(u), ny: onFace(v) })),
    ...(radius > 0 && holeSize(radius, bd)),
    holeGroupLabel: group.grp.label,
  }
}

const isSamePlace = (a: Hole, b?: Hole) =>
  b !== undefined && Math.hypot(a.nx - b.nx, storedNumber(a.ny, 0.5) - storedNumber(b.ny, 0.5)) < 1e-6

/** The same for a group's next driver. A diameter that was typed since stays, and so does the place of a moved hole. */
export function refittedTo(
  shelf: DesignElement,
  former: GroupPlace,
  group: GroupPlace,
  bd: BoxDims,
): Edit | undefined {
  const [was, edit] = [mountedFor(shelf, former, bd), mountedFor(shelf, group, bd)]
  const isFitted = Math.abs(holeRadiusOf(shelf, bd.iW) - mountingRadiusMm(former)) < 1e-3
  if (!isFitted || !was || !edit) return undefined
  const [holes, places] = [shelf.holes ?? [], was.holes ?? []]
  const isMoved = holes.length !== places.length || !holes.every((hole, i) => isSamePlace(hole, places[i]))
  return isMoved ? { ...edit, holes } : edit
}

export const unmounted = (): Edit => ({
  holes: [holeInMiddle()],
  holeR: 0.07,
  holeRWidthMm: null,
  holeGroupLabel: null,
})

/** Whether the shelf stands at a group's drivers and has a hole of the right size before each of them. */
export function holesFit(shelf: DesignElement, group: GroupPlace, bd: BoxDims): boolean {
  const [face, wall] = [faceOf(shelf, bd), asItStands(shelf, bd)]
  const standsAt = isTransverse(wall) ? 'nz' : 'nx'
  if (!face || Math.abs(placeOf(wall)[standsAt] - group[standsAt]) >= TOLERANCE.panel) return false
  const radius = mountingRadiusMm(group)
  if (radius > 0 && Math.abs(holeRadiusOf(shelf, bd.iW) - radius) > TOLERANCE.radius * bd.iW) return false

  const [holes, unserved] = [holesOf(shelf), targetsOf(group, face)]
  const serve = (hole: FacePoint) => {
    const i = unserved.findIndex(
      ({ u, v }) => Math.max(Math.abs(u - hole.u), Math.abs(v - hole.v)) <= TOLERANCE.place,
    )
    return i >= 0 && unserved.splice(i, 1).length > 0
  }
  return holes.length === unserved.length && holes.every(serve)
}

/** The group for which a shelf counts as mounted: the one that its user chose, else the only one that fits. */
export function mountOf(
  shelf: DesignElement,
  groups: GroupPlace[],
  bd: BoxDims,
): { label: string; fits: boolean } | undefined {
  const label = shelf.holeGroupLabel
  if (!holesOf(shelf).length) return undefined
  if (label) {
    const chosen = groups.find(({ grp }) => grp.label === label)
    return { label, fits: !chosen || holesFit(shelf, chosen, bd) }
  }
  const fitting = groups.filter(group => holesFit(shelf, group, bd))
  return fitting.length === 1 ? { label: fitting[0].grp.label, fits: true } : undefined
}

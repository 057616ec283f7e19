import type { BoxDims } from '../../../contract/box-dims'
import { type DesignElement, ET } from '../../../contract/design-element'
import { wallHalfWidthAtDepthMm } from '../../../core/geometry/box-dims'
import { type Axis, courseOf, placeOf, SPAN_FIELDS } from '../../../core/geometry/interior/element-place'
import { holeRadiusOf, isPanel, isTransverse } from '../../../core/geometry/interior/panel-record'
import { rounded } from '../../../core/numbers'
import { isPort } from '../../chambers/layout/ports'

const share = (value?: number) => (value == null ? null : rounded(value, 3))

/**
 * An element as the model reads it in place of the drawing. Millimetres count from the outer left and bottom faces, and
 * from the inner face of the baffle.
 *
 * @param builtPortMm the single driver's port length; 0 when it isn't set
 */
export function elementRecord(element: DesignElement, bd: BoxDims, builtPortMm: number) {
  const { id, type, label, groupId, thickMm, portDiamCm, role } = element
  const { nx, ny, nz } = placeOf(element)
  const depth = Math.round(nz * bd.iD)
  const halfWidth = wallHalfWidthAtDepthMm(bd, nz)
  const portMm = type === ET.PORT ? builtPortMm : (element.portLenCm ?? 0) * 10
  const { axis, direction } = courseOf(element)
  return {
    id,
    type,
    label,
    tag: `${label ?? type} #${id}`,
    nx: share(element.nx),
    ny: share(element.ny),
    nz: share(element.nz),
    position_mm: { lateral: Math.round(nx * bd.iW + bd.T), vertical: Math.round(ny * bd.iH + bd.T), depth },
    groupId,
    ...(element.nx != null && {
      distanceToNearestWall_mm: Math.round(halfWidth - Math.abs((nx - 0.5) * bd.iW)),
      widthAtDepth_mm: Math.round(2 * halfWidth + 2 * bd.T),
    }),
    ...spansOf(element),
    thickMm,
    portDiamCm,
    role,
    ...holesOf(element, bd),
    ...(isPort(element) && {
      throatDepth_mm: depth,
      mouthDepth_mm: portMm ? depth + (axis === 'z' ? direction * portMm : 0) : null,
      wallDepth_mm: bd.iD,
    }),
  }
}

/** A shelf may carry a span along the axis on which it stands, which means nothing. */
function spansOf(element: DesignElement) {
  const pair = (axis: Axis) => {
    const [start, end] = SPAN_FIELDS[axis].map(field => element[field] ?? null)
    return start === null ? undefined : [start, end]
  }
  if (element.type !== ET.V_SHELF) return { spanNx: pair('x'), spanNy: pair('y'), spanNz: pair('z') }
  return isTransverse(element)
    ? { axis: 'transverse', spanNx: pair('x'), spanNy: pair('y') }
    : { axis: 'lateral', spanNz: pair('z'), spanNy: pair('y') }
}

function holesOf(element: DesignElement, { iW }: BoxDims) {
  const holes = element.holes?.map(({ nx, ny, nz }) => ({ nx, ny, nz })) ?? []
  return {
    ...(isPanel(element) && { hasHoleCutout: holes.length > 0 }),
    ...(holes.length > 0 && { holes, holeR: share(holeRadiusOf(element, iW) / iW) }),
  }
}

import { type DesignElement, ET } from '../../../contract/design-element'
import {
  type Axis,
  isWithin,
  placeOf,
  SHARE_FIELD,
  spanOf,
} from '../../../core/geometry/interior/element-place'
import { isTransverse } from '../../../core/geometry/interior/panel-record'

/** The axis that a panel stands square to, if it isn't turned, and the two that it spans. */
export function axesOf(panel: DesignElement): [normal: Axis, u: Axis, v: Axis] {
  if (panel.type === ET.H_BRACE) return ['y', 'x', 'z']
  return isTransverse(panel) ? ['z', 'x', 'y'] : ['x', 'z', 'y']
}

export const shareOn = (element: DesignElement, axis: Axis) => placeOf(element)[SHARE_FIELD[axis]]

export const liesInSpan = (panel: DesignElement, element: DesignElement, axis: Axis) =>
  isWithin(shareOn(element, axis), spanOf(panel, axis))

/** How far an element is from a straight panel's middle plane, as a share of the cavity; endless beside the panel. */
export function distanceFromFace(panel: DesignElement, element: DesignElement): number {
  const [normal, u, v] = axesOf(panel)
  const facesIt = liesInSpan(panel, element, u) && liesInSpan(panel, element, v)
  return facesIt ? Math.abs(shareOn(panel, normal) - shareOn(element, normal)) : Infinity
}

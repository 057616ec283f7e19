import type { BoxDims } from '../../../contract/box-dims'
import type { DesignElement } from '../../../contract/design-element'
import {
  AXES,
  type Axis,
  LENGTH_FIELD,
  SHARE_FIELD,
  SPAN_FIELDS,
  spanOf,
} from '../../../core/geometry/interior/element-place'
import { isTransverse } from '../../../core/geometry/interior/panel-record'
import { mean, rounded } from '../../../core/numbers'
import type { Edit } from './edit'

/** The axis of whose span this field is an end. */
export const axisOfField = (field: string) => AXES.find(axis => SPAN_FIELDS[axis].some(end => end === field))

/** The axis along which a shelf runs in plan. */
export const lengthAxisOf = (shelf: DesignElement) => (isTransverse(shelf) ? 'x' : 'z')

/** Millimetres as a share of the inner size; nothing in a box without room that way. */
export const shareOf = (mm: number, axis: Axis, bd: BoxDims) =>
  bd[LENGTH_FIELD[axis]] > 0 ? mm / bd[LENGTH_FIELD[axis]] : undefined

export const middleOf = (panel: Edit, axis: Axis) => mean(spanOf(panel, axis))

export function halfOf(panel: Edit, axis: Axis): number {
  const [low, high] = spanOf(panel, axis)
  return (high - low) / 2
}

/** What rounding leaves would part an end from its wall, and a project file has no −0. */
const exact = (share: number) => rounded(share, 12) + 0

export function endsAbout(axis: Axis, middle: number, half: number): Edit {
  const [start, end] = SPAN_FIELDS[axis]
  return { [start]: exact(middle - half), [end]: exact(middle + half) }
}

/** The span that reaches `half` to either side of `middle`, with the anchor there. */
export const spanAbout = (axis: Axis, middle: number, half: number): Edit => ({
  ...endsAbout(axis, middle, half),
  [SHARE_FIELD[axis]]: exact(middle),
})

import type { DesignElement } from '../../contract/design-element'
import { type Axis, spanOf } from '../../core/geometry/interior/element-place'

/** Whether a divider counts as a whole wall along an axis: it may end 2 % short on either side. */
export function spansFully(divider: DesignElement, axis: Axis): boolean {
  const [low, high] = spanOf(divider, axis)
  return low <= 0.02 && high >= 0.98
}

/** Why a calculator gives no litres. */
export interface Refused<Code extends string> {
  valid: false
  error: Code
  message: string
  dividerId?: number
}

export function refusalOf<Code extends string>(
  divider: DesignElement,
  error: Code,
  why: string,
): Refused<Code> {
  const { id, label = '' } = divider
  return { valid: false, error, dividerId: id, message: `"${label}" (#${id}) ${why}` }
}

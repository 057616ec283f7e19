import type { DesignElement } from '../../contract/design-element'
import { type Axis, spanOf } from '../../core/geometry/interior/element-place'
import { TIGHT } from '../../core/geometry/interior/whole-divider'

/** Whether a divider counts as a whole wall along an axis. */
export function spansFully(divider: DesignElement, axis: Axis): boolean {
  const [low, high] = spanOf(divider, axis)
  return low <= TIGHT && high >= 1 - TIGHT
}

/** Why a calculator gives no litres. */
export interface Refused<Code extends string> {
  valid: false
  error: Code
  message: string
  dividerId?: number
}

export function refusedFor<Code extends string>(
  divider: DesignElement,
  error: Code,
  why: string,
): Refused<Code> {
  const { id, label = '' } = divider
  return { valid: false, error, dividerId: id, message: `"${label}" (#${id}) ${why}` }
}

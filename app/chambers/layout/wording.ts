import type { BoxDims } from '../../../contract/box-dims'
import type { DesignElement } from '../../../contract/design-element'
import type { InnerSize } from '../displacement'

/** Without `bd` a check speaks in shares of the cavity, or keeps silent where it needs millimetres. */
export interface LayoutOptions {
  bd?: Partial<InnerSize & Pick<BoxDims, 'T'>> | null
}

export const AXIS_WORD = { x: 'lebar', y: 'tinggi', z: 'kedalaman' } as const

/** Labels repeat. The id doesn't, and it is the one on the element's badge. */
export const elTag = ({ label = '', type, id }: DesignElement) => `"${label}" (${type} #${id})`

/** "0.53 (≈299mm)" */
export function mmFmt(frac: number, axisMm?: number): string {
  const share = frac.toFixed(2)
  return Number.isFinite(axisMm) ? `${share} (≈${Math.round(frac * Number(axisMm))}mm)` : share
}

import type { BoxDims } from '../../contract/box-dims'
import { type DesignElement, ET } from '../../contract/design-element'
import {
  holeRadiusOf,
  holesOf,
  isStructuralPanel,
  thicknessOf,
} from '../../core/geometry/interior/panel-record'
import { sumOf } from '../../core/numbers'

export const MM3_PER_LITER = 1_000_000

export type InnerSize = Pick<BoxDims, 'iW' | 'iH' | 'iD'>

/** While someone types, the walls may be thicker than the box. */
export const withoutNegatives = ({ iW, iH, iD }: InnerSize): InnerSize => ({
  iW: Math.max(0, iW),
  iH: Math.max(0, iH),
  iD: Math.max(0, iD),
})

/**
 * Litres of air that a brace or shelf takes, less its holes, which may be more. It counts at full size whatever its
 * spans and axis: stored projects simulate by this.
 */
export function displacementOf(panel: DesignElement, size: InnerSize): number {
  const { iW, iH, iD } = withoutNegatives(size)
  const face = iW * (panel.type === ET.H_BRACE ? iD : iH)
  const holes = holesOf(panel).length * Math.PI * holeRadiusOf(panel, iW) ** 2
  return ((face - holes) * thicknessOf(panel)) / MM3_PER_LITER
}

/** Litres taken by all structural panels. An acoustic divider's wood is taken off by the chamber model's split. */
export function braceDisplacement(elements: DesignElement[], size: InnerSize): number {
  const litres = sumOf(elements.filter(isStructuralPanel), panel => displacementOf(panel, size))
  return Math.max(0, litres) || 0
}

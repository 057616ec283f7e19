import type { BomRequest } from '../../../contract/bom'
import { type DesignElement, ET } from '../../../contract/design-element'
import { isAcousticDivider, isTransverse } from '../../../core/geometry/interior/panel-record'
import { asItStands } from '../../../core/geometry/interior/shelf-in-plan'
import { boxDims } from '../../design/box-dims'
import { numberIn } from '../../design/form-values'
import { g } from '../../shell/page-helpers'
import { shellFigures } from '../cad-files/shell-query'
import { drawnElements } from '../drawn-cabinet'

/** The upright panels that "a divider is present" doesn't tell of. */
function shelvesOf(elements: DesignElement[]) {
  const bd = boxDims()
  const shelves = elements.filter(({ type }) => type === ET.V_SHELF).map(shelf => asItStands(shelf, bd))
  const divider = shelves.find(isAcousticDivider)
  const others = shelves.filter(shelf => shelf !== divider)
  const shelvesAcross = others.filter(isTransverse).length
  return {
    dividerAcross: divider && isTransverse(divider),
    shelvesAlong: others.length - shelvesAcross,
    shelvesAcross,
  }
}

/** What the box has beyond a plain one with round ports. Every request for a bill ends with it. */
export function shapeOfBill(): Partial<BomRequest> {
  const { tilt, taper, noseW, noseLen } = shellFigures()
  const slotW = Math.max(0, numberIn(g, 'slotPortW')) * 10
  return Object.fromEntries(
    Object.entries({ tilt, taper, noseW, noseLen, slotW, ...shelvesOf(drawnElements()) }).filter(
      ([, value]) => value,
    ),
  )
}

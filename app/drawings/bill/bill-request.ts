import type { BomRequest } from '../../../contract/bom'
import { numberIn } from '../../design/form-values'
import { g } from '../../shell/page-helpers'
import { shellFigures } from '../cad-files/shell-query'

/** What the form's box has beyond a plain one with round ports. Every request for a bill ends with it. */
export function shapeOfBill(): Partial<BomRequest> {
  const { tilt, taper, noseW, noseLen } = shellFigures()
  const slotW = Math.max(0, numberIn(g, 'slotPortW')) * 10
  return Object.fromEntries(
    Object.entries({ tilt, taper, noseW, noseLen, slotW }).filter(([, value]) => value !== 0),
  )
}

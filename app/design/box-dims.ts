import type { BoxDims } from '../../contract/box-dims'
import { boxDimsOf, wallHalfWidthAtDepthMm, wallHeightAtDepthMm } from '../../core/geometry/box-dims'
import { publish } from '../shell/page'
import { g } from '../shell/page-helpers'
import { numberIn } from './form-values'

/** The cabinet's shape as the form has it at this moment. */
export const boxDims = (): BoxDims =>
  boxDimsOf({
    W: numberIn(g, 'boxW', 350),
    H: numberIn(g, 'boxH', 600),
    D: numberIn(g, 'boxD', 400),
    T: numberIn(g, 'wallThick', 18),
    shape: g('boxShape'),
    tiltDeg: numberIn(g, 'wedgeTiltDeg'),
    taperDeg: numberIn(g, 'taperWidthDeg'),
    noseWidthMm: numberIn(g, 'noseWidthMm'),
    noseLengthMm: numberIn(g, 'noseLengthMm'),
  })

const published = publish({
  gDE: g,
  boxDims,
  /** For callers on the page the form says which shape it is, whatever the record was made for. */
  wallHalfWidthAtDepthMm: (bd: BoxDims, nz: number) =>
    wallHalfWidthAtDepthMm(boxDimsOf({ ...bd, shape: g('boxShape') }), nz),
  wallHeightAtDepthMm,
})
type Published = typeof published
declare module '../shell/page' {
  interface Page extends Published {}
}

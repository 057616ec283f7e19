// How the interior's elements look on the designer's sheets. Each symbol registers its kinds as it loads.
import { driverFacingAngleDeg } from '../../core/geometry/interior/driver-facing'
import { boxDims } from '../design/box-dims'
import { publish } from '../shell/page'
import { archDimLine, archHatch, drawArrow } from './drawing/drafting'
import { drawHandle, drawSelectionGlow, drawSpanHandle, labelLane } from './drawing/marks'
import './drivers/generic'
import './ports/round'
import {
  computeViewScale,
  MARGIN,
  normToMM,
  sheetOf,
  sideTaperedHalfHeightPx,
  toCanvas,
  toNorm,
  traceSideTaperedQuad,
  type View,
} from './sheet/mapping'
import { applySpan, applySpanNoClamp } from './sheet/spans'
import './structure/divider/main'
import './structure/brace'
import './structure/terminal'
import './structure/damping'
import './structure/duct'
import './structure/reflector'
import './structure/horn'
import './structure/hardware'

const published = publish({
  MARGIN,
  computeViewScale,
  normToMM,
  /** `toCanvas` for the box that the form holds now. */
  normToCanvas: (view: View, nx: number, ny: number, nz: number, CW: number, CH: number, margin = MARGIN) =>
    toCanvas(sheetOf(view, CW, CH, boxDims(), margin), { nx, ny, nz }),
  /** `toNorm` for the box that the form holds now. */
  canvasToNorm: (view: View, x: number, y: number, CW: number, CH: number, margin = MARGIN) =>
    toNorm(sheetOf(view, CW, CH, boxDims(), margin), { x, y }),
  sideTaperedHalfHeightPx,
  traceSideTaperedQuad,
  applySpan,
  applySpanNoClamp,
  drawSpanHandle,
  drawHandle,
  drawSelectionGlow,
  labelLane,
  archDimLine,
  archHatch,
  drawArrow,
  driverFacingAngleDeg,
})
declare module '../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

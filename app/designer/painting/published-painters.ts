// The painters as the page offers them. Its callers give a sheet as loose figures, where ours pass one record.
import type { BoxDims as Box } from '../../../contract/box-dims'
import type { DesignElement as El } from '../../../contract/design-element'
import { boxDims } from '../../design/box-dims'
import type { Pen } from '../../display/ink'
import { publish } from '../../shell/page'
import { type Margins, type Sheet, sheetOf, type View } from '../../symbols/sheet/mapping'
import { groupDriverFanCount, groupDriverFanNx, isSideFiringAngle } from '../sheets/symbol-choice'
import type { PointerState } from '../sheets/views'
import { drawDimensions, drawSectionMarks, drawViewTitle } from './annotations'
import { drawChamberBoundaryAnnotation } from './chambers'
import { drawElement, drawElementIdBadge, drawElementShapes } from './elements'
import { drawGhostElement, drawHoverCrosshair, drawOriginMarker, drawProjectionLines } from './pointer-aids'
import { drawPortClearanceZone, findDraggedPortClearanceIssues } from './port-clearance'
import { drawView } from './sheet-painter'

type Painter = (ctx: Pen, sheet: Sheet) => void
type ElementPainter = (ctx: Pen, sheet: Sheet, el: El) => void

const boxFirst = (draw: Painter) => (ctx: Pen, view: View, CW: number, CH: number, bd: Box, ml: Margins) =>
  draw(ctx, sheetOf(view, CW, CH, bd, ml))

/**
 * Here the margins come before the box, the reverse of boxFirst, so the two are swapped back on
 * the way into sheetOf. Which wrapper a painter gets below fixes the argument order that page
 * callers must keep.
 */
const marginsFirst =
  (draw: Painter) => (ctx: Pen, view: View, CW: number, CH: number, ml: Margins, bd: Box) =>
    draw(ctx, sheetOf(view, CW, CH, bd, ml))

/**
 * The caller's iW and iH are spread after the sheet's own, so they win over what sheetOf derives
 * from canvas and box. Spread first, they would be lost.
 */
const withArea =
  (draw: ElementPainter) =>
  (ctx: Pen, view: View, el: El, CW: number, CH: number, iW: number, iH: number, bd: Box) =>
    draw(ctx, { ...sheetOf(view, CW, CH, bd), iW, iH }, el)

/**
 * The default box is worked out at each call that leaves bd out, so such a call gets the
 * dimensions that boxDims gives at that moment, not those at load time.
 */
const withMargins =
  (draw: ElementPainter) =>
  (ctx: Pen, view: View, el: El, CW: number, CH: number, ml: Margins, bd = boxDims()) =>
    draw(ctx, sheetOf(view, CW, CH, bd, ml), el)

const published = publish({
  drawView,
  drawBackView: () => drawView('back'),
  drawDimensions: boxFirst(drawDimensions),
  drawViewTitle: boxFirst(drawViewTitle),
  drawSectionMarks: marginsFirst(drawSectionMarks),
  drawOriginMarker: marginsFirst(drawOriginMarker),
  drawChamberBoundaryAnnotation: marginsFirst(drawChamberBoundaryAnnotation),
  drawElement: withArea(drawElement),
  drawElementShapes: withArea(drawElementShapes),
  drawElementIdBadge: withMargins(drawElementIdBadge),
  drawPortClearanceZone: withMargins(drawPortClearanceZone),
  // There is no element to pass, so withArea doesn't fit, but iW and iH override the sheet's own
  // in the same way.
  drawProjectionLines: (ctx: Pen, view: View, CW: number, CH: number, iW: number, iH: number, bd: Box) =>
    drawProjectionLines(ctx, { ...sheetOf(view, CW, CH, bd), iW, iH }),
  drawGhostElement: (
    ctx: Pen,
    view: View,
    type: string,
    x: number,
    y: number,
    CW: number,
    CH: number,
    iW: number,
    iH: number,
    bd: Box,
  ) => drawGhostElement(ctx, { ...sheetOf(view, CW, CH, bd), iW, iH }, type, { x, y }),
  // The result is handed back too: drawView counts the same painter's readout among the texts that
  // interrupt the wall overlay.
  drawHoverCrosshair: (
    ctx: Pen,
    view: View,
    CW: number,
    CH: number,
    ml: Margins,
    bd: Box,
    vs: PointerState,
  ) => drawHoverCrosshair(ctx, sheetOf(view, CW, CH, bd, ml), vs),
  findDraggedPortClearanceIssues,
  isSideFiringAngle,
  groupDriverFanCount,
  groupDriverFanNx,
})
/**
 * Types the published names on Page from the object above, so a painter added there needs no
 * second entry here.
 */
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

/*
 * Repaints a whole sheet on its canvas, from the design state, the form and the pointer's state at
 * that moment. drawView lays paper, grid and shell, then lets either the section or the back
 * painter add its content inside a label layer. The texts which that layer returns, with the hover
 * readout, finally decide where the wall overlay is interrupted. The order of calls is the
 * stacking order, so moving a call changes what covers what.
 */
import type { DesignElement } from '../../../contract/design-element'
import type { Pen } from '../../display/ink'
import { withLabelsApart } from '../../display/text/label-layer'
import { isEnglish } from '../../shell/i18n/tr'
import type { Sheet, View } from '../../symbols/sheet/mapping'
import { DS, visibleElements } from '../design-state'
import { canBeDrawn, canvasOf, presentSheet, vState } from '../sheets/views'
import {
  drawBackDimensions,
  drawBackTitle,
  drawDimensions,
  drawSectionMarks,
  drawViewTitle,
} from './annotations'
import {
  drawBaffleCue,
  drawCutIndicator,
  drawFoamLining,
  drawShell,
  hideWallOverlay,
  interruptWallOverlay,
  keepWallLinesClear,
  placeWallOverlay,
} from './cabinet'
import { caption } from './captions'
import { drawChamberBoundaryAnnotation, drawHeatmap } from './chambers'
import { drawElement, drawHoleMarkers } from './elements'
import { drawGrid, drawPaper } from './paper'
import {
  drawGhostElement,
  drawHoverCrosshair,
  drawOriginMarker,
  drawOutlinePreview,
  drawProjectionLines,
} from './pointer-aids'
import { drawPortClearanceZone } from './port-clearance'

/** Paints one sheet from blank paper. Each layer lies over those before it. */
export function drawView(view: View): void {
  const canvas = canvasOf(view)
  const ctx = canvas?.getContext('2d')
  if (!canvas || !ctx) return
  const sheet = presentSheet(view)
  // Clears the pixels and also the transform, styles and clip, so nothing set during an earlier
  // paint carries over.
  ctx.reset()
  drawPaper(ctx, sheet)
  // Without a cavity or a shell the layers below have nothing to measure by, so only the message
  // is shown and the overlay is hidden.
  if (!canBeDrawn(sheet)) {
    hideWallOverlay(canvas)
    drawExcuse(ctx, sheet)
    return
  }
  placeWallOverlay(canvas, sheet)
  drawGrid(ctx, sheet)
  drawShell(ctx, sheet)
  // The callback runs all painters whose labels must keep apart, within the full canvas area. Wall
  // lines are registered first, before any label looks for a place.
  const texts = withLabelsApart(ctx, { x: 0, y: 0, w: sheet.CW, h: sheet.CH }, () => {
    keepWallLinesClear(ctx, sheet)
    if (view === 'back') drawBack(ctx, sheet)
    else drawSection(ctx, sheet)
  })
  // The crosshair is painted after the label layer has closed, so its readout isn't in texts and
  // is appended by hand in the next step. The back has no crosshair.
  const readout = view === 'back' ? undefined : drawHoverCrosshair(ctx, sheet, vState[view])
  interruptWallOverlay(canvas, sheet, readout ? [...texts, readout] : texts)
  if (view === 'plan' && vState.plan.polyDrawActive) drawOutlinePreview(ctx, sheet)
}

function drawSection(ctx: Pen, sheet: Sheet): void {
  const { view, ml, iW } = sheet
  const pointer = vState[view]
  if (view === 'plan' && DS.showHeatmap) drawHeatmap(ctx, sheet)
  if (view === 'side') drawBaffleCue(ctx, sheet)
  if (view !== 'plan') drawCutIndicator(ctx, sheet)
  drawFoamLining(ctx, sheet)
  drawEach(ctx, sheet, drawElement)
  // After all bodies: the driver that a hole serves would cover its marker.
  if (view === 'front') drawEach(ctx, sheet, drawHoleMarkers)
  // Any dragged element is passed on. The painter itself returns for what isn't a port and for the
  // front sheet.
  if (pointer.dragging) drawPortClearanceZone(ctx, sheet, pointer.dragging)
  drawChamberBoundaryAnnotation(ctx, sheet)
  // The ghost shows only strictly between the cavity's left and right edges: with ml.l 60 and iW
  // 400, an mx of 61 draws it, while 60 and 460 don't. The height isn't checked.
  if (pointer.addMode && pointer.mx > ml.l && pointer.mx < ml.l + iW) {
    drawGhostElement(ctx, sheet, pointer.addMode, { x: pointer.mx, y: pointer.my })
  }
  if (DS.showProjection) drawProjectionLines(ctx, sheet)
  if (DS.showDims) drawDimensions(ctx, sheet)
  drawSectionMarks(ctx, sheet)
  drawViewTitle(ctx, sheet)
  drawOriginMarker(ctx, sheet)
}

function drawBack(ctx: Pen, sheet: Sheet): void {
  drawEach(ctx, sheet, drawElement)
  if (DS.showDims) drawBackDimensions(ctx, sheet)
  drawBackTitle(ctx, sheet)
}

/** One broken record must cost neither the other elements nor the simulation whose reply asked for this paint. */
function drawEach(ctx: Pen, sheet: Sheet, draw: (ctx: Pen, sheet: Sheet, el: DesignElement) => void): void {
  for (const el of visibleElements()) {
    // The try stands inside the loop, so a failure ends one element's drawing and the next one
    // still gets its turn.
    try {
      draw(ctx, sheet, el)
    } catch (error) {
      console.error(`[Designer] element #${el.id} can't be drawn:`, error)
    }
  }
}

function drawExcuse(ctx: Pen, { CW, CH }: Sheet): void {
  const text = isEnglish()
    ? 'No cavity or no back panel: check the box size.'
    : 'Tanpa rongga atau panel belakang: periksa ukuran box.'
  caption(ctx, text, CW / 2, CH / 2, { size: 10.5, color: '#4a4a4a' })
}

/*
 * Keeps the drawing sheet and its bill of materials in step with the cabinet and the layer
 * switches. A switch writes its flag into the shared drawingLayers object and then triggers a
 * redraw, which shows the picture and refills the bill. Loading the module also registers the
 * switch listener and publishes the sheet's functions on the page.
 */
import './sheet.css'
import { publish } from '../../shell/page'
import { onContentReady } from '../../shell/start-up'
import { fillBOMTable } from '../bill/bill-table'
import { drawnCabinet } from '../drawn-cabinet'
import { showPicture } from '../pen/picture'
import {
  drawCenterCross,
  drawFullDimLine,
  drawingLabel,
  drawSectionMark,
  drawWoodHatch,
  lineStyles,
  strokeOutline,
} from './drafting'
import { dwgNoFor } from './drawing-number'
import { dividerSegmentMm, drawDesignerElementsOverlay } from './element-overlay'
import { drawFeaturePositionList, ENGINEERING_SHEET } from './engineering-sheet'
import { drawChamberPressureHeatmap } from './heatmap'
import { DRAWING_LAYER_OF_TYPE, drawingLayers } from './layers'
import {
  buildSideOutline,
  buildTopPlanOutline,
  outerHalfWidthAtDepthMm,
  outerHeightAtDepthMm,
} from './layout'
import { drawTitleBlock } from './title-block'
import { drawFrontElevation, drawSectionAA, drawSideElevation, drawTopPlan } from './views'

/** Draws the sheet and asks for its bill. While the tab is shown, every result calls this too. */
export function redrawTechDrawing(): void {
  // If the picture is not shown, the bill is left as it is.
  if (!showPicture('drawingCanvas', ENGINEERING_SHEET)) return
  const { W, H, D, T, material, boxType, port } = drawnCabinet()
  // The port's height goes from mm to cm: 80 mm is passed as 8. Without a port both figures are 0.
  fillBOMTable(W, H, D, T, material, boxType, port ? port.height / 10 : 0, port?.length ?? 0)
}

function setDrawingLayer(name: string, visible: unknown): void {
  // The object is changed in place because other modules hold the same one, and before the redraw
  // so that the new flag counts.
  drawingLayers[name] = Boolean(visible)
  redrawTechDrawing()
}

onContentReady(() => {
  // One listener on the container serves its switches, since change events bubble. An input's name
  // is the layer's key.
  document.getElementById('drawingLayerSwitches')?.addEventListener('change', ({ target }) => {
    if (target instanceof HTMLInputElement) setDrawingLayer(target.name, target.checked)
  })
})

const published = publish({
  redrawTechDrawing,
  setDrawingLayer,
  drawingLayers,
  DRAWING_LAYER_OF_TYPE,
  dwgNoFor,
  drawFrontElevation,
  drawSideElevation,
  drawTopPlan,
  drawSectionAA,
  outerHalfWidthAtDepthMm,
  outerHeightAtDepthMm,
  buildTopPlanOutline,
  buildSideOutline,
  strokeOutline,
  drawWoodHatch,
  drawTitleBlock,
  drawFullDimLine,
  drawingLabel,
  drawSectionMark,
  drawCenterCross,
  drawChamberPressureHeatmap,
  drawDesignerElementsOverlay,
  dividerSegmentMm,
  drawFeaturePositionList,
  ...lineStyles,
})
/**
 * Adds the published members to the page's type, so a new entry above needs no second declaration
 * here.
 */
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

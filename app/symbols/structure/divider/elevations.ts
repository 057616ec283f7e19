/*
 * Draws an upright panel on the front and side sheets. A transverse panel turns its face to the
 * front and its edge to the side, a lateral one the reverse, and each entry function picks the
 * matching painter. Geometry comes from the shapes module and `drawnSpan`, ink from the paint
 * module, and the `Drawing` passes unchanged through all of them.
 */
import type { DesignElement } from '../../../../contract/design-element'
import { freeEndsOf, isTransverse, turnOf } from '../../../../core/geometry/interior/panel-record'
import type { Point } from '../../../../core/geometry/outline'
import { mean, toTenth } from '../../../../core/numbers'
import { letter } from '../../drawing/lettering'
import { drawnSpan } from '../../sheet/spans'
import { thicknessPx } from '../panel-grip'
import {
  type Drawing,
  drawVShelfHoles,
  labelColor,
  letterName,
  paintFace,
  paintJoints,
  paintStrip,
} from './paint'
import { cornersToPx, type Face, faceFromFront, faceFromSide, pointOn, turnedExtent } from './shapes'

/** In degrees, to a tenth. Free ends replace the turn. */
const turnShown = (el: DesignElement) => (freeEndsOf(el) ? 0 : toTenth(turnOf(el)))

/** A lateral shelf's holes are marked by the sheet, after every body, so that no driver covers them. */
export function drawFromFront(drawing: Drawing): void {
  const { el } = drawing
  if (isTransverse(el)) drawRectangle(drawing, faceFromFront(el, drawing), ' (TRANSVERSE, FACE VIEW)')
  else drawLateralFromFront(drawing)
}

/** The further it is turned, the wider it reads. */
function drawLateralFromFront(drawing: Drawing): void {
  const { ctx, el } = drawing
  const top = drawUpright(drawing, turnedExtent(el, drawing).width, '')
  const turn = turnShown(el)
  // Nothing is noted for free ends, nor for a turn so small that it rounds to 0.0, such as 0.04°.
  if (!turn) return
  const note = `(terputar ${turn}° di Plan)`
  // `drawUpright` has already put the name 5 px above the strip. The note starts from the same
  // height and is raised by 7 px more to clear it.
  letter(ctx, note, top.x, top.y - 5, { size: 6, color: labelColor(drawing), below: -7 })
}

export function drawFromSide(drawing: Drawing): void {
  const { el, bd } = drawing
  const corners = cornersToPx(el, drawing)
  // The order of the cases matters: a transverse panel is drawn edge-on whatever corners it has
  // stored, and free corners win over the fit to a wedge.
  if (isTransverse(el)) drawUpright(drawing, thicknessPx(el, drawing), ' (TRANSVERSE)')
  else if (corners) drawQuadrilateral(drawing, corners, ' (LATERAL, FACE VIEW, sudut independen)')
  else if (bd.tiltDeg) {
    const face = faceFromSide(el, drawing)
    drawQuadrilateral(drawing, outlineOf(face), ' (LATERAL, FACE VIEW, wedge-fit)')
    drawVShelfHoles(drawing, face)
  } else {
    const turn = turnShown(el)
    const note = turn ? ` — terputar ${turn}°` : ''
    drawRectangle(drawing, faceFromSide(el, drawing), ` (LATERAL, FACE VIEW)${note}`)
  }
}

/** An upright strip through the anchor. Answers the middle of its top. */
function drawUpright(drawing: Drawing, w: number, addition: string): Point {
  const { el, pt } = drawing
  // The smaller pixel comes first, and that is the top, although the shares count up from the
  // floor.
  const [top, bottom] = drawnSpan(drawing, el, 'y')
  const strip = { x: pt.x - w / 2, y: top, w, h: bottom - top }
  paintStrip(drawing, strip)
  paintJoints(drawing, strip, 'y')
  letterName(drawing, addition, { x: pt.x, y: top - 5 })
  return { x: pt.x, y: top }
}

/**
 * The corners go round the face in turn. In another order the polygon would cross itself.
 */
const outlineOf = (face: Face): Point[] =>
  [
    { u: 0, v: 0 },
    { u: 1, v: 0 },
    { u: 1, v: 1 },
    { u: 0, v: 1 },
  ].map(corner => pointOn(face, corner))

function drawRectangle(drawing: Drawing, face: Face, addition: string): void {
  const { x, y, w } = paintFace(drawing, outlineOf(face), true)
  // Lettered 11 px below the top edge, so inside the face, whereas a quadrilateral has its name
  // above.
  letterName(drawing, addition, { x: x + w / 2, y }, 7, 11)
  drawVShelfHoles(drawing, face)
}

function drawQuadrilateral(drawing: Drawing, corners: Point[], addition: string): void {
  const { y } = paintFace(drawing, corners, false)
  // The corners may lie anywhere, so the name is centred on their mean x and not on the bounding
  // rectangle.
  letterName(drawing, addition, { x: mean(corners.map(({ x }) => x)), y: y - 8 }, 7)
}

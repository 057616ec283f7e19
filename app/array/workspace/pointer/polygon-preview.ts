/*
 * Draws the corners and sides of the area that is being drawn, anew from `polyDraft` at each call
 * through `redraw`. All of it hangs in one group that is emptied first, so a draft of null leaves
 * nothing on show.
 */
import { Group, MeshBasicMaterial, Vector3 } from 'three'
import { clearGroupResources, keep } from '../../../display/disposal'
import { provide, redraw } from '../redraw'
import { ORDER } from '../scene/drawing-order'
import { scene } from '../scene/frame'
import { themeColour } from '../scene/inks'
import { lineLook, lines } from '../scene/lines'
import { BALL, placed, sized } from '../scene/shapes'
import { polyDraft } from './polygon-area'

const polyDraftG = new Group()
scene.add(polyDraftG)

const CORNER = keep(new MeshBasicMaterial({ transparent: true, depthTest: false }))
CORNER.color = themeColour('mark')
const SIDE = lineLook(themeColour('mark'), { onTop: true })

/** m */
const [RADIUS, HEIGHT] = [0.15, 0.05]

function updatePolyDraftPreview(): void {
  clearGroupResources(polyDraftG)
  const corners = (polyDraft ?? []).map(([x, z]) => new Vector3(x, HEIGHT, z))
  for (const { x, y, z } of corners) {
    const corner = placed(BALL, CORNER, sized(RADIUS, RADIUS, RADIUS, x, y, z))
    corner.renderOrder = ORDER.polygonDraft
    polyDraftG.add(corner)
  }
  // Two ends for each side: corners A, B and C give A, B, B, C. Nothing joins C to A, and a single
  // corner gives no side.
  const sides = corners.slice(1).flatMap((corner, i) => [corners[i], corner])
  if (sides.length > 0) polyDraftG.add(lines(sides, SIDE, ORDER.polygonDraft))
  redraw.requestRender()
}

provide({ updatePolyDraftPreview })

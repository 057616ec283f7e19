/*
 * Draws the terminal cup, as a plate with two round posts from the front and as a thin plate with
 * upright posts in plan and from the side. Its size follows the width of the drawing area and
 * ignores the element's own record, so it keeps its proportion to the sheet whatever the cabinet
 * measures.
 */
import { type DesignElement, ET } from '../../../contract/design-element'
import {
  fill,
  type Pen,
  paintRect,
  rectAbout,
  SELECTED,
  type Segment,
  strokeSegments,
  traceCircle,
} from '../../display/ink'
import { letter } from '../drawing/lettering'
import { drawHandle } from '../drawing/marks'
import { MIN_HIT_RADIUS, registerHitRadius, registerSymbol } from '../registry'
import type { GeomCtx } from '../sheet/mapping'

const AMBER = '#c09000'
const GOLD = '#e0b000'
const PLATE = '#1a1400'

/** The cup is schematic: its widths are shares of the drawing area's. */
const FACE_WIDTH = 0.045
/**
 * Both widths also set the hit radius below, so a change here moves the drawing and its hit area
 * together.
 */
const EDGE_WIDTH = 0.03

function renderFront(ctx: Pen, _el: DesignElement, { pt, iW, isSel }: GeomCtx): void {
  const size = FACE_WIDTH * iW
  paintRect(
    ctx,
    rectAbout(pt, size, 1.3 * size),
    { fill: PLATE, line: isSel ? { color: SELECTED, width: 2.5 } : { color: AMBER, width: 1.5 } },
    2,
  )
  // The posts stand symmetrically about the anchor. With a plate 50 px wide they are centred 11 px
  // to either side and have a radius of 6, which leaves 10 px between them.
  for (const side of [-1, 1]) {
    traceCircle(ctx, { x: pt.x + side * 0.22 * size, y: pt.y }, 0.12 * size)
    fill(ctx, GOLD)
  }
  letter(ctx, 'TERMINAL', pt.x, pt.y + 0.65 * size, { size: 7, color: AMBER, below: 12 })
  drawHandle(ctx, pt.x, pt.y, isSel, AMBER)
}

/** The posts point up the screen, whichever wall the cup sits on. */
function renderEdge(ctx: Pen, _el: DesignElement, { pt, iW, isSel }: GeomCtx): void {
  const color = isSel ? SELECTED : AMBER
  const plate = rectAbout(pt, EDGE_WIDTH * iW, 0.4 * EDGE_WIDTH * iW)
  paintRect(ctx, plate, { fill: PLATE, line: { color, width: isSel ? 2.2 : 1.3 } }, 1)
  // Taken from the plate's drawn width, so the posts stay on it at any sheet size.
  const posts = [-1, 1].map(side => pt.x + side * 0.28 * plate.w)
  strokeSegments(
    ctx,
    posts.map((x): Segment => [x, plate.y, x, plate.y - 0.7 * plate.h]),
    { color: GOLD, width: 1.4 },
  )
  letter(ctx, 'TERMINAL', pt.x, plate.y + plate.h, { size: 6.5, color, below: 10 })
  drawHandle(ctx, pt.x, pt.y, isSel, AMBER)
}

registerSymbol(ET.TERMINAL, 'front', renderFront)
registerSymbol(ET.TERMINAL, 'plan', renderEdge)
registerSymbol(ET.TERMINAL, 'side', renderEdge)
registerHitRadius(ET.TERMINAL, (_el, view, { iW }) =>
  Math.max(MIN_HIT_RADIUS, view === 'front' ? FACE_WIDTH * iW * 0.75 : EDGE_WIDTH * iW * 0.9),
)

/*
 * Draws a design element on a sheet: its symbol, its id badge and the markers of its holes.
 * Symbols come from the renderer that fits the element and the view, except for the horn wing,
 * which is drawn here. In wireframe mode the pen itself is altered while the shapes are drawn, and
 * restored before the badge. Badges and hole grips go through the label layer, which settles where
 * they collide.
 */
import type { DesignElement } from '../../../contract/design-element'
import { holeRadiusOf } from '../../../core/geometry/interior/panel-record'
import type { Point, Rect } from '../../../core/geometry/outline'
import { inset } from '../../../core/geometry/rect'
import { storedNumber } from '../../../core/numbers'
import {
  fill,
  type Pen,
  paintDisc,
  paintRect,
  rectAbout,
  SELECTED,
  type Segment,
  strokeSegments,
  traceCircle,
} from '../../display/ink'
import { figuresFont } from '../../display/text/faces'
import { keepClear, pinLabel } from '../../display/text/label-layer'
import { fontScale } from '../../shell/theme'
import { SIGN_WIDTH } from '../../symbols/drawing/lettering'
import { getHoleHandles } from '../../symbols/registry'
import { geomCtxOf, type Sheet, scaleOf } from '../../symbols/sheet/mapping'
import { DS } from '../design-state'
import { onPlanSheet } from '../sheets/hit-test'
import { hasAnchor, iconAnchors, rendererOf } from '../sheets/symbol-choice'
import { movableLabel } from './captions'

/** A flare panel of a folded horn. Only project files bring one, and it has no symbol. */
const HORN_WING = 'horn_wing'

export function drawElement(ctx: Pen, sheet: Sheet, el: DesignElement): void {
  if (DS.wireframe2D) withoutFills(ctx, () => drawElementShapes(ctx, sheet, el))
  else drawElementShapes(ctx, sheet, el)
  // Stands outside withoutFills, so the badge keeps its white ground in a wireframe too.
  drawElementIdBadge(ctx, sheet, el)
}

const fillNothing = () => {}

/** Hides the pen's two ways of filling an area, so that no symbol has to know about wireframes. */
function withoutFills(ctx: Pen, draw: () => void): void {
  // These own properties shadow the methods of the canvas prototype, and deleting them brings the
  // methods back. So calls must not be nested: the inner one would end the outer one's effect.
  // fillText is untouched, and texts still show.
  ctx.fill = fillNothing
  ctx.fillRect = fillNothing
  try {
    draw()
  } finally {
    // In a finally, as a symbol that throws would otherwise leave the pen unable to fill for all
    // later drawing.
    Reflect.deleteProperty(ctx, 'fillRect')
    Reflect.deleteProperty(ctx, 'fill')
  }
}

export function drawElementShapes(ctx: Pen, sheet: Sheet, el: DesignElement): void {
  const isSel = DS.selected === el.id
  if (el.type === HORN_WING) drawHornWing(ctx, sheet, el, isSel)
  else for (const pt of iconAnchors(sheet, el)) rendererOf(el, sheet.view)?.(ctx, el, { ...sheet, pt, isSel })
}

function drawHornWing(ctx: Pen, sheet: Sheet, wing: DesignElement, isSel: boolean): void {
  // Turns stored millimetres into shares of the inner width and depth: with iW 400, a frontXmm of
  // 100 becomes nx 0.25. The front end has no stored depth and is put at z 0.
  const at = (x?: number, z?: number) =>
    onPlanSheet(sheet, { nx: storedNumber(x) / sheet.bd.iW, nz: storedNumber(z) / sheet.bd.iD })
  const [front, rear] = [at(wing.frontXmm, 0), at(wing.rearXmm, wing.rearZmm)]
  const [isPlan, green] = [sheet.view === 'plan', '#2a8a4a']
  strokeSegments(ctx, [[front.x, front.y, rear.x, rear.y]], {
    ...(isSel ? { color: SELECTED, width: 2.4 } : { color: green, width: 1.6 }),
    dash: isPlan ? [] : [4, 2],
  })
  if (!isPlan) return
  const style = { size: 9, color: green, below: -6 }
  movableLabel(ctx, wing.label || 'Horn Wing', (front.x + rear.x) / 2, (front.y + rear.y) / 2, style)
}

/** How far above its anchor a badge begins, px. */
export const BADGE_TOP = 34

/** "#" and the id, above the anchor, or next to the badge that is there. It is large enough on a dense display. */
export function drawElementIdBadge(ctx: Pen, sheet: Sheet, el: DesignElement): void {
  const isDrawn = el.type === HORN_WING || rendererOf(el, sheet.view)
  // An unset showElementIds counts as on; just an explicit false hides the badges. The anchor is
  // tested here, before its place is asked for below.
  if (DS.showElementIds === false || el.groupMarker || !isDrawn || !hasAnchor(el)) return
  const { x, y } = geomCtxOf(sheet, el).pt
  const [text, size] = [`#${el.id}`, 20 * fontScale()]
  const w = SIGN_WIDTH * size * text.length + 12
  // The width is reckoned from the number of signs, not measured. An anchor at y 50 puts the badge
  // at 16 to 40; one at y 20 would put it at -14, so it is held at 2, inside the canvas.
  const badge = { x: x - w / 2, y: Math.max(2, y - BADGE_TOP), w, h: 24 }
  pinLabel(ctx, {
    text,
    box: inset(badge, -2),
    yields: ['up', 'x'],
    reach: 60,
    write: shift => writeBadge(ctx, text, size, { ...badge, x: badge.x + shift.x, y: badge.y + shift.y }),
  })
}

function writeBadge(ctx: Pen, text: string, size: number, badge: Rect): void {
  const red = '#d04040'
  paintRect(ctx, badge, { fill: '#fff', line: { color: red, width: 2 } })
  ctx.font = figuresFont(size, 'bold')
  ctx.fillStyle = red
  ctx.textAlign = 'center'
  ctx.textBaseline = 'middle'
  ctx.fillText(text, badge.x + badge.w / 2, badge.y + 13)
  // Back to the canvas default: a later text that sets no baseline of its own would otherwise sit
  // too low. Font, colour and alignment stay changed.
  ctx.textBaseline = 'alphabetic'
}

const HOLE_RED = '#e04040'

/** The front sheet sees a lateral shelf's holes edge-on: a bar as long as each is wide. */
export function drawHoleMarkers(ctx: Pen, sheet: Sheet, el: DesignElement): void {
  // At least 3 px, so that a small hole can still be seen: a radius of 40 mm at 0.05 px per mm
  // would be 2 px.
  const r = Math.max(3, holeRadiusOf(el, sheet.bd.iW) * scaleOf(sheet))
  for (const hole of getHoleHandles(el.type, el, sheet.view, geomCtxOf(sheet, el, DS.selected === el.id))) {
    const { x, y } = hole
    const bar: Segment = [x, y - r, x, y + r]
    const caps = [y - r, y + r].map((end): Segment => [x - 5, end, x + 5, end])
    // The wider white line goes first and leaves a 1 px rim on either side of the red bar.
    strokeSegments(ctx, [bar], { color: '#fff', width: 4 })
    strokeSegments(ctx, [bar, ...caps], { color: HOLE_RED, width: 2 })
    keepClear(ctx, rectAbout(hole, 12, 2 * r))
    // It is grabbed, so no badge may hide it.
    pinLabel(ctx, {
      text: '',
      box: rectAbout(hole, 12, 12),
      yields: [],
      // With no direction to yield in, the grip stays on its hole, and the shift can be ignored.
      write: () => drawHoleGrip(ctx, hole),
    })
  }
}

function drawHoleGrip(ctx: Pen, hole: Point): void {
  traceCircle(ctx, hole, 6)
  fill(ctx, '#fff')
  paintDisc(ctx, hole, 4.5, { fill: HOLE_RED, line: { color: '#fff', width: 1 } })
}

/*
 * Holds the line styles and small symbols that the sheet's views have in common: dimension lines,
 * centre crosses, section marks, titles and notes. Styles are made as line values, which the
 * helpers here pass to the ink functions, while lineStyles puts the same values straight onto a
 * canvas. Helpers that place a symbol or a figure also report its area to the label layer through
 * keepClear.
 */
import type { Point } from '../../../core/geometry/outline'
import { rect } from '../../../core/geometry/rect'
import {
  crossAt,
  type Line,
  line,
  type Pen,
  paint,
  paintDisc,
  paintRect,
  rectAbout,
  strokeSegments,
  ticked,
  tracePolygon,
} from '../../display/ink'
import { keepClear } from '../../display/text/label-layer'
import { legibleOn } from '../../display/text/legible'
import { hatch } from '../pen/hatch'
import { extentOf, type Lettering, label, write } from '../pen/lettering'

// The sheet's conventions: black on white.

export const INK = '#000'
export const WHITE = '#fff'

export const visibleEdge = (width = 1.3) => line(INK, width)
export const hiddenEdge = (width = 0.9) => line(INK, width, [5, 3])
export const centreLine = (width = 0.6) => line('#c0392b', width, [10, 3, 2, 3])

/**
 * The dash is set even when the style has none, as a canvas keeps its last pattern and a solid
 * line would otherwise inherit it.
 */
function setLine(ctx: Pen, { color, width, dash = [] }: Line): void {
  ctx.setLineDash(dash)
  ctx.strokeStyle = color
  ctx.lineWidth = width
}

/** The three styles for a caller that traces and strokes by itself. */
export const lineStyles = {
  // An omitted width arrives as undefined and so takes the style's own default, here 1.3.
  lineVisible: (ctx: Pen, width?: number) => setLine(ctx, visibleEdge(width)),
  lineHidden: (ctx: Pen, width?: number) => setLine(ctx, hiddenEdge(width)),
  lineCenter: (ctx: Pen, width?: number) => setLine(ctx, centreLine(width)),
  // Clears the dash alone; colour and width stay as the last style left them.
  lineReset: (ctx: Pen) => ctx.setLineDash([]),
}

export function drawCenterCross(ctx: Pen, x: number, y: number, half: number): void {
  strokeSegments(ctx, crossAt({ x, y }, half), centreLine())
  // Reserves 14 px square around the middle, however long the arms are.
  keepClear(ctx, rectAbout({ x, y }, 14, 14))
}

export function strokeOutline(ctx: Pen, points: Point[], fill?: string): void {
  tracePolygon(ctx, points)
  paint(ctx, { fill, line: visibleEdge(1.5) })
}

/** A band of level (0), upright (90) or, for any other angle, falling lines. */
export function drawWoodHatch(
  ctx: Pen,
  x: number,
  y: number,
  w: number,
  h: number,
  angle: number,
  color: string,
) {
  const band = rect(x, y, w, h)
  hatch(ctx, band, angle === 0 || angle === 90 ? angle : 45, line(color, 0.7))
  // The alpha applies to the border, not to the hatch before it. It is then set to 1 rather than
  // to its former value, so a caller with an alpha of its own must set it again.
  ctx.globalAlpha = 0.67
  paintRect(ctx, band, { line: line(color, 0.8) })
  ctx.globalAlpha = 1
}

export function drawFullDimLine(
  ctx: Pen,
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  text: string,
  color = INK,
  upward = false,
): void {
  strokeSegments(ctx, ticked(x1, y1, x2, y2, upward), line(color, 0.6))
  const style: Lettering = { size: 9, color, figures: true, align: 'center', upward, rim: WHITE }
  const [x, y] = [(x1 + x2) / 2, (y1 + y2) / 2]
  // An upright figure stands in a gap of its line: beside it, it would cross the sheet's border.
  const gap = Math.min(6.5 * text.length + 4, Math.abs(y2 - y1) - 4)
  // The strip wipes out part of the line just drawn, so it has to come after the line and before
  // the figure. "720 mm" has 6 characters and asks for 6.5 × 6 + 4 = 43 px; on a line of 40 px the
  // gap is held to 36, which leaves 2 px of line at each end.
  if (upward) paintRect(ctx, rect(x - 1, y - gap / 2, 2, gap), { fill: WHITE })
  const at = upward ? ([x + 3, y] as const) : ([x, y - 3] as const)
  // Measured with the same point and style as the writing below; if the two differ, the reserved
  // area no longer matches the figure.
  keepClear(ctx, extentOf(ctx, text, ...at, style))
  write(ctx, text, ...at, style)
}

/** `scale` is the n of 1:n. */
export function drawingLabel(ctx: Pen, x: number, y: number, text: string, scale: number): void {
  const title: Lettering = { size: 9, color: INK, bold: true, align: 'center', rim: WHITE }
  // The height is widened to 24 px so that the area also takes in the scale, written 10 px below
  // the title.
  keepClear(ctx, { ...extentOf(ctx, text, x, y, title), h: 24 })
  write(ctx, text, x, y, title)
  write(ctx, `Scale 1:${scale}`, x, y + 10, { size: 7.5, color: '#555', align: 'center', rim: WHITE })
}

export function drawSectionMark(ctx: Pen, x: number, y: number, letter: string): void {
  keepClear(ctx, rectAbout({ x, y }, 18, 18))
  // The disc is filled, so the letter must follow it.
  paintDisc(ctx, { x, y }, 8, { fill: WHITE, line: visibleEdge(1) })
  write(ctx, letter, x, y + 3, { size: 8, color: INK, bold: true, align: 'center' })
}

const inkOnWhite = legibleOn(WHITE)

/** A small note about the part beneath it. */
export function annotate(ctx: Pen, text: string, { x, y }: Point, color: string): void {
  label(ctx, text, x, y, { size: 7, color: inkOnWhite(color), figures: true, align: 'center', plate: WHITE })
}

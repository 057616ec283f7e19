import type { DesignElement } from '../../../contract/design-element'
import { storedNumber } from '../../../core/numbers'
import { type Pen, paintDisc, paintRect, rectAbout, SELECTED, stroke, traceRect } from '../../display/ink'
import { keepClear } from '../../display/text/label-layer'
import { HANDLE_SIZE } from '../handles'

/** Strokes the current path once more, in blue and with a glow of this blur. */
export function glow(ctx: Pen, width: number, blur: number): void {
  ctx.save()
  ctx.shadowColor = SELECTED
  ctx.shadowBlur = blur
  stroke(ctx, { color: SELECTED, width })
  ctx.restore()
}

export function drawSelectionGlow(ctx: Pen, x: number, y: number, w: number, h: number): void {
  traceRect(ctx, { x, y, w, h })
  glow(ctx, 1.5, 12)
}

/** The dot on an element's anchor. */
export function drawHandle(ctx: Pen, x: number, y: number, selected: boolean, color: string): void {
  paintDisc(ctx, { x, y }, selected ? 6 : 4, {
    fill: selected ? SELECTED : color,
    line: { color: '#fff', width: 1.5 },
  })
}

export function drawSpanHandle(ctx: Pen, x: number, y: number, isSel: boolean): void {
  if (!isSel) return
  const square = rectAbout({ x, y }, HANDLE_SIZE, HANDLE_SIZE)
  keepClear(ctx, square)
  paintRect(ctx, square, { fill: SELECTED, line: { color: '#fff', width: 1.2 } })
  // Wireframe mode drops the fill, and a white edge alone can't be seen on paper.
  traceRect(ctx, rectAbout({ x, y }, HANDLE_SIZE - 3, HANDLE_SIZE - 3))
  stroke(ctx, { color: SELECTED, width: 1.8 })
}

/** One of five rows for a label. Markers made one after another get different ones. */
export const labelLane = (el: Partial<DesignElement>) => storedNumber(el.id, 0) % 5

import type { DesignElement } from '../../../contract/design-element'
import { thicknessOf } from '../../../core/geometry/interior/panel-record'
import type { Point } from '../../../core/geometry/outline'
import type { Pen } from '../../display/ink'
import { drawHandle, drawSpanHandle } from '../drawing/marks'
import { MIN_HIT_RADIUS } from '../registry'
import { type GeomCtx, type Sheet, scaleOf } from '../sheet/mapping'

// Where a brace or shelf is taken hold of.

export const thicknessPx = (panel: DesignElement, sheet: Sheet) => thicknessOf(panel) * scaleOf(sheet)

export function panelHitRadius(panel: DesignElement, sheet: Sheet, showsFace: boolean): number {
  const radius = showsFace ? 0.32 * Math.min(sheet.iW, sheet.iH) : 1.8 * thicknessPx(panel, sheet)
  return Math.max(MIN_HIT_RADIUS, radius)
}

/** The anchor's dot, and the handles when the panel is selected. */
export function drawGrips(ctx: Pen, { pt, isSel }: GeomCtx, color: string, handles: Point[]): void {
  drawHandle(ctx, pt.x, pt.y, isSel, color)
  for (const { x, y } of handles) drawSpanHandle(ctx, x, y, isSel)
}

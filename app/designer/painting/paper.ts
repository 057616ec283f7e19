import type { Rect } from '../../../core/geometry/outline'
import { fill, PAPER, type Pen } from '../../display/ink'
import { KEPT_PICTURE } from '../../display/surface'
import { outlineRect, type Sheet, scaleOf, type View } from '../../symbols/sheet/mapping'
import { DS } from '../design-state'

/** Nearer than this, px, dots are a grey area, and those of a mistyped size would freeze the window. */
const FINEST_PITCH = 2

/** A sheet has thousands of dots, which only change with the box: they are drawn once and kept. */
const keptGrids = new Map<View, { madeFor: string; layer: HTMLCanvasElement }>()

export function drawPaper(ctx: Pen, { CW, CH }: Sheet): void {
  ctx.fillStyle = PAPER
  ctx.fillRect(0, 0, CW, CH)
}

/** Dots one snap step apart, from the outline's top left corner. */
export function drawGrid(ctx: Pen, sheet: Sheet): void {
  const pitch = DS.snapMm * scaleOf(sheet)
  if (!DS.showGrid || !(pitch >= FINEST_PITCH)) return
  const outline = outlineRect(sheet)
  const madeFor = JSON.stringify([outline, pitch])
  let kept = keptGrids.get(sheet.view)
  if (kept?.madeFor !== madeFor) {
    kept = { madeFor, layer: dotsOver(outline, pitch) }
    keptGrids.set(sheet.view, kept)
  }
  ctx.drawImage(kept.layer, 0, 0)
}

function dotsOver({ x, y, w, h }: Rect, pitch: number): HTMLCanvasElement {
  const layer = Object.assign(document.createElement('canvas'), { width: x + w + 2, height: y + h + 2 })
  const ctx = layer.getContext('2d', KEPT_PICTURE)
  if (!ctx) return layer
  // The far edges get their dots too, whatever the last digit of the division.
  const [columns, rows] = [w, h].map(size => Math.floor(size / pitch + 1e-6))
  for (let row = 0; row <= rows; row++) {
    ctx.beginPath()
    for (let column = 0; column <= columns; column++) {
      ctx.moveTo(x + column * pitch, y + row * pitch)
      ctx.arc(x + column * pitch, y + row * pitch, 0.8, 0, 2 * Math.PI)
    }
    fill(ctx, '#c8d0d8')
  }
  return layer
}

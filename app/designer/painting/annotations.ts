import { fill, type Pen, stroke, strokeSegments, traceRect, turned } from '../../display/ink'
import { fontScale } from '../../shell/theme'
import { archDimLine } from '../../symbols/drawing/drafting'
import { keepClear } from '../../symbols/drawing/label-layer'
import { textGrowth } from '../../symbols/drawing/lettering'
import { cavityRect, frameOf, outlineRect, type Sheet, scaleOf } from '../../symbols/sheet/mapping'
import { VIEWS } from '../sheets/views'
import { caption, figures } from './captions'

// What makes a sheet a technical drawing: dimensions, section marks, title and scale.

const DIMENSION_INK = '#1a2a4a'
const BLACK = '#1a1a1a'

/** Each figure is that of the outline which its line spans: a back that is larger than the front counts. */
export function drawDimensions(ctx: Pen, sheet: Sheet): void {
  const { bd, ml, iH } = sheet
  const { x, y, w, h } = outlineRect(sheet)
  const { mmW, mmH } = frameOf(sheet)
  const text = (mm: number) => `${[bd.W, bd.H, bd.D].includes(mm) ? mm : Math.round(mm)} mm`
  const [row, column] = [ml.t + iH + 16, ml.l - 32]
  archDimLine(ctx, x, row, x + w, row, text(mmW))
  archDimLine(ctx, column, y, column, y + h, text(mmH), true)
  strokeSegments(
    ctx,
    [
      [x, y + h, x, row + 4],
      [x + w, y + h, x + w, row + 4],
      [x, y, column - 4, y],
      [x, y + h, column - 4, y + h],
    ],
    { color: DIMENSION_INK, width: 0.5 },
  )

  const [innerFace, color] = [cavityRect(sheet).y, '#8a6040']
  strokeSegments(
    ctx,
    [y, innerFace].map(at => [x - 10, at, x, at]),
    { color, width: 0.6, dash: [2, 2] },
  )
  figures(ctx, `T${bd.T}`, x - 12, (y + innerFace) / 2, { size: 7, color, align: 'right', below: 4 })
}

/** Where the front and the side sheet cut through the plan. */
export function drawSectionMarks(ctx: Pen, { view, ml, iW, iH }: Sheet): void {
  if (view !== 'plan') return
  const growth = textGrowth()
  const [row, column] = [ml.t + iH / 2, ml.l + iW / 2]

  const a = { size: 8, bold: true, color: '#e04010' }
  strokeSegments(ctx, [[ml.l, row, ml.l + iW, row]], { color: a.color, width: 1.2, dash: [8, 3, 2, 3] })
  caption(ctx, 'A', ml.l - 12, row + 4 * growth, { ...a, align: 'left' })
  caption(ctx, 'A', ml.l + iW + 12, row + 4 * growth, { ...a, align: 'right' })

  const b = { ...a, color: '#0060a0' }
  strokeSegments(ctx, [[column, ml.t, column, ml.t + iH]], { color: b.color, width: 1, dash: [6, 3, 2, 3] })
  caption(ctx, 'B', column, ml.t - 5, b)
  keepClear(ctx, { x: column - 4 * growth, y: ml.t - 5 - 8 * growth, w: 8 * growth, h: 8 * growth })
  // Between the dimension's figure and the title strip there is little room to grow.
  const size = Math.min(b.size, 11 / growth)
  caption(ctx, 'B', column, ml.t + iH + 25 + 4 * (growth - 1), { ...b, size })
}

export function drawViewTitle(ctx: Pen, sheet: Sheet): void {
  const { view, CW, CH, ml, iH } = sheet
  const growth = textGrowth()
  const title = { size: 9, bold: true, color: BLACK }
  const strip = { x: 0, y: CH - 26, w: CW, h: 22 }
  keepClear(ctx, strip)
  // The panel's own name lies over this corner of the canvas.
  keepClear(ctx, { x: 0, y: 0, w: 100 * growth * fontScale(), h: 13 * growth * fontScale() })
  traceRect(ctx, strip)
  fill(ctx, '#e8e4d0')
  stroke(ctx, { color: BLACK, width: 0.8 })
  caption(ctx, VIEWS[view].cutLabel, CW / 2, CH - 15 + 3 * growth, title)

  // Grown, the caption and the dimension's figure don't fit side by side: it moves up the margin.
  const pivot = { x: 1 + 8 * growth, y: ml.t + iH / 2 - (growth > 1 ? 55 * growth : 0) }
  turned(ctx, pivot, -Math.PI / 2, () => caption(ctx, VIEWS[view].labelY, 0, 0, title))
  drawScaleBar(ctx, sheet)
}

function drawScaleBar(ctx: Pen, sheet: Sheet): void {
  const bar = { x: sheet.ml.l, y: sheet.CH - 38, w: 100 * scaleOf(sheet), h: 4 }
  traceRect(ctx, { ...bar, w: bar.w / 2 })
  fill(ctx, BLACK)
  traceRect(ctx, { ...bar, x: bar.x + bar.w / 2, w: bar.w / 2 })
  fill(ctx, '#aaa')
  traceRect(ctx, bar)
  stroke(ctx, { color: BLACK, width: 0.7 })
  const style = { size: 7, color: BLACK, align: 'left' } as const
  figures(ctx, '0', bar.x, bar.y - 2, style)
  figures(ctx, '100mm', bar.x + bar.w, bar.y - 2, style)
}

export function drawBackDimensions(ctx: Pen, sheet: Sheet): void {
  const { x, y, w, h } = outlineRect(sheet)
  archDimLine(ctx, x, y - 16, x + w, y - 16, `${Math.round(sheet.bd.backW)} mm`)
  archDimLine(ctx, x - 24, y, x - 24, y + h, `${Math.round(sheet.bd.backH)} mm`, true)
}

export function drawBackTitle(ctx: Pen, { CW, CH, bd }: Sheet): void {
  figures(ctx, VIEWS.back.cutLabel, CW / 2, CH, { size: 9, color: '#4a4a4a', below: -6 })
  if (!bd.tiltDeg && !bd.taperDeg) return
  const size = (width: number, height: number) => `${Math.round(width)}×${Math.round(height)}mm`
  const note = `Panel cut size differs from front: ${size(bd.backW, bd.backH)} vs front ${size(bd.W, bd.H)}`
  caption(ctx, note, CW / 2, CH - 18 * textGrowth(), { size: 8, color: '#8a6a2a' })
}

import type { Point, Rect } from '../../../core/geometry/outline'
import { buildPanels, sizeText } from '../../../core/geometry/shell/panels'
import {
  fill,
  PAPER,
  type Pen,
  paintRect,
  rectAbout,
  stroke,
  strokeSegments,
  traceRect,
  turned,
} from '../../display/ink'
import { addLabel, keepClear } from '../../display/text/label-layer'
import { fontScale } from '../../shell/theme'
import { archDimLine, dimLabelBox } from '../../symbols/drawing/drafting'
import { type SheetLettering, textGrowth, widthOf } from '../../symbols/drawing/lettering'
import { cavityRect, frameOf, outlineRect, type Sheet, scaleOf } from '../../symbols/sheet/mapping'
import { DS } from '../design-state'
import { VIEWS } from '../sheets/views'
import { caption, figures, movableLabel, setLettering } from './captions'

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
  const growth = textGrowth()
  // Under the plan's middle stands the letter of its section.
  const aside = sheet.view === 'plan' ? 28 * growth : 0
  archDimLine(ctx, x, row, x + w, row, text(mmW), false, DIMENSION_INK, aside)
  keepClear(ctx, rectAbout({ x: x + w / 2, y: row }, w, 2))
  keepClear(ctx, dimLabelBox(text(mmW), { x: x + w / 2 + aside, y: row }))
  keepClear(ctx, { x: 0, y: ml.t, w: column + 3, h: iH })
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
  for (const x of [ml.l - 12 + 3 * growth, ml.l + iW + 12 - 3 * growth])
    sectionLetter(ctx, 'A', { x, y: row + 4 * growth }, a)

  const b = { ...a, color: '#0060a0' }
  strokeSegments(ctx, [[column, ml.t, column, ml.t + iH]], { color: b.color, width: 1, dash: [6, 3, 2, 3] })
  sectionLetter(ctx, 'B', { x: column, y: ml.t - 5 }, b)
  // Between the dimension line and the title strip there is little room to grow.
  const size = Math.min(b.size, 10 / growth / fontScale())
  sectionLetter(ctx, 'B', { x: column, y: ml.t + iH + 25 + 3 * (growth - 1) }, { ...b, size })
}

/** It steps aside for a badge: that of a driver in the baffle's middle stands on the line's end. */
function sectionLetter(ctx: Pen, text: string, { x, y }: Point, style: SheetLettering): void {
  const size = style.size * textGrowth() * fontScale()
  const box = { x: x - 0.5 * size, y: y - 0.75 * size, w: size, h: 0.75 * size }
  addLabel(ctx, {
    text,
    box,
    yields: ['x'],
    write: shift => {
      traceRect(ctx, { ...box, x: box.x + shift.x })
      fill(ctx, PAPER)
      caption(ctx, text, x + shift.x, y, style)
    },
  })
}

export function drawViewTitle(ctx: Pen, sheet: Sheet): void {
  const { view, CW, CH, ml, iH } = sheet
  const growth = textGrowth()
  const title = { size: 9, bold: true, color: BLACK }
  const strip = { x: 0, y: CH - 26, w: CW, h: 22 }
  keepClear(ctx, strip)
  // The panel's own name lies over this corner of the canvas.
  keepClear(ctx, { x: 0, y: 0, w: 100 * growth * fontScale(), h: 13 * growth * fontScale() })
  paintRect(ctx, strip, { fill: '#e8e4d0', line: { color: BLACK, width: 0.8 } })
  const titleReach = 48 * growth * fontScale()
  const barEnd = drawScaleBar(ctx, sheet, CW - 2 * titleReach)
  caption(ctx, VIEWS[view].cutLabel, Math.max(CW / 2, barEnd + titleReach), CH - 15 + 3 * growth, title)

  // The caption and the dimension's figure don't fit side by side: it stands further up the margin.
  const pivot = {
    x: Math.min(17, 1 + 8 * growth * fontScale()),
    y: ml.t + iH / 2 - 55 * growth * fontScale(),
  }
  turned(ctx, pivot, -Math.PI / 2, () => caption(ctx, VIEWS[view].labelY, 0, 0, title))
}

/**
 * Under a wide box the scale would lie on the dimension line: it goes into the title strip, if it ends there before
 * `room`. Returns how much of the strip it has taken, px.
 */
function drawScaleBar(ctx: Pen, sheet: Sheet, room: number): number {
  const style = { size: 7, color: BLACK, align: 'left' } as const
  const bar = { x: sheet.ml.l, y: sheet.CH - 38, w: 100 * scaleOf(sheet), h: 4 }
  const end = bar.x + bar.w + 4 + widthOf('100mm', style) * fontScale()
  if (!DS.showDims || end < outlineRect(sheet).x || end > room) {
    drawBar(ctx, bar)
    figures(ctx, '0', bar.x, bar.y - 2, style)
    movableLabel(ctx, '100mm', bar.x + bar.w, bar.y - 2, style)
    return 0
  }
  drawBar(ctx, { ...bar, y: sheet.CH - 17 })
  const baseline = sheet.CH - 15 + 2.5 * textGrowth()
  setLettering(ctx, style)
  ctx.fillText('100mm', bar.x + bar.w + 4, baseline)
  ctx.textAlign = 'right'
  ctx.fillText('0', bar.x - 4, baseline)
  return end
}

function drawBar(ctx: Pen, bar: Rect): void {
  keepClear(ctx, bar)
  traceRect(ctx, { ...bar, w: bar.w / 2 })
  fill(ctx, BLACK)
  traceRect(ctx, { ...bar, x: bar.x + bar.w / 2, w: bar.w / 2 })
  fill(ctx, '#aaa')
  traceRect(ctx, bar)
  stroke(ctx, { color: BLACK, width: 0.7 })
}

export function drawBackDimensions(ctx: Pen, sheet: Sheet): void {
  const { x, y, w, h } = outlineRect(sheet)
  archDimLine(ctx, x, y - 16, x + w, y - 16, `${Math.round(sheet.bd.backW)} mm`)
  archDimLine(ctx, x - 24, y, x - 24, y + h, `${Math.round(sheet.bd.backH)} mm`, true)
}

export function drawBackTitle(ctx: Pen, { CW, CH, bd }: Sheet): void {
  figures(ctx, VIEWS.back.cutLabel, CW / 2, CH, { size: 9, color: '#4a4a4a', below: -6 })
  if (!bd.tiltDeg && !bd.taperDeg) return
  // As in the cut list: the cabinet's other walls cover the edges of these two.
  const panels = buildPanels(bd)
  const [back, front] = ['back', 'front']
    .flatMap(id => panels.find(panel => panel.id === id) ?? [])
    .map(panel => `${sizeText(panel, Math.round).replaceAll(' ', '')}mm`)
  if (!front) return
  const note = `Panel cut size differs from front: ${back} vs front ${front}`
  caption(ctx, note, CW / 2, CH - 18 * textGrowth(), { size: 8, color: '#8a6a2a' })
}

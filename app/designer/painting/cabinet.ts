import type { Rect } from '../../../core/geometry/outline'
import { bands, inset } from '../../../core/geometry/rect'
import { fill, type Pen, stroke, strokeSegments, traceRect } from '../../display/ink'
import { keepClear, meet } from '../../display/text/label-layer'
import { page } from '../../shell/page'
import { g } from '../../shell/page-helpers'
import { archHatch } from '../../symbols/drawing/drafting'
import { cavityRect, outlineRect, type Sheet, scaleOf, type View } from '../../symbols/sheet/mapping'
import { DS } from '../design-state'
import { movableLabel } from './captions'

// The cabinet itself: its walls, and what lines them.

/** For which box and place each sheet's overlay was asked last. */
const askedFor = new Map<View, string>()

const overlayOf = (canvas: HTMLCanvasElement) =>
  canvas.parentElement?.querySelector<HTMLElement>('.mv-overlay')

/** Has the server's drawing of the real walls laid over the outline. Each call of that is a request, so few are made. */
export function placeWallOverlay(canvas: HTMLCanvasElement, sheet: Sheet): void {
  const layer = overlayOf(canvas)
  if (!layer || !page.positionSVGLayer) return
  const toDisplay = (canvas.getBoundingClientRect().width || canvas.width) / canvas.width
  const { x, y, w, h } = outlineRect(sheet)
  const place = [x * toDisplay, y * toDisplay, w * toDisplay, h * toDisplay] as const
  const wanted = JSON.stringify([sheet.bd, place])
  layer.hidden = false
  if (askedFor.get(sheet.view) === wanted && !('failed' in layer.dataset)) return
  askedFor.set(sheet.view, wanted)
  page.positionSVGLayer(sheet.view, ...place)
}

/** The overlay lies over the canvas: its lines end where a text begins. */
export function interruptWallOverlay(canvas: HTMLCanvasElement, sheet: Sheet, texts: Rect[]): void {
  const layer = overlayOf(canvas)
  if (!layer) return
  const outline = outlineRect(sheet)
  // In shares of the layer, which is the outline. Each box is left the way it was entered, so the way cuts nothing.
  const percent = (px: number, whole: number) => `${Math.round((1000 * px) / whole) / 10}%`
  const around = ({ x, y, w, h }: Rect) => {
    const [left, right] = [x, x + w].map(at => percent(at - outline.x, outline.w))
    const [top, bottom] = [y, y + h].map(at => percent(at - outline.y, outline.h))
    return `${left} ${top},${right} ${top},${right} ${bottom},${left} ${bottom},${left} ${top},0 0`
  }
  const walls = wallBands(sheet)
  const crossed = texts.filter(text => walls.some(wall => meet(text, wall)))
  layer.style.clipPath = `polygon(evenodd,${[inset(outline, -LINE_REACH), ...crossed].map(around).join()})`
}

/** px to either side of a wall's face that the overlay's line may cover. */
const LINE_REACH = 2

/** Where the overlay's lines run. A shaped box's may run anywhere. */
function wallBands(sheet: Sheet): Rect[] {
  const { tiltDeg, taperDeg, noseLengthMm, T } = sheet.bd
  const whole = inset(outlineRect(sheet), -LINE_REACH)
  return tiltDeg || taperDeg || noseLengthMm ? [whole] : bands(whole, T * scaleOf(sheet) + 2 * LINE_REACH)
}

/** A label along a level wall would hide too much of it. A wedge's slope is left out. */
export function keepWallLinesClear(ctx: Pen, sheet: Sheet): void {
  if (sheet.view === 'side' && sheet.bd.tiltDeg) return
  for (const { x, y, w, h } of [outlineRect(sheet), cavityRect(sheet)])
    for (const row of [y, y + h]) keepClear(ctx, { x, y: row - 0.5, w, h: 1 })
}

export function hideWallOverlay(canvas: HTMLCanvasElement): void {
  overlayOf(canvas)?.toggleAttribute('hidden', true)
}

function fillRect(ctx: Pen, rect: Rect, color: string): void {
  traceRect(ctx, rect)
  fill(ctx, color)
}

/** The walls as hatched wood, unless the sheets are wireframes. The back sheet looks at a whole panel. */
export function drawShell(ctx: Pen, sheet: Sheet): void {
  if (DS.wireframe2D) return
  const [outline, cavity] = [outlineRect(sheet), cavityRect(sheet)]
  fillRect(ctx, outline, '#e8e4dc')
  fillRect(ctx, cavity, '#fff')
  archHatch(ctx, outline.x, outline.y, outline.w, outline.h, 45, '#9a8060', 5)
  if (sheet.view !== 'back') {
    fillRect(ctx, cavity, '#fff')
    stroke(ctx, { color: '#444', width: 1 })
  }
  traceRect(ctx, outline)
  stroke(ctx, { color: '#1a1a1a', width: 2 })
}

export function drawBaffleCue(ctx: Pen, sheet: Sheet): void {
  const { y, h } = outlineRect(sheet)
  const { x } = cavityRect(sheet)
  strokeSegments(ctx, [[x, y, x, y + h]], { color: '#1a2a4a', width: 2.5 })
  movableLabel(ctx, 'BAFFLE', x + 4, y, { size: 7, color: '#1a2a4a', align: 'left', below: 10 })
}

export function drawCutIndicator(ctx: Pen, sheet: Sheet): void {
  const { x, y, w, h } = outlineRect(sheet)
  strokeSegments(ctx, [[x, y + h / 2, x + w, y + h / 2]], {
    color: '#e06020',
    width: 1.5,
    dash: [6, 3, 1, 3],
  })
}

/** In plan only the front and the back wall are shown lined. */
export function drawFoamLining(ctx: Pen, sheet: Sheet): void {
  if (g('damping') === 'none') return
  const { x, y, w, h } = cavityRect(sheet)
  const thick = 0.55 * sheet.bd.T * scaleOf(sheet)
  const level = [y, y + h - thick].map(top => ({ x, y: top, w, h: thick }))
  const upright = [x, x + w - thick].map(left => ({ x: left, y: y + thick, w: thick, h: h - 2 * thick }))
  for (const strip of sheet.view === 'plan' ? level : [...level, ...upright]) {
    traceRect(ctx, strip)
    if (DS.wireframe2D) stroke(ctx, { color: '#4a9a5a', width: 0.7, dash: [3, 2] })
    else fill(ctx, '#c8e8c8')
  }
  for (const strip of level) archHatch(ctx, strip.x, strip.y, strip.w, strip.h, -45, '#5a9a5a', 4)
}

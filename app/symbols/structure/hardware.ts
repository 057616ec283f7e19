/*
 * Draws a piece of hardware as an icon with its kind written beneath. The renderer looks up a
 * drawer by the element's kind and hands it a centre, a size in px and a colour, then adds the
 * glow, the name and the handle. The drawers measure everything in shares of that size, and the
 * hit radius is half of it, so the icon and the area that answers to it grow together.
 */
import { type DesignElement, ET } from '../../../contract/design-element'
import type { Point } from '../../../core/geometry/outline'
import { storedSize } from '../../../core/numbers'
import {
  colorOr,
  fill,
  type Pen,
  paintDisc,
  paintRect,
  rectAbout,
  SELECTED,
  type Segment,
  stroke,
  strokeSegments,
  traceCircle,
  tracePolygon,
  traceRect,
} from '../../display/ink'
import { letter } from '../drawing/lettering'
import { drawHandle, drawSelectionGlow } from '../drawing/marks'
import { MIN_HIT_RADIUS, registerHitRadius, registerOnSections } from '../registry'
import { type GeomCtx, type Sheet, scaleOf } from '../sheet/mapping'

const grey = (opacity: number) => `rgba(128,136,144,${opacity})`

/**
 * Rounding by half the height gives the plate semicircular ends. At a size of 50 the plate is 50
 * by 20 px and the grip inside it 30 by 8.8.
 */
function handle(ctx: Pen, at: Point, size: number, color: string): void {
  const height = 0.4 * size
  paintRect(ctx, rectAbout(at, size, height), { fill: grey(0.18), line: { color, width: 1.4 } }, height / 2)
  traceRect(ctx, rectAbout(at, 0.6 * size, 0.44 * height), 0.2 * height)
  stroke(ctx, { color, width: 1 })
}

function rigging(ctx: Pen, at: Point, size: number, color: string): void {
  const radius = 0.28 * size
  const arm = 0.6 * radius
  traceCircle(ctx, at, radius)
  stroke(ctx, { color, width: 1.6 })
  // A rise of one sign and then the other gives the two strokes of a cross. Their ends lie 0.6 ×
  // √2 ≈ 0.85 of the radius from the centre, so the cross stays within the circle.
  const diagonals = [arm, -arm].map((rise): Segment => [at.x - arm, at.y - rise, at.x + arm, at.y + rise])
  strokeSegments(ctx, diagonals, { color, width: 1.6 })
}

function corner(ctx: Pen, at: Point, size: number, color: string): void {
  // Half the side of the L, and the thickness of its two arms. At a size of 100 it fills 90 by 90
  // px with arms 14 px thick; as y grows downwards, the arms meet at the lower left.
  const [a, bar] = [0.45 * size, 0.14 * size]
  const outline = [
    [-a, -a],
    [bar - a, -a],
    [bar - a, a - bar],
    [a, a - bar],
    [a, a],
    [-a, a],
  ]
  tracePolygon(
    ctx,
    outline.map(([x, y]) => ({ x: at.x + x, y: at.y + y })),
  )
  fill(ctx, grey(0.22))
  stroke(ctx, { color, width: 1.2 })
}

/**
 * The wheel sits 0.3 of its radius low, so its top is 0.7 radii above the anchor. The stem ends
 * 0.3 radii above it and thus overlaps the wheel, leaving no gap.
 */
function caster(ctx: Pen, { x, y }: Point, size: number, color: string): void {
  const radius = 0.22 * size
  paintDisc(ctx, { x, y: y + 0.3 * radius }, radius, { fill: grey(0.3), line: { color, width: 1.2 } })
  paintRect(
    ctx,
    { x: x - 0.35 * radius, y: y - 1.6 * radius, w: 0.7 * radius, h: 1.3 * radius },
    { fill: grey(0.3), line: { color, width: 1.2 } },
  )
}

/**
 * The function names are the keys, so renaming a drawer changes the kind it answers to. A Map
 * finds no inherited names, which a plain object would for a kind such as 'constructor'.
 */
const ICON_DRAWERS = new Map(Object.entries({ handle, rigging, corner, caster }))

/**
 * The floor of 10 px keeps the icon legible on a small sheet: 60 mm at 0.1 px per mm would be only
 * 6 px.
 */
const sizePx = (el: DesignElement, sheet: Sheet) => Math.max(10, storedSize(el.sizeMm, 60) * scaleOf(sheet))

/** A callout for the workshop, the same icon on every sheet. An unknown kind keeps its name and looks like a handle. */
function render(ctx: Pen, el: DesignElement, geomCtx: GeomCtx): void {
  const { pt, isSel } = geomCtx
  const own = colorOr(el.color, '#808890')
  const color = isSel ? SELECTED : own
  const kind = String(el.kind || 'handle')
  const size = sizePx(el, geomCtx)
  const drawIcon = ICON_DRAWERS.get(kind) ?? handle
  drawIcon(ctx, pt, size, color)
  if (isSel) drawSelectionGlow(ctx, pt.x - size / 2, pt.y - size / 2, size, size)
  letter(ctx, kind.toUpperCase(), pt.x, pt.y + size / 2, { size: 6, color, below: 9 })
  drawHandle(ctx, pt.x, pt.y, isSel, own)
}

registerOnSections(ET.HARDWARE, render)
registerHitRadius(ET.HARDWARE, (el, _view, geomCtx) => Math.max(MIN_HIT_RADIUS, sizePx(el, geomCtx) / 2))

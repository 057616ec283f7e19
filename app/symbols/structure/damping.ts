import { type DesignElement, ET } from '../../../contract/design-element'
import type { Point } from '../../../core/geometry/outline'
import { clamp, storedNumber, storedSize } from '../../../core/numbers'
import { fill, type Pen, SELECTED, stroke, traceCircle } from '../../display/ink'
import { page } from '../../shell/page'
import { letter } from '../drawing/lettering'
import { drawHandle } from '../drawing/marks'
import { MIN_HIT_RADIUS, registerHitRadius, registerOnSections } from '../registry'
import { type GeomCtx, scaleOf } from '../sheet/mapping'

const GREEN = '#2a8a4a'
/** Enough for a zone as large as any sheet. A mistyped radius would ask for millions. */
const MOST_FLECKS = 20_000

const radiusMmOf = (el: DesignElement) => storedSize(el.radiusMm, 80)

/** Park and Miller's minimal standard generator, from 0 to 1. */
function drawsFrom(seed: number): () => number {
  const modulus = 2 ** 31 - 1
  let state = seed % modulus
  if (state <= 0) state += modulus - 1
  return () => {
    state = (state * 16807) % modulus
    return state / modulus
  }
}

/** The id seeds them, so a zone keeps its texture from one repaint to the next. */
function drawFlecks(ctx: Pen, id: number, centre: Point, radius: number, color: string): void {
  // A wireframe would drop each of them, and there are hundreds.
  if (page.DS?.wireframe2D) return
  const draw = drawsFrom(id * 97 + 13)
  const count = clamp(Math.round(radius ** 2 / 60), 10, MOST_FLECKS)
  ctx.save()
  traceCircle(ctx, centre, radius)
  ctx.clip()
  ctx.fillStyle = `${color}99`
  for (let i = 0; i < count; i++) {
    const angle = draw() * 2 * Math.PI
    const distance = Math.sqrt(draw()) * radius
    const size = 0.7 + draw() * 0.8
    traceCircle(
      ctx,
      { x: centre.x + distance * Math.cos(angle), y: centre.y + distance * Math.sin(angle) },
      size,
    )
    ctx.fill()
  }
  ctx.restore()
}

/** A zone of fill has no direction: the same circle on every sheet. */
function render(ctx: Pen, el: DesignElement, geomCtx: GeomCtx): void {
  const { pt, isSel } = geomCtx
  const radius = radiusMmOf(el) * scaleOf(geomCtx)
  const color = isSel ? SELECTED : GREEN
  traceCircle(ctx, pt, radius)
  fill(ctx, 'rgba(42,138,74,0.14)')
  drawFlecks(ctx, storedNumber(el.id, 0), pt, radius, color)
  traceCircle(ctx, pt, radius)
  stroke(ctx, { color, width: isSel ? 2 : 1, dash: [4, 3] })
  letter(ctx, 'FOAM ZONE', pt.x, pt.y, { size: 7, color })
  letter(ctx, `Ø${Math.round(2 * radiusMmOf(el))}mm`, pt.x, pt.y, { size: 6, color, below: 9 })
  drawHandle(ctx, pt.x, pt.y, isSel, GREEN)
}

registerOnSections(ET.DAMPING, render)
registerHitRadius(ET.DAMPING, (el, _view, geomCtx) =>
  Math.max(MIN_HIT_RADIUS, radiusMmOf(el) * scaleOf(geomCtx)),
)

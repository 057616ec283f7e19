import type { Point } from '../../../core/geometry/outline'
import { rect } from '../../../core/geometry/rect'
import { networkSegments } from '../../design/network/segment-chain'
import { type Pen, strokeSegments, tracePolygon, turned } from '../../display/ink'
import { write } from '../pen/lettering'
import type { Picture } from '../pen/picture'
import { line, paint, paintDisc, paintRect } from '../pen/shapes'
import { drawGround, drawHeader, GROUND, INTERIOR, SECTION_SIZE } from './dark-drafting'
import { fitPath, type PathNode, unroll } from './unrolled-path'

const FAINT = '#4e5870'
const ACCENT = '#00d4ff'
const DUCT_FILLS = new Map([
  ['light', '#12241a'],
  ['medium', '#173018'],
  ['heavy', '#1c3a14'],
])

/** The chain behind the cone, laid flat from the driver to its mouth or its sealed end. */
export const NETWORK_PATH: Picture = { ...SECTION_SIZE, draw }

function draw(ctx: Pen): void {
  const nodes = unroll(networkSegments)
  const last = nodes.at(-1)
  drawGround(ctx)
  const info = `${nodes.length} segment(s) — live-linked to SPL/Impedance/Group Delay`
  drawHeader(ctx, 'INTERNAL NETWORK PATH (schematic, unrolled)', info, FAINT)
  if (!last) {
    const hint = 'Tambahkan segmen di panel bawah untuk melihat jalur internal'
    write(ctx, hint, SECTION_SIZE.width / 2, SECTION_SIZE.height / 2, {
      size: 12,
      color: FAINT,
      align: 'center',
    })
    return
  }
  const { scale, place } = fitPath(nodes, SECTION_SIZE)
  for (const node of nodes) {
    turned(ctx, place(node.start), node.heading, () => {
      if (node.type === 'duct') drawDuct(ctx, node, scale)
      else drawChamber(ctx, node, scale)
    })
  }
  drawDriver(ctx, place(nodes[0].start))
  drawEnd(ctx, place(last.end), last.type === 'duct')
}

/** A segment is drawn from the origin to the right. On one that runs leftward its text is turned back upright. */
function label(ctx: Pen, { heading }: PathNode, text: string, at: Point, size: number, color: string): void {
  turned(ctx, { x: at.x, y: 0 }, Math.cos(heading) < -0.01 ? Math.PI : 0, () =>
    write(ctx, text, 0, at.y, { size, color, figures: true, align: 'center' }),
  )
}

function drawDuct(ctx: Pen, duct: PathNode & { type: 'duct' }, scale: number): void {
  const [near, far] = [duct.areaStart, duct.areaEnd].map(
    area => Math.max(4, Math.sqrt(area) * 3.4 * scale) / 2,
  )
  const length = duct.length * scale
  tracePolygon(ctx, [
    { x: 0, y: -near },
    { x: length, y: -far },
    { x: length, y: far },
    { x: 0, y: near },
  ])
  paint(ctx, { fill: DUCT_FILLS.get(duct.fill) ?? INTERIOR, line: line('#8040c0', 1.5) })
  const [x, half] = [length / 2, Math.max(near, far)]
  label(ctx, duct, `${Math.round(duct.length)}mm`, { x, y: -half - 5 }, 8, '#b39ddb')
  if (duct.fill !== 'none') label(ctx, duct, `fill:${duct.fill}`, { x, y: half + 12 }, 8, '#b39ddb')
}

function drawChamber(ctx: Pen, chamber: PathNode & { type: 'chamber' }, scale: number): void {
  const side = chamber.length * scale
  paintRect(ctx, rect(0, -side / 2, side, side), { fill: '#14202e', line: line(ACCENT, 1.5) })
  label(ctx, chamber, `${chamber.volume}L`, { x: side / 2, y: 4 }, 9, '#7abaff')
}

function drawDriver(ctx: Pen, { x, y }: Point): void {
  paintDisc(ctx, { x: x - 18, y }, 16, { fill: '#0d1017', line: line(ACCENT, 2) })
  write(ctx, 'DRIVER', x - 18, y + 30, { size: 9, color: '#8a94aa', align: 'center' })
  strokeSegments(ctx, [[x - 2, y, x + 8, y]], line(ACCENT, 2))
}

/** px that the longer of the two texts takes. */
const END_LABEL_WIDTH = 92

function drawEnd(ctx: Pen, end: Point, isOpen: boolean): void {
  const [text, color] = isOpen ? ['MOUTH (radiates)', '#00ffaa'] : ['SEALED END', '#ff6b6b']
  if (isOpen) paintDisc(ctx, end, 7, { line: line(color, 2) })
  // A path that fills the canvas leaves no room beside its end, so the text moves below it.
  const x = Math.min(end.x + 12, SECTION_SIZE.width - END_LABEL_WIDTH)
  write(ctx, text, x, end.y + (x < end.x + 12 ? 24 : 3), { size: 9, color, rim: GROUND })
}

/*
 * Draws the network's segments as one unrolled path. unroll gives each segment a start, end and
 * heading, and fitPath supplies the scale and the mapping to canvas px. Each segment is then drawn
 * in its own frame, where it runs to the right, and turned into place. Labels go through the label
 * layer, while keepClear reserves areas that they should avoid. The driver and the end mark come
 * last, over the segments.
 */
import { turnedPoint } from '../../../core/geometry/interior/shelf-in-plan'
import type { Point, Rect } from '../../../core/geometry/outline'
import { rect } from '../../../core/geometry/rect'
import { networkSegments } from '../../design/network/segment-chain'
import {
  line,
  type Pen,
  paint,
  paintDisc,
  paintRect,
  rectAbout,
  strokeSegments,
  tracePolygon,
  turned,
} from '../../display/ink'
import { addLabel, keepClear } from '../../display/text/label-layer'
import { extentOf, type Lettering, write } from '../pen/lettering'
import type { Picture } from '../pen/picture'
import { darkLabel, drawGround, drawHeader, GROUND, INTERIOR, SECTION_SIZE } from './dark-drafting'
import { fitPath, type PathNode, unroll } from './unrolled-path'

const FAINT = '#4e5870'
const ACCENT = '#00d4ff'
/**
 * A fill without an entry, such as 'none', gets the INTERIOR colour.
 */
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
  // With no segments the ground and header still stand, and a hint replaces the path. Below this,
  // nodes[0] and `last` exist.
  if (!last) {
    const hint = 'Tambahkan segmen di panel bawah untuk melihat jalur internal'
    darkLabel(ctx, hint, SECTION_SIZE.width / 2, SECTION_SIZE.height / 2, {
      size: 12,
      color: FAINT,
      align: 'center',
    })
    return
  }
  const { scale, place } = fitPath(nodes, SECTION_SIZE)
  for (const node of nodes) {
    const laid = { origin: place(node.start), heading: node.heading }
    if (node.type === 'duct') drawDuct(ctx, node, laid, scale)
    else drawChamber(ctx, node, laid, scale)
  }
  drawDriver(ctx, place(nodes[0].start))
  // A path that ends in a duct is open; one that ends in a chamber is sealed.
  drawEnd(ctx, place(last.end), last.type === 'duct')
}

/** A segment runs from its origin to the right, and is then turned by its heading. */
interface Laid {
  /**
   * Start of the segment's centre line, in canvas px.
   */
  origin: Point
  /**
   * In radians, clockwise on the screen.
   */
  heading: number
}

/** The upright rectangle about one that lies in a segment's frame. */
function boxAround({ origin, heading }: Laid, { x, y, w, h }: Rect): Rect {
  // Absolute values keep the sizes positive for any heading: a 40 by 10 box turned by 90° becomes
  // 10 by 40.
  const [cos, sin] = [Math.cos(heading), Math.sin(heading)].map(Math.abs)
  return rectAbout(turnedPoint(origin, x + w / 2, y + h / 2, heading), w * cos + h * sin, w * sin + h * cos)
}

/** A text along a segment. On one that runs leftward it is turned back upright. */
function label(
  ctx: Pen,
  { origin, heading }: Laid,
  text: string,
  at: Point,
  size: number,
  color: string,
  plate = GROUND,
): void {
  const style: Lettering = { size, color, figures: true, align: 'center' }
  const pivot = turnedPoint(origin, at.x, 0, heading)
  // The small margin keeps upright segments, whose cosine may round to just below zero, from being
  // flipped. A heading of 180° becomes a full turn, so a negative `at.y` still lies above the
  // segment.
  const turn = heading + (Math.cos(heading) < -0.01 ? Math.PI : 0)
  const extent = extentOf(ctx, text, 0, at.y, style)
  addLabel(ctx, {
    text,
    box: boxAround({ origin: pivot, heading: turn }, extent),
    yields: ['y', 'x'],
    // The shift moves the pivot, so plate and text stay together.
    write: shift =>
      turned(ctx, { x: pivot.x + shift.x, y: pivot.y + shift.y }, turn, () => {
        paintRect(ctx, extent, { fill: plate }, 2)
        write(ctx, text, 0, at.y, style)
      }),
  })
}

function drawDuct(ctx: Pen, duct: PathNode & { type: 'duct' }, laid: Laid, scale: number): void {
  // Half the drawn width at either end, at least 2 px. An area of 60 at scale 1.4 gives about 36.9
  // px across, so 18.4 here.
  const [near, far] = [duct.areaStart, duct.areaEnd].map(
    area => Math.max(4, Math.sqrt(area) * 3.4 * scale) / 2,
  )
  const length = duct.length * scale
  // In order around the outline; otherwise the sides would cross.
  const corners = [
    [0, -near],
    [length, -far],
    [length, far],
    [0, near],
  ]
  tracePolygon(
    ctx,
    corners.map(([along, across]) => turnedPoint(laid.origin, along, across, laid.heading)),
  )
  paint(ctx, { fill: DUCT_FILLS.get(duct.fill) ?? INTERIOR, line: line('#8040c0', 1.5) })
  const [x, half] = [length / 2, Math.max(near, far)]
  // The rectangle about a slanting duct would hold its own labels too.
  if (Math.abs(Math.sin(2 * laid.heading)) < 0.01)
    keepClear(ctx, boxAround(laid, rect(0, -half, length, 2 * half)))
  label(ctx, laid, `${Math.round(duct.length)}mm`, { x, y: -half - 5 }, 8, '#b39ddb')
  if (duct.fill !== 'none') label(ctx, laid, `fill:${duct.fill}`, { x, y: half + 12 }, 8, '#b39ddb')
}

function drawChamber(ctx: Pen, chamber: PathNode & { type: 'chamber' }, laid: Laid, scale: number): void {
  const side = chamber.length * scale
  const fill = '#14202e'
  turned(ctx, laid.origin, laid.heading, () =>
    paintRect(ctx, rect(0, -side / 2, side, side), { fill, line: line(ACCENT, 1.5) }),
  )
  // The plate has the chamber's own fill, so it doesn't show as a patch.
  label(ctx, laid, `${chamber.volume}L`, { x: side / 2, y: 4 }, 9, '#7abaff', fill)
}

function drawDriver(ctx: Pen, { x, y }: Point): void {
  // The disc ends 2 px before the path's start, and the short stroke below bridges that gap into
  // the first segment.
  paintDisc(ctx, { x: x - 18, y }, 16, { fill: '#0d1017', line: line(ACCENT, 2) })
  darkLabel(ctx, 'DRIVER', x - 4, y + 30, { size: 9, color: '#8a94aa', align: 'right' })
  strokeSegments(ctx, [[x - 2, y, x + 8, y]], line(ACCENT, 2))
}

/** px that the longer of the two texts takes. */
const END_LABEL_WIDTH = 92

function drawEnd(ctx: Pen, end: Point, isOpen: boolean): void {
  const [text, color] = isOpen ? ['MOUTH (radiates)', '#00ffaa'] : ['SEALED END', '#ff6b6b']
  keepClear(ctx, rectAbout(end, 16, 16))
  if (isOpen) paintDisc(ctx, end, 7, { line: line(color, 2) })
  // A path that fills the canvas leaves no room beside its end, so the text moves below it.
  const x = Math.min(end.x + 12, SECTION_SIZE.width - END_LABEL_WIDTH)
  // For an end at x = 580 the text would start at 592, but is held at 548 and so drops 24 px below
  // the end.
  darkLabel(ctx, text, x, end.y + (x < end.x + 12 ? 24 : 3), { size: 9, color })
}

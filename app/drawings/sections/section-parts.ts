import { ofMaterial } from '../../../contract/shell-materials'
import type { Point, Rect } from '../../../core/geometry/outline'
import { bands, inset, rect, within } from '../../../core/geometry/rect'
import { isTicked } from '../../design/form-values'
import { type Look, line, type Pen, paintDisc, paintRect, rectAbout } from '../../display/ink'
import { keepClear } from '../../display/text/label-layer'
import { type DrawnCabinet, drawnCabinet } from '../drawn-cabinet'
import { type Cut, darkDimLine, darkLabel, drawCut, INTERIOR, SECTION_SIZE } from './dark-drafting'

// What both sections show.

/** A cut through the cabinet in canvas px. */
export interface Section {
  outer: Rect
  clear: Rect
  /** Thickness of a wall. */
  t: number
  /** px per mm */
  s: number
}

/** Centres a cut of these outer sizes in mm, `shift` px to the right. */
export function placeSection(across: number, down: number, T: number, s: number, shift = 0): Section {
  const middle = { x: SECTION_SIZE.width / 2 + shift, y: SECTION_SIZE.height / 2 }
  const outer = rectAbout(middle, s * across, s * down)
  return { outer, clear: inset(outer, s * T), t: s * T, s }
}

/** The cabinet without the bracing and the lining that the tab's check boxes hide. */
export function sectionedCabinet(): DrawnCabinet {
  const cabinet = drawnCabinet()
  return {
    ...cabinet,
    bracing: isTicked('chkBrace') ? cabinet.bracing : 'none',
    isLined: cabinet.isLined && isTicked('chkFoam'),
  }
}

const WALL_FILLS = { mdf: '#4a3820', birch: '#5a4a20', hdf: '#2a1a10', particle: '#3a3020', solid: '#5a3a15' }

export const LINING: Cut = { fill: '#1a3a1a', hatch: [-45, '#2a6a2a'] }
export const BRACE_EDGE = '#c08020'
export const BRACE_CALLOUT = '#d09030'
export const TERMINAL = '#c09000'

export function drawWalls(ctx: Pen, { outer, clear, t }: Section, material: string): void {
  const wood: Cut = { fill: ofMaterial(WALL_FILLS, material), hatch: [45, '#7a5a30'] }
  for (const wall of bands(outer, t)) drawCut(ctx, wall, wood)
  paintRect(ctx, outer, { line: line('#5a7aa0', 1.5) })
  paintRect(ctx, clear, { line: line('#2a4060', 0.8) })
  paintRect(ctx, clear, { fill: INTERIOR })
}

interface BraceStyle {
  /** Shares of the clear width. */
  holesAt: number[]
  /** In thicknesses of the brace. */
  holeRadius: number
  bolt: Look
}

/** A brace from wall to wall about the line `y`, with its lightening holes and four bolts. */
export function drawBrace(
  ctx: Pen,
  { clear, t }: Pick<Section, 'clear' | 't'>,
  y: number,
  style: BraceStyle,
) {
  const k = 0.65 * t
  const panel = rect(clear.x + 2, y - k / 2, clear.w - 4, k)
  drawCut(ctx, panel, { fill: '#3a2810', hatch: [45, '#8B6914'], outline: line(BRACE_EDGE, 1) })
  for (const share of style.holesAt) {
    const hole = { fill: INTERIOR, line: line('#8B6914', 0.8) }
    paintDisc(ctx, { x: clear.x + share * clear.w, y }, style.holeRadius * k, hole)
  }
  for (const x of [panel.x + 6, panel.x + panel.w - 6]) {
    for (const y of [panel.y + 2, panel.y + k - 2]) paintDisc(ctx, { x, y }, 2.5, style.bolt)
  }
}

export interface CupStyle {
  size: [w: number, h: number]
  corner: number
  fill: string
  /** The pins stand two radii apart. */
  pin: { radius: number; fill: string }
}

/** In the right wall, at a share of its height. Returns the cup's centre. */
export function drawTerminalCup(ctx: Pen, { outer, t }: Section, down: number, cup: CupStyle): Point {
  const centre = { x: outer.x + outer.w - t / 2, y: outer.y + down * outer.h }
  const body = rectAbout(centre, ...cup.size)
  keepClear(ctx, body)
  paintRect(ctx, body, { fill: cup.fill, line: line(TERMINAL, 1.2) }, cup.corner)
  const { radius } = cup.pin
  for (const pin of [-2, 0, 2]) paintDisc(ctx, { x: centre.x, y: centre.y + pin * radius }, radius, cup.pin)
  return centre
}

/** In place of the single driver's cabinet, which isn't this one. */
export function drawGroupsNote(ctx: Pen, { clear }: Section): void {
  const { x, y } = within(clear, 0.5, 0.3)
  for (const [i, text] of ['MULTI-WAY', 'Drivers, volumes and ports:', 'see each driver group'].entries())
    darkLabel(ctx, text, x, y + 14 * i, { size: 9, color: '#7abaff', align: 'center', bold: i === 0 }, true)
}

interface Dimensions {
  across: string
  clearMm: number
  down: string
  /** px between the cabinet and the upright line. */
  gap: number
}

export function drawDimensions(ctx: Pen, { outer, clear, t }: Section, sizes: Dimensions): void {
  const { x, y, w, h } = outer
  // Under the header's second line, also for a cut that fills the canvas.
  const above = Math.max(y - 32, Math.min(y - 17, 44))
  darkDimLine(ctx, x, above, x + w, above, sizes.across)
  darkDimLine(ctx, x - sizes.gap, y, x - sizes.gap, y + h, sizes.down, true)
  darkDimLine(
    ctx,
    clear.x,
    y + t / 2,
    clear.x + clear.w,
    y + t / 2,
    `${Math.round(sizes.clearMm)} mm (clear)`,
  )
}

/*
 * Draws the cabinet's horizontal section from the current design and the tab's check boxes.
 * placeSection turns millimetres into one Section in canvas px, and the parts take their positions
 * from it. They are painted from back to front: ground, walls, linings, braces, port and fittings,
 * then dimensions, header and legend. The bracing helper takes plain numbers instead of a Section,
 * because the Internal tab also publishes it to the page.
 */
import { bands, inset, rect, within } from '../../../core/geometry/rect'
import { type BuiltPort, countText, openingText } from '../../design/built-port'
import { isTicked } from '../../design/form-values'
import { type Look, line, type Pen, paintRect, rectAbout, strokeSegments } from '../../display/ink'
import { g } from '../../shell/page-helpers'
import { braceCount } from '../cabinet-rules'
import type { Picture } from '../pen/picture'
import { clearOfWalls, paintMouth } from '../port-mouth'
import { onceSized } from '../sized-picture'
import {
  darkCallout,
  darkLabel,
  drawCut,
  drawDarkLegend,
  drawGround,
  drawHeader,
  SECTION_SIZE,
} from './dark-drafting'
import {
  BRACE_CALLOUT,
  BRACE_EDGE,
  type CupStyle,
  drawBrace,
  drawDimensions,
  drawGroupsNote,
  drawTerminalCup,
  drawWalls,
  LINING,
  placeSection,
  type Section,
  sectionedCabinet,
  TERMINAL,
} from './section-parts'

const { width: CW, height: CH } = SECTION_SIZE

/** Section A-A: the cabinet cut at mid-height, seen from above. */
export const HORIZONTAL_SECTION: Picture = onceSized({ ...SECTION_SIZE, draw })

function draw(ctx: Pen): void {
  // The check boxes for braces and foam are already applied here; those for the other parts are
  // read below.
  const { W, D, T, material, bracing, isLined, port, volume } = sectionedCabinet()
  // Leaves 110 px in each direction for dimensions and callouts, and never enlarges beyond 1 px
  // per mm. For W = 400 and D = 500 the ratios are 1.325 and 0.74, so the cut is 296 by 370 px.
  const section = placeSection(W, D, T, Math.min((CW - 110) / W, (CH - 110) / D, 1))
  const { outer, clear, t } = section
  const shownPort = isTicked('chkPort') ? port : undefined
  const showsBitumen = isTicked('chkBitumen')

  drawGround(ctx)
  drawCutMark(ctx)
  // Also fills the inside, so everything within the cabinet has to be drawn after it.
  drawWalls(ctx, section, material)
  if (isLined) {
    for (const strip of bands(clear, 0.55 * t))
      drawCut(ctx, strip, { ...LINING, outline: line('#3a8a3a', 0.7) })
  }
  // The pads are 0.22 of a wall thick and the lining 0.55, so painted in this order the lining
  // still shows beside them.
  if (showsBitumen) drawBitumen(ctx, section)
  drawDetailedBracingH(ctx, outer.x, outer.y, outer.w, outer.h, t, bracing)
  if (shownPort) drawPort(ctx, section, shownPort)
  if (isTicked('chkTerminal')) drawTerminal(ctx, section)
  if (isTicked('chkReinforce')) drawReinforcement(ctx, section)
  drawDimensions(ctx, section, { across: `W = ${W} mm`, clearMm: W - 2 * T, down: `D = ${D} mm`, gap: 38 })
  const info = `${material.toUpperCase()}  T:${T}mm  Bracing:${g('bracingType') || 'single'}`
  drawHeader(ctx, 'SECTION A-A — HORIZONTAL CUT (mid-height)', volume ? `${info}  Vol:${volume}L` : info)
  // Without a single volume, or with zero, the header omits it and this note takes its place.
  if (!volume) drawGroupsNote(ctx, section)
  // In its corner the legend would cover a wide cabinet's, or the end of its width's line.
  const isBelow = outer.x + outer.w > CW - 154 && outer.y < 130
  // Five entries in one row make a plate from x = 10 to 634, which just fits the canvas.
  const [x, y] = isBelow ? [14, CH - 24] : [CW - 148, 8]
  // Gets the bracing and port as drawn, so a part hidden by its check box has no entry.
  drawDarkLegend(ctx, x, y, isLined, bracing !== 'none', Boolean(shownPort), showsBitumen, isBelow)
}

/**
 * Runs through the middle of the canvas, where the cabinet is centred. The walls and inside are
 * painted over it, so it shows only beside the cabinet.
 */
function drawCutMark(ctx: Pen): void {
  const color = '#1e3a6a'
  strokeSegments(ctx, [[0, CH / 2, CW, CH / 2]], line(color, 0.8, [8, 5]))
  darkLabel(ctx, 'CUT A-A', 4, CH / 2 - 3, { size: 8, color, figures: true })
}

function drawBitumen(ctx: Pen, { outer, clear, t }: Section): void {
  const p = 0.22 * t
  for (const pad of bands(clear, p).slice(0, 2)) {
    drawCut(ctx, pad, { fill: '#2a1800', hatch: [90, '#5a3000'], outline: line('#4a2800', 0.5) })
  }
  darkCallout(ctx, outer.x + outer.w / 2, clear.y + p / 2, 'BITUMEN PAD 2mm', '#cc8800')
}

const BRACE = { holesAt: [0.3, 0.7], holeRadius: 1.3, bolt: { fill: '#7a8898' } }

/** (x, y) is the outer corner of a cut `a` by `b` px whose walls are `t` thick. */
export function drawDetailedBracingH(
  ctx: Pen,
  x: number,
  y: number,
  a: number,
  b: number,
  t: number,
  bracing: string,
): void {
  const clear = inset(rect(x, y, a, b), t)
  // braceCount picks the row, so it must return 0, 1 or 2. The shares are of the outer height:
  // with b = 400, two braces lie 140 and 260 px below `y`.
  for (const [i, share] of [[], [0.5], [0.35, 0.65]][braceCount(bracing)].entries()) {
    drawBrace(ctx, { clear, t }, y + share * b, BRACE)
    darkCallout(ctx, x + a + 10, y + share * b, `H-BRACE ${i + 1}`, BRACE_CALLOUT)
  }
  // Drawn in addition to any braces from the loop, as a ring 1.5 walls inside the clear space.
  if (bracing === 'perimeter')
    paintRect(ctx, inset(clear, 1.5 * t), { line: line(`${BRACE_EDGE}99`, 0.7 * 0.65 * t) })
}

/** Seen end-on. */
function drawPort(ctx: Pen, { outer, clear, t, s }: Section, port: BuiltPort): void {
  const [width, height] = [port.width, port.height].map(mm => 0.88 * s * mm)
  const { x, y } = within(outer, 0.72, 0.65)
  // The width includes the widest rim, 0.3 of a wall on either side, so that the rim also stays
  // off the walls.
  const centre = { x: clearOfWalls(clear, x, width + 0.6 * t), y }
  const rim = (px: number, look: Look) =>
    paintMouth(ctx, centre, width + 2 * px, height + 2 * px, port.isSlot, look)
  // The largest filled shape goes first, or it would cover the mouth. The last rim is only a line,
  // 3 px outside the mouth.
  rim(0.3 * t, { fill: '#0a0510', line: line('#6030a0', 0.25 * t) })
  rim(0, { fill: '#000814', line: line('#8040c0', 1.5) })
  rim(3, { line: line('#b39ddb', 3) })
  // Beside a slot there is no room.
  const [right, above] = port.isSlot
    ? [centre.x, centre.y - height / 2 - 14]
    : [centre.x + width / 2 + 18, centre.y - 6]
  darkCallout(ctx, right, above, `PORT ${openingText(port)}${countText(port)}`, '#9060e0')
}

/**
 * In px, so the cup keeps its size whatever the cabinet's scale.
 */
const CUP: CupStyle = { size: [18, 24], corner: 2, fill: '#1a1400', pin: { radius: 2, fill: '#e0b000' } }

function drawTerminal(ctx: Pen, section: Section): void {
  const { x, y } = drawTerminalCup(ctx, section, 0.82, CUP)
  darkCallout(ctx, x + 22, y, 'TERMINAL CUP', TERMINAL)
}

function drawReinforcement(ctx: Pen, { outer, t }: Section): void {
  const color = '#4a7aaa'
  const centre = within(outer, 0.32, 0.5)
  const q = 1.2 * t
  // A square with sides of 1.2 walls. The callout starts further left and above its top edge.
  drawCut(ctx, rectAbout(centre, q, q), { fill: '#1e2a3a', hatch: [90, color], outline: line(color, 2) })
  darkCallout(ctx, centre.x - q - 4, centre.y - q, 'BAFFLE REINF.', color)
}

/*
 * Paints the cabinet's upright cut onto a dark canvas and offers it as a picture for other code to
 * show. The cabinet is read once, placed on the canvas as a section with outer and clear
 * rectangles, wall thickness and scale, and that section is handed on to a painter for each part.
 * The painters share no state but the canvas, so the order of the calls decides what covers what:
 * ground and walls first, then the fittings, dimensions and figures.
 */
import type { SimMetrics } from '../../../contract/simulation'
import { coneRadiusMm } from '../../../core/geometry/cone'
import { bands, inset, rect, within } from '../../../core/geometry/rect'
import { type BuiltPort, countText, openingText, USUAL_LENGTH } from '../../design/built-port'
import { isTicked } from '../../design/form-values'
import { line, type Pen, paint, paintRect, rectAbout, type Segment, strokeSegments } from '../../display/ink'
import { fontScale } from '../../shell/theme'
import { braceCount } from '../cabinet-rules'
import { type DrawnCabinet, MULTI_WAY } from '../drawn-cabinet'
import type { Picture } from '../pen/picture'
import { onceSized } from '../sized-picture'
import {
  darkCallout,
  darkDimLine,
  darkLabel,
  drawCut,
  drawGround,
  drawHeader,
  SECTION_SIZE,
} from './dark-drafting'
import { drawDriverCrossSection } from './driver-anatomy'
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

/** Section B-B: the cabinet cut upright from the baffle, on the left, to the back. */
export const VERTICAL_SECTION: Picture = onceSized({ ...SECTION_SIZE, draw })

/**
 * The scale is the smallest of three values: what fits D into the width less 190 px, what fits H
 * into the height less 110 px, and 0.92 px per mm, which keeps a small cabinet from filling the
 * canvas.
 */
function draw(ctx: Pen): void {
  const cabinet = sectionedCabinet()
  const { D, H, T, boxType, port, volume, metrics } = cabinet
  // Off centre: the driver's callouts need room on the left.
  const section = placeSection(D, H, T, Math.min((CW - 190) / D, (CH - 110) / H, 0.92), 20)
  const { outer, clear, t, s } = section

  drawGround(ctx)
  drawWalls(ctx, section, cabinet.material)
  if (cabinet.isLined) drawLining(ctx, section)
  drawBraces(ctx, section, cabinet)
  if (port) drawPortTube(ctx, section, port)
  // The driver sits at a fixed 0.35 of the outer height and the port at 0.75, not at places read
  // from the design.
  if (boxType !== MULTI_WAY)
    drawDriverCrossSection(ctx, clear.x + 2, outer.y + 0.35 * outer.h, s * coneRadiusMm(cabinet.Sd), t)
  if (isTicked('chkTerminal')) drawTerminal(ctx, section)
  if (isTicked('chkFeet')) drawFeet(ctx, section)
  if (isTicked('chkXover')) drawCrossover(ctx, section)
  drawDimensions(ctx, section, { across: `D = ${D} mm`, clearMm: D - 2 * T, down: `H = ${H} mm`, gap: 96 })
  // A volume of zero or none brings the groups' note in place of the figure, and the header then
  // drops volume and tuning as well.
  if (volume) drawNetVolume(ctx, section, volume)
  else drawGroupsNote(ctx, section)
  const info = volume ? `Vol:${volume}L  T:${T}mm  Fb:${metrics?.tuningFreq || '—'}Hz` : `T:${T}mm`
  drawHeader(ctx, 'SECTION B-B — VERTICAL CUT (center)', `${boxType.toUpperCase()}  ${info}`)
  if (metrics) drawResult(ctx, metrics)
}

function drawLining(ctx: Pen, { outer, clear, t }: Section): void {
  // The strip's thickness follows the drawn wall, so it shrinks with the scale: a wall of 10 px
  // gives foam of 5.5 px.
  const f = 0.55 * t
  for (const strip of bands(clear, f).slice(0, 2))
    drawCut(ctx, strip, { ...LINING, outline: line('#3a7a3a', 0.6) })
  darkCallout(ctx, outer.x + outer.w / 2, clear.y + f / 2, 'ACOUSTIC FOAM (50mm)', '#3aaa3a')
}

const BRACE = {
  holesAt: [1 / 3, 2 / 3],
  holeRadius: 1.4,
  bolt: { fill: '#8090a0', line: line('#606070', 0.5) },
}

function drawBraces(ctx: Pen, section: Section, { bracing, T }: DrawnCabinet): void {
  // The brace count is the index into this table, so it must stay within 0 to 2. Each share is
  // measured down the outer height: two braces in a cabinet of 1000 mm stand 320 and 660 mm from
  // the top.
  for (const [i, share] of [[], [0.5], [0.32, 0.66]][braceCount(bracing)].entries()) {
    const { x, y } = within(section.outer, 1, share)
    drawBrace(ctx, section, y, BRACE)
    darkCallout(ctx, x + 12, y, `H-BRACE ${i + 1} (${Math.round(0.65 * T)}mm)`, BRACE_CALLOUT)
  }
  // The diagonals come on top of the level braces drawn above, not in their place.
  if (bracing !== 'x') return
  const { x, y, w, h } = section.clear
  const diagonals: Segment[] = [
    [x, y, x + w, y + h],
    [x + w, y, x, y + h],
  ]
  // The suffix 99 adds an alpha of 0.6, which works only while BRACE_EDGE is a six-digit hex
  // colour.
  strokeSegments(ctx, diagonals, line(`${BRACE_EDGE}99`, 0.65 * section.t))
}

function drawPortTube(ctx: Pen, { outer, clear, t, s }: Section, port: BuiltPort): void {
  // The height is in mm but the length in cm, hence the factor of 10 below. At 0.5 px per mm a
  // port 100 mm high and 20 cm long gets a radius of 20.5 px and a bore of 95 + 41 = 136 px, if
  // the cavity has room for it.
  const { height, length } = port
  const r = Math.max(0, 0.82 * s * height) / 2
  const wall = 0.22 * t
  const y = outer.y + 0.75 * outer.h
  // Cut short where it would pass the back panel.
  const bore = rect(
    clear.x + 4,
    y - r,
    Math.min(0.95 * s * 10 * (length ?? USUAL_LENGTH) + 2 * r, clear.w - 8),
    2 * r,
  )
  const end = bore.x + bore.w
  // A negative inset grows the bore by the wall on each side. The tube has to be painted first,
  // since the bore then covers its middle and leaves the wall showing.
  paintRect(ctx, inset(bore, -wall), { fill: '#1a0820' }, 2)
  paintRect(ctx, bore, { fill: '#000610', line: line('#7030b0', wall) }, 1)
  // A slot is built of boards and has none.
  const flares = port.isSlot ? [] : [{ x: bore.x + 2 }, { x: end - 2, line: line('#9050d0', 1.2) }]
  for (const flare of flares) {
    ctx.beginPath()
    ctx.ellipse(flare.x, y, 0.15 * r, 1.1 * r, 0, 0, 2 * Math.PI)
    paint(ctx, { fill: '#7030b088', line: flare.line })
  }
  strokeSegments(ctx, [[bore.x, y, end, y]], line('#7030b044', 0.5, [4, 3]))
  // Without a length the bore is still drawn, at the usual one, but the callout says so and the
  // dimension line is left out. Where the bore was cut short, the text still gives the full
  // length.
  const extent = length ? ` × L=${length}cm${countText(port)}` : ', length not simulated'
  darkCallout(ctx, bore.x + bore.w / 2, y - r - wall - 12, `PORT: ${openingText(port)}${extent}`, '#9050e0')
  if (length) darkDimLine(ctx, bore.x, y + r + wall + 14, end, y + r + wall + 14, `L = ${length} cm`)
}

const CUP: CupStyle = { size: [20, 28], corner: 3, fill: '#1a1200', pin: { radius: 2.5, fill: '#d0a000' } }

function drawTerminal(ctx: Pen, section: Section): void {
  const { x, y } = drawTerminalCup(ctx, section, 0.85, CUP)
  darkCallout(ctx, x - 30, y + 18, 'TERMINAL CUP', TERMINAL)
}

function drawFeet(ctx: Pen, { outer }: Section): void {
  // The shares run along the bottom edge, and each foot hangs from it, 6 px to either side of its
  // point.
  for (const share of [0.15, 0.38, 0.62, 0.85]) {
    const { x, y } = within(outer, share, 1)
    paintRect(ctx, rect(x - 6, y, 12, 10), { fill: '#1a1a1a', line: line('#3a3a3a', 1) }, 3)
  }
  const { x, y } = within(outer, 0.5, 1)
  darkCallout(ctx, x, y + 18, 'RUBBER FEET Ø30×10mm (4×)', '#606060')
}

function drawCrossover(ctx: Pen, { outer }: Section): void {
  const color = '#20c020'
  const { x, y } = within(outer, 0.55, 0.88)
  paintRect(ctx, rectAbout({ x, y }, 40, 16), { fill: '#001a00', line: line(color, 1) }, 2)
  // The offsets keep the four traces inside the board's 40 px, and they run over its full height
  // of 16 px.
  const traces = [-12, -4, 4, 12].map((at): Segment => [x + at, y - 8, x + at, y + 8])
  strokeSegments(ctx, traces, line('#30a030', 0.5))
  darkCallout(ctx, x, y + 14, 'CROSSOVER PCB', color)
}

function drawNetVolume(ctx: Pen, { outer, clear }: Section, volume: number): void {
  // This tint goes over parts that are already painted, so its colour must stay translucent or it
  // would hide them.
  paintRect(ctx, inset(clear, 2), { fill: '#2a6aaa44' })
  const { x, y } = within(outer, 0.65, 0.55)
  darkLabel(
    ctx,
    `${Math.round(volume)} L`,
    x,
    y,
    { size: 13, color: '#2a6aaa', bold: true, align: 'center' },
    true,
  )
  darkLabel(ctx, 'NET VOLUME', x, y + 14, { size: 9, color: '#2a6aaa', align: 'center' }, true)
}

function drawResult(ctx: Pen, { f3, tuningFreq, qtc }: SimMetrics): void {
  // The rows move apart with the font scale: at a scale of 1 they stand at 16, 30 and 44 px. A
  // tuning or Qtc of zero shows as a dash, just like a missing one.
  for (const [i, text] of [`F3: ${f3} Hz`, `Fb: ${tuningFreq || '—'} Hz`, `Qtc: ${qtc || '—'}`].entries()) {
    darkLabel(ctx, text, CW - 8, 16 + 14 * fontScale() * i, {
      size: 10,
      color: '#00d4ff',
      bold: true,
      figures: true,
      align: 'right',
    })
  }
}

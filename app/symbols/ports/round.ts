/*
 * Draws straight ports, round or slotted, as a tube from the side or as a mouth where the sheet
 * looks down the bore. An element becomes a `Port` in mm, is moved to its standing place on the
 * sheet, and `tubeGeom` then decides which of the two is drawn. The hit areas go through the same
 * steps, so they follow the drawing. The single port is read from the current design and the form,
 * a group's port from its own element.
 */
import type { BoxDims } from '../../../contract/box-dims'
import { type DesignElement, ET } from '../../../contract/design-element'
import { courseOf } from '../../../core/geometry/interior/element-place'
import type { Rect } from '../../../core/geometry/outline'
import { inset } from '../../../core/geometry/rect'
import { clamp } from '../../../core/numbers'
import { type BuiltPort, markedPort, openingText, standingPlace, USUAL_LENGTH } from '../../design/built-port'
import { getBuiltPort } from '../../design/simulation'
import {
  colorOr,
  crossAt,
  fill,
  type Pen,
  paintRect,
  rectAbout,
  SELECTED,
  type Segment,
  stroke,
  strokeOnPaper,
  strokeSegments,
  traceCircle,
  traceRect,
} from '../../display/ink'
import { addLabel, keepClear } from '../../display/text/label-layer'
import { g } from '../../shell/page-helpers'
import { captionUnder } from '../drawing/caption'
import { archDimLine, dimLabelBox } from '../drawing/drafting'
import { LEFTMOST, letter, letterUpwards, textGrowth, widthOf } from '../drawing/lettering'
import { drawHandle, labelLane } from '../drawing/marks'
import {
  MIN_HIT_RADIUS,
  registerHitRadius,
  registerHitRect,
  registerOnSections,
  registerSymbol,
} from '../registry'
import { type GeomCtx, type Sheet, scaleOf, toCanvas } from '../sheet/mapping'
import { type Tube, type TubeShape, tubeGeom } from './tube'

const PURPLE = '#7030b0'
const RED = '#ff5252'

/**
 * What drawing and hit areas need to know of a port, with sizes in mm as in `Tube`. An undefined
 * `name` is what tells the single port from a group's.
 */
interface Port extends Tube {
  isSlot: boolean
  opening: string
  /** Absent while its length isn't known: the tube is drawn at a usual one, which nobody may cut. */
  extent?: string
  /**
   * Has to be six-digit hex, since two alpha digits are appended to it for the fainter lines.
   */
  color: string
  /** A group port's. */
  name?: string
}

function portOf(el: DesignElement, bd: BoxDims): Port {
  // Only a stored `true` confirms the length of a group's port. A missing label becomes an empty
  // name, not undefined, so the port still counts as a group's.
  if (el.type === ET.GROUP_PORT)
    return {
      ...tubeOf(el, bd, markedPort(el), el.portLenIsActual === true),
      color: colorOr(el.color, PURPLE),
      name: String(el.label ?? ''),
    }
  // An empty or zero length in the form leaves the port at the recommended length.
  return { ...tubeOf(el, bd, getBuiltPort(), Number(g('portLengthMm')) > 0), color: PURPLE }
}

/** @param isConfirmed whether the length is the built one, not the recommended one */
function tubeOf(el: DesignElement, bd: BoxDims, port: BuiltPort, isConfirmed: boolean) {
  // The built port's length is in cm and the tube's in mm: 12.5 gives a tube of 125 mm and, when
  // confirmed, the text "L=12.5cm (aktual)".
  const { width, height, isSlot, length } = port
  const standing = isConfirmed ? 'aktual' : 'rekomendasi — belum dikonfirmasi'
  return {
    place: standingPlace(el, port, bd),
    axis: courseOf(el).axis,
    ...{ width, height, isSlot },
    length: 10 * (length ?? USUAL_LENGTH),
    opening: openingText(port),
    extent: length ? `L=${length}cm (${standing})` : undefined,
  }
}

/**
 * Half the height, for a slot too: 100 mm at 0.8 px/mm gives 40 px.
 */
const boreRadiusPx = ({ height }: Port, sheet: Sheet) => (height / 2) * scaleOf(sheet)

/** A slot seen face-on. */
const slotMouth = ({ width, height }: Port, geomCtx: Omit<GeomCtx, 'isSel'>) =>
  rectAbout(geomCtx.pt, width * scaleOf(geomCtx), height * scaleOf(geomCtx))

/** The sheet at the port's own place. */
const sheetAt = <Sheet extends Omit<GeomCtx, 'isSel'>>({ place }: Port, sheet: Sheet): Sheet => ({
  ...sheet,
  pt: toCanvas(sheet, place),
})

function render(ctx: Pen, el: DesignElement, sheet: GeomCtx): void {
  const port = portOf(el, sheet.bd)
  // From here on `pt` is the port's standing place, so the tube, the mouth and the handle all
  // start from the same point.
  const geomCtx = sheetAt(port, sheet)
  const shape = tubeGeom(port, geomCtx)
  if (shape) {
    drawTube(ctx, port, shape, geomCtx.isSel)
    letterTube(ctx, port, shape, labelLane(el))
  } else drawMouth(ctx, el, port, geomCtx)
  drawHandle(ctx, geomCtx.pt.x, geomCtx.pt.y, geomCtx.isSel, port.color)
}

/** Down the bore: darker toward the middle, so that it reads as a tube going in. */
function drawMouth(ctx: Pen, el: DesignElement, port: Port, geomCtx: GeomCtx): void {
  const { pt, isSel } = geomCtx
  const { color, name, opening, isSlot } = port
  // The floors keep a tiny port visible. The wall is taken from the true bore, not the raised
  // radius: a bore of 40 px gets a wall of 5.6, one of 5 px is drawn with radius 8 and wall 1.5.
  const radius = Math.max(8, boreRadiusPx(port, geomCtx))
  const wall = Math.max(1.5, 0.14 * boreRadiusPx(port, geomCtx))
  // Ends at the inner edge of the wall's stroke, which straddles the radius: 40 - 5.6 / 2 = 37.2
  // px.
  const depth = ctx.createRadialGradient(pt.x, pt.y, 0.1 * radius, pt.x, pt.y, radius - wall / 2)
  depth.addColorStop(0, '#3a2a52')
  depth.addColorStop(0.7, '#6a4a94')
  depth.addColorStop(1, '#efe6ff')
  const mouth = isSlot ? slotMouth(port, geomCtx) : rectAbout(pt, 2 * radius, 2 * radius)
  const traceInside = (rim: number) =>
    isSlot ? traceRect(ctx, inset(mouth, rim)) : traceCircle(ctx, pt, Math.max(1, radius - rim))
  traceInside(wall)
  // A slot is filled flat, because the gradient is round and reaches only as far as the slot's
  // height.
  fill(ctx, isSlot ? '#6a4a94' : depth)
  traceInside(0)
  stroke(ctx, isSel ? { color: SELECTED, width: 2.6 } : { color, width: wall })
  strokeSegments(ctx, crossAt(pt, 1.3 * radius), { color: `${color}99`, width: 0.6, dash: [3, 2] })
  keepClear(ctx, mouth)
  // Tested against undefined, so a group port with an empty name still gets its two lines.
  const lines = name === undefined ? [`PORT ${opening}`] : [name, opening]
  captionUnder(ctx, el, { x: pt.x, y: mouth.y + mouth.h }, 12, lines, color)
}

function drawTube(ctx: Pen, { color }: Port, { along, body, overshoot }: TubeShape, isSel: boolean): void {
  traceRect(ctx, body)
  fill(ctx, '#f0e8ff')
  strokeOnPaper(ctx, isSel ? { color: SELECTED, width: 2.2 } : { color, width: 1.4 })
  if (overshoot) drawOvershoot(ctx, overshoot, along)

  /** Along the whole tube, off its centre line by a share of the radius. */
  const lengthwise = (share: number): Segment => {
    const { x, y, w, h } = body
    // A share of 0 is the centre line and ±1 are the edges: with y = 100 and h = 40, -0.7 gives
    // row 106 and 0.7 gives row 134.
    const [column, row] = [x + (w * (1 + share)) / 2, y + (h * (1 + share)) / 2]
    return along === 'x' ? [x, row, x + w, row] : [column, y, column, y + h]
  }
  strokeSegments(ctx, [lengthwise(-0.7), lengthwise(0.7)], { color: `${color}aa`, width: 0.6 })
  strokeSegments(ctx, [lengthwise(0)], { color: `${color}44`, width: 0.7, dash: [4, 3] })
}

function drawOvershoot(ctx: Pen, part: Rect, along: TubeShape['along']): void {
  // The faint fill goes over the finished tube, so the tube's lines stay visible through it.
  paintRect(ctx, part, { fill: `${RED}33`, line: { color: RED, width: 1.6, dash: [3, 2] } })
  const [warning, below] = along === 'x' ? ['⚠ TEMBUS', -4] : ['⚠ MENEMBUS DINDING', -3]
  letter(ctx, warning, part.x + part.w / 2, part.y, { size: 6.5, color: RED, bold: true, below })
}

function letterTube(ctx: Pen, port: Port, { along, body: { x, y, w, h } }: TubeShape, lane: number): void {
  const { color } = port
  const middle = { x: x + w / 2, y: y + h / 2 }
  const letterAlong = along === 'x' ? letter : letterUpwards
  letterAlong(ctx, port.name?.toUpperCase() ?? 'PORT', middle.x, middle.y, {
    size: 7,
    color,
    bold: true,
    below: 3,
  })

  const length = port.extent
  if (!length) return
  if (along === 'x') {
    // Lanes keep the lengths of neighbouring ports on different rows: lane 2 at a growth of 1 lies
    // 34 px below the tube.
    const row = y + h + 16 + 9 * lane * textGrowth()
    const box = dimLabelBox(length, { x: middle.x, y: row })
    // The text is longer than most tubes: near a side of the sheet it moves in.
    const aside = clamp(box.x, LEFTMOST, ctx.canvas.width - 1 - box.w) - box.x
    // The box handed over is already moved in, so that it matches where the text will be. On a
    // canvas 866 px wide, a box of 150 at x = 760 may start at 715 at most, which makes `aside`
    // -45.
    addLabel(ctx, {
      text: length,
      box: { ...box, x: box.x + aside },
      yields: ['y'],
      // The shift goes to both ends, so the line stays level; its ends keep the tube's x, and
      // `aside` is passed on separately.
      write: shift => archDimLine(ctx, x, row + shift.y, x + w, row + shift.y, length, false, color, aside),
    })
    return
  }
  // Beside an upright tube the lanes spread sideways instead of downward.
  const [gap, style] = [14 + 9 * lane, { size: 6.5, color }]
  // With the tube's edge at 800, a gap of 14 and a text of 60 px, 874 exceeds a canvas of 866, so
  // the length goes to the left and ends at the gap.
  const fitsRight = x + w + gap + widthOf(length, style) <= ctx.canvas.width
  letter(ctx, length, fitsRight ? x + w + gap : x - gap, middle.y, {
    ...style,
    align: fitsRight ? 'left' : 'right',
  })
}

for (const kind of [ET.PORT, ET.GROUP_PORT]) {
  registerOnSections(kind, render)
  registerSymbol(kind, 'back', render)
  // Uses half the height, but with the registry's floor of 16 px, not the 8 px to which the mouth
  // is drawn.
  registerHitRadius(kind, (el, _view, geomCtx) =>
    Math.max(MIN_HIT_RADIUS, boreRadiusPx(portOf(el, geomCtx.bd), geomCtx)),
  )
  // The tube's body includes any overshoot, so that part can be grabbed too. A round mouth gives
  // null, which leaves the hit radius as its only area.
  registerHitRect(kind, (el, _view, geomCtx) => {
    const port = portOf(el, geomCtx.bd)
    const seen = sheetAt(port, geomCtx)
    return tubeGeom(port, seen)?.body ?? (port.isSlot ? slotMouth(port, seen) : null)
  })
}

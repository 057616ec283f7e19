/*
 * Draws the polar plot of a line of cabinets and lets two handles on it set the beam asked for. A
 * drag runs from beamMouseDown, which picks a handle, through beamMouseMove, which turns it, to
 * updateBeamResult, which finds the line, writes the page's texts and redraws. The drawing
 * functions read the outcome from module state and the shared beamHandles. Until setBeamSurface
 * has been called, solving works but nothing is drawn and no drag can begin.
 */
import { toDegrees, toRadians } from '../../../core/geometry/angles'
import { MODELS, PROJECT_CABINET } from '../../array/model/loudspeakers/loudspeaker-catalogue'
import { clear, QUIET_INK, writeOver } from '../../display/dark-ground'
import { type Hold, nearest, type Pointer, pointOn, takeHold } from '../../display/pointer'
import type { Surface } from '../../display/surface'
import { setFont } from '../../display/text/faces'
import { writeSpokeAngle } from '../../display/text/lettering'
import { publish } from '../../shell/page'
import { t } from '../../shell/page-helpers'
import { type BeamHandle, beamHandles, turnHandle } from './beam-handles'
import { type BeamLine, DEFAULT_CABINET, lineFor, shareAt } from './beam-line'

const ACCENT = '#00d4ff'
const ARC = 'rgba(255,214,0,0.75)'
const RINGS = [0.25, 0.5, 0.75, 1]
const SPOKES = [-90, -60, -45, -30, -15, 0, 15, 30, 45, 60, 90]

/** None until the view was opened. */
let surface: Surface | null = null
let beamDragging: BeamHandle | null = null
/**
 * Taken anew with each handle and left in place on release, so beamMouseMove has to ask
 * beamDragging first.
 */
let hold: Hold | undefined
/** What is shown and hung. The angles are texts as shown; numbers until the first solve. */
interface BeamResult {
  /** The line's own beam, whole degrees */
  beamWidth: string | number
  /** Cabinets */
  N: number
  /** Degrees between one cabinet and the next */
  splay: string | number
}

export let beamResult: BeamResult = { beamWidth: 60, N: 4, splay: 0 }
let line: BeamLine | undefined

export function setBeamSurface(fitted: Surface): void {
  surface = fitted
}

const beamWidth = () => Math.abs(beamHandles[1].angle - beamHandles[0].angle)

/** Without the project's cabinet, which comes with its first simulation, the lines are of its default one. */
const cabinet = () => MODELS.get(PROJECT_CABINET) ?? DEFAULT_CABINET

/** Works out the line of cabinets for the beam between the handles, and shows it. */
export function updateBeamResult(): void {
  line = lineFor(beamWidth(), cabinet())
  beamResult = { beamWidth: line.beam.toFixed(0), N: line.N, splay: line.splay.toFixed(1) }
  // The width asked for, whereas the loop below shows the beam of the line that was found; the two
  // differ when no line meets the width exactly.
  t('rev_beamW2', `${beamWidth().toFixed(0)}°`)
  for (const suffix of ['', 'Own']) t(`rev_beamW${suffix}`, `${beamResult.beamWidth}°`)
  for (const suffix of ['', '2']) {
    t(`rev_beamN${suffix}`, `${beamResult.N} cabs`)
    t(`rev_splay${suffix}`, `${beamResult.splay}°`)
  }
  // Comes last, because the title and the pattern are drawn from the values set above.
  drawBeamEditor()
}

const centreOf = ({ width, height }: Surface) => ({ x: width / 2, y: height / 2 })
const radiusOf = ({ width }: Surface) => 0.42 * width
/** 0° points up on the plot; the canvas counts from the right. */
const canvasAngle = (degrees: number) => toRadians(degrees - 90)

function placeOnPlot(plot: Surface, degrees: number, radius: number): { x: number; y: number } {
  const { x, y } = centreOf(plot)
  // 0° becomes −90°, whose cosine is 0 and sine −1, so the point lies straight above the centre;
  // 90° lands to its right.
  const angle = canvasAngle(degrees)
  return { x: x + radius * Math.cos(angle), y: y + radius * Math.sin(angle) }
}

/** Redraws the polar plot. */
export function drawBeamEditor(): void {
  if (!surface) return
  clear(surface)
  drawScales(surface)
  drawPattern(surface)
  writeRingLevels(surface)
  drawTitles(surface)
  drawBeamArc(surface)
  drawBeamHandles(surface)
}

function drawScales(plot: Surface): void {
  const { pen } = plot
  const { x, y } = centreOf(plot)
  const R = radiusOf(plot)
  pen.strokeStyle = 'rgba(255,255,255,0.12)'
  pen.lineWidth = 1
  pen.fillStyle = QUIET_INK
  setFont(pen, 9)
  for (const share of RINGS) {
    pen.beginPath()
    pen.arc(x, y, share * R, 0, 2 * Math.PI)
    pen.stroke()
  }
  for (const angle of SPOKES) {
    const end = placeOnPlot(plot, angle, R)
    pen.beginPath()
    pen.moveTo(x, y)
    pen.lineTo(end.x, end.y)
    pen.stroke()
    if (angle !== 0) writeSpokeAngle(pen, angle, end)
  }
}

/** Just above the horizontal, clear of the 90° label. */
function writeRingLevels(plot: Surface): void {
  const { x, y } = centreOf(plot)
  setFont(plot.pen, 9)
  for (const share of RINGS)
    writeOver(
      plot.pen,
      `${(-20 * (1 - share)).toFixed(0)}dB`,
      x + share * radiusOf(plot) + 2,
      y - 9,
      QUIET_INK,
    )
}

function drawPattern(plot: Surface): void {
  if (!line) return
  const { pen } = plot
  pen.beginPath()
  // Whole degrees match the pattern's one value per degree. After beginPath the first lineTo just
  // sets the starting point.
  for (let angle = -180; angle <= 180; angle++) {
    const { x, y } = placeOnPlot(plot, angle, radiusOf(plot) * shareAt(line, angle))
    pen.lineTo(x, y)
  }
  pen.closePath()
  pen.fillStyle = 'rgba(0,212,255,0.15)'
  pen.fill()
  pen.strokeStyle = ACCENT
  pen.lineWidth = 2
  pen.stroke()
}

/**
 * Serves both the drawing and the grabbing, so that a handle is caught where it is seen.
 */
const placeOf = (plot: Surface, { angle }: BeamHandle) => placeOnPlot(plot, angle, 0.85 * radiusOf(plot))

function drawBeamHandles(plot: Surface): void {
  const { pen } = plot
  for (const handle of beamHandles) {
    const { x, y } = placeOf(plot, handle)
    pen.beginPath()
    pen.arc(x, y, 8, 0, 2 * Math.PI)
    // The suffix is an alpha byte, 0x99 / 0xff = 0.6, so a handle's colour must be written with
    // six hex digits.
    pen.fillStyle = handle === beamDragging ? handle.color : `${handle.color}99`
    pen.fill()
    pen.strokeStyle = '#ffffff'
    pen.lineWidth = 1.5
    pen.stroke()
  }
}

function drawTitles({ pen, width, height }: Surface): void {
  pen.fillStyle = '#ffffff'
  pen.textAlign = 'center'
  setFont(pen, 11, 600)
  pen.fillText('Array Polar Pattern', width / 2, 12)
  pen.fillText(`1 kHz · N=${beamResult.N}`, width / 2, height - 8)
  pen.textAlign = 'left'
}

function drawBeamArc(plot: Surface): void {
  const { pen } = plot
  const { x, y } = centreOf(plot)
  const radius = 0.6 * radiusOf(plot)
  const [left, right] = beamHandles
  pen.beginPath()
  // Runs clockwise over the top: −30° and 30° become −120° and −60°. turnHandle keeps left below
  // right; swapped, the arc would take the long way round.
  pen.arc(x, y, radius, canvasAngle(left.angle), canvasAngle(right.angle))
  pen.strokeStyle = ARC
  pen.lineWidth = 2
  pen.stroke()
  pen.textAlign = 'center'
  setFont(pen, 10)
  writeOver(pen, `${beamWidth().toFixed(0)}°`, x, y - radius - 6, '#ffd600')
  pen.textAlign = 'left'
}

function pointOnPlot(plot: Surface, pointer: Pointer): { x: number; y: number } {
  return pointOn(document.getElementById('beamCanvas')!, plot, pointer)
}

export function beamMouseDown(pointer: Pointer): void {
  // A touch has no button, so its undefined passes like the main button's 0; other buttons start
  // no drag.
  if (!surface || pointer.button) return
  const plot = surface
  beamDragging = nearest(beamHandles, handle => placeOf(plot, handle), pointOnPlot(plot, pointer), 20)
  if (beamDragging) hold = takeHold(placeOf(plot, beamDragging), pointer, now => pointOnPlot(plot, now))
}

export function beamMouseMove(pointer: Pointer): void {
  const to = beamDragging && hold?.(pointer)
  if (!surface || !beamDragging || !to) return
  const centre = centreOf(surface)
  // atan2 gives −180…180°, so the sum lies in −90…270°. Up and to the left, −135 becomes −45; down
  // and to the left, 135 becomes 225, which turnHandle takes as behind and holds at 90° on the
  // handle's own side.
  turnHandle(beamDragging, toDegrees(Math.atan2(to.y - centre.y, to.x - centre.x)) + 90)
  // Solves on each move. lineFor keeps the lines worked out for a cabinet, so later moves just
  // choose among them.
  updateBeamResult()
}

export function beamMouseUp(): void {
  beamDragging = null
  drawBeamEditor()
}

/** A finger on a handle drags it; anywhere else on the plot it scrolls the page. */
export function beamTouchStart(event: TouchEvent): void {
  beamMouseDown(event.touches[0])
  if (beamDragging) event.preventDefault()
}

export const beamTouchMove = (event: TouchEvent): void => beamMouseMove(event.touches[0])

const published = publish({
  beamHandles,
  // A getter, since updateBeamResult replaces the whole object; a plain property would stay at the
  // initial 60, 4 and 0.
  get beamResult() {
    return beamResult
  },
  updateBeamResult,
  drawBeamEditor,
  beamMouseDown,
  beamMouseMove,
  beamMouseUp,
})
declare module '../../shell/page' {
  interface Page extends MembersOf<typeof published> {}
}

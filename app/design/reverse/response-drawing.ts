/*
 * Paints the whole response canvas anew on each call, from the state in `editor` and the target
 * handles. Later layers cover earlier ones: ground, grid, solved curve, target curve, texts,
 * handles, crosshair. `placeOf` turns Hz and dB into pixels for curves and handles alike, and the
 * curves' points also go to `writeLabels`, which uses them to keep the texts off the lines.
 */
import type { Point } from '../../../core/geometry/outline'
import { clear, writeOver } from '../../display/dark-ground'
import { DECADE_LINES, drawFrequencyLines } from '../../display/frequency-axis'
import type { Surface } from '../../display/surface'
import { FIGURES_FACE, setFont } from '../../display/text/faces'
import { fontScale } from '../../shell/theme'
import { F_MAX, F_MIN } from './box-response'
import { axisOf, dbToPy, editor, placeOf, pxToFreq, pyToDb } from './response-editor'
import { GRID_LEVELS, valuesText, writeLabels } from './response-labels'
import { HANDLES, handleOf } from './target-handles'

const GRID = 'rgba(255,255,255,0.07)'
const TARGET = '#ffd600'
const ACHIEVED = '#2979ff'

/** Redraws the response canvas: the solved box, the target, its handles and the crosshair. */
export function drawReverseCurve(): void {
  const { surface } = editor
  // There is no surface until the view was opened, though a solve may ask for a drawing earlier.
  if (!surface) return
  clear(surface)
  const achieved = achievedPoints(surface)
  // Its caption stands above the curve's first loud part.
  const firstLoud = editor.achieved.spls.find(spl => spl > -10) ?? 0
  drawGrid(surface)
  drawAchieved(surface, achieved)
  drawTargetCurve(surface.pen)
  writeLabels(surface, [
    {
      points: achieved,
      colour: ACHIEVED,
      caption: 'Current Box Response',
      captionAt: { frequency: 300, level: firstLoud + 1 },
    },
    {
      points: targetPoints(surface),
      colour: TARGET,
      caption: 'Target Response (drag handles to shape)',
      captionAt: { frequency: 40, level: -25 },
    },
  ])
  drawHandles(surface)
  drawCrosshair(surface)
}

function line({ pen }: Surface, x1: number, y1: number, x2: number, y2: number): void {
  pen.beginPath()
  pen.moveTo(x1, y1)
  pen.lineTo(x2, y2)
  pen.stroke()
}

function drawGrid(surface: Surface): void {
  const { pen, width, height } = surface
  drawFrequencyLines(surface, axisOf(surface), {
    lines: DECADE_LINES,
    top: 0,
    bottom: height,
    lineColour: GRID,
  })
  for (const level of GRID_LEVELS) {
    const y = dbToPy(level, surface)
    pen.lineWidth = level === 0 ? 1.5 : 1
    pen.strokeStyle = level === 0 ? 'rgba(255,255,255,0.25)' : GRID
    line(surface, 0, y, width, y)
  }
  pen.lineWidth = 1
  pen.strokeStyle = 'rgba(255,255,255,0.35)'
  pen.setLineDash([5, 5])
  line(surface, 0, dbToPy(-3, surface), width, dbToPy(-3, surface))
  // Back to solid lines, because `drawAchieved` strokes next and sets no dashes of its own.
  pen.setLineDash([])
}

function achievedPoints(surface: Surface): Point[] {
  const { freqs, spls } = editor.achieved
  // With fewer than three points there is no curve, and its caption is left out as well.
  return freqs.length > 2 ? freqs.map((fx, i) => placeOf({ fx, db: spls[i] }, surface)) : []
}

function drawAchieved({ pen, height }: Surface, points: Point[]): void {
  pen.strokeStyle = ACHIEVED
  pen.lineWidth = 2.5
  pen.beginPath()
  // A point above or below the canvas ends the piece being drawn, and the next visible one starts
  // another. Without this, a line would join the places where the curve leaves and comes back.
  let isDrawing = false
  for (const { x, y } of points) {
    const isVisible = y >= 0 && y <= height
    if (isVisible && isDrawing) pen.lineTo(x, y)
    else if (isVisible) pen.moveTo(x, y)
    isDrawing = isVisible
  }
  pen.stroke()
}

/** Below F3 the target falls by 24 dB per octave, above HF by 12; between them it runs through the handles. */
function targetPoints(surface: Surface): Point[] {
  const f3 = handleOf('f3')
  const hf = handleOf('hf')
  const points: Point[] = []
  const to = (fx: number, db: number) => points.push(placeOf({ fx, db }, surface))
  // At half of F3 the logarithm is 1, so with the handle at 40 Hz and -3 dB the curve passes 20 Hz
  // at -27 dB. Steps of 2 % give about 35 points per octave.
  for (let f = F_MIN; f <= f3.fx; f *= 1.02) to(f, f3.db - 24 * Math.log2(f3.fx / f))
  // A sorted copy: the curve needs rising frequencies, while `HANDLES` keeps its own order.
  for (const { fx, db } of HANDLES.toSorted((a, b) => a.fx - b.fx)) to(fx, db)
  // With HF at 8 kHz, 16 kHz lies 12 dB below the handle.
  for (let f = hf.fx; f <= F_MAX; f *= 1.02) to(f, hf.db - 12 * Math.log2(f / hf.fx))
  return points
}

export function drawTargetCurve(pen: CanvasRenderingContext2D): void {
  if (!editor.surface) return
  // Keeps the glow and the dashes from reaching whatever is stroked afterwards.
  pen.save()
  pen.strokeStyle = TARGET
  pen.lineWidth = 2
  pen.lineJoin = 'round'
  pen.shadowColor = TARGET
  pen.shadowBlur = 6
  pen.setLineDash([8, 5])
  pen.beginPath()
  // The first `lineTo` on an empty path only sets the starting point, so no `moveTo` is needed.
  for (const { x, y } of targetPoints(editor.surface)) pen.lineTo(x, y)
  pen.stroke()
  pen.restore()
}

function drawHandles(surface: Surface): void {
  const { pen } = surface
  for (const handle of HANDLES) {
    const { x, y } = placeOf(handle, surface)
    const isDragged = handle === editor.dragging
    pen.save()
    pen.shadowColor = handle.color
    pen.shadowBlur = isDragged ? 16 : 8
    // The added b3 is the alpha of an eight-digit hex colour, about 70 %, so `handle.color` has to
    // be written as #rrggbb.
    pen.fillStyle = isDragged ? handle.color : `${handle.color}b3`
    pen.beginPath()
    pen.arc(x, y, isDragged ? 11 : 8, 0, 2 * Math.PI)
    pen.fill()
    pen.restore()
    // `restore` drops the glow but not the path, so this rings the circle just filled, with a
    // sharp edge.
    pen.strokeStyle = '#ffffff'
    pen.lineWidth = 1.5
    pen.stroke()
  }
}

function drawCrosshair(surface: Surface): void {
  const { pen, width, height } = surface
  const { x, y } = editor.pointer
  // The pointer starts at 0, 0, so no crosshair shows until it has been over the canvas.
  if (x <= 0 || x >= width) return
  pen.strokeStyle = 'rgba(255,255,255,0.3)'
  pen.lineWidth = 1
  pen.setLineDash([2, 4])
  line(surface, x, 0, x, height)
  line(surface, 0, y, width, y)
  pen.setLineDash([])

  const text = valuesText(pxToFreq(x, surface), pyToDb(y, surface))
  setFont(pen, 10, 400, FIGURES_FACE)
  const textWidth = pen.measureText(text).width
  // Flips to the left of the line where the text would pass the right edge: at x = 760 on 800 px,
  // a text of 90 px would end at 858, so it begins at 662.
  const left = x + 8 + textWidth > width ? x - 8 - textWidth : x + 8
  // The baseline stays at least one line down, or the text would be cut off at the top edge.
  writeOver(pen, text, left, Math.max(y - 6, 12 * fontScale()), '#ffffff')
}

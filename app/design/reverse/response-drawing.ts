import { clamp } from '../../../core/numbers'
import { clear, writeOver } from '../../display/dark-ground'
import { FIGURES_FACE, setFont } from '../../display/faces'
import { DECADE_LINES, drawFrequencyGrid } from '../../display/frequency-axis'
import type { Surface } from '../../display/surface'
import { fontScale } from '../../shell/theme'
import { F_MAX, F_MIN } from './box-response'
import { placeLabel, type Rectangle } from './label-place'
import { axisOf, dbToPy, editor, freqToPx, placeOf, pxToFreq, pyToDb } from './response-editor'
import { HANDLES, handleOf, type TargetHandle } from './target-handles'

const GRID_LEVELS = [-40, -30, -20, -10, -6, -3, 0, 6, 12]
const FAINT = '#7c869c'
const TARGET = '#ffd600'
const ACHIEVED = '#2979ff'

const kilohertz = (frequency: number, decimals: number) =>
  frequency >= 1000 ? `${(frequency / 1000).toFixed(decimals)}k` : frequency.toFixed(0)

/** Redraws the response canvas: the solved box, the target, its handles and the crosshair. */
export function drawReverseCurve(): void {
  const { surface } = editor
  if (!surface) return
  clear(surface)
  drawGrid(surface)
  drawAchieved(surface)
  drawTargetCurve(surface.pen)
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
  const lineHeight = 12 * fontScale()
  setFont(pen, 10)
  drawFrequencyGrid(surface, axisOf(surface), {
    lines: DECADE_LINES,
    top: 0,
    bottom: height,
    labelY: height - 5,
    lineColour: 'rgba(255,255,255,0.07)',
    labelColour: FAINT,
  })
  pen.fillStyle = FAINT
  for (const level of GRID_LEVELS) {
    const y = dbToPy(level, surface)
    pen.lineWidth = level === 0 ? 1.5 : 1
    pen.strokeStyle = level === 0 ? 'rgba(255,255,255,0.25)' : 'rgba(255,255,255,0.07)'
    line(surface, 0, y, width, y)
    pen.fillText(`${level}dB`, 4, clamp(y - 3, lineHeight, height - 5 - lineHeight))
  }
  pen.lineWidth = 1
  pen.strokeStyle = 'rgba(255,255,255,0.35)'
  pen.setLineDash([5, 5])
  line(surface, 0, dbToPy(-3, surface), width, dbToPy(-3, surface))
  pen.setLineDash([])
}

function drawAchieved(surface: Surface): void {
  const { pen, height } = surface
  const { freqs, spls } = editor.achieved
  if (freqs.length <= 2) return
  pen.strokeStyle = ACHIEVED
  pen.lineWidth = 2.5
  pen.beginPath()
  let isDrawing = false
  for (const [i, frequency] of freqs.entries()) {
    const y = dbToPy(spls[i], surface)
    const isVisible = y >= 0 && y <= height
    if (isVisible && isDrawing) pen.lineTo(freqToPx(frequency, surface), y)
    else if (isVisible) pen.moveTo(freqToPx(frequency, surface), y)
    isDrawing = isVisible
  }
  pen.stroke()
  setFont(pen, 11)
  const { left, top, height: size } = achievedLabel(surface)
  writeOver(pen, ACHIEVED_LABEL, left, top + size, ACHIEVED)
}

const ACHIEVED_LABEL = 'Current Box Response'

/** The label stands above the curve's first loud part, at 300 Hz. */
function achievedLabel(surface: Surface): Rectangle {
  const { pen } = surface
  const level = editor.achieved.spls.find(spl => spl > -10) ?? 0
  setFont(pen, 11)
  const height = 11 * fontScale()
  const { width } = pen.measureText(ACHIEVED_LABEL)
  return { left: freqToPx(300, surface), top: dbToPy(level, surface) - 10 - height, width, height }
}

/** Below F3 the target falls by 24 dB per octave, above HF by 12; between them it runs through the handles. */
export function drawTargetCurve(pen: CanvasRenderingContext2D): void {
  const { surface } = editor
  if (!surface) return
  const f3 = handleOf('f3')
  const hf = handleOf('hf')
  pen.save()
  pen.strokeStyle = TARGET
  pen.lineWidth = 2
  pen.shadowColor = TARGET
  pen.shadowBlur = 6
  pen.setLineDash([8, 5])
  pen.beginPath()
  const to = (frequency: number, level: number) =>
    pen.lineTo(freqToPx(frequency, surface), dbToPy(level, surface))
  for (let f = F_MIN; f <= f3.fx; f *= 1.02) to(f, f3.db - 24 * Math.log2(f3.fx / f))
  for (const { fx, db } of HANDLES.toSorted((a, b) => a.fx - b.fx)) to(fx, db)
  for (let f = hf.fx; f <= F_MAX; f *= 1.02) to(f, hf.db - 12 * Math.log2(f / hf.fx))
  pen.stroke()
  pen.restore()
  setFont(pen, 11)
  const [x, y] = [freqToPx(40, surface), dbToPy(-25, surface)]
  writeOver(pen, 'Target Response (drag handles to shape)', x, y, TARGET)
}

function drawHandles(surface: Surface): void {
  const { pen } = surface
  for (const handle of HANDLES) {
    const { x, y } = placeOf(handle, surface)
    const isDragged = handle === editor.dragging
    pen.save()
    pen.shadowColor = handle.color
    pen.shadowBlur = isDragged ? 16 : 8
    pen.fillStyle = isDragged ? handle.color : `${handle.color}b3`
    pen.beginPath()
    pen.arc(x, y, isDragged ? 11 : 8, 0, 2 * Math.PI)
    pen.fill()
    pen.restore()
    pen.strokeStyle = '#ffffff'
    pen.lineWidth = 1.5
    pen.stroke()
  }
  labelHandles(surface)
}

/** Each handle's name over its values, clear of the other handles and of what else is written. */
function labelHandles(surface: Surface): void {
  const { pen } = surface
  const lineHeight = 12 * fontScale()
  const taken: Rectangle[] = HANDLES.map(handle => {
    const { x, y } = placeOf(handle, surface)
    return { left: x - 9, top: y - 9, width: 18, height: 18 }
  })
  const levelScale = { left: 0, top: 0, width: 38 * fontScale(), height: surface.height }
  taken.push(levelScale, achievedLabel(surface))
  for (const handle of HANDLES) {
    const values = valuesOf(handle)
    setFont(pen, 10, 400, FIGURES_FACE)
    const size = { width: pen.measureText(values).width, height: 2 * lineHeight }
    const place = placeLabel(placeOf(handle, surface), size, surface, taken)
    taken.push(place)
    pen.fillStyle = 'rgba(14,17,23,0.8)'
    pen.fillRect(place.left - 2, place.top, place.width + 4, place.height)
    pen.fillStyle = handle.color
    pen.fillText(values, place.left, place.top + 1.8 * lineHeight)
    pen.fillStyle = '#ffffff'
    setFont(pen, 10, 600)
    pen.fillText(handle.label, place.left, place.top + 0.8 * lineHeight)
  }
}

const valuesOf = ({ fx, db }: TargetHandle) => `${kilohertz(fx, 1)}Hz / ${db.toFixed(1)}dB`

function drawCrosshair(surface: Surface): void {
  const { pen, width, height } = surface
  const { x, y } = editor.pointer
  if (x <= 0 || x >= width) return
  pen.strokeStyle = 'rgba(255,255,255,0.3)'
  pen.lineWidth = 1
  pen.setLineDash([2, 4])
  line(surface, x, 0, x, height)
  line(surface, 0, y, width, y)
  pen.setLineDash([])

  const text = `${kilohertz(pxToFreq(x, surface), 1)}Hz / ${pyToDb(y, surface).toFixed(1)}dB`
  setFont(pen, 10, 400, FIGURES_FACE)
  const textWidth = pen.measureText(text).width
  const left = x + 8 + textWidth > width ? x - 8 - textWidth : x + 8
  writeOver(pen, text, left, Math.max(y - 6, 12 * fontScale()), '#ffffff')
}

import { fontScale } from '../../shell/theme'
import { F_MAX, F_MIN } from './box-response'
import { clear, type Surface, setFont, writeOver } from './canvas-surface'
import { placeLabel, type Rectangle } from './label-place'
import { dbToPy, editor, freqToPx, placeOf, pxToFreq, pyToDb } from './response-editor'
import { HANDLES, handleOf, type TargetHandle } from './target-handles'

const GRID_FREQUENCIES = [20, 50, 100, 200, 500, 1000, 2000, 5000, 10_000, 20_000]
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
  drawTargetCurve(surface.context)
  drawHandles(surface)
  drawCrosshair(surface)
}

function line({ context }: Surface, x1: number, y1: number, x2: number, y2: number): void {
  context.beginPath()
  context.moveTo(x1, y1)
  context.lineTo(x2, y2)
  context.stroke()
}

function drawGrid(surface: Surface): void {
  const { context, width, height } = surface
  const lineHeight = 12 * fontScale()
  context.lineWidth = 1
  context.fillStyle = FAINT
  setFont(context, 10)
  let nextLabel = Number.POSITIVE_INFINITY
  for (const frequency of GRID_FREQUENCIES.toReversed()) {
    const x = freqToPx(frequency, surface)
    context.strokeStyle = 'rgba(255,255,255,0.07)'
    line(surface, x, 0, x, height)
    // The outermost labels would lie half outside the canvas under their lines.
    const text = kilohertz(frequency, 0)
    const textWidth = context.measureText(text).width
    const left = Math.min(Math.max(x - textWidth / 2, 4), width - textWidth - 4)
    // On a phone with large text 10k would run into 20k.
    if (left + textWidth + 2 > nextLabel) continue
    context.fillText(text, left, height - 5)
    nextLabel = left
  }
  for (const level of GRID_LEVELS) {
    const y = dbToPy(level, surface)
    context.lineWidth = level === 0 ? 1.5 : 1
    context.strokeStyle = level === 0 ? 'rgba(255,255,255,0.25)' : 'rgba(255,255,255,0.07)'
    line(surface, 0, y, width, y)
    context.fillText(`${level}dB`, 4, Math.min(Math.max(y - 3, lineHeight), height - 5 - lineHeight))
  }
  context.lineWidth = 1
  context.strokeStyle = 'rgba(255,255,255,0.35)'
  context.setLineDash([5, 5])
  line(surface, 0, dbToPy(-3, surface), width, dbToPy(-3, surface))
  context.setLineDash([])
}

function drawAchieved(surface: Surface): void {
  const { context, height } = surface
  const { freqs, spls } = editor.achieved
  if (freqs.length <= 2) return
  context.strokeStyle = ACHIEVED
  context.lineWidth = 2.5
  context.beginPath()
  let isDrawing = false
  for (const [i, frequency] of freqs.entries()) {
    const y = dbToPy(spls[i], surface)
    const isVisible = y >= 0 && y <= height
    if (isVisible && isDrawing) context.lineTo(freqToPx(frequency, surface), y)
    else if (isVisible) context.moveTo(freqToPx(frequency, surface), y)
    isDrawing = isVisible
  }
  context.stroke()
  setFont(context, 11)
  const { left, top, height: size } = achievedLabel(surface)
  writeOver(context, ACHIEVED_LABEL, left, top + size, ACHIEVED)
}

const ACHIEVED_LABEL = 'Current Box Response'

/** The label stands above the curve's first loud part, at 300 Hz. */
function achievedLabel(surface: Surface): Rectangle {
  const { context } = surface
  const level = editor.achieved.spls.find(spl => spl > -10) ?? 0
  setFont(context, 11)
  const height = 11 * fontScale()
  const { width } = context.measureText(ACHIEVED_LABEL)
  return { left: freqToPx(300, surface), top: dbToPy(level, surface) - 10 - height, width, height }
}

/** Below F3 the target falls by 24 dB per octave, above HF by 12; between them it runs through the handles. */
export function drawTargetCurve(context: CanvasRenderingContext2D): void {
  const { surface } = editor
  if (!surface) return
  const f3 = handleOf('f3')
  const hf = handleOf('hf')
  context.save()
  context.strokeStyle = TARGET
  context.lineWidth = 2
  context.shadowColor = TARGET
  context.shadowBlur = 6
  context.setLineDash([8, 5])
  context.beginPath()
  const to = (frequency: number, level: number) =>
    context.lineTo(freqToPx(frequency, surface), dbToPy(level, surface))
  for (let f = F_MIN; f <= f3.fx; f *= 1.02) to(f, f3.db - 24 * Math.log2(f3.fx / f))
  for (const { fx, db } of HANDLES.toSorted((a, b) => a.fx - b.fx)) to(fx, db)
  for (let f = hf.fx; f <= F_MAX; f *= 1.02) to(f, hf.db - 12 * Math.log2(f / hf.fx))
  context.stroke()
  context.restore()
  setFont(context, 11)
  const [x, y] = [freqToPx(40, surface), dbToPy(-25, surface)]
  writeOver(context, 'Target Response (drag handles to shape)', x, y, TARGET)
}

function drawHandles(surface: Surface): void {
  const { context } = surface
  for (const handle of HANDLES) {
    const { x, y } = placeOf(handle, surface)
    const isDragged = handle === editor.dragging
    context.save()
    context.shadowColor = handle.color
    context.shadowBlur = isDragged ? 16 : 8
    context.fillStyle = isDragged ? handle.color : `${handle.color}b3`
    context.beginPath()
    context.arc(x, y, isDragged ? 11 : 8, 0, 2 * Math.PI)
    context.fill()
    context.restore()
    context.strokeStyle = '#ffffff'
    context.lineWidth = 1.5
    context.stroke()
  }
  labelHandles(surface)
}

/** Each handle's name over its values, clear of the other handles and of what else is written. */
function labelHandles(surface: Surface): void {
  const { context } = surface
  const lineHeight = 12 * fontScale()
  const taken: Rectangle[] = HANDLES.map(handle => {
    const { x, y } = placeOf(handle, surface)
    return { left: x - 9, top: y - 9, width: 18, height: 18 }
  })
  const levelScale = { left: 0, top: 0, width: 38 * fontScale(), height: surface.height }
  taken.push(levelScale, achievedLabel(surface))
  for (const handle of HANDLES) {
    const values = valuesOf(handle)
    setFont(context, 10, 'figures')
    const size = { width: context.measureText(values).width, height: 2 * lineHeight }
    const place = placeLabel(placeOf(handle, surface), size, surface, taken)
    taken.push(place)
    context.fillStyle = 'rgba(14,17,23,0.8)'
    context.fillRect(place.left - 2, place.top, place.width + 4, place.height)
    context.fillStyle = handle.color
    context.fillText(values, place.left, place.top + 1.8 * lineHeight)
    context.fillStyle = '#ffffff'
    setFont(context, 10, 'bold')
    context.fillText(handle.label, place.left, place.top + 0.8 * lineHeight)
  }
}

const valuesOf = ({ fx, db }: TargetHandle) => `${kilohertz(fx, 1)}Hz / ${db.toFixed(1)}dB`

function drawCrosshair(surface: Surface): void {
  const { context, width, height } = surface
  const { x, y } = editor.pointer
  if (x <= 0 || x >= width) return
  context.strokeStyle = 'rgba(255,255,255,0.3)'
  context.lineWidth = 1
  context.setLineDash([2, 4])
  line(surface, x, 0, x, height)
  line(surface, 0, y, width, y)
  context.setLineDash([])

  const text = `${kilohertz(pxToFreq(x, surface), 1)}Hz / ${pyToDb(y, surface).toFixed(1)}dB`
  setFont(context, 10, 'figures')
  const textWidth = context.measureText(text).width
  const left = x + 8 + textWidth > width ? x - 8 - textWidth : x + 8
  writeOver(context, text, left, Math.max(y - 6, 12 * fontScale()), '#ffffff')
}

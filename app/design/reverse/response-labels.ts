// What is written on the response canvas. It is written last, and where it hides the least.

import type { Point } from '../../../core/geometry/outline'
import { clamp } from '../../../core/numbers'
import { QUIET_INK, writeOver } from '../../display/dark-ground'
import { DECADE_LINES, writeFrequencyLabels } from '../../display/frequency-axis'
import type { Surface } from '../../display/surface'
import { FIGURES_FACE, setFont } from '../../display/text/faces'
import { fontScale } from '../../shell/theme'
import { type Occupied, placeCaption, placeLabel, pointsAlong } from './label-place'
import { axisOf, dbToPy, freqToPx, placeOf } from './response-editor'
import { HANDLES } from './target-handles'

interface CaptionedCurve {
  points: Point[]
  colour: string
  caption: string
  /** Where the caption begins, if nothing is in its way. */
  captionAt: { frequency: number; level: number }
}

export const GRID_LEVELS = [-40, -30, -20, -10, -6, -3, 0, 6, 12]

/** "8.0kHz / -3.0dB" */
export function valuesText(frequency: number, level: number): string {
  const hertz = frequency >= 1000 ? `${(frequency / 1000).toFixed(1)}k` : frequency.toFixed(0)
  return `${hertz}Hz / ${level.toFixed(1)}dB`
}

export function writeLabels(surface: Surface, curves: CaptionedCurve[]): void {
  const { width, height } = surface
  const [scaleWidth, scaleHeight] = [38 * fontScale(), 16 * fontScale()]
  // A steep skirt runs on for many canvas heights, and each of its points would be held against each place.
  const onCanvas = ({ x, y }: Point) => ({ x, y: clamp(y, -scaleHeight, height) })
  const occupied: Occupied = {
    boxes: [
      { left: 0, top: 0, width: scaleWidth, height },
      { left: 0, top: height - scaleHeight, width, height: scaleHeight },
      ...HANDLES.map(handle => {
        const { x, y } = placeOf(handle, surface)
        return { left: x - 9, top: y - 9, width: 18, height: 18 }
      }),
    ],
    lines: curves.flatMap(({ points }) => pointsAlong(points.map(onCanvas))),
  }
  writeScales(surface)
  labelHandles(surface, occupied)
  for (const curve of curves) writeCaption(surface, curve, occupied)
}

function writeScales(surface: Surface): void {
  const { pen, height } = surface
  const lineHeight = 12 * fontScale()
  const write = (text: string, x: number, y: number) => writeOver(pen, text, x, y, QUIET_INK)
  setFont(pen, 10)
  writeFrequencyLabels(surface, axisOf(surface), { lines: DECADE_LINES, labelY: height - 5 }, write)
  const handles = HANDLES.map(handle => placeOf(handle, surface))
  for (const level of GRID_LEVELS) {
    const text = `${level}dB`
    const baseline = clamp(dbToPy(level, surface) - 4, lineHeight, height - 6 - lineHeight)
    const end = 4 + pen.measureText(text).width
    // Half hidden by a handle, it would be misread.
    const isCovered = handles.some(({ x, y }) => x - 8 < end && Math.abs(y - baseline + 4) < 12)
    if (!isCovered) write(text, 4, baseline)
  }
}

/** Each handle's name over its values. The lowest chooses first: beside the level scale it has the least room. */
function labelHandles(surface: Surface, occupied: Occupied): void {
  const { pen } = surface
  const lineHeight = 13 * fontScale()
  for (const handle of HANDLES.toSorted((a, b) => a.fx - b.fx)) {
    const values = valuesText(handle.fx, handle.db)
    const centre = placeOf(handle, surface)
    setFont(pen, 10, 400, FIGURES_FACE)
    const size = { width: pen.measureText(values).width, height: 2 * lineHeight }
    const place = placeLabel(centre, size, surface, occupied)
    occupied.boxes.push(place)
    writeOver(pen, values, place.left, place.top + 1.8 * lineHeight, handle.color)
    // The name keeps to the end of the label that is nearer to its handle.
    const isLeftOfHandle = place.left + place.width / 2 < centre.x
    setFont(pen, 10, 600)
    const indent = isLeftOfHandle ? place.width - pen.measureText(handle.label).width : 0
    writeOver(pen, handle.label, place.left + indent, place.top + 0.8 * lineHeight, '#ffffff')
  }
}

function writeCaption(surface: Surface, curve: CaptionedCurve, occupied: Occupied): void {
  const { pen } = surface
  const { caption, captionAt, colour, points } = curve
  if (points.length === 0) return
  setFont(pen, 11)
  const height = 14 * fontScale()
  const left = freqToPx(captionAt.frequency, surface)
  const top = dbToPy(captionAt.level, surface) - height
  const place = placeCaption({ left, top, width: pen.measureText(caption).width, height }, surface, occupied)
  occupied.boxes.push(place)
  writeOver(pen, caption, place.left, place.top + 0.8 * height, colour)
}

import { clamp } from '../../core/numbers'
import { rule, type Surface } from './surface'

/** A logarithmic axis: `fromHz` lies at `left` and `toHz` at `right`, in the units of the drawing. */
export interface FrequencyAxis {
  fromHz: number
  toHz: number
  left: number
  right: number
}

export const xOfFrequency = ({ fromHz, toHz, left, right }: FrequencyAxis, hertz: number) =>
  left + (Math.log(hertz / fromHz) / Math.log(toHz / fromHz)) * (right - left)

export const frequencyAtX = ({ fromHz, toHz, left, right }: FrequencyAxis, x: number) =>
  fromHz * (toHz / fromHz) ** ((x - left) / (right - left))

/** `intervals` + 1 frequencies, evenly spread over the axis from end to end. */
export const frequenciesAlong = ({ fromHz, toHz }: FrequencyAxis, intervals: number) =>
  Array.from({ length: intervals + 1 }, (_, i) => fromHz * (toHz / fromHz) ** (i / intervals))

/** "63", "1k", "12.5k" */
export const frequencyLabel = (hertz: number) => (hertz >= 1000 ? `${hertz / 1000}k` : `${hertz}`)

export const OCTAVE_LINES = [31.5, 63, 125, 250, 500, 1000, 2000, 4000, 8000, 16_000]
export const DECADE_LINES = [20, 50, 100, 200, 500, 1000, 2000, 5000, 10_000, 20_000]

interface FrequencyGrid {
  /** Hz, ascending; those beyond the axis are left out. */
  lines: readonly number[]
  /** Lines below it get no label. */
  labelsFromHz?: number
  top: number
  bottom: number
  /** Where the labels stand, in the pen's present face and baseline. */
  labelY: number
  lineColour: string
  labelColour: string
  /** `frequencyLabel` by default. */
  label?(hertz: number): string
}

const LABEL_MARGIN = 4

/** Upright lines with their labels. A label stays inside the canvas, and gives way to its right neighbour. */
export function drawFrequencyGrid(surface: Surface, axis: FrequencyAxis, grid: FrequencyGrid): void {
  const { pen, width } = surface
  pen.textAlign = 'left'
  let nextLabel = Number.POSITIVE_INFINITY
  for (const hertz of grid.lines.toReversed()) {
    if (hertz < axis.fromHz || hertz > axis.toHz) continue
    const x = xOfFrequency(axis, hertz)
    pen.fillStyle = grid.lineColour
    rule(surface, x, grid.top, grid.bottom - grid.top, true)
    if (hertz < (grid.labelsFromHz ?? 0)) continue
    const text = (grid.label ?? frequencyLabel)(hertz)
    const textWidth = pen.measureText(text).width
    const left = clamp(x - textWidth / 2, LABEL_MARGIN, width - textWidth - LABEL_MARGIN)
    if (left + textWidth + 2 > nextLabel) continue
    pen.fillStyle = grid.labelColour
    pen.fillText(text, left, grid.labelY)
    nextLabel = left
  }
}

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

interface FrequencyLines {
  /** Hz, ascending; those beyond the axis are left out. */
  lines: readonly number[]
  top: number
  bottom: number
  lineColour: string
}

interface FrequencyLabels extends Pick<FrequencyLines, 'lines'> {
  /** Where the labels stand, in the pen's present face and baseline. */
  labelY: number
  /** `frequencyLabel` by default. */
  label?(hertz: number): string
}

const LABEL_MARGIN = 4

const onAxis = ({ fromHz, toHz }: FrequencyAxis, lines: readonly number[]) =>
  lines.filter(hertz => hertz >= fromHz && hertz <= toHz)

export function drawFrequencyLines(surface: Surface, axis: FrequencyAxis, grid: FrequencyLines): void {
  surface.pen.fillStyle = grid.lineColour
  for (const hertz of onAxis(axis, grid.lines))
    rule(surface, xOfFrequency(axis, hertz), grid.top, grid.bottom - grid.top, true)
}

/** A label stays inside the canvas, and gives way to its right neighbour. */
export function writeFrequencyLabels(
  { pen, width }: Surface,
  axis: FrequencyAxis,
  { lines, labelY, label = frequencyLabel }: FrequencyLabels,
  write: (text: string, x: number, y: number) => void,
): void {
  pen.textAlign = 'left'
  let nextLabel = Number.POSITIVE_INFINITY
  for (const hertz of onAxis(axis, lines).reverse()) {
    const text = label(hertz)
    const textWidth = pen.measureText(text).width
    const centred = xOfFrequency(axis, hertz) - textWidth / 2
    const left = clamp(centred, LABEL_MARGIN, width - textWidth - LABEL_MARGIN)
    if (left + textWidth + 2 > nextLabel) continue
    write(text, left, labelY)
    nextLabel = left
  }
}

/** Lines and labels at once, for a plot whose curves never reach its labels. */
export function drawFrequencyGrid(
  surface: Surface,
  axis: FrequencyAxis,
  grid: FrequencyLines & FrequencyLabels & { labelColour: string },
): void {
  drawFrequencyLines(surface, axis, grid)
  surface.pen.fillStyle = grid.labelColour
  writeFrequencyLabels(surface, axis, grid, (text, x, y) => surface.pen.fillText(text, x, y))
}

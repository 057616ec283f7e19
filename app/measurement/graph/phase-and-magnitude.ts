// The layout that the TF and the X-OVER graph share: the phase in the upper 37 %, the magnitude below it.
import type { FrequencyAxis } from '../../display/frequency-axis'
import { FIGURES_FACE, fitting, setFont } from '../../display/text/faces'
import {
  degreeLabel,
  drawLevelGrid,
  drawOctaveLines,
  type Graph,
  levelLabel,
  lineHeight,
  type Scale,
  steps,
  write,
  writeTitle,
} from './graph'

export interface TwoRows {
  axis: FrequencyAxis
  phase: Scale
  magnitude: Scale
}

export const PHASE_LINES = steps(-180, 180, 90)

export function twoRows(
  { height }: Graph,
  axis: FrequencyAxis,
  phaseRange: number,
  levels: { min: number; max: number },
): TwoRows {
  const seam = 0.37 * height
  return {
    axis,
    phase: { min: -phaseRange, max: phaseRange, top: 0, bottom: seam },
    magnitude: { ...levels, top: seam, bottom: height - 16 },
  }
}

/** Where the rows meet, the label is the phase's. */
export function drawRowGrids(
  graph: Graph,
  { axis, phase, magnitude }: TwoRows,
  levelLines: readonly number[],
): void {
  drawOctaveLines(graph, axis, 0, graph.height - 16)
  drawLevelGrid(graph, axis, phase, PHASE_LINES, degreeLabel)
  drawLevelGrid(graph, axis, magnitude, levelLines, db => (magnitude.max - db < 1e-6 ? '' : levelLabel(db)))
}

/** Names a curve at the magnitude row's upper right. Line 0 stands above the row's title, the others below it. */
export function writeLegend(
  graph: Graph,
  { axis, magnitude }: TwoRows,
  line: number,
  text: string,
  colour: string,
): void {
  const y = magnitude.top + (line === 0 ? 11 : 22 + line * lineHeight())
  setFont(graph.pen, 9, 400, FIGURES_FACE)
  const shown = fitting(text, graph.pen, axis.right - axis.left - 8)
  write(graph, shown, axis.right - 4, y, { colour, align: 'right', isClear: true })
}

export function writeRowTitles(graph: Graph, { phase, magnitude }: TwoRows, magnitudeSuffix: string): void {
  writeTitle(graph, 'PHASE', phase.top)
  writeTitle(graph, `MAGNITUDE (dB)${magnitudeSuffix}`, magnitude.top)
}

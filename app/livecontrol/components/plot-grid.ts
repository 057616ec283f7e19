/*
 * Builds the SVG grid behind a graph: labelled verticals for frequencies and unlabelled
 * horizontals for levels.
 */
import { svg } from 'lit-html'
import { frequencyLabel, xOfFrequency } from '../../display/frequency-axis'
import { type Plot, yOfLevel } from './plot'

export const frequencyLines = (plot: Plot, lines: readonly number[], labelY: number) =>
  lines.map(hertz => {
    const x = xOfFrequency(plot, hertz)
    return svg`<line class="lc-grid" x1=${x} x2=${x} y1=${plot.top} y2=${plot.bottom}></line>
      <text class="lc-hertz" x=${x} y=${labelY} text-anchor="middle">${frequencyLabel(hertz)}</text>`
  })

/** That of 0 dB is dashed. */
export function levelLine(plot: Plot, db: number) {
  // Unlike `yWithin`, this does not clamp: a level outside `bottomDb` to `topDb` puts the line
  // outside the plot.
  const y = yOfLevel(plot, db)
  const kind = db === 0 ? 'lc-zero' : 'lc-grid'
  return svg`<line class=${kind} x1=${plot.left} x2=${plot.right} y1=${y} y2=${y}></line>`
}

/*
 * Draws the EQ graph's content for the given bands: an empty trace, the grid, the combined
 * response curve and, on top, two circles per loaded band. The larger one carries the band's id.
 */
import { svg } from 'lit-html'
import { DECADE_LINES } from '../../../display/frequency-axis'
import { colourAt, type Plot, xOfHandle, yOfLevel } from '../../components/plot'
import { frequencyLines, levelLine } from '../../components/plot-grid'
import { type EqBandValue, isPassFilter } from '../../transport/transport'
import { eqCurvePoints } from './eq-response'

/** The drawing's content. The analyser fills the trace itself. */
export function eqGraph(
  plot: Plot,
  ids: readonly string[],
  values: (EqBandValue | undefined)[],
  selected: string,
) {
  const points = values.map((band, index) => {
    // The gap is kept, so the index still matches `ids` and the colours.
    if (!band) return undefined
    const hasGain = band.enabled !== false && !isPassFilter(band.type)
    // Without a gain in effect the handle sits on the 0 dB line: a disabled peak of +6 dB is drawn
    // at 0.
    const [x, y] = [xOfHandle(plot, band.freq_hz), yOfLevel(plot, (hasGain && band.gain_db) || 0)]
    return svg`<circle class="lc-hit" data-band=${ids[index]} cx=${x} cy=${y} r="16"></circle>
      <circle class="lc-point" cx=${x} cy=${y} r=${ids[index] === selected ? 9 : 7} fill=${colourAt(index)}></circle>`
  })
  return svg`<polyline class="lc-trace"></polyline>
    ${frequencyLines(plot, DECADE_LINES, 312)}${levelLine(plot, 0)}
    <polyline class="lc-response" points=${eqCurvePoints(plot, values)}></polyline>
    ${points}`
}

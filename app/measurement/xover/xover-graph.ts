// Each band with its delay and flip, and their sum, up to 1 kHz.
import { wrapBelow180 } from '../../../core/signal/phase'
import { frequencyAtX } from '../../display/frequency-axis'
import { nearestInPitch } from '../dsp/frequency-search'
import { hertzText } from '../figures'
import { drawCrosshair } from '../graph/crosshair'
import {
  frequencyAxis,
  type Graph,
  setupCanvas,
  steps,
  strokeCurve,
  writeHint,
  writeOctaveLabels,
  yOf,
  zoomed,
} from '../graph/graph'
import { chartInk, hueInk } from '../graph/ink'
import { drawRowGrids, type TwoRows, twoRows, writeRowTitles } from '../graph/phase-and-magnitude'
import { M } from '../state'
import { drawnLevels, hueOfPlace } from '../traces/trace'
import { selectedBands } from './adjustments'
import { adjustedPhase, type Band, sumOfBands } from './band-sum'

/**
 * The middle of the magnitude row, dB. A range of 24 dB to either side gives −30 to 18, the span
 * of the grid's steps.
 */
const MIDDLE_DB = -6

/**
 * Delay and flip change the phase only, so the levels are drawn as they come.
 */
function drawBand(graph: Graph, { axis, phase, magnitude }: TwoRows, band: Band, place: number): void {
  const { freqs, magDb } = band.trace
  const stroke = { colour: hueInk(hueOfPlace(place), 70, 65, 0.6), width: 1 }
  strokeCurve(graph, axis, freqs, i => yOf(phase, adjustedPhase(band, i)), stroke)
  strokeCurve(graph, axis, freqs, i => yOf(magnitude, magDb[i]), stroke)
}

/** At the reference's frequencies. Returns the readout of the sum. */
function drawSum(
  graph: Graph,
  { axis, phase, magnitude }: TwoRows,
  bands: Band[],
): (hertz: number) => string[] {
  // The reference's points set the grid of the sum; a denser band adds none.
  const freqs = bands[0].trace.freqs.filter(hertz => hertz >= axis.fromHz && hertz <= axis.toHz)
  const sum = sumOfBands(bands, freqs)
  const stroke = { colour: chartInk(0.95), width: 2 }
  // Where one band has no point the sum is null. NaN keeps that apart from 0, which would pass for
  // a real phase or level.
  strokeCurve(graph, axis, freqs, i => yOf(phase, wrapBelow180(sum[i]?.deg ?? Number.NaN)), stroke)
  strokeCurve(graph, axis, freqs, i => yOf(magnitude, sum[i]?.db ?? Number.NaN), stroke)
  return hertz => {
    // The readout takes the nearest computed point and doesn't interpolate. Without a sum there,
    // the crosshair shows the frequency alone.
    const point = sum[nearestInPitch(freqs, hertz)]
    return point ? [`Sum ${point.db.toFixed(1)} dB`, `Sum ${Math.round(point.deg)}°`] : []
  }
}

function writeTexts(graph: Graph, rows: TwoRows, magnitudeSuffix: string): void {
  writeOctaveLabels(graph, rows.axis, { label: String })
  writeRowTitles(graph, rows, magnitudeSuffix)
}

export function drawXover(): void {
  const graph = setupCanvas('meas-xover-canvas')
  if (!graph) return
  const range = zoomed(24, M.xoverYZoom)
  const levels = { min: MIDDLE_DB - range, max: MIDDLE_DB + range }
  const rows = twoRows(graph, frequencyAxis(graph.width, 1000), zoomed(180, M.xoverYZoom), levels)
  drawRowGrids(graph, rows, steps(-30, 18, 6))

  // The copy leaves the stored trace its own levels. Curves and sum both use the drawn levels,
  // while the search and a saved band work from the stored ones.
  const bands = selectedBands().map(({ trace, ...adjustment }) => ({
    trace: { ...trace, magDb: drawnLevels(trace) },
    ...adjustment,
  }))
  // One trace has no partner to add to. Returning here also spares `drawSum` an empty list, whose
  // first band it would read.
  if (bands.length < 2) {
    writeTexts(graph, rows, '')
    writeHint(graph, 'Centang 2-4 trace di atas', yOf(rows.magnitude, MIDDLE_DB) - 6)
    drawCrosshair(graph, x => [hertzText(frequencyAtX(rows.axis, x))])
    return
  }
  // Place 0 is the reference, so each curve has the colour of its row. The sum follows, and so
  // lies on top of the bands.
  for (const [place, band] of bands.entries()) drawBand(graph, rows, band, place)
  const sumAt = drawSum(graph, rows, bands)
  writeTexts(graph, rows, ` — ${bands.map(({ trace }) => trace.label).join(', ')}`)
  drawCrosshair(graph, x => {
    const hertz = frequencyAtX(rows.axis, x)
    return [hertzText(hertz), ...sumAt(hertz)]
  })
}

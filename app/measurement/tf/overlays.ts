/*
 * Draws the stored traces that are ticked for the transfer function graph, on the same axis and
 * rows as the live curves. It collects their labels and colours on the way and writes the legend
 * last, over the curves.
 */
import { type Graph, strokeCurve, yOf, yWithin } from '../graph/graph'
import { hueInk } from '../graph/ink'
import { type TwoRows, writeLegend } from '../graph/phase-and-magnitude'
import { M } from '../state'
import { drawnLevels, hueOfPlace, isPredicted } from '../traces/trace'
import { tfCorrectedPhaseDeg } from './live-tf'

/** The chosen traces over the live curves, unsmoothed and each with its own delay taken out. */
export function drawOverlays(graph: Graph, rows: TwoRows): void {
  const { axis, phase, magnitude } = rows
  const legend: [label: string, colour: string][] = []
  // The place counts unticked traces too, so ticking one doesn't recolour the others.
  for (const [place, trace] of M.traces.entries()) {
    const { id, label, freqs, phaseDeg, delayMs } = trace
    if (!M.tfOverlaySelected.has(id)) continue
    const levels = drawnLevels(trace)
    const stroke = { colour: hueInk(hueOfPlace(place), 85, 60, 0.95), width: 1.5 }
    strokeCurve(graph, axis, freqs, i => yWithin(magnitude, levels[i]), stroke)
    // A prediction gets a magnitude curve only.
    if (!isPredicted(trace)) {
      strokeCurve(
        graph,
        axis,
        freqs,
        i => yOf(phase, tfCorrectedPhaseDeg(phaseDeg[i], freqs[i], delayMs)),
        stroke,
      )
    }
    legend.push([label, stroke.colour])
  }
  // Starts at 1 because the live graph writes its coherence entry at 0.
  for (const [i, entry] of legend.entries()) writeLegend(graph, rows, i + 1, ...entry)
}

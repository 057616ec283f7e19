// The microphone's bands on the left scale, REF's on the right.

import { figure } from '../../../core/numbers'
import { type FrequencyAxis, frequencyAtX, xOfFrequency } from '../../display/frequency-axis'
import { tr } from '../../shell/i18n/tr'
import { nearestInPitch } from '../dsp/frequency-search'
import { hertzText } from '../figures'
import { drawCrosshair } from '../graph/crosshair'
import {
  drawLevelGrid,
  drawOctaveLines,
  type Graph,
  type Scale,
  steps,
  strokeCurve,
  write,
  writeOctaveLabels,
  yOf,
  yWithin,
  zoomed,
} from '../graph/graph'
import { chartInk, curveInk } from '../graph/ink'
import { levelUnit, micCalOffset } from '../levels/metrics'
import type { MicSlot } from '../mic-slot'
import { M, type Panel } from '../state'

/** One level per band in dBFS. */
interface AnalyserFrame {
  /**
   * The four lists run in parallel: one index names the same band in each of them.
   */
  centres: number[]
  levels: number[]
  /**
   * Null while the hold is off. Like the levels, the peaks come in before calibration.
   */
  peaks: number[] | null
  /**
   * Null both when REF is hidden and when it is silent; the panel's visibility tells the two
   * apart.
   */
  ref: number[] | null
}

/**
 * Both scales must span the same number of decibels, because one set of grid lines serves both and
 * the right-hand labels only shift the left-hand ones. With 0 to 140 on the left and −140 to 0 on
 * the right, the line at 100 reads −40 on the right.
 */
function drawScales(graph: Graph, axis: FrequencyAxis, micScale: Scale, refScale: Scale, unit: string): void {
  const { min, max, top, bottom } = micScale
  const lines = steps(min, max, (max - min) / 7)
  drawOctaveLines(graph, axis, top, bottom)
  writeOctaveLabels(graph, axis, { labelY: graph.height - 8 })
  drawLevelGrid(graph, axis, micScale, lines, db => `${Math.round(db)}`)
  for (const db of lines)
    write(graph, `${Math.round(db - min + refScale.min)}`, axis.right + 3, yOf(micScale, db) + 3)
  write(graph, unit, 2, 9, { isProse: true })
  write(graph, 'dBFS', axis.right + 3, 9, { isProse: true })
}

function drawBars(
  graph: Graph,
  axis: FrequencyAxis,
  centres: number[],
  y: (band: number) => number,
  floor: number,
) {
  // Each band gets an equal share of the width less a pixel of gap, and at least one pixel so that
  // fine resolutions stay visible: 660 pixels and 30 bands give 600 / 30 − 1 = 19.
  const barWidth = Math.max(1, (graph.width - 60) / centres.length - 1)
  graph.pen.fillStyle = curveInk('mic', 0.75)
  for (const [band, hertz] of centres.entries()) {
    // The widest bars would reach over the labels.
    const left = Math.max(axis.left, xOfFrequency(axis, hertz) - barWidth / 2)
    const right = Math.min(axis.right, xOfFrequency(axis, hertz) + barWidth / 2)
    // Canvas y grows downwards, so a bar starts at its level and its height is what remains to the
    // floor.
    graph.pen.fillRect(left, y(band), right - left, floor - y(band))
  }
}

export function drawAnalyserGraph(graph: Graph, panel: Panel, mic: MicSlot, frame: AnalyserFrame): void {
  const { centres, levels, peaks, ref } = frame
  const shown = M.rtaVisibility[panel]
  // Bars, curves, peaks and the readout must all add this same offset, or the crosshair would
  // disagree with the drawing. Without calibration it is 0 and the levels stay in dBFS.
  const offset = mic.calibrated ? micCalOffset(mic) : 0
  const axis = { fromHz: 20, toHz: 20_000, left: 42, right: graph.width - 42 }
  const [top, bottom] = [16, graph.height - 22]
  // One half-span for both scales keeps them equally long under zoom, as drawScales needs.
  const half = zoomed(70, M.rtaYZoom[panel])
  const scaleAround = (centre: number): Scale => ({ min: centre - half, max: centre + half, top, bottom })
  const [micScale, refScale] = [scaleAround(mic.calibrated ? 70 : -70), scaleAround(-70)]
  drawScales(graph, axis, micScale, refScale, levelUnit(mic))

  const curve = (dbs: number[], scale: Scale, add: number, colour: string, width: number) =>
    strokeCurve(graph, axis, centres, band => yWithin(scale, dbs[band] + add), { colour, width })
  if (shown.mic) {
    if (M.rtaChartStyle === 'line') curve(levels, micScale, offset, curveInk('mic', 0.95), 1.6)
    else drawBars(graph, axis, centres, band => yWithin(micScale, levels[band] + offset), bottom)
    if (peaks) curve(peaks, micScale, offset, curveInk('amber', 0.9), 1.5)
  }
  // A missing `ref` alone doesn't mean silence, since the caller also passes null when REF is
  // switched off; the notice therefore appears only while REF is meant to be shown.
  if (ref) curve(ref, refScale, 0, curveInk('ref', 0.95), 1.8)
  else if (shown.ref) {
    const lettering = {
      colour: chartInk(0.5),
      size: 10,
      align: 'right',
      isProse: true,
      isClear: true,
    } as const
    write(graph, tr('ref_no_signal'), axis.right - 6, top + 13, lettering)
  }

  // The first line gives the pointer's own frequency, the levels below it those of the band
  // nearest in pitch.
  const readout = (x: number) => {
    const hertz = frequencyAtX(axis, x)
    const band = nearestInPitch(centres, hertz)
    const lines = [hertzText(hertz)]
    if (shown.mic) lines.push(`Mic ${figure(levels[band] + offset)} ${levelUnit(mic)}`)
    if (ref) lines.push(`REF ${figure(ref[band])} dBFS`)
    return lines
  }
  drawCrosshair(graph, readout, top, bottom)
}

// The live transfer function of one microphone. Its phase is shown with the microphone's delay taken out.
import { clamp } from '../../../core/numbers'

import { frequencyAtX } from '../../display/frequency-axis'
import { tr } from '../../shell/i18n/tr'
import { showStored } from '../../shell/input/field-entry'
import { field } from '../../shell/input/fields'
import { engineRate } from '../audio/engine'
import { smoothedMagDb } from '../dsp/octave-bands'
import { TF_FFT_SIZE } from '../dsp/running-estimate'
import { metresOfDelay } from '../dsp/speed-of-sound'
import type { TfReading } from '../dsp/transfer-function'
import { binFrequencies } from '../dsp/transform'
import { hertzText } from '../figures'
import { numberIn, showText } from '../form'
import { drawCrosshair } from '../graph/crosshair'
import {
  drawEmptyCanvasState,
  frequencyAxis,
  type Graph,
  setupCanvas,
  steps,
  strokeCurve,
  strokeRestingLine,
  writeOctaveLabels,
  yOf,
  yWithin,
  zoomed,
} from '../graph/graph'
import { curveInk } from '../graph/ink'
import {
  drawRowGrids,
  type TwoRows,
  twoRows,
  writeLegend,
  writeRowTitles,
} from '../graph/phase-and-magnitude'
import type { MicSlot } from '../mic-slot'
import { M } from '../state'
import { confidenceText } from './delay'
import { drawTfIr } from './impulse-graph'
import { isMicTfLive, tfCorrectedPhaseDeg, tfMic } from './live-tf'
import { drawOverlays } from './overlays'
import { perReading } from './per-reading'

/** A reading as it is drawn. */
interface Curves extends Pick<TfReading, 'magDb' | 'phaseDeg' | 'coherence'> {
  /**
   * In Hz, one for each bin, under the same index as the other arrays.
   */
  freqs: Float64Array
  delayMs: number
}

/**
 * The setting of this cache is the smoothing, as a fraction of an octave; 0 stands for none.
 */
const tfMagnitudeDrawCache = perReading()
/** There is one engine, so one rate. */
let binFreqs: Float64Array | undefined

function curvesOf({ tfLastRead: reading, delayMs }: MicSlot): Curves | null {
  if (!reading) return null
  // Computed at the first reading and then reused, which relies on later readings having as many
  // bins as that one.
  binFreqs ??= binFrequencies(reading.magDb.length, engineRate(), TF_FFT_SIZE)
  const freqs = binFreqs
  const fracOct = numberIn('meas-tf-smoothing', 0)
  // Without smoothing this is the reading's own array and not a copy, so whoever draws it must not
  // write to it.
  const smoothed = () => (fracOct ? smoothedMagDb(freqs, reading.magDb, fracOct) : reading.magDb)
  // The smoothed magnitude has to follow the spread, or the raw one would replace it. Phase and
  // coherence stay unsmoothed.
  return { ...reading, freqs, delayMs, magDb: tfMagnitudeDrawCache(reading, fracOct, smoothed) }
}

/**
 * The range is one half of the scale, so 18 dB with a step of 6 makes six intervals from -18 to
 * 18, and 24 dB with a step of 12 makes four.
 */
function gridStepDb(range: number): number {
  if (range <= 3) return 1
  if (range <= 6) return 2
  if (range <= 12) return 3
  return range <= 18 ? 6 : 12
}

function drawCurves(graph: Graph, { axis, phase, magnitude }: TwoRows, curves: Curves): void {
  const { freqs, magDb, phaseDeg, coherence, delayMs } = curves
  const leastCoherence = numberIn('meas-tf-cohMin', 0)
  /** Dim throughout, and bright where the coherence says that it can be trusted. */
  const gated = (y: (bin: number) => number, width: number) => {
    // With a threshold of 0 the bright curve leaves nothing out and would cover the dim one, so
    // that is skipped.
    if (leastCoherence > 0) strokeCurve(graph, axis, freqs, y, { colour: curveInk('mic', 0.25), width: 1 })
    // A bin below the threshold gets NaN in place of a height; one that equals it still counts.
    const trusted = (bin: number) => (coherence[bin] < leastCoherence ? Number.NaN : y(bin))
    strokeCurve(graph, axis, freqs, trusted, { colour: curveInk('mic', 0.92), width })
  }
  gated(bin => yWithin(magnitude, magDb[bin]), 1.5)
  gated(
    bin => yOf(phase, tfCorrectedPhaseDeg(phaseDeg[bin], freqs[bin], delayMs)),
    leastCoherence > 0 ? 1.7 : 1.5,
  )

  const { top, bottom } = magnitude
  // Coherence shares the magnitude row, in its top quarter. In a row from 200 to 400 pixels, a
  // coherence of 1 lies at 200 and 0 at 250.
  const upperQuarter = { min: 0, max: 1, top, bottom: top + (bottom - top) / 4 }
  const colour = curveInk('coherence', 0.85)
  strokeCurve(graph, axis, freqs, bin => yOf(upperQuarter, coherence[bin]), { colour, width: 1 })
}

function readout(hertz: number, curves: Curves | null): string[] {
  if (!curves) return [hertzText(hertz), 'Belum ada data']
  const { magDb, phaseDeg, coherence, delayMs, freqs } = curves
  // Bin 0 is 0 Hz, so the frequency of bin 1 is also the spacing. At 3 Hz a bin, 1000 Hz gives
  // 333.3 and so bin 333. The clamp keeps the pointer off bin 0 and inside the arrays.
  const bin = clamp(Math.round(hertz / freqs[1]), 1, freqs.length - 1)
  return [
    hertzText(hertz),
    `Mag ${magDb[bin].toFixed(1)} dB`,
    `Phase komp. ${Math.round(tfCorrectedPhaseDeg(phaseDeg[bin], freqs[bin], delayMs))}°`,
    `Coh ${coherence[bin].toFixed(2)}`,
  ]
}

/**
 * The header's text and the delay field show the same two decimals, written at each draw.
 */
function showHeader(mic: MicSlot): void {
  const delay = mic.delayMs.toFixed(2)
  const facts = [
    mic.label,
    `Delay ${delay} ms`,
    `${metresOfDelay(mic.delayMs).toFixed(2)} m`,
    confidenceText(mic),
  ]
  showText('meas-tf-headerStatus', facts.join(' · ') + (isMicTfLive(mic) ? '' : ' · (beku)'))
  const delayField = field('meas-tf-delayVal')
  if (delayField) showStored(delayField, delay)
}

export function drawTf(): void {
  const graph = setupCanvas('meas-tf-canvas')
  const mic = tfMic()
  if (!graph) return
  // The canvas is set up before this check because the waiting text is drawn on it too. Without a
  // microphone, neither the header nor the impulse response is drawn anew.
  if (!mic) {
    drawEmptyCanvasState(graph, tr('waiting_signal_finddelay'))
    return
  }

  const range = zoomed(numberIn('meas-tf-magScale', 18), M.tfMagYZoom)
  const rows = twoRows(graph, frequencyAxis(graph.width), 180, { min: -range, max: range })
  // The grids come first, so that the curves and labels are painted over them.
  drawRowGrids(graph, rows, steps(-range, range, gridStepDb(range)))

  const curves = curvesOf(mic)
  if (curves) drawCurves(graph, rows, curves)
  else
    for (const row of [rows.phase, rows.magnitude])
      strokeRestingLine(graph, yOf(row, 0), curveInk('mic', 0.35))
  // Stored traces don't depend on the live reading, so they appear over the resting lines as well.
  drawOverlays(graph, rows)
  writeOctaveLabels(graph, rows.axis)
  if (curves) writeLegend(graph, rows, 0, 'COHERENCE', curveInk('coherence', 0.85))
  const frozen = isMicTfLive(mic) ? '' : tr('frozen_suffix')
  // Only a microphone with a reading can be called frozen; without one the titles say that there
  // is no data yet.
  writeRowTitles(graph, rows, curves ? frozen : tr('no_data_yet'))
  // The readout gets the curves drawn above, so its magnitude is the smoothed one.
  drawCrosshair(graph, x => readout(frequencyAtX(rows.axis, x), curves))
  showHeader(mic)
  // The impulse response has its own canvas but no draw loop here: it follows each draw of this
  // graph, for the same microphone.
  drawTfIr(mic)
}

// The analyser panels: what their microphones' bands do over time, and how they are drawn.
import { tr } from '../../shell/i18n/tr'
import { g } from '../../shell/page-helpers'
import { audioClockMs, engineRate } from '../audio/engine'
import { spectrumOf, waveformOf } from '../audio/tap'
import { bandLevels, type OctaveBand, octaveBands } from '../dsp/octave-bands'
import { currentMic, numberIn } from '../form'
import { drawEmptyCanvasState, setupCanvas } from '../graph/graph'
import type { MicSlot, SoundBlock } from '../mic-slot'
import { M, PANELS, type Panel } from '../state'
import { drawAnalyserGraph } from './analyser-graph'
import { averaged, holdPeaks, peaksFor, smoothersFor } from './band-memory'
import { drawSpectrogram, keepColumn } from './spectrogram'

/** Below this RMS level REF counts as absent, dBFS. */
const REF_SILENCE_DB = -110

/**
 * Microphone and REF both go through here, so their bands are formed in the same way.
 */
function energyOf(tap: AnalyserNode, bands: readonly OctaveBand[]) {
  const { powers, freqs } = spectrumOf(tap)
  return bandLevels(powers, freqs, bands, 'sum')
}

function micLevels(panel: Panel, mic: MicSlot, bands: readonly OctaveBand[], seconds: number): number[] {
  const levels = energyOf(mic.analyser, bands).map(({ db }) => db)
  // Seconds. At 0 the slot also drops its smoothers, so an average switched on again starts afresh
  // instead of resuming from old levels.
  const tau = numberIn(`meas-rta-avg-${panel}`, 0)
  const smoothers = tau > 0 ? smoothersFor(bands.length, mic.rtaSmoothStates[panel]) : undefined
  mic.rtaSmoothStates[panel] = smoothers
  return smoothers ? averaged(levels, smoothers, tau, seconds) : levels
}

/** Null without a hold. */
function heldPeaks(panel: Panel, levels: readonly number[], nowMs: number): number[] | null {
  const hold = g(`meas-rta-peak-${panel}`)
  if (hold === 'off') return null
  // A change of resolution changes the number of bands, and peaksFor then starts new lists, which
  // is why both are stored again below.
  const peaks = peaksFor(levels.length, { db: M.peakHoldDb[panel], time: M.peakHoldTime[panel] })
  // With "all" no elapsed time exceeds infinity, so a peak gives way only to a higher level.
  holdPeaks(peaks, levels, nowMs, hold === 'all' ? Number.POSITIVE_INFINITY : Number(hold))
  M.peakHoldDb[panel] = peaks.db
  M.peakHoldTime[panel] = peaks.time
  return peaks.db
}

/** Null while REF is silent. Two panels of one resolution share the work. */
function refLevels(bands: readonly OctaveBand[]): number[] | null {
  if (!M.refAnalyser) return null
  // The audio clock and the band count identify the work: a second panel asking at the same clock
  // reading with as many bands gets the stored result. Silence is stored too, so it isn't measured
  // twice either.
  const key = `${audioClockMs()}|${bands.length}`
  if (M._refRtaCache?.key !== key) {
    const active = waveformOf(M.refAnalyser).rmsDb > REF_SILENCE_DB
    M._refRtaCache = { key, active, energy: active ? energyOf(M.refAnalyser, bands) : [] }
  }
  return M._refRtaCache.active ? M._refRtaCache.energy.map(({ db }) => db) : null
}

/** Whatever the panels show, so that average, hold and spectrogram miss nothing. */
export function hearBands(mic: MicSlot, { mic: { length }, endMs }: SoundBlock): void {
  // A microphone may be chosen in one panel, in both or in neither, and each panel has its own
  // resolution, average and hold.
  for (const panel of PANELS) {
    if (currentMic(`meas-rta-micSel-${panel}`) !== mic) continue
    const bands = octaveBands(numberIn(`meas-rta-res-${panel}`, 12))
    // The block's length in seconds drives the average: 4800 samples at 48,000 a second are 0.1 s.
    // Peaks and spectrogram take these averaged levels, so this comes first.
    const levels = micLevels(panel, mic, bands, length / engineRate())
    mic.rtaBands[panel] = { bands, levels, peaks: heldPeaks(panel, levels, endMs) }
    keepColumn(panel, levels)
  }
}

/**
 * Draws what hearBands last left in the slot and advances neither average nor peaks, so drawing
 * more or less often doesn't change them.
 */
export function drawRta(panel: Panel): void {
  const graph = setupCanvas(`meas-rta-canvas-${panel}`)
  const mic = currentMic(`meas-rta-micSel-${panel}`)
  const heard = mic?.rtaBands[panel]
  if (!mic || !heard) {
    if (graph) drawEmptyCanvasState(graph, tr('waiting_signal_start'))
    return
  }
  const centres = heard.bands.map(({ fc }) => fc)
  if (graph) {
    const ref = M.rtaVisibility[panel].ref ? refLevels(heard.bands) : null
    drawAnalyserGraph(graph, panel, mic, { ...heard, centres, ref })
  }
  // Outside the check above, because the spectrogram has a canvas of its own and doesn't depend on
  // the analyser's.
  drawSpectrogram(panel, centres)
}

/**
 * Both lists go together; the next block then starts from resting peaks and raises them to its own
 * levels.
 */
export function measResetPeakHold(panel: Panel): void {
  delete M.peakHoldDb[panel]
  delete M.peakHoldTime[panel]
}

// What is done to the list of traces.
import type { ArrayTrace } from '../../array/model/array-project'
import { tr } from '../../shell/i18n/tr'
import { messageOf } from '../../shell/message-of'
import { page } from '../../shell/page'
import { dl, toast } from '../../shell/page-helpers'
import { takePickedFile } from '../../shell/storage/picked-file'
import { engineRate } from '../audio/engine'
import { announce } from '../changes'
import { speedOfSound } from '../dsp/speed-of-sound'
import { numberIn } from '../form'
import type { MicSlot } from '../mic-slot'
import { M, traceById } from '../state'
import { showTfStatus, tfMic } from '../tf/live-tf'
import { append, drop, nameOf } from './held-traces'
import { forgetTraces, keepLabel, keepPosition, keepTraces } from './kept-traces'
import { AXES, type Axis, type MeasTrace, type NewTrace, traceOfPrediction, traceOfReading } from './trace'
import { readTraceFile } from './trace-file'

/** °C */
export const airTemperature = () => numberIn('meas-align-temp', 25)

/**
 * For traces that were added or removed. A change to one field is stored by keepLabel or
 * keepPosition instead.
 */
function listChanged(): void {
  keepTraces()
  announce('traces')
}

/**
 * Saving and announcing wait until the last trace is appended, so a whole file costs one of each.
 */
export function addTraces(...traces: NewTrace[]): void {
  for (const trace of traces) append(trace)
  listChanged()
}

/** None from a microphone without a reading. */
function captureTraceForMic(mic: MicSlot): MeasTrace | undefined {
  if (!mic.tfLastRead) return undefined
  // The distance is worked out with the temperature that the field holds now: at 343.4 m/s a delay
  // of 10 ms gives 3.43 m.
  const conditions = { sampleRate: engineRate(), metresPerSecond: speedOfSound(airTemperature()) }
  const fields = traceOfReading(mic.tfLastRead, mic, conditions)
  // append replaces the empty label. Saving is left to capture, which does it once for the whole
  // round.
  return append({ label: '', ...fields, savedAt: Date.now() }, `${mic.label} · `)
}

function capture(mics: readonly MicSlot[]): MeasTrace[] {
  // Must come before the loop below: traceOfReading marks a trace 'unsought' unless isDelayFresh
  // still holds.
  const traces = mics.flatMap(mic => captureTraceForMic(mic) ?? [])
  // Also that of a microphone which wasn't captured: it would pass for the next loudspeaker's.
  if (traces.length > 0) for (const mic of M.mics) mic.isDelayFresh = false
  listChanged()
  return traces
}

/** The capture buttons stand beside every tab, the status line in one of them. */
function refuseCapture(reason: string): void {
  showTfStatus(reason)
  toast(reason)
}

/** Also says where nobody has looked for an arrival. */
function reportCaptured(traces: MeasTrace[]): void {
  const labels = traces.map(({ label }) => label).join(', ')
  const isUnsought = traces.some(({ arrivalUnknown }) => arrivalUnknown === 'unsought')
  showTfStatus(tr('capture_all_prefix') + labels + (isUnsought ? ` · ${tr('arrival_unsought')}` : ''))
}

export function measCaptureTrace(): void {
  const mic = tfMic()
  const [trace] = mic ? capture([mic]) : []
  // An 'unsought' delay belongs to what sounded before, so its milliseconds aren't reported for
  // this trace.
  if (trace?.arrivalUnknown === 'unsought') reportCaptured([trace])
  else if (trace) showTfStatus(trace.label + tr('capture_done').replace('{ms}', trace.delayMs.toFixed(2)))
  else refuseCapture(tr(mic ? 'tf_no_data_to_capture' : 'add_mic_first'))
}

/**
 * Microphones without a reading are passed over in silence as long as another one gives a trace.
 */
export function measCaptureAllTraces(): void {
  const traces = capture(M.mics)
  if (traces.length > 0) reportCaptured(traces)
  else refuseCapture(tr('tf_no_data_to_capture'))
}

/** The Array's saved predictions. Its oldest have no frequencies, and can't be compared with anything. */
export const predictions = (): ArrayTrace[] =>
  (page.Array3D?.getTraces() ?? [])
    .filter(({ freqs, curve }) => Array.isArray(freqs) && Array.isArray(curve))
    .map(prediction => ({ ...prediction, kind: 'predicted' }))

/**
 * The list in the page gives the id as text while a prediction may hold a number, so '1' has to
 * find 1. Each call builds new objects: compare predictions by id, not by reference.
 */
export const predictionById = (id: number | string) =>
  predictions().find(each => String(each.id) === String(id))

export function importPredictedTrace(predictionId: number | string): void {
  const prediction = predictionById(predictionId)
  if (!prediction) return
  addTraces({ ...traceOfPrediction(prediction), savedAt: Date.now() })
  showTfStatus(`"${prediction.label}" diimpor sebagai trace — sekarang bisa dipakai di TF/XOVER/EQ.`)
}

export function measExportTraces(): void {
  if (M.traces.length > 0)
    dl(new Blob([JSON.stringify(M.traces)], { type: 'application/json' }), 'quorsel_traces.json')
}

export async function measImportTracesFile(picker: HTMLInputElement): Promise<void> {
  const file = takePickedFile(picker)
  if (!file) return
  try {
    // The file is read and checked to its end before the first trace is added, so one that fails
    // there leaves the list as it was. Its traces join those already held.
    addTraces(...readTraceFile(await file.text()))
  } catch (error) {
    toast(tr('trace_import_failed') + messageOf(error))
  }
}

export function renameTrace(id: number, label: string): void {
  const trace = traceById(id)
  if (!trace) return
  trace.label = nameOf(label)
  keepLabel(trace)
  announce('traces')
}

/**
 * The rest parameter is a list of its own, so dropping from M.traces can't make the loop skip a
 * trace, even when M.traces itself was spread into the call.
 */
function remove(...traces: MeasTrace[]): void {
  traces.forEach(drop)
  forgetTraces(...traces)
  listChanged()
}

export function removeTrace(id: number): void {
  const trace = traceById(id)
  if (trace) remove(trace)
}

export function measClearAllTraces(): void {
  if (M.traces.length === 0 || !confirm(`Hapus semua ${M.traces.length} trace?`)) return
  // Comes before remove, so that its announcement goes out when the reference is already cleared.
  M.alignReference = null
  remove(...M.traces)
}

/** An empty text, or one that is no number, clears the coordinate. */
export function measSetTraceMicPos(id: number, axis: Axis, text: string): void {
  const trace = traceById(id)
  if (!trace || !AXES.includes(axis)) return
  const metres = Number.parseFloat(text)
  // The order matters: three nulls, then the position so far, then the new coordinate. Without a
  // position yet, '1.2' for y gives x null, y 1.2, z null, since spreading null adds nothing.
  trace.micPosM = {
    x: null,
    y: null,
    z: null,
    ...trace.micPosM,
    [axis]: Number.isFinite(metres) ? metres : null,
  }
  keepPosition(trace)
  announce('traces')
}

// What is done to the list of traces. It lives in memory; the trace file is the way to keep it.
import type { ArrayTrace } from '../../array/model/array-project'
import { tr } from '../../shell/i18n/tr'
import { page } from '../../shell/page'
import { dl } from '../../shell/page-helpers'
import { takePickedFile } from '../../shell/picked-file'
import { engineRate } from '../audio/engine'
import { announce } from '../changes'
import { speedOfSound } from '../dsp/speed-of-sound'
import { numberIn } from '../form'
import type { MicSlot } from '../mic-slot'
import { M, traceById } from '../state'
import { showTfStatus, tfMic } from '../tf/live-tf'
import { AXES, type Axis, type MeasTrace, type NewTrace, traceOfPrediction, traceOfReading } from './trace'
import { readTraceFile } from './trace-file'

/** °C */
export const airTemperature = () => numberIn('meas-align-temp', 25)

/** A file or a paste may bring any text, and every frame draws it. */
const LONGEST_NAME = 120
const nameOf = (text: unknown) => String(text).slice(0, LONGEST_NAME)

/** `prefix` stands before the label that a trace without one gets. */
function append(fields: NewTrace, prefix = ''): MeasTrace {
  const id = M._traceIdSeq++
  const label = nameOf(fields.label || `${prefix}Trace ${id}`)
  const trace = { id, ...fields, label, micLabel: nameOf(fields.micLabel) }
  M.traces.push(trace)
  M.eqFilters[id] = []
  return trace
}

export function addTraces(...traces: NewTrace[]): void {
  for (const trace of traces) append(trace)
  announce('traces')
}

/** None from a microphone without a reading. */
function captureTraceForMic(mic: MicSlot): MeasTrace | undefined {
  if (!mic.tfLastRead) return undefined
  const conditions = { sampleRate: engineRate(), metresPerSecond: speedOfSound(airTemperature()) }
  const fields = traceOfReading(mic.tfLastRead, mic, conditions)
  return append({ label: '', ...fields, savedAt: Date.now() }, `${mic.label} · `)
}

function capture(mics: readonly MicSlot[]): MeasTrace[] {
  const traces = mics.flatMap(mic => captureTraceForMic(mic) ?? [])
  announce('traces')
  return traces
}

function captureChosenMic(): string {
  const mic = tfMic()
  if (!mic) return tr('add_mic_first')
  const [trace] = capture([mic])
  return trace
    ? trace.label + tr('capture_done').replace('{ms}', trace.delayMs.toFixed(2))
    : tr('tf_no_data_to_capture')
}

export const measCaptureTrace = () => showTfStatus(captureChosenMic())

export function measCaptureAllTraces(): void {
  const labels = capture(M.mics).map(({ label }) => label)
  showTfStatus(labels.length > 0 ? tr('capture_all_prefix') + labels.join(', ') : tr('tf_no_data_to_capture'))
}

/** The Array's saved predictions. Its oldest have no frequencies, and can't be compared with anything. */
export const predictions = (): ArrayTrace[] =>
  (page.Array3D?.getTraces() ?? [])
    .filter(({ freqs, curve }) => Array.isArray(freqs) && Array.isArray(curve))
    .map(prediction => ({ ...prediction, kind: 'predicted' }))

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
  if (file) addTraces(...readTraceFile(await file.text().catch(() => '')))
}

export function renameTrace(id: number, label: string): void {
  const trace = traceById(id)
  if (trace) trace.label = nameOf(label)
  announce('traces')
}

function drop(trace: MeasTrace): void {
  M.traces.splice(M.traces.indexOf(trace), 1)
  delete M.eqFilters[trace.id]
  M.xoverSelected.delete(trace.id)
  M.tfOverlaySelected.delete(trace.id)
}

export function removeTrace(id: number): void {
  const trace = traceById(id)
  if (trace) drop(trace)
  announce('traces')
}

export function measClearAllTraces(): void {
  if (M.traces.length === 0 || !confirm(`Hapus semua ${M.traces.length} trace?`)) return
  for (const trace of [...M.traces]) drop(trace)
  M.alignReference = null
  announce('traces')
}

/** An empty text, or one that is no number, clears the coordinate. */
export function measSetTraceMicPos(id: number, axis: Axis, text: string): void {
  const trace = traceById(id)
  if (!trace || !AXES.includes(axis)) return
  const metres = Number.parseFloat(text)
  trace.micPosM = {
    x: null,
    y: null,
    z: null,
    ...trace.micPosM,
    [axis]: Number.isFinite(metres) ? metres : null,
  }
  announce('traces')
}

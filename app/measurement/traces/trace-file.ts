// The trace file is a JSON list of traces as they are held. Reading it trusts nothing.
import { isRecord } from '../../../core/is-record'
import { numberOr0 } from '../../../core/numbers'
import { tr } from '../../shell/i18n/tr'
import { jsonOf } from '../../shell/storage/file-json'
import { isPolarity } from '../dsp/polarity'
import type { MicPosition, NewTrace } from './trace'

const isNumberList = (value: unknown): value is number[] =>
  Array.isArray(value) && value.every(Number.isFinite)
const textOr = (value: unknown) => (typeof value === 'string' ? value : '')
const coordinate = (value: unknown) => (Number.isFinite(value) ? (value as number) : null)

export const positionOf = (value: unknown): MicPosition | null =>
  isRecord(value) ? { x: coordinate(value.x), y: coordinate(value.y), z: coordinate(value.z) } : null

/** None without its three curves. Whatever else is wrong gets a neutral value; fields unknown to us stay. */
export function traceOf(entry: unknown): NewTrace[] {
  if (!isRecord(entry)) return []
  const { id: _, freqs, magDb, phaseDeg, coherence, hRe, hIm, kind, micPosM, savedAt, ...rest } = entry
  if (!isNumberList(freqs)) return []
  const isCurve = (value: unknown): value is number[] => isNumberList(value) && value.length === freqs.length
  if (!isCurve(magDb) || !isCurve(phaseDeg)) return []
  const trace: NewTrace = {
    ...rest,
    label: textOr(entry.label),
    micLabel: textOr(entry.micLabel),
    freqs,
    magDb,
    phaseDeg,
    coherence: isCurve(coherence) ? coherence : freqs.map(() => 1),
    delayMs: numberOr0(entry.delayMs),
    polarity: isPolarity(entry.polarity) ? entry.polarity : 'normal',
    distanceM: numberOr0(entry.distanceM),
    alignInclude: true,
  }
  if (isCurve(hRe) && isCurve(hIm)) Object.assign(trace, { hRe, hIm })
  if (kind !== undefined) trace.kind = kind === 'predicted-imported' ? kind : 'measured'
  if (micPosM !== undefined) trace.micPosM = positionOf(micPosM)
  if (typeof savedAt === 'number' && !Number.isNaN(new Date(savedAt).getTime())) trace.savedAt = savedAt
  return [trace]
}

/** Throws a text for the user when there is no trace in the file. */
export function readTraceFile(text: string): NewTrace[] {
  const entries: unknown = jsonOf(text)
  const traces = Array.isArray(entries) ? entries.flatMap(traceOf) : []
  if (!traces.length) throw new Error(tr('trace_file_empty'))
  return traces
}

// How a trace joins the list that the window holds, and how it leaves it.
import { M } from '../state'
import type { MeasTrace, NewTrace } from './trace'

/** A file or a paste may bring any text, and every frame draws it. */
const LONGEST_NAME = 120
export const nameOf = (text: unknown) => String(text).slice(0, LONGEST_NAME)

/** `prefix` stands before the label that a trace without one gets. */
export function append(fields: NewTrace, prefix = ''): MeasTrace {
  const id = M._traceIdSeq++
  const label = nameOf(fields.label || `${prefix}Trace ${id}`)
  const trace = { id, ...fields, label, micLabel: nameOf(fields.micLabel) }
  M.traces.push(trace)
  M.eqFilters[id] = []
  return trace
}

export function drop(trace: MeasTrace): void {
  M.traces.splice(M.traces.indexOf(trace), 1)
  delete M.eqFilters[trace.id]
  M.xoverSelected.delete(trace.id)
  M.tfOverlaySelected.delete(trace.id)
}
